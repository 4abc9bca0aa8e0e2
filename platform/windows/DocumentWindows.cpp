// Documents inside a frame window. Their container is an ordinary child window; each document is a
// child of it with a frame of its own, and one of them is active.
#include "platform/Drawing.h"
#include "platform/windows/Activation.h"
#include "platform/windows/WindowClasses.h"
#include "platform/windows/WindowPlace.h"

using namespace Platform;

namespace {

// GW_CHILD yields the topmost child, so the stacking order itself says which document is in front;
// null when the container is empty.
HWND FrontDocument(HWND client) { return GetWindow(client, GW_CHILD); }

// The container remembers it: a document that has just been made is in front, but not active yet.
HWND ActiveDocument(HWND client) {
  // The handle lives in the container's extra window bytes, which RegisterContainerClass reserves.
  const auto active = reinterpret_cast<HWND>(GetWindowLongPtrW(client, 0));
  // The stored handle may name a document that has since been destroyed. IsChild then rejects it
  // and the front document stands in, so null comes back only from an empty container.
  return active && IsChild(client, active) ? active : FrontDocument(client);
}

// Records the new document before any message goes out, so a handler that asks for the active
// document already gets the new one. `before` is the window to be told of its loss; CloseDocument
// passes null because that window no longer exists.
void ActivateDocument(HWND client, HWND document, HWND before) {
  if (!IsChild(client, document)) return;
  SetWindowLongPtrW(client, 0, reinterpret_cast<LONG_PTR>(document));
  if (FrontDocument(client) != document) {
    SetWindowPos(document, HWND_TOP, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
  }
  const auto from = reinterpret_cast<WPARAM>(before);
  const auto to = reinterpret_cast<LPARAM>(document);
  // When a document is activated again, only its frame and the focus are refreshed; WM_MDIACTIVATE
  // is sent for a real change alone, to the old document first.
  if (before && before != document) {
    SendMessageW(before, WM_NCACTIVATE, FALSE, 0);
    SendMessageW(before, WM_MDIACTIVATE, from, to);
  }
  SendMessageW(document, WM_NCACTIVATE, TRUE, 0);
  if (before != document) SendMessageW(document, WM_MDIACTIVATE, from, to);
  if (!IsChild(document, GetFocus())) SetFocus(document);  // what has the keyboard in it keeps it
}

// Runs whenever the container changes size, since a maximized document's place is computed and
// would otherwise stay at the old size.
void FitMaximized(HWND client) {
  for (HWND document = FrontDocument(client); document;
       document = GetWindow(document, GW_HWNDNEXT)) {
    if (!IsZoomed(document)) continue;
    const RECT place = MaximizedPlace(*FindWindowOf(document));
    MoveWindow(document, place.left, place.top, place.right - place.left, place.bottom - place.top,
               TRUE);
  }
}

void CloseDocument(HWND client, HWND document) {
  if (!IsChild(client, document)) return;
  // Must be asked before the window is destroyed: afterwards ActiveDocument falls back to another
  // document and the comparison would fail.
  const bool wasActive = ActiveDocument(client) == document;
  DestroyWindow(document);
  const HWND next = FrontDocument(client);
  if (wasActive && next) ActivateDocument(client, next, nullptr);
}

LRESULT ContainerProcedure(HWND client, UINT message, WPARAM wParam, LPARAM lParam) {
  switch (message) {
    case WM_MDIACTIVATE:
      ActivateDocument(client, reinterpret_cast<HWND>(wParam), ActiveDocument(client));
      return 0;
    case WM_MDIDESTROY:
      CloseDocument(client, reinterpret_cast<HWND>(wParam));
      return 0;
    case WM_MDIGETACTIVE:
      return reinterpret_cast<LRESULT>(ActiveDocument(client));
    case WM_SETFOCUS:
      // The container passes the focus on to its active document and keeps it only while it is
      // empty.
      if (const HWND active = ActiveDocument(client)) SetFocus(active);
      return 0;
    case WM_SIZE:
      FitMaximized(client);
      return 0;
    default:
      return DefWindowProcW(client, message, wParam, lParam);
  }
}

}  // namespace

void Platform::RegisterContainerClass() {
  WNDCLASSW info{};
  info.lpfnWndProc = ContainerProcedure;
  // Room for one handle at offset 0, where ActiveDocument reads and ActivateDocument writes.
  info.cbWndExtra = sizeof(HWND);
  info.hbrBackground = reinterpret_cast<HBRUSH>(INT_PTR{COLOR_APPWORKSPACE + 1});
  info.hCursor = LoadCursorW(nullptr, IDC_ARROW);
  info.lpszClassName = u"MDICLIENT";
  RegisterClassW(&info);
}

LRESULT DefFrameProcW(HWND frame, HWND client, UINT message, WPARAM wParam, LPARAM lParam) {
  if (client && message == WM_SETFOCUS) {
    SetFocus(client);
    return 0;
  }
  if (client && message == WM_SIZE) {
    // The container fills the whole client area of the frame. Its own WM_SIZE then refits
    // maximized documents.
    return MoveWindow(client, 0, 0, LOWORD(static_cast<ULONG_PTR>(lParam)),
                      HIWORD(static_cast<ULONG_PTR>(lParam)), TRUE);
  }
  return DefWindowProcW(frame, message, wParam, lParam);
}

LRESULT DefMDIChildProcW(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  const HWND client = GetParent(window);
  switch (message) {
    case WM_CLOSE:
      // Closing goes through the container, so that CloseDocument can activate the next document.
      return SendMessageW(client, WM_MDIDESTROY, reinterpret_cast<WPARAM>(window), 0);
    case WM_MOUSEACTIVATE:
      SendMessageW(client, WM_MDIACTIVATE, reinterpret_cast<WPARAM>(window), 0);
      break;
    default:
      break;
  }
  return DefWindowProcW(window, message, wParam, lParam);
}

// Ctrl+F4 closes the active document, Ctrl+F6 goes to the one at the back.
BOOL TranslateMDISysAccel(HWND client, MSG* message) {
  if (message->message != WM_KEYDOWN || !(GetKeyState(VK_CONTROL) & 0x8000)) return FALSE;
  const HWND active = client ? ActiveDocument(client) : nullptr;
  if (!active) return FALSE;
  if (message->wParam == VK_F4) {
    // Posted rather than sent, so the document is not closed in the middle of this call.
    PostMessageW(active, WM_SYSCOMMAND, SC_CLOSE, 0);
  } else if (message->wParam == VK_F1 + 5) {
    // Repeated presses visit every document: from the order A, B, C the back one gives C, A, B,
    // then B, C, A, then A again.
    const HWND back = GetWindow(active, GW_HWNDLAST);
    SendMessageW(client, WM_MDIACTIVATE, reinterpret_cast<WPARAM>(back), 0);
  } else {
    return FALSE;
  }
  return TRUE;
}
