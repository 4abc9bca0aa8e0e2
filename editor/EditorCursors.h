// Shows the cursors that the engine's tools ask for, for as long as it exists.
#pragma once

#include "engine/tools/PlatformCursors.h"

namespace Project {

class EditorCursors final : public Calvora::PlatformCursors {
 protected:
  void ShowCursor(Calvora::CursorID id) override;
  std::unique_ptr<WaitCursor> MakeWaitCursor() override;
};

}  // namespace Project
