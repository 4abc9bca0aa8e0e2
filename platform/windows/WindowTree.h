// What a window handle stands for, and the tree of windows. Inside the platform only.
//
// Handles are never used twice, so that an old one is known to be dead. A Window stays in memory
// while any message is being handled: code that sends messages may go on with its pointer and ask
// afterwards whether the window is still `alive`.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/Raster.h"
#include "platform/Rects.h"
#include "platform/Windows.h"

class IDropTarget;

namespace Platform {

struct WindowClass {
  std::u16string name;
  WNDCLASSW info{};
  ATOM atom = 0;
  int windows = 0;
};

struct Window {
  Window() = default;
  Window(const Window&) = delete;
  Window& operator=(const Window&) = delete;
  ~Window();

  HWND handle = nullptr;
  bool alive = true;
  WindowClass* windowClass = nullptr;
  WNDPROC procedure = nullptr;
  DWORD style = 0;
  DWORD exStyle = 0;
  HINSTANCE instance = nullptr;
  LONG_PTR number = 0;  // GWLP_ID
  LONG_PTR userData = 0;
  std::vector<std::byte> extra;
  std::u16string title;

  Window* parent = nullptr;  // the root's is null
  HWND owner = nullptr;
  std::vector<Window*> children;  // front to back

  RECT frame{};                 // in the parent's client coordinates
  RECT client{};                // inside the frame, from its corner
  std::optional<Region> shape;  // from the frame's corner; none: all of it
  RECT normalFrame{};           // while minimized or maximized: the one to return to
  bool sizeTold = false;        // WM_SIZE and WM_MOVE have been sent once
  bool ending = false;          // DestroyWindow is at work
  bool drawnActive = false;
  bool maximizedBefore = false;  // a minimized one: restoring maximizes it
  bool hiddenWithOwner = false;
  WORD hiddenCues = UISF_HIDEFOCUS | UISF_HIDEACCEL;
  HICON icons[2]{};

  HDC context = nullptr;       // of the client area
  HDC frameContext = nullptr;  // of the whole window
  int contextHolders = 0;
  Region update;  // client coordinates
  bool eraseUpdate = false;
  bool painting = false;
  Region paintClip;  // while painting

  Raster surface;  // a top-level window's; children draw on it too

  IDropTarget* dropTarget = nullptr;
  bool acceptsFiles = false;

  bool IsTopLevel() const;
  bool IsChildStyle() const { return (style & (WS_CHILD | WS_POPUP)) == WS_CHILD; }
  int Width() const { return frame.right - frame.left; }
  int Height() const { return frame.bottom - frame.top; }
};

Window* FindWindowOf(HWND handle);  // null when it is dead; sets the last error
Window& RootWindow();
Window& AddWindow();              // under no parent yet
void BuryWindow(Window& window);  // out of the tree; the handle is dead from now on
void FreeBuriedWindows();         // only while no message is being handled
std::vector<HWND> HandlesOf(const std::vector<Window*>& windows);

Window& TopLevelOf(Window& window);
bool IsShown(const Window& window);   // with all its ancestors
bool IsUsable(const Window& window);  // enabled with all its ancestors
bool IsEnding(const Window& window);  // or one of its ancestors is; it takes no new children
bool Contains(const Window& ancestor, const Window& window);  // or the same
bool IsOwnedBy(const Window& window, HWND owner);             // directly or not
POINT ScreenCorner(const Window& window);                     // of the frame
POINT ClientCorner(const Window& window);                     // on the screen
RECT ScreenFrame(const Window& window);
Region OutlineOf(const Window& window);  // the frame in its shape, in the parent's coordinates

// Order among siblings. Owned windows stay in front of their owners, and topmost ones in front of
// all others.
void RaiseWindow(Window& window);
void PlaceBehind(Window& window, HWND after);  // HWND_TOP, HWND_BOTTOM or a sibling

}  // namespace Platform
