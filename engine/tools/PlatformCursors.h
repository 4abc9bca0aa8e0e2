// The cursors that the tools ask for. The program makes one object that shows them; without it
// nothing is shown.
#pragma once

#include <cstdint>
#include <memory>

namespace Calvora {

enum class CursorID : std::int32_t {
  kArrow = 1000,  // also puts the tool's own helper text back
  kMoveCross = 1001,
  kSelect = 1002,
  kCopy = 1003,
  kTearOff = 1004,
  kMovePlane = 1005,
  kNode = 1006,  // an arrow beside a node
  kCreatePlane = 1007,
  kMoveSource = 1008,
  kMoveDuplicate = 1009,
  kBrush = 1010,
  kMoveSelection = 1011,
  kCross = 1012,
  kHand = 1013,
  kZoomIn = 1014,
  kZoomOut = 1015,
  kZoomLimit = 1016,
  kResizeHorizontal = 1017,
  kResizeVertical = 1018,
  kResizeDown = 1019,  // from top left to bottom right
  kResizeUp = 1020,
  kTarget = 1021,
  kEyedropper = 1022,
  kImpossible = 1023,
  kRotateFirst = 1024,   // the first of eight, one for each side and corner
  kMeasureFirst = 1032,  // the first of four
};

class PlatformCursors {
 public:
  // Shown, from half a second on, for as long as it exists.
  class WaitCursor {
   public:
    virtual ~WaitCursor() = default;
  };

  static void SetCursor(CursorID id);
  static std::unique_ptr<WaitCursor> NewWaitCursor();  // may be null

  PlatformCursors(const PlatformCursors&) = delete;
  PlatformCursors& operator=(const PlatformCursors&) = delete;

 protected:
  PlatformCursors();
  virtual ~PlatformCursors();

  virtual void ShowCursor(CursorID id) = 0;  // unknown ones change nothing
  virtual std::unique_ptr<WaitCursor> MakeWaitCursor() = 0;
};

}  // namespace Calvora
