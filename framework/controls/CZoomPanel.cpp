#include "framework/controls/CZoomPanel.h"

#include "framework/controls/DrawComboField.h"
#include "framework/draw/CDrawTools.h"
#include "framework/foundation/NumberText.h"
#include "framework/foundation/StandardIDs.h"

namespace Vantor {
namespace {

constexpr std::int32_t kButtonWidth = 19;

const CPaneBuilder<CZoomPanel> builder("CZoomPanel");

}  // namespace

CZoomPanel::CZoomPanel(CView* parent, CViewParams& params)
    : CPane(parent, params),
      strip_("ZoomBack.png"),
      inScrollGap_(params.GetBool("in_scroll_gap", false)) {
  AddParts();
}

CZoomPanel::CZoomPanel(CView* parent, const CRect& frame, std::uint32_t options,
                       std::uint32_t binding, CObjID id, bool inScrollGap)
    : CPane(parent, frame, options, binding, id),
      strip_("ZoomBack.png"),
      inScrollGap_(inScrollGap) {
  AddParts();
}

void CZoomPanel::AddParts() {
  SetInvalidOnActivate(true);
  text_ = "$$$/Vantor/ZoomPanel/ZoomStr=^0%";
  text_.Localize();
  const CRect& b = GetBounds();
  const auto add = [&](std::int32_t left, CObjID id, const char* icon, const CPoint& offset) {
    // The panel owns it.
    new CIconButton(this, {left, b.top, left + kButtonWidth, b.bottom}, 0,
                    kBind_Left | kBind_Bottom, id, CIcon(icon), offset, kButtonStyle_None);
  };
  add(b.left, kZoomPanelDecButton, "ZoomMinus.png", {2, 0});
  add(b.left + kButtonWidth, kZoomPanelIncButton, "ZoomPlus.png", {0, 0});
}

CIconButton* CZoomPanel::GetIncButton() const {
  return dynamic_cast<CIconButton*>(FindSubview(kZoomPanelIncButton, true));
}

CIconButton* CZoomPanel::GetDecButton() const {
  return dynamic_cast<CIconButton*>(FindSubview(kZoomPanelDecButton, true));
}

CRect CZoomPanel::GetFieldRect() const {
  const CRect& b = GetBounds();
  return {b.left + 2 * kButtonWidth, b.top, b.right, b.bottom};
}

CRect CZoomPanel::GetHotRect() const { return GetComboArrowRect(GetFieldRect()); }

CRect CZoomPanel::GetStripRect() const {
  const CRect& b = GetBounds();
  return {b.left, b.top, b.left + 2 * kButtonWidth, b.top + 18};
}

// State

void CZoomPanel::SetZoom(double zoom) {
  if (zoom == zoom_) return;
  zoom_ = zoom;
  RefreshInContent(GetFieldRect(), false);
}

void CZoomPanel::SetZoomMenu(CMenu* menu) {
  menu_ = menu;
  RefreshInContent(GetFieldRect(), false);
}

void CZoomPanel::SetState(std::uint32_t flags, bool redrawNow) {
  flags &= kPressed | kRollover;
  if (flags == flags_) return;
  flags_ = flags;
  RefreshInContent(GetHotRect(), redrawNow);
}

// The mouse

void CZoomPanel::MouseEnter(const CEventInfo& event) {
  const bool isHot = GetHotRect().Contains(event.location);
  SetState((flags_ & ~kRollover) | (isHot ? kRollover : std::uint32_t{0}), true);
}

void CZoomPanel::HandlePrimaryDown(const CMouseButtonEvent& event) {
  const CRect field = GetFieldRect();
  if (!field.Contains(event.location)) return;
  PopUpMenu(*this, menu_, event, field.GetTopLeft(), 0, 0, this,
            [this](bool open) { SetState(open ? flags_ | kPressed : std::uint32_t{0}, true); });
}

// Drawing

void CZoomPanel::Draw(const CDrawRequest& request) {
  CSystemPort& port = *GetPort();
  if (inScrollGap_) {
    port.FillRegion(request.GetRegion(), *CDrawTools::Get()->GetFaceColorBrush());
  } else {
    DrawBackdrop(request);
  }
  port.DrawPicture(strip_.GetNormalImage(), GetStripRect());

  const CRect field = GetFieldRect();
  const bool isUsable = CanAct();
  DrawComboField(
      port, field,
      CIcon::GetState(IsEnabledNow(), IsActive(), flags_ & kPressed, flags_ & kRollover));
  CString text = text_;
  text.ReplaceParam(0, FormatLocalNumber(zoom_ * 100, 1, false));
  port.DrawTextInRect(text, GetComboTextRect(field), *CDrawTools::Get()->GetUISmallFont(),
                      kAlign_Center, kAlign_Center, isUsable ? TextStyle{0} : kTextDisabled);
}

// The builder

void CPaneBuilder<CZoomPanel>::RegisterConstants(CViewParams& params) {
  params.DefineConstants({{"kZoomPanel_DefaultWidth", CZoomPanel::GetSize(true).x}});
}

void CPaneBuilder<CZoomPanel>::ResolveSize(CWindow* context, CViewParams& params) {
  const CPoint size = CZoomPanel::GetSize(params.GetBool("in_scroll_gap", false));
  params.CompleteSize(size.x, size.y);
  CPaneBuilder<CPane>::ResolveSize(context, params);
}

CView* CPaneBuilder<CZoomPanel>::Build(CView* parent, CViewParams& params) {
  return new CZoomPanel(parent, params);
}

}  // namespace Vantor
