// The getters. CViewParamsBuilding.cpp has the build.
#include "framework/layout/CViewParams.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <numbers>
#include <span>

#include "framework/draw/CDrawTools.h"
#include "framework/foundation/Numeric.h"
#include "framework/layout/CIxaGenerator.h"
#include "framework/window/CView.h"
#include "platform/Text.h"

namespace Vantor {

namespace {

// As far as the text is a number, with a point.
double ParseNumber(std::string_view text) {
  text.remove_prefix(std::min(text.find_first_not_of(" \t\r\n"), text.size()));
  if (text.starts_with('+')) text.remove_prefix(1);
  double number = 0;
  std::from_chars(text.data(), text.data() + text.size(), number);
  return std::isfinite(number) ? number : 0;
}

CString ToString(std::string_view text) {
  return CString().AssignMultiByte(text.data(), 0, static_cast<std::uint32_t>(text.size()),
                                   CP_UTF8);
}

}  // namespace

// Any key

const CLayoutValue* CViewParams::FindValue(const char* key) const {
  const CExpressionScope* scope = generator_ ? generator_->GetCurrentScope() : nullptr;
  return scope ? scope->Lookup(key) : nullptr;
}

bool CViewParams::FindBool(const char* key, bool& value) const {
  const CLayoutValue* found = FindValue(key);
  if (found) value = found->number != 0;
  return found;
}

bool CViewParams::FindInt(const char* key, std::int32_t& value) const {
  const CLayoutValue* found = FindValue(key);
  if (found) value = found->number;
  return found;
}

bool CViewParams::FindDouble(const char* key, double& value) const {
  const CLayoutValue* found = FindValue(key);
  if (!found) return false;
  value = !found->text.empty()                ? ParseNumber(found->text)
          : found->number == kUndefinedNumber ? 0
                                              : found->number;
  return true;
}

bool CViewParams::FindString(const char* key, CString& value) const {
  const CLayoutValue* found = FindValue(key);
  if (found) value = ToString(found->text);
  return found;
}

bool CViewParams::GetBool(const char* key, bool fallback) const {
  FindBool(key, fallback);
  return fallback;
}

std::int32_t CViewParams::GetInt(const char* key, std::int32_t fallback) const {
  FindInt(key, fallback);
  return fallback;
}

std::uint32_t CViewParams::GetFlags(const char* key, std::uint32_t fallback) const {
  return static_cast<std::uint32_t>(GetInt(key, static_cast<std::int32_t>(fallback)));
}

double CViewParams::GetDouble(const char* key, double fallback) const {
  FindDouble(key, fallback);
  return fallback;
}

CString CViewParams::GetString(const char* key, const CString& fallback) const {
  CString text = fallback;
  FindString(key, text);
  return text;
}

CObjID CViewParams::GetObjID(const char* key, CObjID fallback) const {
  const CLayoutValue* found = FindValue(key);
  if (!found) return fallback;
  if (!found->text.empty()) return CObjID(std::string(found->text).c_str());
  return CObjID(found->number == kUndefinedNumber ? 0U : static_cast<std::uint32_t>(found->number));
}

CIcon CViewParams::GetIconValue(const char* key) const {
  CIcon icon;
  const CLayoutValue* found = FindValue(key);
  if (found && !found->text.empty()) {
    icon.LoadByName(std::string(found->text).c_str());
  } else if (found && found->number != kUndefinedNumber) {
    icon.LoadByID(static_cast<std::uint16_t>(found->number));
  }
  return icon;
}

CFont CViewParams::GetFont(const char* key, const CFont& fallback) const {
  std::int32_t number = 0;
  return FindInt(key, number) ? *GetFontByCode(static_cast<std::uint32_t>(number)) : fallback;
}

// Keys with fallbacks: the first that is given wins

std::int32_t CViewParams::GetInt(Keys keys, std::int32_t fallback) const {
  for (const char* key : keys) {
    if (FindInt(key, fallback)) break;
  }
  return fallback;
}

double CViewParams::GetDouble(Keys keys, double fallback) const {
  for (const char* key : keys) {
    if (FindDouble(key, fallback)) break;
  }
  return fallback;
}

std::int32_t CViewParams::GetTextAlignX(std::int32_t fallback) const {
  return GetInt({"text_align_x", "text_align"}, fallback);
}

bool CViewParams::IsDefaultButton(bool fallback) const {
  return GetBool("default_button", GetBool("ok_button", fallback));
}

double CViewParams::GetNumberValue(double fallback) const {
  return GetDouble({"slider_value", "number_value"}, fallback);
}
double CViewParams::GetNumberMinimum(double fallback) const {
  return GetDouble({"slider_minimum", "number_minimum"}, fallback);
}
double CViewParams::GetNumberMaximum(double fallback) const {
  return GetDouble({"slider_maximum", "number_maximum"}, fallback);
}
double CViewParams::GetIncrement(double fallback) const {
  return GetDouble({"minor_increment", "increment"}, fallback);
}
double CViewParams::GetMajorIncrement() const {
  return GetDouble("major_increment", 10 * GetIncrement(1));
}
double CViewParams::GetScaleX(double fallback) const {
  return GetDouble({"scale_x", "scale"}, fallback);
}
double CViewParams::GetScaleY(double fallback) const {
  return GetDouble({"scale_y", "scale"}, fallback);
}
double CViewParams::GetBaseResolutionX(double fallback) const {
  return GetDouble({"base_resolution_x", "base_resolution", "resolution_x", "resolution"},
                   fallback);
}
double CViewParams::GetBaseResolutionY(double fallback) const {
  return GetDouble({"base_resolution_y", "base_resolution", "resolution_y", "resolution"},
                   fallback);
}
double CViewParams::GetLocalResolutionX(double fallback) const {
  return GetDouble({"local_resolution_x", "local_resolution", "resolution_x", "resolution"},
                   fallback);
}
double CViewParams::GetLocalResolutionY(double fallback) const {
  return GetDouble({"local_resolution_y", "local_resolution", "resolution_y", "resolution"},
                   fallback);
}

CFont CViewParams::GetTextFont() const {
  return GetFont("text_font", *CDrawTools::Get()->GetUIFont());
}
CFont CViewParams::GetLabelFont() const {
  return GetFont("label_font", *CDrawTools::Get()->GetUIFont());
}
CFont CViewParams::GetControlFont() const {
  return GetFont("control_font", *CDrawTools::Get()->GetUIFont());
}
CFont CViewParams::GetPushButtonFont() const {
  return GetFont("push_button_font", *CDrawTools::Get()->GetUIFont());
}
CFont CViewParams::GetBoldLabelFont() const {
  return GetFont("bold_label_font", *CDrawTools::Get()->GetUIBoldFont());
}
CFont CViewParams::GetMenuFont() const { return GetFont("menu_font", GetControlFont()); }
CFont CViewParams::GetMenuBarFont() const { return GetFont("menu_bar_font", GetControlFont()); }

// Points, rectangles, colours

std::int32_t CViewParams::GetFrameSizeLeft(std::int32_t fallback) const {
  return GetInt({"frame_size_left", "frame_size_x", "frame_size"}, fallback);
}
std::int32_t CViewParams::GetFrameSizeTop(std::int32_t fallback) const {
  return GetInt({"frame_size_top", "frame_size_y", "frame_size"}, fallback);
}
std::int32_t CViewParams::GetFrameSizeRight(std::int32_t fallback) const {
  return GetInt({"frame_size_right", "frame_size_x", "frame_size"}, fallback);
}
std::int32_t CViewParams::GetFrameSizeBottom(std::int32_t fallback) const {
  return GetInt({"frame_size_bottom", "frame_size_y", "frame_size"}, fallback);
}

CRect CViewParams::GetFrameSize(const CRect& fallback) const {
  return {GetFrameSizeLeft(fallback.left), GetFrameSizeTop(fallback.top),
          GetFrameSizeRight(fallback.right), GetFrameSizeBottom(fallback.bottom)};
}

CRect CViewParams::GetWhiteSpace(const CRect& fallback) const {
  return {GetInt({"white_space_left", "white_space_x", "white_space"}, fallback.left),
          GetInt({"white_space_top", "white_space_y", "white_space"}, fallback.top),
          GetInt({"white_space_right", "white_space_x", "white_space"}, fallback.right),
          GetInt({"white_space_bottom", "white_space_y", "white_space"}, fallback.bottom)};
}

CRect CViewParams::GetScrollerGaps(const CRect& fallback) const {
  return {GetInt("scroller_gap_left", fallback.left), GetInt("scroller_gap_top", fallback.top),
          GetInt("scroller_gap_right", fallback.right),
          GetInt("scroller_gap_bottom", fallback.bottom)};
}

CPoint CViewParams::GetIconOffset(const CPoint& fallback) const {
  return {GetInt({"icon_offset_x", "icon_offset"}, fallback.x),
          GetInt({"icon_offset_y", "icon_offset"}, fallback.y)};
}

std::int32_t CViewParams::GetCellCountX(std::int32_t fallback) const {
  return GetInt({"cell_count_x", "cell_count"}, fallback);
}
std::int32_t CViewParams::GetCellCountY(std::int32_t fallback) const {
  return GetInt({"cell_count_y", "cell_count"}, fallback);
}
std::int32_t CViewParams::GetCellSizeX(std::int32_t fallback) const {
  return GetInt({"cell_size_x", "cell_size"}, fallback);
}
std::int32_t CViewParams::GetCellSizeY(std::int32_t fallback) const {
  return GetInt({"cell_size_y", "cell_size"}, fallback);
}
std::int32_t CViewParams::GetCellSpacingX(std::int32_t fallback) const {
  return GetInt({"cell_spacing_x", "cell_spacing"}, fallback);
}
std::int32_t CViewParams::GetCellSpacingY(std::int32_t fallback) const {
  return GetInt({"cell_spacing_y", "cell_spacing"}, fallback);
}
CPoint CViewParams::GetCellCount(const CPoint& fallback) const {
  return {GetCellCountX(fallback.x), GetCellCountY(fallback.y)};
}
CPoint CViewParams::GetCellSize(const CPoint& fallback) const {
  return {GetCellSizeX(fallback.x), GetCellSizeY(fallback.y)};
}
CPoint CViewParams::GetCellSpacing(const CPoint& fallback) const {
  return {GetCellSpacingX(fallback.x), GetCellSpacingY(fallback.y)};
}

// A channel has one name in each colour space.
std::uint32_t CViewParams::GetColor(std::span<const char* const, 9> keys,
                                    std::uint32_t fallback) const {
  for (int channel = 0; channel < 3; ++channel) {
    const int shift = 16 - 8 * channel;
    const auto former = static_cast<std::int32_t>(fallback >> shift & 0xFF);
    const char* const* names = &keys[static_cast<std::size_t>(3 * channel)];
    const auto value = std::clamp(GetInt({names[0], names[1], names[2]}, former), 0, 0xFF);
    fallback = (fallback & ~(0xFFU << shift)) | static_cast<std::uint32_t>(value) << shift;
  }
  return fallback;
}

std::uint32_t CViewParams::GetColor1(std::uint32_t fallback) const {
  static constexpr const char* kKeys[] = {"color1_r", "color1_c", "color1_h",
                                          "color1_g", "color1_m", "color1_s",
                                          "color1_b", "color1_y", "color1_v"};
  return GetColor(kKeys, fallback);
}

std::uint32_t CViewParams::GetColor2(std::uint32_t fallback) const {
  static constexpr const char* kKeys[] = {"color2_r", "color2_c", "color2_h",
                                          "color2_g", "color2_m", "color2_s",
                                          "color2_b", "color2_y", "color2_v"};
  return GetColor(kKeys, fallback);
}

// The view that is being built

void CViewParams::ApplyTips(CView& view) const {
  struct TipKeys {
    const char* own;  // of this system
    const char* common;
    ETipKind kind;
  };
  static constexpr TipKeys kKeys[] = {
      {"view_tip_win", "view_tip", kTip_Always},
      {"view_tip_enabled_win", "view_tip_enabled", kTip_Enabled},
      {"view_tip_disabled_win", "view_tip_disabled", kTip_Disabled},
      {"view_help_win", "view_help", kTip_HelpAlways},
      {"view_help_enabled_win", "view_help_enabled", kTip_HelpEnabled},
      {"view_help_disabled_win", "view_help_disabled", kTip_HelpDisabled},
  };
  const std::int32_t placement = GetInt("tip_placement", kTip_PlaceDefault);
  for (const auto& [own, common, kind] : kKeys) {
    CString text;
    if (FindString(own, text) || FindString(common, text)) view.AddTipAt(text, placement, kind);
  }
}

// Fields of the standard record

void CViewParams::CompleteSize(std::int32_t width, std::int32_t height) {
  if (!IsGiven(LayoutField::kWidth)) SetField(LayoutField::kWidth, width);
  if (!IsGiven(LayoutField::kHeight)) SetField(LayoutField::kHeight, height);
}

std::int32_t CViewParams::GetFirstGiven(std::initializer_list<LayoutField> fields,
                                        std::int32_t fallback) const {
  for (const LayoutField field : fields) {
    if (IsGiven(field)) return GetField(field);
  }
  return fallback;
}

std::int32_t CViewParams::GetCushionLeft(std::int32_t fallback) const {
  return GetFirstGiven({LayoutField::kCushionLeft, LayoutField::kCushionX, LayoutField::kCushion},
                       fallback);
}
std::int32_t CViewParams::GetCushionTop(std::int32_t fallback) const {
  return GetFirstGiven({LayoutField::kCushionTop, LayoutField::kCushionY, LayoutField::kCushion},
                       fallback);
}
std::int32_t CViewParams::GetCushionRight(std::int32_t fallback) const {
  return GetFirstGiven({LayoutField::kCushionRight, LayoutField::kCushionX, LayoutField::kCushion},
                       fallback);
}
std::int32_t CViewParams::GetCushionBottom(std::int32_t fallback) const {
  return GetFirstGiven({LayoutField::kCushionBottom, LayoutField::kCushionY, LayoutField::kCushion},
                       fallback);
}

CRect CViewParams::GetFrameInterior(const CView* parent) const {
  std::int32_t interior = 0;
  if (parent && FindInt("frame_interior", interior)) {
    return parent->GetInterior(static_cast<std::uint32_t>(interior));
  }
  CRect frame;
  if (IsGiven(LayoutField::kLeft)) frame.left = GetField(LayoutField::kLeft) + GetCushionLeft(0);
  if (IsGiven(LayoutField::kTop)) frame.top = GetField(LayoutField::kTop) + GetCushionTop(0);
  frame.right = frame.left + GetFrameInteriorWidth(nullptr);
  frame.bottom = frame.top + GetFrameInteriorHeight(nullptr);
  if (parent) frame.Offset(parent->GetBounds().left, parent->GetBounds().top);
  return frame;
}

std::int32_t CViewParams::GetFrameInteriorWidth(const CView* parent) const {
  std::int32_t interior = 0;
  if (parent && FindInt("frame_interior", interior)) {
    return parent->GetInterior(static_cast<std::uint32_t>(interior)).GetWidth();
  }
  if (!IsGiven(LayoutField::kWidth)) return 0;
  return GetField(LayoutField::kWidth) - GetCushionLeft(0) - GetCushionRight(0);
}

std::int32_t CViewParams::GetFrameInteriorHeight(const CView* parent) const {
  std::int32_t interior = 0;
  if (parent && FindInt("frame_interior", interior)) {
    return parent->GetInterior(static_cast<std::uint32_t>(interior)).GetHeight();
  }
  if (!IsGiven(LayoutField::kHeight)) return 0;
  return GetField(LayoutField::kHeight) - GetCushionTop(0) - GetCushionBottom(0);
}

std::int32_t EaseOutSine(std::int32_t low, std::int32_t high, double t) {
  const std::int32_t way = RoundToInt(std::sin(t * std::numbers::pi / 2) * (high - low));
  return std::max(std::min(low + way, high), low);
}

}  // namespace Vantor
