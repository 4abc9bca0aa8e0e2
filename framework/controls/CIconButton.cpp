#include "framework/controls/CIconButton.h"

#include <cstdlib>

#include "framework/controls/DrawButtonFace.h"
#include "framework/draw/CDrawTools.h"
#include "framework/foundation/Rects.h"

namespace Vantor {
namespace {

constexpr std::int32_t kArrowWidth = 12;
constexpr CPoint kNoIconSize = {16, 16};

const CPaneBuilder<CIconButton> builder("CIconButton");
const CPaneBuilder<CIconButtonDropDown> dropDownBuilder("CIconButtonDropDown");

// Room for the icon, and for what stands beside it.
void CompleteIconSize(CViewParams& params, std::int32_t beside) {
  const CIcon icon = params.GetIcon();
  const CPoint size = icon.GetWidth() > 0 ? CPoint{icon.GetWidth(), icon.GetHeight()} : kNoIconSize;
  const CPoint offset = params.GetIconOffset({});
  const CRect insets = CreateButtonFace(params)->GetInsets();
  const std::int32_t width = size.x + params.GetPadWidth(0) + std::abs(offset.x) + beside;
  const std::int32_t height = size.y + params.GetPadHeight(0) + std::abs(offset.y);
  params.CompleteSize(params.GetInteriorWidth(width) + insets.left + insets.right,
                      params.GetInteriorHeight(height) + insets.top + insets.bottom);
}

}  // namespace

CIconButton::CIconButton(CView* parent, CViewParams& params)
    : CButton(parent, params), icon_(params.GetIcon()), iconOffset_(params.GetIconOffset({})) {}

CIconButton::CIconButton(CView* parent, const CRect& frame, std::uint32_t options,
                         std::uint32_t binding, CObjID id, const CIcon& icon,
                         const CPoint& iconOffset, std::int32_t style, EButtonKind kind,
                         EButtonValue value)
    : CButton(parent, frame, options, binding, id, kind, value, style),
      icon_(icon),
      iconOffset_(iconOffset) {}

void CIconButton::SetIcon(const CIcon& icon, bool redrawNow) {
  icon_ = icon;
  RefreshAll(redrawNow);
}

void CIconButton::SetIconOffset(const CPoint& offset, bool redrawNow) {
  iconOffset_ = offset;
  RefreshAll(redrawNow);
}

CPoint CIconButton::GetNaturalSize() const {
  const CRect insets = GetGraphic().GetInsets();
  const CRect outsets = GetGraphic().GetOutsets();
  return {icon_.GetWidth() + insets.left + insets.right + outsets.left + outsets.right,
          icon_.GetHeight() + insets.top + insets.bottom + outsets.top + outsets.bottom};
}

CPicture CIconButton::GetPicture(const CIcon& icon, bool lit) const {
  EButtonValue value;
  std::uint32_t flags;
  GetState(value, flags);
  return icon.GetStateImage(IsEnabledNow(), IsActive(), flags & kPressed,
                            lit || (flags & kRollover));
}

void CIconButton::DrawIcon(const CRect& rect, bool lit) {
  GetPort()->DrawPicture(GetPicture(icon_, lit), GetMiddle(rect) + iconOffset_, 0.5, 0.5,
                         KeepFraction);
}

// With a menu

CIconButtonDropDown::CIconButtonDropDown(CView* parent, CViewParams& params)
    : CIconButton(parent, params), placement_(params) {}

CPoint CIconButtonDropDown::GetNaturalSize() const {
  return CIconButton::GetNaturalSize() + CPoint{kArrowWidth, 0};
}

void CIconButtonDropDown::SetMenu(CMenu* menu) {
  if (menu == menu_) return;
  menu_ = menu;
  InvalidateAll();
}

void CIconButtonDropDown::HandlePrimaryDown(const CMouseButtonEvent& event) {
  PopUpMenu(*this, menu_, event, placement_.GetAnchor(GetBounds()), placement_.menuX,
            placement_.menuY, this, [this](bool open) {
              open ? SetFlags(0, kPressed, true) : SetFlags(kPressed | kRollover, 0, true);
            });
}

void CIconButtonDropDown::DrawOnFace(const CRect& content) {
  CRect rect = content;
  rect.right -= kArrowWidth;
  DrawIcon(rect, IsChecked());
  const CPoint middle{content.right - kArrowWidth / 2, GetMiddle(content).y};
  GetPort()->DrawPicture(GetPicture(*CDrawTools::Get()->GetPopupDnArrowMdIcon(), IsChecked()),
                         middle, 0.5, 0.5, KeepFraction);
}

// The builders

void CPaneBuilder<CIconButton>::ResolveSize(CWindow* context, CViewParams& params) {
  CompleteIconSize(params, 0);
  CPaneBuilder<CButton>::ResolveSize(context, params);
}

CView* CPaneBuilder<CIconButton>::Build(CView* parent, CViewParams& params) {
  return new CIconButton(parent, params);
}

void CPaneBuilder<CIconButtonDropDown>::ResolveSize(CWindow* context, CViewParams& params) {
  CompleteIconSize(params, kArrowWidth);
  CPaneBuilder<CIconButton>::ResolveSize(context, params);
}

CView* CPaneBuilder<CIconButtonDropDown>::Build(CView* parent, CViewParams& params) {
  return new CIconButtonDropDown(parent, params);
}

}  // namespace Vantor
