/*
 * Passes cursor requests from static calls to the one registered object, and puts the helper text
 * back whenever the arrow is asked for, even without such an object.
 */
#include "engine/tools/PlatformCursors.h"

#include "engine/tools/HelperText.h"

namespace Calvora {

namespace {
PlatformCursors* cursors = nullptr;
}

PlatformCursors::PlatformCursors() { cursors = this; }

PlatformCursors::~PlatformCursors() {
  // A newer object may have taken the place already and must stay registered.
  if (cursors == this) cursors = nullptr;
}

void PlatformCursors::SetCursor(CursorID id) {
  if (cursors) cursors->ShowCursor(id);
  if (id == CursorID::kArrow) HelperText::Get().Restore();
}

std::unique_ptr<PlatformCursors::WaitCursor> PlatformCursors::NewWaitCursor() {
  return cursors ? cursors->MakeWaitCursor() : nullptr;
}

}  // namespace Calvora
