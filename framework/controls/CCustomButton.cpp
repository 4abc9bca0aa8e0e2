#include "framework/controls/CCustomButton.h"

#include "framework/controls/CButtonTracker.h"
#include "framework/foundation/Clock.h"
#include "framework/panes/CValMsg.h"
#include "framework/window/CProcess.h"

namespace Vantor {
namespace {

const CPaneBuilder<CCustomButton> builder("CCustomButton");

}  // namespace

CCustomButton::CCustomButton(CView* parent, CViewParams& params)
    : CPane(parent, params),
      CButtonControl(static_cast<EButtonKind>(params.GetButtonKind(kPushButton))),
      value_(static_cast<EButtonValue>(params.GetButtonValue(kOff))) {
  SetInvalidOnActivate(true);
}

CCustomButton::CCustomButton(CView* parent, CViewParams& params, const CRect& frame,
                             std::uint32_t options, std::uint32_t binding, CObjID id,
                             EButtonKind kind, EButtonValue value)
    : CPane(parent, params, frame, options, binding, id), CButtonControl(kind), value_(value) {
  SetInvalidOnActivate(true);
}

CCustomButton::CCustomButton(CView* parent, const CRect& frame, std::uint32_t options,
                             std::uint32_t binding, CObjID id, EButtonKind kind, EButtonValue value)
    : CPane(parent, frame, options, binding, id), CButtonControl(kind), value_(value) {
  SetInvalidOnActivate(true);
}

// State

bool CCustomButton::ContainsPoint(const CPoint& point) const { return GetRegion().Contains(point); }
CRegion CCustomButton::GetStateRegion() const { return GetBounds(); }

EIconState CCustomButton::GetStateIndex() const {
  return CIcon::GetState(IsEnabledNow(), IsActive(), flags_ & kPressed, flags_ & kRollover);
}

void CCustomButton::GetState(EButtonValue& value, std::uint32_t& flags) const {
  value = value_;
  flags = flags_;
}

void CCustomButton::SetState(EButtonValue value, std::uint32_t flags, bool redrawNow) {
  flags &= kTracking | kPressed | kRollover;
  if (value == value_ && flags == flags_) return;
  value_ = value;
  flags_ = flags;
  RefreshInContent(GetStateRegion(), redrawNow);
}

void CCustomButton::SetFlags(std::uint32_t clear, std::uint32_t set, bool redrawNow) {
  EButtonValue value;
  std::uint32_t flags;
  GetState(value, flags);
  SetState(value, (flags & ~clear) | set, redrawNow);
}

void CCustomButton::SetValue(EButtonValue value) { SetState(value, flags_, false); }

// Clicks

bool CCustomButton::Press() {
  if (!IsUsable()) return false;
  const std::uint32_t flags = flags_;
  ShowProgramPress(
      [&](bool pressed) { SetState(value_, pressed ? flags | kPressed : flags, true); });
  Click(CKeyModifiers(true), GetTickSeconds());
  return true;
}

void CCustomButton::Click(CKeyModifiers modifiers, double time) {
  if (GetKind() != kCheckButton) {
    InvalidateAll();
    PassUpCommand(CCommandMessage(this, modifiers, time, GetID()));
    return;
  }
  const EButtonValue old = GetValue();
  Toggle();
  InvalidateAll();
  PassUpValue(
      CValMsg<EButtonValue>(this, modifiers, time, GetID(), kValueCommitted, GetValue(), old, old));
}

void CCustomButton::MouseEnter(const CEventInfo&) { SetFlags(0, kRollover, true); }
void CCustomButton::MouseLeave() { SetFlags(kRollover, 0, true); }

void CCustomButton::HandlePrimaryDown(const CMouseButtonEvent& event) {
  if (!CanAct()) return;
  CButtonTracker tracker(
      this, [this](const CPoint& p) { return ContainsPoint(p); },
      [this](bool tracking, bool pressed, bool redrawNow) {
        SetFlags(kTracking | kPressed, kTracking * tracking | kPressed * pressed, redrawNow);
      });
  if (tracker.Track(event)) Click(tracker.GetEvent().modifiers, tracker.GetEvent().time);
}

// The builder

void CPaneBuilder<CCustomButton>::RegisterConstants(CViewParams& params) {
  params.DefineConstants({NAMED(kPushButton), NAMED(kCheckButton), NAMED(kRadioButton)});
}

void CPaneBuilder<CCustomButton>::ResolveSize(CWindow* context, CViewParams& params) {
  params.CompleteSize(16, 16);
  CPaneBuilder<CPane>::ResolveSize(context, params);
}

CView* CPaneBuilder<CCustomButton>::Build(CView* parent, CViewParams& params) {
  return new CCustomButton(parent, params);
}

}  // namespace Vantor
