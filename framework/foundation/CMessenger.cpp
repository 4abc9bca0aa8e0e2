#include "framework/foundation/CMessenger.h"

#include <utility>

#include "framework/foundation/CMessage.h"
#include "framework/foundation/CProcessAccess.h"
#include "framework/foundation/CString.h"
#include "platform/Windows.h"

namespace Vantor {
namespace {

constinit CMessenger* currentTarget = nullptr;
constinit CMessengerWatch* innermostWatch = nullptr;

}  // namespace

CMessengerWatch::CMessengerWatch(const CMessenger* messenger)
    : messenger_(messenger), outer_(std::exchange(innermostWatch, this)) {}

CMessengerWatch::~CMessengerWatch() { innermostWatch = outer_; }

void CMessengerWatch::MessengerGone(const CMessenger* messenger) {
  for (CMessengerWatch* watch = innermostWatch; watch; watch = watch->outer_) {
    if (watch->messenger_ == messenger) watch->messenger_ = nullptr;
  }
}

CMessenger::~CMessenger() {
  CMessengerWatch::MessengerGone(this);
  if (currentTarget == this) currentTarget = nullptr;
  if (supervisor_) supervisor_->RemoveSubTarget(this);
  if (CProcessAccess* process = CProcessAccess::GetCurrent()) process->ForgetMessengerEvents(this);
}

CMessenger* CMessenger::GetTarget() {
  return currentTarget ? currentTarget : CProcessAccess::GetCurrentMessenger();
}

bool CMessenger::CanSwitchTarget(bool force) {
  return !currentTarget || currentTarget->AllowResign(force);
}

CMessenger* CMessenger::FindByID(CObjID id) { return id_ == id ? this : FindChildByID(id); }

void CMessenger::RemoveSubTarget(CMessenger* child) {
  if (child && subTarget_ == child) subTarget_ = nullptr;
}

// Readiness

void CMessenger::SetActive(bool active) {
  if (active == bool(flags_ & kActive)) return;
  if (active) {
    flags_ |= kActive;
    OnActivated(true);
    if (flags_ & kEnabled) OnReady();
  } else {
    flags_ &= ~kActive;
    const CMessengerWatch watch(this);
    PassTargetUp(true);
    if (!watch.IsAlive()) return;
    if (flags_ & kEnabled) OnUnready();
    OnDeactivated();
  }
}

void CMessenger::SetEnabled(bool enabled) {
  if (enabled == bool(flags_ & kEnabled)) return;
  if (enabled) {
    flags_ |= kEnabled;
    if (flags_ & kActive) OnReady();
  } else {
    flags_ &= ~kEnabled;
    const CMessengerWatch watch(this);
    ResignIfTarget(true);
    if (!watch.IsAlive()) return;
    if (flags_ & kActive) OnUnready();
  }
}

// The target. Whoever loses or gains it tells so, and the answer may be to delete anybody.

CMessenger* CMessenger::FindDeepestReadyTarget() {
  CMessenger* deepest = nullptr;
  for (CMessenger* child = subTarget_; child; child = child->subTarget_) {
    if (child->IsReady()) deepest = child;
  }
  return deepest ? deepest : FindReadyTarget();
}

CMessenger* CMessenger::FindReadyUpward() {
  if (IsReady()) return this;
  return supervisor_ ? supervisor_->FindReadyUpward() : nullptr;
}

CMessenger* CMessenger::FindReadyAncestor() {
  if (IsReady()) return this;
  return supervisor_ ? supervisor_->FindReadyAncestor() : nullptr;
}

bool CMessenger::SwitchToDeepestTarget(bool force) {
  if (!IsActive()) return false;
  if (IsOnDuty()) return true;
  CMessenger* deepest = FindDeepestReadyTarget();
  return deepest && deepest->SwitchTarget(force);
}

bool CMessenger::SwitchTarget(bool force) {
  if (!IsReady()) return SwitchToDeepestTarget(force);
  if (IsTarget()) return true;
  const CMessengerWatch watch(this);
  if (subTarget_ && !subTarget_->Resign(force)) return false;
  if (!watch.IsAlive()) return false;
  if (supervisor_ && !supervisor_->TakeSubTarget(this, force)) return false;
  if (watch.IsAlive()) SetTarget(true);
  return watch.IsAlive();
}

bool CMessenger::SwitchTargetByUser(bool force) {
  if (!SwitchTarget(force)) return false;  // also when it is no more
  OnUserTargeted();
  return true;
}

bool CMessenger::TakeSubTarget(CMessenger* child, bool force) {
  if (!IsActive()) return false;
  const CMessengerWatch watch(this);
  const CMessengerWatch childWatch(child);
  if (supervisor_ && !supervisor_->TakeSubTarget(this, force)) return false;
  if (!watch.IsAlive()) return false;
  if (subTarget_ && subTarget_ != child && !subTarget_->Resign(force)) return false;
  if (!watch.IsAlive() || !childWatch.IsAlive()) return false;
  subTarget_ = child;
  SetTarget(false);
  if (watch.IsAlive()) SetOnDuty(true);
  return watch.IsAlive() && childWatch.IsAlive();
}

bool CMessenger::Resign(bool force) {
  if (!IsOnDuty()) return true;
  const CMessengerWatch watch(this);
  if (!AllowResign(force) && !force) return false;
  if (watch.IsAlive() && subTarget_ && !subTarget_->Resign(force)) return false;
  if (watch.IsAlive()) SetOnDuty(false);
  return true;
}

bool CMessenger::PassTargetUp(bool force) {
  if (!IsOnDuty()) return true;
  CMessenger* candidate = nullptr;
  if (supervisor_) {
    candidate = supervisor_->FindReadyAncestor();
    if (!candidate || candidate == this) candidate = supervisor_->FindReadyUpward();
  }
  if (!candidate) candidate = CProcessAccess::GetCurrentMessenger();
  if (candidate) return candidate->SwitchTarget(force);

  // Nobody is left to take the target: the whole chain goes off duty.
  CMessenger* top = this;
  while (top->supervisor_) top = top->supervisor_;
  return top->Resign(force);
}

void CMessenger::SetOnDuty(bool onDuty) {
  const CMessengerWatch watch(this);
  if (!onDuty) SetTarget(false);
  if (!watch.IsAlive() || onDuty == bool(flags_ & kOnDuty)) return;
  flags_ ^= kOnDuty;
  onDuty ? OnDutyBegin() : OnDutyEnd();
}

void CMessenger::SetTarget(bool target) {
  if (target) {
    subTarget_ = nullptr;
    SetOnDuty(true);
    currentTarget = this;
  } else if (currentTarget == this) {
    currentTarget = nullptr;
  }
  if (target == bool(flags_ & kTarget)) return;
  flags_ ^= kTarget;
  target ? TargetGained() : TargetLost();
}

void CMessenger::TargetGained() {
  const CMessengerWatch watch(this);
  const HWND window = GetTargetFocusWindow();
  if (window && window != GetFocus()) SetFocus(window);
  if (watch.IsAlive()) OnTargetGained();
  if (watch.IsAlive()) TargetChanged();
}

void CMessenger::TargetChanged() {
  const CMessengerWatch watch(this);
  OnTargetChanged();
  if (!watch.IsAlive()) return;
  UpdateForTarget();
  if (supervisor_) supervisor_->TargetChanged();
}

// Surroundings

HWND CMessenger::GetFocusWindow() { return GetParentFocusWindow(); }
HWND CMessenger::GetNativeWindow() { return GetParentNativeWindow(); }

HWND CMessenger::GetParentFocusWindow() {
  return supervisor_ ? supervisor_->GetFocusWindow() : nullptr;
}

HWND CMessenger::GetParentNativeWindow() {
  return supervisor_ ? supervisor_->GetNativeWindow() : nullptr;
}

CExecutable* CMessenger::GetExecutable() {
  return supervisor_ ? supervisor_->GetExecutable() : nullptr;
}

void CMessenger::NotifyUpward(void* subject, bool flag) {
  OnNotifyUpward(subject, flag);
  if (supervisor_) supervisor_->NotifyUpward(subject, flag);
}

// Messages. Whoever deletes itself in its handler has dealt with the message.

bool CMessenger::Dispatch(const CMessage& message) { return message.RouteTo(*this); }

bool CMessenger::PassUp(const CMessage& message) {
  return supervisor_ && supervisor_->Dispatch(message);
}

bool CMessenger::PassUpCommand(const CCommandMessage& message) {
  return supervisor_ && supervisor_->DispatchCommand(message);
}

bool CMessenger::DispatchCommand(const CCommandMessage& message) {
  const CMessengerWatch watch(this);
  return HandleCommand(message) || !watch.IsAlive() || PassUpCommand(message);
}

bool CMessenger::PassUpValue(const CValueMessage& message) {
  return supervisor_ && supervisor_->DispatchValue(message);
}

bool CMessenger::DispatchValue(const CValueMessage& message) {
  const CMessengerWatch watch(this);
  return HandleValue(message) || !watch.IsAlive() || PassUpValue(message);
}

bool CMessenger::PassUpKey(const CKeyboardMessage& message) {
  return supervisor_ && supervisor_->DispatchKey(message);
}

bool CMessenger::DispatchKey(const CKeyboardMessage& message) {
  const CMessengerWatch watch(this);
  return HandleKey(message) || !watch.IsAlive() || PassUpKey(message);
}

bool CMessenger::PassUpMenu(const CMenuMessage& message) {
  return supervisor_ && supervisor_->DispatchMenu(message);
}

bool CMessenger::DispatchMenu(const CMenuMessage& message) {
  const CMessengerWatch watch(this);
  return HandleMenu(message) || !watch.IsAlive() || PassUpMenu(message);
}

bool CMessenger::PassUpOther(const CMessage& message) {
  return supervisor_ && supervisor_->DispatchOther(message);
}

bool CMessenger::DispatchOther(const CMessage& message) {
  const CMessengerWatch watch(this);
  return HandleOther(message) || !watch.IsAlive() || PassUpOther(message);
}

}  // namespace Vantor
