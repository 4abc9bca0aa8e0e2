// What a layout says of the view that is being built. Builders and constructors of views ask it for
// their keys, each with the value that holds when the layout doesn't give it:
//
//   CMyPane::CMyPane(CView* parent, CViewParams& params)
//       : CPane(parent, params), style_(params.GetFrameStyle(0)) {}
//
// It also holds the numbers that the placement works with, and it is what builds a window's views
// from a layout text. It lives for one build.
#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <memory>
#include <span>
#include <string_view>

#include "framework/draw/CFont.h"
#include "framework/draw/CIcon.h"
#include "framework/foundation/CString.h"
#include "framework/foundation/Geometry.h"
#include "framework/foundation/Identifiers.h"

namespace Vantor {

class CIxaGenerator;
class CTabHost;
class CView;
class CWindow;
struct CLayoutValue;

// A size or position that the layout doesn't give.
inline constexpr std::int32_t kNotGiven = INT32_MIN;

// The fields of the standard record, in its order. The first five hold ELayoutPlacement and
// ELayoutAlign; 0 is none.
enum class LayoutField {
  kPlacement,
  kHorizontal,
  kVertical,
  kChildHorizontal,
  kChildVertical,
  kWidth,
  kHeight,
  kLeft,
  kTop,
  kRight,
  kBottom,
  kLeftOffset,
  kTopOffset,
  kMargin,
  kMarginWidth,
  kMarginHeight,
  kMarginLeft,
  kMarginTop,
  kMarginRight,
  kMarginBottom,
  kOutset,
  kOutsetWidth,
  kOutsetHeight,
  kOutsetLeft,
  kOutsetTop,
  kOutsetRight,
  kOutsetBottom,
  kCushion,
  kCushionX,
  kCushionY,
  kCushionLeft,
  kCushionTop,
  kCushionRight,
  kCushionBottom,
  kSpacing,
  kInset,
  kTopInset,
  kCount
};
enum ELayoutPlacement : std::int32_t { kPlace_Column = 1, kPlace_Row = 2, kPlace_Offscreen = 3 };
enum ELayoutAlign : std::int32_t {
  kLayout_Start = 1,
  kLayout_End = 2,
  kLayout_Center = 3,
  kLayout_Fill = 4,
  kLayout_Proportional = 5,
};

struct NamedNumber {
  const char* name;
  std::int32_t number;
};

// A constant that layouts know by the name that it has here.
#define NAMED(constant) \
  { #constant, constant }

class CViewParams {
 public:
  CViewParams();
  CViewParams(const CViewParams&) = delete;
  CViewParams& operator=(const CViewParams&) = delete;
  ~CViewParams();

  // ---- Building ----

  // Builds the views of a layout text and returns the one of its root definition, or null. What is
  // wrong with the text comes as a std::logic_error.
  CView* Build(const char* text);
  CView* BuildFromResource(std::uint16_t id);  // null when there is no such layout
  CView* BuildFromResource(const char* name);

  // Builds the content of an existing window, places the window and completes its views.
  void BuildWindow(const char* text, CWindow& window);
  void BuildWindow(const CString& text, CWindow& window);
  void BuildWindowFromResource(std::uint16_t id, CWindow& window);
  void BuildWindowFromResource(const char* name, CWindow& window);

  // For builders' RegisterConstants: numbers that layouts may use by their names.
  void DefineConstants(std::initializer_list<NamedNumber> constants);

  // Whom the tab panes that are built belong to; null: nobody.
  CTabHost* GetTabHost() const { return tabHost_; }
  void SetTabHost(CTabHost* host) { tabHost_ = host; }

  // ---- The standard record, for builders' ResolveSize ----

  std::int32_t GetField(LayoutField field) const { return record_[static_cast<int>(field)]; }
  void SetField(LayoutField field, std::int32_t value) { record_[static_cast<int>(field)] = value; }
  bool IsGiven(LayoutField field) const { return GetField(field) != kNotGiven; }
  // Where the layout leaves the width or the height open, it is this.
  void CompleteSize(std::int32_t width, std::int32_t height);

  std::int32_t GetCushionLeft(std::int32_t fallback) const;
  std::int32_t GetCushionTop(std::int32_t fallback) const;
  std::int32_t GetCushionRight(std::int32_t fallback) const;
  std::int32_t GetCushionBottom(std::int32_t fallback) const;

  // ---- Any key. Find... leaves the result alone and answers false when the key is absent ----

  bool FindBool(const char* key, bool& value) const;
  bool FindInt(const char* key, std::int32_t& value) const;  // kNotGiven for a mere text
  bool FindDouble(const char* key, double& value) const;
  bool FindString(const char* key, CString& value) const;
  bool GetBool(const char* key, bool fallback) const;
  std::int32_t GetInt(const char* key, std::int32_t fallback) const;
  std::uint32_t GetFlags(const char* key, std::uint32_t fallback) const;
  double GetDouble(const char* key, double fallback) const;
  CString GetString(const char* key, const CString& fallback) const;
  CObjID GetObjID(const char* key, CObjID fallback) const;  // by name or by number
  CIcon GetIconValue(const char* key) const;
  CFont GetFont(const char* key, const CFont& fallback) const;

  // ---- Numbers ----

  std::int32_t GetViewBoundsWidth(std::int32_t fallback) const {
    return GetInt("view_bounds_width", fallback);
  }
  std::int32_t GetViewBoundsHeight(std::int32_t fallback) const {
    return GetInt("view_bounds_height", fallback);
  }
  std::int32_t GetWindowStyle(std::int32_t fallback) const {
    return GetInt("window_style", fallback);
  }
  std::int32_t GetFrameStyle(std::int32_t fallback) const {
    return GetInt("frame_style", fallback);
  }
  std::int32_t GetInteriorWidth(std::int32_t fallback) const {
    return GetInt("interior_width", fallback);
  }
  std::int32_t GetInteriorHeight(std::int32_t fallback) const {
    return GetInt("interior_height", fallback);
  }
  std::int32_t GetPadWidth(std::int32_t fallback) const { return GetInt("pad_width", fallback); }
  std::int32_t GetPadHeight(std::int32_t fallback) const { return GetInt("pad_height", fallback); }
  std::int32_t GetTextAlignY(std::int32_t fallback) const {
    return GetInt("text_align_y", fallback);
  }
  std::int32_t GetTextTrim(std::int32_t fallback) const { return GetInt("text_trim", fallback); }
  std::int32_t GetTextWidth(std::int32_t fallback) const { return GetInt("text_width", fallback); }
  std::int32_t GetTextCharacters(std::int32_t fallback) const {
    return GetInt("text_characters", fallback);
  }
  std::int32_t GetTextDigits(std::int32_t fallback) const {
    return GetInt("text_digits", fallback);
  }
  std::int32_t GetTextLines(std::int32_t fallback) const { return GetInt("text_lines", fallback); }
  std::int32_t GetMaxCharacters(std::int32_t fallback) const {
    return GetInt("max_characters", fallback);
  }
  std::int32_t GetGrowAnchor(std::int32_t fallback) const {
    return GetInt("grow_anchor", fallback);
  }
  std::int32_t GetMinGrowWidth(std::int32_t fallback) const {
    return GetInt("min_grow_width", fallback);
  }
  std::int32_t GetMaxGrowWidth(std::int32_t fallback) const {
    return GetInt("max_grow_width", fallback);
  }
  std::int32_t GetMinGrowLines(std::int32_t fallback) const {
    return GetInt("min_grow_lines", fallback);
  }
  std::int32_t GetMaxGrowLines(std::int32_t fallback) const {
    return GetInt("max_grow_lines", fallback);
  }
  std::int32_t GetControlSize(std::int32_t fallback) const {
    return GetInt("control_size", fallback);
  }
  std::int32_t GetControlOrient(std::int32_t fallback) const {
    return GetInt("control_orient", fallback);
  }
  std::int32_t GetButtonKind(std::int32_t fallback) const {
    return GetInt("button_kind", fallback);
  }
  std::int32_t GetButtonValue(std::int32_t fallback) const {
    return GetInt("button_value", fallback);
  }
  std::int32_t GetButtonStyle(std::int32_t fallback) const {
    return GetInt("button_style", fallback);
  }
  std::int32_t GetDecimalDigits(std::int32_t fallback) const {
    return GetInt("decimal_digits", fallback);
  }
  std::int32_t GetMaxItems(std::int32_t fallback) const { return GetInt("max_items", fallback); }
  std::int32_t GetSliderPositions(std::int32_t fallback) const {
    return GetInt("slider_positions", fallback);
  }
  std::int32_t GetSliderStyle(std::int32_t fallback) const {
    return GetInt("slider_style", fallback);
  }
  std::int32_t GetSliderOrientation(std::int32_t fallback) const {
    return GetInt("slider_orientation", fallback);
  }
  std::int32_t GetSliderTicks(std::int32_t fallback) const {
    return GetInt("slider_ticks", fallback);
  }
  std::int32_t GetSliderFill(std::int32_t fallback) const {
    return GetInt("slider_fill", fallback);
  }
  std::int32_t GetScrollbarStyle(std::int32_t fallback) const {
    return GetInt("scrollbar_style", fallback);
  }
  std::int32_t GetTabStyle(std::int32_t fallback) const { return GetInt("tab_style", fallback); }
  std::int32_t GetFitInViewCushion(std::int32_t fallback) const {
    return GetInt("fit_in_view_cushion", fallback);
  }
  std::int32_t GetToolFrame(std::int32_t fallback) const { return GetInt("tool_frame", fallback); }
  std::int32_t GetEnclosureIndex(std::int32_t fallback) const {
    return GetInt("enclosure_index", fallback);
  }
  std::int32_t GetCellCountTotal(std::int32_t fallback) const {
    return GetInt("cell_count", fallback);
  }
  std::int32_t GetTextAlignX(std::int32_t fallback) const;  // "text_align_x", "text_align"

  bool GetWindowAutoOpen(bool fallback) const { return GetBool("window_auto_open", fallback); }
  bool GetTriState(bool fallback) const { return GetBool("tri_state", fallback); }
  bool GetFitInView(bool fallback) const { return GetBool("fit_in_view", fallback); }
  bool GetProgressAutoHide(bool fallback) const { return GetBool("progress_auto_hide", fallback); }
  bool GetSizeLive(bool fallback) const { return GetBool("size_live", fallback); }
  bool GetSizeFiller(bool fallback) const { return GetBool("size_filler", fallback); }
  bool IsCancelButton(bool fallback) const { return GetBool("cancel_button", fallback); }
  bool IsDefaultButton(bool fallback) const;  // "default_button", "ok_button"

  double GetPopupPosX(double fallback) const { return GetDouble("popup_pos_x", fallback); }
  double GetPopupPosY(double fallback) const { return GetDouble("popup_pos_y", fallback); }
  double GetMenuPosX(double fallback) const { return GetDouble("menu_pos_x", fallback); }
  double GetMenuPosY(double fallback) const { return GetDouble("menu_pos_y", fallback); }
  double GetSliderTickLoc(double fallback) const { return GetDouble("slider_tick_loc", fallback); }
  double GetAngleOffset(double fallback) const { return GetDouble("angle_offset", fallback); }
  double GetAngleRange(double fallback) const { return GetDouble("angle_range", fallback); }
  double GetScrollPage(double fallback) const { return GetDouble("scroll_page", fallback); }
  double GetScrollButtonIncrement(double fallback) const {
    return GetDouble("scroll_button_increment", fallback);
  }
  double GetScrollPageIncrement(double fallback) const {
    return GetDouble("scroll_page_increment", fallback);
  }
  double GetZoom(double fallback) const { return GetDouble("zoom", fallback); }
  double GetZoomMin(double fallback) const { return GetDouble("zoom_min", fallback); }
  double GetZoomMax(double fallback) const { return GetDouble("zoom_max", fallback); }
  double GetPlainNumberValue(double fallback) const { return GetDouble("number_value", fallback); }
  double GetPlainNumberMinimum(double fallback) const {
    return GetDouble("number_minimum", fallback);
  }
  double GetPlainNumberMaximum(double fallback) const {
    return GetDouble("number_maximum", fallback);
  }
  double GetNumberValue(double fallback) const;    // "slider_value", "number_value"
  double GetNumberMinimum(double fallback) const;  // and likewise
  double GetNumberMaximum(double fallback) const;
  double GetIncrement(double fallback) const;  // "minor_increment", "increment"
  double GetMajorIncrement() const;            // else ten times the minor one
  double GetScaleX(double fallback) const;     // "scale_x", "scale"
  double GetScaleY(double fallback) const;
  double GetBaseResolutionX(double fallback) const;  // else "resolution..."
  double GetBaseResolutionY(double fallback) const;
  double GetLocalResolutionX(double fallback) const;
  double GetLocalResolutionY(double fallback) const;

  // ---- Texts, pictures, identifiers, fonts ----

  CString GetText(const CString& fallback) const { return GetString("text", fallback); }
  CString GetTitle(const CString& fallback) const { return GetString("title", fallback); }
  CString GetButtonLabel(const CString& fallback) const {
    return GetString("button_label", fallback);
  }
  CIcon GetIcon() const { return GetIconValue("icon"); }
  CObjID GetViewID(CObjID fallback) const { return GetObjID("view_id", fallback); }
  CObjID GetToolSetID(CObjID fallback) const { return GetObjID("tool_set", fallback); }

  CFont GetTextFont() const;
  CFont GetLabelFont() const;
  CFont GetControlFont() const;
  CFont GetPushButtonFont() const;
  CFont GetBoldLabelFont() const;
  CFont GetMenuFont() const;  // else the control font
  CFont GetMenuBarFont() const;

  // ---- Points, rectangles, colours: each part falls back on its own ----

  std::int32_t GetFrameSizeLeft(std::int32_t fallback) const;
  std::int32_t GetFrameSizeTop(std::int32_t fallback) const;
  std::int32_t GetFrameSizeRight(std::int32_t fallback) const;
  std::int32_t GetFrameSizeBottom(std::int32_t fallback) const;
  CRect GetFrameSize(const CRect& fallback) const;
  CRect GetWhiteSpace(const CRect& fallback) const;
  CRect GetScrollerGaps(const CRect& fallback) const;
  CPoint GetIconOffset(const CPoint& fallback) const;
  std::int32_t GetCellCountX(std::int32_t fallback) const;
  std::int32_t GetCellCountY(std::int32_t fallback) const;
  std::int32_t GetCellSizeX(std::int32_t fallback) const;
  std::int32_t GetCellSizeY(std::int32_t fallback) const;
  std::int32_t GetCellSpacingX(std::int32_t fallback) const;
  std::int32_t GetCellSpacingY(std::int32_t fallback) const;
  CPoint GetCellCount(const CPoint& fallback) const;
  CPoint GetCellSize(const CPoint& fallback) const;
  CPoint GetCellSpacing(const CPoint& fallback) const;
  std::uint32_t GetColor1(std::uint32_t fallback) const;  // 0xAARRGGBB
  std::uint32_t GetColor2(std::uint32_t fallback) const;

  // ---- Option words: the word's own key, then the keys of its single bits. The two masks clear
  // and set bits whatever the layout says ----

  std::uint32_t GetViewOptions(std::uint32_t fallback, std::uint32_t off = 0,
                               std::uint32_t on = 0) const;
  std::uint32_t GetWindowFeatures(std::uint32_t fallback, std::uint32_t off = 0,
                                  std::uint32_t on = 0) const;
  std::uint32_t GetTextOptions(std::uint32_t fallback, std::uint32_t off = 0,
                               std::uint32_t on = 0) const;
  std::uint32_t GetStaticOptions(std::uint32_t fallback, std::uint32_t off = 0,
                                 std::uint32_t on = 0) const;
  std::uint32_t GetScrollerAttributes(std::uint32_t fallback, std::uint32_t off = 0,
                                      std::uint32_t on = 0) const;
  std::uint32_t GetNumberFormat(std::uint32_t fallback, std::uint32_t off = 0,
                                std::uint32_t on = 0) const;
  std::uint32_t GetRadioOptions(std::uint32_t fallback, std::uint32_t off = 0,
                                std::uint32_t on = 0) const;
  std::uint32_t GetComboOptions(std::uint32_t fallback, std::uint32_t off = 0,
                                std::uint32_t on = 0) const;
  std::uint32_t GetListOptions(std::uint32_t fallback, std::uint32_t off = 0,
                               std::uint32_t on = 0) const;
  std::uint32_t GetAngleSliderOptions(std::uint32_t fallback, std::uint32_t off = 0,
                                      std::uint32_t on = 0) const;
  std::uint32_t GetCellOptions(std::uint32_t fallback, std::uint32_t off = 0,
                               std::uint32_t on = 0) const;
  std::uint32_t GetViewBinding(std::uint32_t fallback) const;

  // ---- The view that is being built ----

  void ApplyTips(CView& view) const;

  // Where it lies in its parent: the placed rectangle less its cushions, or the interior of the
  // parent that the layout names.
  CRect GetFrameInterior(const CView* parent) const;
  std::int32_t GetFrameInteriorWidth(const CView* parent) const;
  std::int32_t GetFrameInteriorHeight(const CView* parent) const;

 private:
  friend class CIxaGenerator;

  CView* BuildText(std::string_view text);
  void BuildInto(CWindow& window, const std::function<CView*()>& build);

  using Keys = std::initializer_list<const char*>;

  const CLayoutValue* FindValue(const char* key) const;
  std::int32_t GetInt(Keys keys, std::int32_t fallback) const;  // of the first that is given
  double GetDouble(Keys keys, double fallback) const;
  std::int32_t GetFirstGiven(std::initializer_list<LayoutField> fields,
                             std::int32_t fallback) const;
  std::uint32_t GetColor(std::span<const char* const, 9> keys, std::uint32_t fallback) const;

  std::array<std::int32_t, static_cast<int>(LayoutField::kCount)> record_;
  std::unique_ptr<CIxaGenerator> generator_;  // during a build
  CWindow* targetWindow_ = nullptr;           // the existing one that the layout describes
  CWindow* builtWindow_ = nullptr;            // the one that the root definition stands for
  CWindow* currentWindow_ = nullptr;          // the one that panes are measured in
  CTabHost* tabHost_ = nullptr;
};

// The way of an animation from `low` to `high`, quick at first and then slower: t goes from 0 to 1.
std::int32_t EaseOutSine(std::int32_t low, std::int32_t high, double t);

}  // namespace Vantor
