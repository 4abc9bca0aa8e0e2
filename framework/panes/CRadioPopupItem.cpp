/*
 * Holds one entry of the popup and paints it. A setter stores its value and then reports to the
 * owner under the item's number. DrawPlain serves one owner-draw request: background first, then
 * indent, icon and text from left to right.
 */
#include "framework/draw/CDrawTools.h"
#include "framework/foundation/Numeric.h"
#include "framework/foundation/ScopeExit.h"
#include "framework/panes/CRadioPopup.h"
#include "platform/Controls.h"

namespace Vantor {
namespace {

constexpr std::int32_t kGap = 2;  // before the icon, and before the text

}  // namespace

CRadioPopupItem::CRadioPopupItem(CRadioPopup* owner, const CString& text, std::uint32_t flags)
    : owner_(owner), flags_(flags), text_(text) {
  text_.Localize();
}

void CRadioPopupItem::Changed(bool redraw) {
  // The number is looked up at each change, because inserting or removing other items shifts it.
  owner_->ItemChanged(owner_->NumberOfItem(this), redraw);
}

void CRadioPopupItem::SetText(const CString& text, bool redraw) {
  text_ = text;
  text_.Localize();
  Changed(redraw);
}

void CRadioPopupItem::SetEnabled(bool enabled, bool redraw) {
  // Touches the disabled bit alone, so enabling a disabled separator (flags 3) leaves 2, and it
  // still can't be selected.
  flags_ = enabled ? flags_ & ~kDisabled : flags_ | kDisabled;
  Changed(redraw);
}

void CRadioPopupItem::SetIcon(const CIcon& icon, bool redraw) {
  icon_ = icon;
  Changed(redraw);
}

void CRadioPopupItem::SetIconSpace(std::uint32_t pixels, bool redraw) {
  iconSpace_ = pixels;
  Changed(redraw);
}

void CRadioPopupItem::SetIndent(std::uint32_t pixels, bool redraw) {
  indent_ = pixels;
  Changed(redraw);
}

void CRadioPopupItem::DrawPlain(CRadioPort& port, const CRect& rect,
                                const DRAWITEMSTRUCT& request) const {
  CDrawTools& tools = *CDrawTools::Get();
  const bool active = owner_->IsActive();
  // Any flag on the item rules out the selected look and the focus frame, even when the system
  // asks for them.
  const bool normal = owner_->IsEnabledNow() && active && IsSelectable();
  const bool selected = normal && (request.itemState & ODS_SELECTED);
  const std::int32_t middle = rect.top + rect.GetHeight() / 2;
  {
    // Also runs on the early return for separators, so the lent context gets its state back on
    // both paths.
    const ScopeExit restore([&, state = SaveDC(request.hDC)] { RestoreDC(request.hDC, state); });
    port.FillItem(request, selected);
    if (IsSeparator()) {
      port.FillRect({rect.left, middle, rect.right, middle + 1}, *tools.GetSeparatorBrush());
      return;
    }
    std::int32_t x = rect.left;
    if (!(request.itemState & ODS_COMBOBOXEDIT)) x += static_cast<std::int32_t>(indent_);
    if (icon_.GetWidth() > 0) {
      port.DrawPicture(icon_.GetStateImage(normal, active, selected, false), {x + kGap, middle}, 0,
                       0.5, RoundNearest);
      // The space counts from the icon's left edge: with rect.left 0, indent 10 and space 20, the
      // icon is at 12 and the text at 34.
      x += kGap + static_cast<std::int32_t>(iconSpace_);
    }
    if (text_.HasText()) {
      CFont font = *owner_->GetFont();
      if (selected) font.SetColor(*tools.GetSelectedTextColor());
      x += kGap;
      CString shown = text_;
      port.TrimText(shown, font, rect.right - x - 1, kTrim_End);
      port.DrawString(shown, {x, middle}, font, kAlign_Left, kAnchor_Middle,
                      normal ? 0U : TextStyle{kTextDisabled});
    }
  }
  if (normal && (request.itemState & ODS_FOCUS)) DrawFocusRect(request.hDC, &request.rcItem);
}

}  // namespace Vantor
