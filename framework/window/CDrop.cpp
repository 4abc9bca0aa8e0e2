#include "framework/window/CDrop.h"

#include "framework/foundation/Clock.h"
#include "platform/Windows.h"

namespace Vantor {
namespace {

CKeyModifiers ToModifiers(DWORD keyState) {
  CKeyModifiers modifiers;
  modifiers.SetControl(keyState & MK_CONTROL);
  modifiers.SetCommand(keyState & MK_CONTROL);
  modifiers.SetAlt(keyState & MK_ALT);
  modifiers.SetShift(keyState & MK_SHIFT);
  return modifiers;
}

}  // namespace

CDrop::CDrop(IDataObject* data, DWORD keyState, const CPoint& screenPoint, DWORD allowed)
    : event_(screenPoint, ToModifiers(keyState), GetTickSeconds()),
      data_(data),
      keyState_(keyState),
      allowed_(allowed) {
  if (data_) data_->AddRef();
}

CDrop::~CDrop() {
  if (data_) data_->Release();
}

// Shift asks for a move, Control for a copy, both for a link.
void CDrop::NegotiateEffect(EDropEffect requested) {
  const bool control = event_.modifiers.HasControl();
  const bool shift = event_.modifiers.HasShift();
  const auto isOpen = [this] { return effect_ == EDropEffect::kNone; };

  effect_ = requested;
  if ((allowed_ & DROPEFFECT_MOVE) && (isOpen() || shift)) effect_ = EDropEffect::kMove;
  if (allowed_ & DROPEFFECT_COPY) {
    if (!control && !isOpen()) return;
    effect_ = EDropEffect::kCopy;
  }
  if ((allowed_ & DROPEFFECT_LINK) && (isOpen() || (control && shift))) {
    effect_ = EDropEffect::kLink;
  }
}

DWORD CDrop::GetDropEffect() const {
  switch (effect_) {
    case EDropEffect::kMove:
      return DROPEFFECT_MOVE;
    case EDropEffect::kCopy:
      return DROPEFFECT_COPY;
    case EDropEffect::kLink:
      return DROPEFFECT_LINK;
    default:
      return DROPEFFECT_NONE;
  }
}

}  // namespace Vantor
