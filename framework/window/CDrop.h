// One call of a drag over a window: what is dragged, where, and what a drop would do.
//
// A view takes part through FindDropTarget, DragEnter, DragOver, DragLeave and Drop of CView.
#pragma once

#include <cstdint>

#include "framework/foundation/Events.h"
#include "platform/DragDrop.h"

namespace Vantor {

enum class EDropEffect : std::uint32_t { kNone = 0, kMove = 1, kCopy = 2, kLink = 3 };

class CDrop {
 public:
  // The key state and the allowed effects as the system gives them.
  CDrop(IDataObject* data, DWORD keyState, const CPoint& screenPoint, DWORD allowed);
  CDrop(const CDrop&) = delete;
  CDrop& operator=(const CDrop&) = delete;
  virtual ~CDrop();

  const CEventInfo& GetEvent() const { return event_; }  // located on the screen
  IDataObject* GetData() const { return data_; }
  DWORD GetKeyState() const { return keyState_; }
  DWORD GetAllowed() const { return allowed_; }

  EDropEffect GetEffect() const { return effect_; }
  virtual void SetEffect(EDropEffect effect) { effect_ = effect; }

  // What the view prefers, unless the keys ask for something else that the source allows.
  virtual void NegotiateEffect(EDropEffect requested);
  DWORD GetDropEffect() const;  // for the system

 private:
  CEventInfo event_;
  EDropEffect effect_ = EDropEffect::kNone;
  IDataObject* data_;
  DWORD keyState_;
  DWORD allowed_;
};

}  // namespace Vantor
