#include "framework/controls/CWellPopup.h"

#include "framework/controls/CButtonTracker.h"
#include "framework/controls/DrawComboField.h"
#include "framework/draw/CDrawTools.h"
#include "framework/foundation/CMessage.h"
#include "framework/foundation/Clock.h"

namespace Vantor {
namespace {

const CPaneBuilder<CWellPopup> builder("CWellPopup");

}  // namespace

CRect CWellPopup::GetWellRect() const { return GetComboTextRect(GetBounds()); }
CRect CWellPopup::GetArrowRect() const { return GetComboArrowRect(GetBounds()); }

void CWellPopup::Click(CKeyModifiers modifiers, double time) {
  InvalidateAll();
  PassUpCommand(CCommandMessage(this, modifiers, time, GetID()));
}

bool CWellPopup::Press() {
  if (!IsUsable()) return false;
  const std::uint32_t flags = GetState();
  ShowProgramPress([&](bool pressed) { SetState(pressed ? flags | kPressed : flags, true); });
  Click(CKeyModifiers(true), GetTickSeconds());
  return true;
}

void CWellPopup::HandlePrimaryDown(const CMouseButtonEvent& event) {
  if (GetArrowRect().Contains(event.location)) return OpenMenu(event);
  if (!CanAct() || !GetWellRect().Contains(event.location)) return;
  CButtonTracker tracker(
      this, [this](const CPoint& p) { return GetWellRect().Contains(p); },
      [this](bool, bool pressed, bool redrawNow) {
        SetState((GetState() & ~kPressed) | kPressed * pressed, redrawNow);
      });
  if (tracker.Track(event)) Click(tracker.GetEvent().modifiers, tracker.GetEvent().time);
}

void CWellPopup::Draw(const CDrawRequest& request) {
  DrawComboField(
      *GetPort(), GetBounds(),
      CIcon::GetState(IsEnabledNow(), IsActive(), GetState() & kPressed, GetState() & kRollover));
  DrawWell(request, GetWellRect());
}

void CWellPopup::DrawWell(const CDrawRequest&, const CRect& well) {
  GetPort()->FillRect(well, *CDrawTools::Get()->GetWhiteBrush());
}

CView* CPaneBuilder<CWellPopup>::Build(CView* parent, CViewParams& params) {
  return new CWellPopup(parent, params);
}

}  // namespace Vantor
