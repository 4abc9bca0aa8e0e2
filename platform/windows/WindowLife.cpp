// Making and ending windows, and what each carries with it.
#include <algorithm>
#include <cstring>

#include "platform/DragDrop.h"
#include "platform/Menus.h"
#include "platform/system/Failure.h"
#include "platform/windows/Activation.h"
#include "platform/windows/MessageQueue.h"
#include "platform/windows/Monitors.h"
#include "platform/windows/Painting.h"
#include "platform/windows/WindowClasses.h"
#include "platform/windows/WindowPlace.h"

using namespace Platform;

namespace {

// Where windows go that leave their place to the system.
RECT DefaultPlace() {
  // Counts the windows placed so far, to cascade them in steps of 24 up to 192 and then start
  // over. On a work area of 1600 by 1200 at the origin, the first gets {24, 24, 1224, 924}.
  static int count = 0;
  const RECT area = GetMonitors().front().workArea;
  const int step = 24 * (count++ % 8 + 1);
  const int width = (area.right - area.left) * 3 / 4;
  const int height = (area.bottom - area.top) * 3 / 4;
  return {area.left + step, area.top + step, area.left + step + width, area.top + step + height};
}

void ChoosePlace(CREATESTRUCTW& creation) {
  // Returns before DefaultPlace is called, so windows with a place of their own do not advance the
  // cascade.
  if (creation.x != CW_USEDEFAULT && creation.cx != CW_USEDEFAULT) return;
  const bool isChild = creation.style & WS_CHILD;
  const RECT place = isChild ? RECT{} : DefaultPlace();
  // Place and size are chosen separately, and the default in x or cx also overrides y or cy. A
  // child gets zeros from the empty rectangle.
  if (creation.x == CW_USEDEFAULT) {
    creation.x = place.left;
    creation.y = place.top;
  }
  if (creation.cx == CW_USEDEFAULT) {
    creation.cx = place.right - place.left;
    creation.cy = place.bottom - place.top;
  }
}

Window& Build(WindowClass& windowClass, const CREATESTRUCTW& creation, Window* parent) {
  RootWindow();  // must be the first window of all
  Window& window = AddWindow();
  window.windowClass = &windowClass;
  // End takes this back; until then UnregisterClassW refuses the class.
  ++windowClass.windows;
  window.procedure = windowClass.info.lpfnWndProc;
  // The window starts hidden whatever was asked; CreateWindowExW shows it through ShowWindow once
  // it has come to life.
  window.style = static_cast<DWORD>(creation.style) & ~WS_VISIBLE;
  window.exStyle = creation.dwExStyle;
  window.instance = creation.hInstance;
  window.number = reinterpret_cast<LONG_PTR>(creation.hMenu);
  window.extra.resize(static_cast<std::size_t>(std::max(windowClass.info.cbWndExtra, 0)));
  if (creation.lpszName) window.title = creation.lpszName;

  const bool isChild = window.IsChildStyle();
  window.parent = isChild ? parent : &RootWindow();
  // Only the root has no parent, so `parent->parent` tells a real window from the desktop. An
  // owner is a top-level window: given a button as parent, a popup belongs to the window around
  // that button.
  if (!isChild && parent && parent->parent) window.owner = TopLevelOf(*parent).handle;
  if (parent && parent->parent) window.hiddenCues = parent->hiddenCues;
  // New children go behind their siblings, so controls made earlier stay in front. Top-level
  // windows and MDI children start at the front.
  const bool inFront = !isChild || window.exStyle & WS_EX_MDICHILD;
  PlaceBehind(window, inFront ? HWND_TOP : HWND_BOTTOM);
  return window;
}

// The window decides whether it comes to life. False when it does not.
bool Begin(Window& window, CREATESTRUCTW& creation) {
  SIZE size{std::max(creation.cx, 0), std::max(creation.cy, 0)};
  if (HasSizeLimits(window)) size = WithinLimits(LimitsOf(window), size);
  window.frame = {creation.x, creation.y, creation.x + size.cx, creation.y + size.cy};
  // A provisional client area as large as the frame, for handlers that ask during WM_NCCREATE. The
  // real one is asked for only after that message is accepted.
  window.client = {0, 0, size.cx, size.cy};
  window.normalFrame = window.frame;
  // The handlers should see the size after the limits, not the one asked for.
  creation.cx = size.cx;
  creation.cy = size.cy;

  const HWND handle = window.handle;
  const auto parameter = reinterpret_cast<LPARAM>(&creation);
  // A handler may destroy its own window, so `alive` is checked after each message. This needs the
  // Window object to remain readable after BuryWindow.
  if (!SendMessageW(handle, WM_NCCREATE, 0, parameter) || !window.alive) return false;
  window.client = AskClientArea(window, window.frame, FALSE);
  if (SendMessageW(handle, WM_CREATE, 0, parameter) == -1 || !window.alive) return false;
  if (!window.IsChildStyle()) return true;
  window.sizeTold = true;
  SendMessageW(handle, WM_SIZE, SizeKind(window), PackedClientSize(window));
  SendMessageW(handle, WM_MOVE, 0, PackedClientPlace(window));
  return window.alive;
}

int FirstShowCommand(DWORD style) {
  // With both bits set, minimizing wins.
  if (style & WS_MINIMIZE) return SW_SHOWMINIMIZED;
  return style & WS_MAXIMIZE ? SW_SHOWMAXIMIZED : SW_SHOW;
}

// Parents before children.
void SendDestroy(HWND handle) {
  SendMessageW(handle, WM_DESTROY, 0, 0);
  // Looked up again, as the handler of WM_DESTROY may have ended the window.
  const Window* window = FindWindowOf(handle);
  if (!window) return;
  // Goes by handles and not by Window pointers, because a handler may destroy siblings that are
  // still to come.
  for (HWND child : HandlesOf(window->children)) SendDestroy(child);
}

// Children before parents.
void End(HWND handle) {
  Window* window = FindWindowOf(handle);
  if (!window) return;
  // Makes DestroyWindow return FALSE when a handler calls it for this window during the teardown.
  window->ending = true;
  while (!window->children.empty()) End(window->children.front()->handle);
  SendMessageW(handle, WM_NCDESTROY, 0, 0);
  if (!window->alive) return;
  LetGoOf(*window);
  ActivateAnother(*window);  // it may have been made active while it was ending
  if (!window->alive) return;
  // What hangs on the handle elsewhere, such as queued messages, the drop target and the menu, is
  // let go before the window is buried.
  ForgetMessagesOf(handle);
  RevokeDragDrop(handle);
  if (HMENU menu = GetMenu(handle)) DestroyMenu(menu);
  --window->windowClass->windows;
  BuryWindow(*window);
  AimContexts(*window);
}

// Getter and setter share this for the two indexes that are plain fields; null sends them on to
// the extra bytes and the other indexes.
LONG_PTR* FieldOf(Window& window, int index) {
  return index == GWLP_ID ? &window.number : index == GWLP_USERDATA ? &window.userData : nullptr;
}

// The whole value must fit, not just its first byte. With 12 extra bytes, an 8-byte value fits at
// index 4 but not at 8, where a 4-byte one still does. Negative indexes are the named fields.
bool IsExtraIndex(const Window& window, int index, std::size_t size) {
  return index >= 0 && static_cast<std::size_t>(index) + size <= window.extra.size();
}

void ChangeStyle(Window& window, int index, DWORD style) {
  // Only ShowWindow shows and hides.
  if (index == GWL_STYLE) {
    window.style = (style & ~WS_VISIBLE) | (window.style & WS_VISIBLE);
  } else {
    window.exStyle = style;
  }
  // Sent after the change, so the handler already reads the new style.
  SendMessageW(window.handle, WM_STYLECHANGED, static_cast<WPARAM>(index), 0);
}

}  // namespace

HWND CreateWindowExW(DWORD exStyle, LPCWSTR className, LPCWSTR title, DWORD style, int x, int y,
                     int width, int height, HWND parentHandle, HMENU menu, HINSTANCE instance,
                     void* parameter) {
  WindowClass* windowClass = FindClass(className);
  if (!windowClass) return Fail<HWND>(ERROR_CANNOT_FIND_WND_CLASS);
  Window* parent = parentHandle ? FindWindowOf(parentHandle) : nullptr;
  // WS_POPUP overrides WS_CHILD: with both bits set, the window counts as top-level and needs no
  // parent.
  const bool isChild = (style & (WS_CHILD | WS_POPUP)) == WS_CHILD;
  if ((parentHandle || isChild) && !parent) return Fail<HWND>(ERROR_INVALID_WINDOW_HANDLE);
  // A dying window takes no new children, as End loops until it has none left.
  if (parent && IsEnding(*parent)) return Fail<HWND>(ERROR_INVALID_WINDOW_HANDLE);
  if (!isChild) style |= WS_CLIPSIBLINGS;
  // A window that is neither child nor popup is an overlapped one, which has a title bar even when
  // not asked for.
  if (!(style & (WS_CHILD | WS_POPUP))) style |= WS_CAPTION;

  // The structure lists its fields in reverse, so height comes before width and y before x.
  CREATESTRUCTW creation{parameter,
                         instance,
                         menu,
                         parentHandle,
                         height,
                         width,
                         y,
                         x,
                         static_cast<LONG>(style),
                         title,
                         windowClass->name.c_str(),
                         exStyle};
  ChoosePlace(creation);
  Window& window = Build(*windowClass, creation, parent);
  const HWND handle = window.handle;
  if (!Begin(window, creation)) {
    // A window that refused to begin gets WM_NCDESTROY but no WM_DESTROY from here, as End skips
    // the first pass of DestroyWindow.
    End(handle);
    return nullptr;
  }
  const int command = FirstShowCommand(style);
  // Cleared so that ShowWindow finds a normal window and carries out the change itself; the
  // command was taken from the local `style`.
  window.style &= ~(WS_MINIMIZE | WS_MAXIMIZE);
  if (style & WS_VISIBLE) ShowWindow(handle, command);
  // Showing sends messages, and a handler may have destroyed the window by now.
  return IsWindow(handle) ? handle : nullptr;
}

BOOL DestroyWindow(HWND handle) {
  Window* window = FindWindowOf(handle);
  // The root window, which has no parent, cannot be destroyed, nor can a window whose end has
  // already begun.
  if (!window || !window->parent || window->ending) return FALSE;
  window->ending = true;
  ShowWindow(handle, SW_HIDE);
  ActivateAnother(*window);
  for (HWND other : HandlesOf(RootWindow().children)) {
    const Window* owned = FindWindowOf(other);
    // Owned windows go before their owner. Each handle is looked up anew, since ending one window
    // may have ended others in the list.
    if (owned && owned->owner == handle) DestroyWindow(other);
  }
  // Two passes: WM_DESTROY runs from the top down while the children still exist, then End takes
  // the tree apart from the leaves up.
  SendDestroy(handle);
  End(handle);
  return TRUE;
}

LONG_PTR GetWindowLongPtrW(HWND handle, int index) {
  Window* window = FindWindowOf(handle);
  if (!window) return 0;
  if (const LONG_PTR* field = FieldOf(*window, index)) return *field;
  if (IsExtraIndex(*window, index, sizeof(LONG_PTR))) {
    LONG_PTR value = 0;
    // Copied bytewise, because a program may choose an index that is not aligned for the type.
    std::memcpy(&value, window->extra.data() + index, sizeof(value));
    return value;
  }
  switch (index) {
    case GWL_STYLE:
      return window->style;
    case GWL_EXSTYLE:
      return window->exStyle;
    case GWLP_WNDPROC:
      return reinterpret_cast<LONG_PTR>(window->procedure);
    case GWLP_HINSTANCE:
      return reinterpret_cast<LONG_PTR>(window->instance);
    case GWLP_HWNDPARENT:
      // An owned window reports its owner, any other whatever GetParent gives.
      return reinterpret_cast<LONG_PTR>(window->owner ? window->owner : GetParent(handle));
    default:
      return Fail<LONG_PTR>(ERROR_INVALID_PARAMETER);
  }
}

LONG_PTR SetWindowLongPtrW(HWND handle, int index, LONG_PTR value) {
  // Read before anything is written, as this is the return value. A result of 0 may be the old
  // value as well as a failure.
  const LONG_PTR before = GetWindowLongPtrW(handle, index);
  Window* window = FindWindowOf(handle);
  if (!window) return 0;
  if (LONG_PTR* field = FieldOf(*window, index)) {
    *field = value;
  } else if (IsExtraIndex(*window, index, sizeof(LONG_PTR))) {
    std::memcpy(window->extra.data() + index, &value, sizeof(value));
  } else {
    switch (index) {
      case GWL_STYLE:
      case GWL_EXSTYLE:
        ChangeStyle(*window, index, static_cast<DWORD>(value));
        break;
      case GWLP_WNDPROC:
        window->procedure = reinterpret_cast<WNDPROC>(value);
        break;
      case GWLP_HINSTANCE:
        window->instance = reinterpret_cast<HINSTANCE>(value);
        break;
      case GWLP_HWNDPARENT:
        window->owner = reinterpret_cast<HWND>(value);
        break;
      default:
        return Fail<LONG_PTR>(ERROR_INVALID_PARAMETER);
    }
  }
  return before;
}

LONG GetWindowLongW(HWND handle, int index) {
  const Window* window = FindWindowOf(handle);
  // Extra bytes are read four at a time here, so LONG fields lying side by side stay apart and the
  // last one is within reach. Other indexes go through the wide version, whose value is cut to a
  // LONG.
  if (window && IsExtraIndex(*window, index, sizeof(LONG))) {
    LONG value = 0;
    std::memcpy(&value, window->extra.data() + index, sizeof(value));
    return value;
  }
  return static_cast<LONG>(GetWindowLongPtrW(handle, index));
}

LONG SetWindowLongW(HWND handle, int index, LONG value) {
  Window* window = FindWindowOf(handle);
  if (window && IsExtraIndex(*window, index, sizeof(LONG))) {
    const LONG before = GetWindowLongW(handle, index);
    // Writes just these four bytes; on a 64-bit build the wide version would overwrite the field
    // after them.
    std::memcpy(window->extra.data() + index, &value, sizeof(value));
    return before;
  }
  return static_cast<LONG>(SetWindowLongPtrW(handle, index, value));
}

// Goes by message, so the window's own procedure decides what its text is and whether the change
// succeeds.
BOOL SetWindowTextW(HWND window, LPCWSTR text) {
  return SendMessageW(window, WM_SETTEXT, 0, reinterpret_cast<LPARAM>(text)) != 0;
}

int GetWindowTextW(HWND window, LPWSTR buffer, int capacity) {
  // The buffer is emptied before the message is sent, so a window that leaves WM_GETTEXT
  // unanswered yields an empty string.
  if (!buffer || capacity <= 0) return 0;
  *buffer = 0;
  return static_cast<int>(SendMessageW(window, WM_GETTEXT, static_cast<WPARAM>(capacity),
                                       reinterpret_cast<LPARAM>(buffer)));
}

int GetWindowTextLengthW(HWND window) {
  return static_cast<int>(SendMessageW(window, WM_GETTEXTLENGTH, 0, 0));
}
