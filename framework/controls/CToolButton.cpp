#include "framework/controls/CToolButton.h"

#include <utility>

#include "framework/draw/CDrawTools.h"
#include "framework/draw/CFacePainter.h"
#include "framework/draw/CTheme.h"

namespace Vantor {
namespace {

const CPaneBuilder<CToolButton> builder("CToolButton");

// The visual style's tool-bar button.
bool DrawThemed(CSystemPort& port, const CRect& rect, std::int32_t state) {
  constexpr std::int32_t kToolBarButton = 1;
  const CTheme theme(port, u"TOOLBAR");
  if (!theme.IsOpen()) return false;
  port.FillRect(rect, *CDrawTools::Get()->GetButtonBrush());
  theme.DrawBackground(port.GetDC(), kToolBarButton, state, rect);
  return true;
}
enum ThemeState : std::int32_t {
  kNormalState = 1,
  kHotState = 2,
  kPressedState = 3,
  kDisabledState = 4,
  kCheckedState = 5,
  kHotCheckedState = 6
};

}  // namespace

CToolButton::CToolButton(CView* parent, CViewParams& params)
    : CCustomButton(parent, params, params.GetFrameInterior(parent), params.GetViewOptions(0),
                    params.GetViewBinding(0), params.GetViewID({}), kRadioButton, kOff),
      set_(CToolSet::FindToolSet(params.GetToolSetID({}))) {
  if (!set_) return;
  set_->AddClient(this);
  ShowCurrentTool(set_->GetCurrentGroup(), set_->GetCurrentTool(), false);
}

void CToolButton::Dispose() {
  if (CToolSet* set = std::exchange(set_, nullptr)) set->RemoveClient(this);
  CCustomButton::Dispose();
}

void CToolButton::ToolSetGone(CToolSet* set) {
  if (set != set_) return;
  set_ = nullptr;
  InvalidateAll();
}

// Tools and groups may go before the button: it looks for its own each time.
CTool* CToolButton::GetTool() const {
  CToolGroup* group = nullptr;
  CTool* tool = nullptr;
  if (set_) set_->FindTool(GetID(), group, tool);
  return tool || !group ? tool : group->GetCurrentTool();
}

void CToolButton::ShowCurrentTool(CToolGroup* group, CTool* tool, bool redraw) {
  CToolGroup* ownGroup = nullptr;
  CTool* ownTool = nullptr;
  if (set_) set_->FindTool(GetID(), ownGroup, ownTool);
  const bool isCurrent = ownGroup && ownGroup == group && (!ownTool || ownTool == tool);
  const bool changes = isCurrent != IsChecked();
  SetChecked(isCurrent);
  if (changes && redraw) InvalidateAll();
}

// Clicks

void CToolButton::HandlePrimaryDown(const CMouseButtonEvent& event) {
  if (!CanAct()) return;
  CViewWatch watch(this);
  if (CTool* tool = GetTool()) tool->Clicked(this, event);
  if (watch.IsAlive()) Click(event.modifiers, event.time);
}

bool CToolButton::HandleMultiPrimary(const CMouseButtonEvent&, std::uint32_t count) {
  CTool* tool = CanAct() ? GetTool() : nullptr;
  return tool && tool->MultiClicked(this, count);
}

void CToolButton::Click(CKeyModifiers, double) {
  if (set_) set_->SetCurrentTool(GetTool());
}

// Drawing

void CToolButton::Draw(const CDrawRequest&) {
  if (!CanAct()) return DrawDisabled();
  EButtonValue value;
  std::uint32_t flags;
  GetState(value, flags);
  const bool isHot = GetTool() && (flags & kRollover);
  value == kOn || (flags & kPressed) ? DrawSelected(isHot) : DrawNormal(isHot);
}

void CToolButton::DrawNormal(bool rollover) {
  CSystemPort& port = *GetPort();
  CDrawTools& tools = *CDrawTools::Get();
  if (!DrawThemed(port, GetBounds(), rollover ? kHotState : kNormalState)) {
    if (rollover) {
      CFacePainter(port, GetBounds())
          .BevelBottomRightLast(tools.GetHighlightBrush(), tools.GetDarkShadowBrush())
          .Fill(tools.GetFaceColorBrush());
    } else {
      port.FillRect(GetBounds(), *tools.GetButtonBrush());
    }
  }
  DrawToolIcon({1, 1}, rollover);
}

void CToolButton::DrawSelected(bool rollover) {
  CSystemPort& port = *GetPort();
  CDrawTools& tools = *CDrawTools::Get();
  const bool isPressed = GetStateIndex() == EIconState::kPressed;
  const std::int32_t state = isPressed  ? kPressedState
                             : rollover ? kHotCheckedState
                                        : kCheckedState;
  if (!DrawThemed(port, GetBounds(), state)) {
    CFacePainter(port, GetBounds())
        .BevelTopLeftLast(tools.GetBlackColorBrush(), tools.GetShadowBrush())
        .Fill(rollover ? tools.GetFaceColorBrush() : tools.GetWindowBrush());
  }
  DrawToolIcon({2, 2}, rollover);
}

void CToolButton::DrawDisabled() {
  if (!DrawThemed(*GetPort(), GetBounds(), kDisabledState)) {
    GetPort()->FillRect(GetBounds(), *CDrawTools::Get()->GetButtonBrush());
  }
  DrawToolIcon({1, 1}, false);
}

void CToolButton::DrawToolIcon(const CPoint& offset, bool rollover) {
  const CTool* tool = GetTool();
  if (!tool) return;
  const CIcon& icon = tool->GetIcon();
  GetPort()->DrawPicture(
      CanAct() ? icon.GetStateImage(true, true, false, rollover) : icon.GetDisabledImage(),
      GetBounds().GetTopLeft() + offset, 0, 0, KeepFraction);
}

void CPaneBuilder<CToolButton>::ResolveSize(CWindow* context, CViewParams& params) {
  params.CompleteSize(24, 20);
  CPaneBuilder<CCustomButton>::ResolveSize(context, params);
}

CView* CPaneBuilder<CToolButton>::Build(CView* parent, CViewParams& params) {
  return new CToolButton(parent, params);
}

}  // namespace Vantor
