// A tip or help text of a view. At most one tip shows at a time, and one help text.
#pragma once

#include <cstdint>

#include "framework/foundation/CString.h"
#include "framework/foundation/Geometry.h"

namespace Vantor {

class CView;

// When a text applies: always, only while its view is enabled, or only while it is disabled.
enum ETipKind : std::uint32_t {
  kTip_Always = 1,
  kTip_Enabled = 2,
  kTip_Disabled = 3,
  kTip_HelpAlways = 10,
  kTip_HelpEnabled = 11,
  kTip_HelpDisabled = 12,
};

enum ETipPlacement : std::int32_t {
  kTip_PlaceDefault = 0,
  kTip_PlaceAbsoluteCenter = 1,
  kTip_PlaceAbove = 2,
  kTip_PlaceBelow = 3,
  kTip_PlaceLeft = 4,
  kTip_PlaceRight = 5,
};

class CTip {
 public:
  // An empty text or rectangle means that the owner is asked when the tip shows.
  CTip(CView* owner, const CString& text, std::uint32_t kind, const CRect& rect = {},
       std::int32_t placement = kTip_PlaceDefault)
      : owner_(owner), text_(text), kind_(kind), rect_(rect), placement_(placement) {}
  CTip(const CTip&) = delete;
  CTip& operator=(const CTip&) = delete;
  ~CTip();  // stops showing

  CView* GetOwner() const { return owner_; }
  const CString& GetText() const { return text_; }
  std::uint32_t GetKind() const { return kind_; }
  const CRect& GetRect() const { return rect_; }  // in the owner's coordinates
  std::int32_t GetPlacement() const { return placement_; }

  // Takes it away for as long as the mouse stays, or before it has come up. Another tip is left
  // alone.
  void Dismiss();

  static void SetCurrent(CTip* tip);  // null hides the one that shows
  static void HideCurrent() { SetCurrent(nullptr); }
  static void ShowHelp(CTip* tip);
  static void ClearHelp() { ShowHelp(nullptr); }
  static CTip* GetCurrent();
  static CTip* GetHelp();

  // Whether the user wants tips at all. Help texts always show.
  static void SetEnabled(bool enabled);
  static bool AreEnabled();

 private:
  CView* owner_;
  CString text_;
  std::uint32_t kind_;
  CRect rect_;
  std::int32_t placement_;
};

}  // namespace Vantor
