// The virtual base of every framework object that takes messages and can hold the keyboard.
//
// One messenger of the process is the target: keys and commands go to it first. The target and the
// supervisors above it are on duty; each of those knows the next one down as its sub-target. A
// message that a messenger does not handle climbs to its supervisor, up to the process.
//
// Wherever `force` is passed, true overrules a messenger that refuses to give up the target.
#pragma once

#include <cstdint>

#include "framework/foundation/Identifiers.h"
#include "platform/Types.h"

namespace Vantor {

class CCommandMessage;
class CExecutable;
class CKeyboardMessage;
class CMenuMessage;
class CMessage;
class CValueMessage;

class CMessenger {
 public:
  CMessenger() = default;
  CMessenger(const CMessenger&) = delete;
  CMessenger& operator=(const CMessenger&) = delete;
  virtual ~CMessenger();

  // The current target, else the process's messenger, else null.
  static CMessenger* GetTarget();
  static bool CanSwitchTarget(bool force);

  virtual void SetID(CObjID id) { id_ = id; }
  virtual CObjID GetID() const { return id_; }
  virtual CMessenger* FindByID(CObjID id);
  virtual CMessenger* FindChildByID(CObjID) { return nullptr; }

  // The owner sets the supervisor, and takes this one out of the old supervisor's sub-target first.
  CMessenger* GetSupervisor() const { return supervisor_; }
  void SetSupervisor(CMessenger* supervisor) { supervisor_ = supervisor; }
  CMessenger* GetSubTarget() const { return subTarget_; }
  void RemoveSubTarget(CMessenger* child);

  // Ready, and so able to be the target: active and enabled.
  // IsActive, SetActive and SetEnabled are no virtual operations: views have their own by these
  // names, which mean another thing.
  bool IsActive() const { return flags_ & kActive; }
  virtual bool IsReady() const { return (flags_ & kReady) == kReady; }
  virtual bool IsOnDuty() const { return flags_ & kOnDuty; }
  virtual bool IsTarget() const { return flags_ & kTarget; }
  void SetActive(bool active);
  void SetEnabled(bool enabled);

  // Moving the target. Each answers whether the target is where it was asked to be.
  virtual CMessenger* FindDeepestReadyTarget();
  virtual CMessenger* FindReadyTarget() { return IsReady() ? this : nullptr; }
  virtual CMessenger* FindReadyUpward();
  virtual CMessenger* FindReadyAncestor();
  virtual bool SwitchToDeepestTarget(bool force);
  virtual bool SwitchTarget(bool force);  // to this messenger, or the deepest ready one under it
  virtual bool PassTargetUp(bool force);
  virtual bool ResignIfTarget(bool force) { return !IsTarget() || PassTargetUp(force); }
  virtual bool AllowResign(bool) { return true; }
  virtual void TargetGained();
  virtual void TargetLost() { OnTargetLost(); }
  virtual void OnUserTargeted() {}
  virtual bool SwitchTargetByUser(bool force);

  // Surroundings. Each asks the supervisor; null at the top.
  virtual HWND GetFocusWindow();
  virtual HWND GetTargetFocusWindow() { return GetFocusWindow(); }
  virtual HWND GetNativeWindow();
  virtual HWND GetParentFocusWindow();
  virtual HWND GetParentNativeWindow();
  virtual CExecutable* GetExecutable();
  virtual void NotifyUpward(void* subject, bool flag);

  // Messages. PassUp starts at the supervisor, Dispatch here; Handle is what a class overrides and
  // answers whether the message has been dealt with. All answer false when nobody did.
  virtual bool PassUp(const CMessage& message);
  virtual bool Dispatch(const CMessage& message);  // by the message's class, to one of the below

  virtual bool PassUpCommand(const CCommandMessage& message);
  virtual bool DispatchCommand(const CCommandMessage& message);
  virtual bool HandleCommand(const CCommandMessage&) { return false; }
  virtual bool PassUpValue(const CValueMessage& message);
  virtual bool DispatchValue(const CValueMessage& message);
  virtual bool HandleValue(const CValueMessage&) { return false; }
  virtual bool PassUpKey(const CKeyboardMessage& message);
  virtual bool DispatchKey(const CKeyboardMessage& message);
  virtual bool HandleKey(const CKeyboardMessage&) { return false; }
  virtual bool PassUpMenu(const CMenuMessage& message);
  virtual bool DispatchMenu(const CMenuMessage& message);
  virtual bool HandleMenu(const CMenuMessage&) { return false; }
  virtual bool PassUpOther(const CMessage& message);
  virtual bool DispatchOther(const CMessage& message);
  virtual bool HandleOther(const CMessage&) { return false; }

  // The steps of a switch, asked of one messenger by another.
  virtual void SetOnDuty(bool onDuty);
  virtual void SetTarget(bool target);
  virtual bool Resign(bool force);
  virtual bool TakeSubTarget(CMessenger* child, bool force);
  virtual void TargetChanged();  // here and in every supervisor

 protected:
  virtual void OnActivated(bool) {}
  virtual void OnDeactivated() {}
  virtual void OnReady() {}
  virtual void OnUnready() {}
  virtual void OnDutyBegin() {}
  virtual void OnDutyEnd() {}
  virtual void OnTargetGained() {}
  virtual void OnTargetLost() {}
  virtual void UpdateForTarget() {}
  virtual void OnTargetChanged() {}
  virtual void OnNotifyUpward(void*, bool) {}

 private:
  static constexpr std::uint32_t kActive = 1;
  static constexpr std::uint32_t kEnabled = 2;
  static constexpr std::uint32_t kReady = kActive | kEnabled;
  static constexpr std::uint32_t kOnDuty = 4;
  static constexpr std::uint32_t kTarget = 8;

  CMessenger* supervisor_ = nullptr;
  CMessenger* subTarget_ = nullptr;  // the next one down towards the target
  CObjID id_;
  std::uint32_t flags_ = 0;
};

// Tells after a call that may delete a messenger, such as a view, whether it did.
class CMessengerWatch {
 public:
  explicit CMessengerWatch(const CMessenger* messenger);
  CMessengerWatch(const CMessengerWatch&) = delete;
  CMessengerWatch& operator=(const CMessengerWatch&) = delete;
  ~CMessengerWatch();

  bool IsAlive() const { return messenger_; }
  static void MessengerGone(const CMessenger* messenger);

 private:
  const CMessenger* messenger_;
  CMessengerWatch* outer_;
};

}  // namespace Vantor
