#include "framework/layout/StandardRecord.h"

#include <algorithm>
#include <iterator>

#include "framework/layout/CExpressionScope.h"

namespace Vantor {
namespace {

constexpr int kFirstSize = static_cast<int>(LayoutField::kWidth);

// In the order of the fields, each with another name that it may have.
constexpr const char* kKeys[][2] = {
    {"placement"},
    {"horizontal"},
    {"vertical"},
    {"child_horizontal"},
    {"child_vertical"},
    {"width"},
    {"height"},
    {"left"},
    {"top"},
    {"right"},
    {"bottom"},
    {"left_offset"},
    {"top_offset"},
    {"margin"},
    {"margin_width"},
    {"margin_height"},
    {"margin_left"},
    {"margin_top"},
    {"margin_right"},
    {"margin_bottom"},
    {"outset"},
    {"outset_width", "width_outset"},
    {"outset_height", "height_outset"},
    {"outset_left", "left_outset"},
    {"outset_top", "top_outset"},
    {"outset_right", "right_outset"},
    {"outset_bottom", "bottom_outset"},
    {"cushion"},
    {"cushion_x"},
    {"cushion_y"},
    {"cushion_left"},
    {"cushion_top"},
    {"cushion_right"},
    {"cushion_bottom"},
    {"spacing"},
    {"inset"},
    {"top_inset"},
};
static_assert(std::size(kKeys) == static_cast<std::size_t>(LayoutField::kCount));

// The placement knows the outsets by side only.
struct OutsetKeys {
  LayoutField field;
  const char* keys[5];
};
constexpr OutsetKeys kOutsetKeys[] = {
    {LayoutField::kOutset,
     {"outset", "left_outset", "top_outset", "right_outset", "bottom_outset"}},
    {LayoutField::kOutsetWidth, {"left_outset", "right_outset"}},
    {LayoutField::kOutsetHeight, {"top_outset", "bottom_outset"}},
    {LayoutField::kOutsetLeft, {"left_outset"}},
    {LayoutField::kOutsetTop, {"top_outset"}},
    {LayoutField::kOutsetRight, {"right_outset"}},
    {LayoutField::kOutsetBottom, {"bottom_outset"}},
};

// The record's codes by the layout's numbers.
constexpr std::int32_t kPlacements[] = {kPlace_Column, kPlace_Row, kPlace_Offscreen};
constexpr std::int32_t kAlignments[] = {
    0, kLayout_Fill, kLayout_Center, kLayout_Proportional, kLayout_Start, kLayout_End};

std::span<const std::int32_t> GetCodes(int field) {
  if (field == 0) return kPlacements;
  return kAlignments;
}

}  // namespace

StandardRecord MakeStandardRecord() {
  StandardRecord record;
  record.fill(kNotGiven);
  std::fill_n(record.begin(), kFirstSize, 0);
  return record;
}

StandardRecord ReadStandardRecord(const CExpressionScope& scope) {
  StandardRecord record = MakeStandardRecord();
  for (int i = 0; i < static_cast<int>(record.size()); ++i) {
    std::int32_t number = 0;
    const auto [key, other] = kKeys[i];
    if (!scope.GetGivenNumber(key, number) && !(other && scope.GetGivenNumber(other, number))) {
      continue;
    }
    const auto codes = GetCodes(i);
    if (i >= kFirstSize) {
      record[i] = LimitPixels(number);
    } else if (number >= 0 && number < std::ssize(codes)) {
      record[i] = codes[number];
    }
  }
  return record;
}

void WriteStandardRecord(const StandardRecord& record, CExpressionScope& scope) {
  for (int i = 0; i < kFirstSize; ++i) {
    const auto codes = GetCodes(i);
    const auto code = std::ranges::find(codes, record[i]);
    if (record[i] == 0 || code == codes.end()) continue;
    scope.DefineNumber(kKeys[i][0], static_cast<std::int32_t>(code - codes.begin()));
  }
  const auto isOutset = [](int field) {
    return field >= static_cast<int>(LayoutField::kOutset) &&
           field <= static_cast<int>(LayoutField::kOutsetBottom);
  };
  for (int i = kFirstSize; i < static_cast<int>(record.size()); ++i) {
    if (record[i] != kNotGiven && !isOutset(i)) scope.DefineNumber(kKeys[i][0], record[i]);
  }
  for (const auto& [field, keys] : kOutsetKeys) {
    const std::int32_t outset = record[static_cast<int>(field)];
    if (outset == kNotGiven) continue;
    for (const char* key : keys) {
      if (key) scope.DefineNumber(key, outset);
    }
  }
}

}  // namespace Vantor
