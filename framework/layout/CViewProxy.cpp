// What a view takes from the layout, and the view that comes of it. CViewProxyPlacement.cpp has the
// placement.
#include "framework/layout/CViewProxy.h"

#include <algorithm>

#include "framework/layout/CGenerator.h"
#include "framework/layout/StandardRecord.h"

namespace Vantor {
namespace {

// These apply to all views in a body that assigns them, also at the top level of the layout.
constexpr const char* kInheritedKeys[] = {
    "reverse",        "width",        "height",        "inset",         "top_inset",
    "outset",         "top_outset",   "left_outset",   "bottom_outset", "right_outset",
    "horizontal",     "vertical",     "spacing",       "placement",     "child_horizontal",
    "child_vertical", "margin",       "margin_width",  "margin_height", "margin_top",
    "margin_left",    "margin_right", "margin_bottom", "left_offset",   "top_offset",
};

}  // namespace

// The order matters: PrepareView gets a node that already has the inherited numbers, and the
// fields are read only after it, from what the node then holds.
CViewProxy::CViewProxy(std::string_view className, const CExpressionScope& parameters,
                       const CViewProxy* parent, CGenerator& generator)
    : className_(className), node_(generator.GetStrings()) {
  InheritLayoutParameters(parameters, parent);
  generator.PrepareView(className_.c_str(), parameters, node_);
  ReadLayoutParameters(parameters);
}

void CViewProxy::InheritLayoutParameters(const CExpressionScope& parameters,
                                         const CViewProxy* parent) {
  for (const char* key : kInheritedKeys) {
    std::int32_t number = 0;
    if (parameters.GetGivenNumber(key, number)) node_.DefineNumber(key, number);
  }
  if (!parent) return;
  const auto complete = [this](const char* key, std::int64_t alignment) {
    // The parent's alignment only fills a gap. With child_horizontal 1 in the parent, a child
    // without horizontal gets 1, while one with its own keeps it.
    if (alignment == kAlignValue_None || node_.IsDefined(key)) return;
    node_.DefineNumber(key, static_cast<std::int32_t>(alignment));
  };
  complete("horizontal", parent->childHorizontal_);
  complete("vertical", parent->childVertical_);
}

void CViewProxy::ReadLayoutParameters(const CExpressionScope& parameters) {
  // Leaves the field alone when the key isn't given, so whatever was put there before the call
  // serves as the default.
  const auto read = [this](const char* key, std::int64_t& field) {
    std::int32_t number = 0;
    const bool given = node_.GetGivenNumber(key, number);
    if (given) field = LimitPixels(number);
    return given;
  };
  read("width", width_);
  read("height", height_);
  read("inset", inset_);
  read("top_inset", topInset_);

  read("outset", outset_);
  // The common outset has to be spread before the sides are read: outset 4 with left_outset 10
  // gives 10 on the left and 4 elsewhere.
  leftOutset_ = topOutset_ = rightOutset_ = bottomOutset_ = outset_;
  read("top_outset", topOutset_);
  read("left_outset", leftOutset_);
  read("bottom_outset", bottomOutset_);
  read("right_outset", rightOutset_);

  read("horizontal", horizontal_);
  read("vertical", vertical_);
  std::int32_t space = 0;
  // A spacing of 0 counts as given and keeps gSpace out.
  if (!read("spacing", spacing_) && parameters.GetGivenNumber("gSpace", space)) {
    spacing_ = LimitPixels(space);
  }
  std::int32_t reverse = 0;
  reverse_ = node_.GetGivenNumber("reverse", reverse) && reverse != 0;

  read("placement", placement_);
  // Set before child_horizontal is read, so that the layout can still choose another alignment.
  if (placement_ == kPlacementValue_Offscreen) childHorizontal_ = kAlignValue_Fill;
  read("child_horizontal", childHorizontal_);
  read("child_vertical", childVertical_);

  std::int64_t margin = 0;
  read("margin", margin);
  // From the general to the particular: margin 10, margin_width 20 and margin_right 5 give 20 on
  // the left, 5 on the right, and 10 at the top and bottom.
  marginLeft_ = marginRight_ = marginTop_ = marginBottom_ = margin;
  if (read("margin_width", marginLeft_)) marginRight_ = marginLeft_;
  if (read("margin_height", marginTop_)) marginBottom_ = marginTop_;
  read("margin_left", marginLeft_);
  read("margin_right", marginRight_);
  read("margin_top", marginTop_);
  read("margin_bottom", marginBottom_);

  read("left_offset", leftOffset_);
  read("top_offset", topOffset_);
  // A label of width 0 is still a label.
  hasLabel_ = read("label_width", labelWidth_);
}

CView* CViewProxy::Build(CGenerator& generator) {
  // Place relies on the sizes and content sums found here. A second run would turn reversed
  // children round again.
  ComputeSize();
  Place();
  return CreateViews(generator, nullptr);
}

CView* CViewProxy::CreateViews(CGenerator& generator, CView* parent) {
  // Must precede CreateView, which is given the node and not the fields.
  ExportGeometry();
  CView* view = generator.CreateView(className_.c_str(), node_, parent);
  // The children follow their parent because they need its view, and come in the order that
  // ComputeSize left.
  for (const auto& child : children_) child->CreateViews(generator, view);
  return view;
}

void CViewProxy::ExportGeometry() {
  const std::pair<const char*, std::int64_t> fields[] = {
      {"height", height_},
      {"width", width_},
      {"top", top_},
      {"left", left_},
      {"outset", outset_},
      {"top_outset", topOutset_},
      {"left_outset", leftOutset_},
      {"bottom_outset", bottomOutset_},
      {"right_outset", rightOutset_},
      {"label_width", labelWidth_},
  };
  // Sizes go out under the keys they came in by, now as computed. The 64-bit sums are limited
  // again to fit the node's 32-bit numbers.
  for (const auto& [key, pixels] : fields) node_.DefineNumber(key, LimitPixels(pixels));
}

}  // namespace Vantor
