// A small program with overlapping windows, children, a menu and a message box, used by a script.

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <iterator>

#include "platform/Dialogs.h"
#include "platform/Drawing.h"
#include "platform/Menus.h"
#include "platform/Windows.h"
#include "tests/support/ScriptedDesktop.h"

namespace {

// FillWindow, CardProcedure and AddCard make the cards; MakeMenu and TableProcedure make the
// window that the script works on; RunScene ties them to a script.
constexpr UINT kEnlarge = 101;
constexpr UINT kForget = 102;

void FillWindow(HDC context, HWND window, COLORREF color) {
  RECT client{};
  GetClientRect(window, &client);
  const HBRUSH brush = CreateSolidBrush(color);
  FillRect(context, &client, brush);
  DeleteObject(brush);
}

// A coloured card with its title.
LRESULT CALLBACK CardProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  // Cards have no behaviour of their own besides painting; closing one does not end the message
  // loop, as closing the table does.
  if (message != WM_PAINT) return DefWindowProcW(window, message, wParam, lParam);
  PAINTSTRUCT paint;
  const HDC context = BeginPaint(window, &paint);
  // AddCard stores the colour here after the window exists. It creates cards without WS_VISIBLE
  // and shows them afterwards, so the first paint already finds the colour.
  FillWindow(context, window, static_cast<COLORREF>(GetWindowLongPtrW(window, GWLP_USERDATA)));
  char16_t title[64];
  const int length = GetWindowTextW(window, title, 64);
  RECT client{};
  GetClientRect(window, &client);
  SetBkMode(context, TRANSPARENT);
  SelectObject(context, GetStockObject(DEFAULT_GUI_FONT));
  DrawTextW(context, title, length, &client, DT_CENTER | DT_VCENTER | DT_SINGLELINE);
  EndPaint(window, &paint);
  return 0;
}

// A position of UINT(-1) appends each entry. The caller owns the returned menu; destroying it
// takes the submenu along, since that is attached with MF_POPUP.
HMENU MakeMenu() {
  const HMENU arrange = CreatePopupMenu();
  InsertMenuW(arrange, UINT(-1), MF_BYPOSITION, 201, u"&Side by side");
  InsertMenuW(arrange, UINT(-1), MF_BYPOSITION, 202, u"&One behind the other");
  const HMENU menu = CreatePopupMenu();
  InsertMenuW(menu, UINT(-1), MF_BYPOSITION, kEnlarge, u"&Enlarge\tCtrl++");
  InsertMenuW(menu, UINT(-1), MF_BYPOSITION | MF_CHECKED, 103, u"Show &names\tCtrl+Shift+N");
  InsertMenuW(menu, UINT(-1), MF_BYPOSITION | MF_GRAYED, 104, u"&Paste");
  InsertMenuW(menu, UINT(-1), MF_BYPOSITION | MF_SEPARATOR, 0, nullptr);
  InsertMenuW(menu, UINT(-1), MF_BYPOSITION | MF_POPUP, reinterpret_cast<UINT_PTR>(arrange),
              u"&Arrange");
  InsertMenuW(menu, UINT(-1), MF_BYPOSITION, kForget, u"&Forget all...");
  return menu;
}

LRESULT CALLBACK TableProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  switch (message) {
    case WM_RBUTTONDOWN: {
      // The casts to SHORT keep the sign, since client coordinates can be negative, and
      // TrackPopupMenu wants screen coordinates.
      POINT point{static_cast<SHORT>(LOWORD(lParam)), static_cast<SHORT>(HIWORD(lParam))};
      ClientToScreen(window, &point);
      const HMENU menu = MakeMenu();
      TrackPopupMenu(menu, TPM_RIGHTBUTTON, point.x, point.y - 1, 0, window, nullptr);
      DestroyMenu(menu);
      return 0;
    }
    case WM_COMMAND:
      // The box opens for kForget alone, because && stops at the first false operand. Any other
      // entry, such as kEnlarge, ends here without effect. No is the default button, so Enter
      // would keep the cards.
      if (LOWORD(wParam) == kForget &&
          MessageBoxW(window, u"Do you want to forget all cards?\n\nThis can't be undone.",
                      u"Cards", MB_YESNOCANCEL | MB_ICONWARNING | MB_DEFBUTTON2) == IDYES) {
        DestroyWindow(GetWindow(window, GW_CHILD));
      }
      return 0;
    case WM_DESTROY:
      // Makes GetMessageW return 0, which ends the loop in RunScene.
      PostQuitMessage(0);
      return 0;
    default:
      return DefWindowProcW(window, message, wParam, lParam);
  }
}

void Register(LPCWSTR name, WNDPROC procedure, int background) {
  WNDCLASSW windowClass{};
  windowClass.lpfnWndProc = procedure;
  windowClass.hCursor = LoadCursorW(nullptr, IDC_ARROW);
  windowClass.hbrBackground = GetSysColorBrush(background);
  windowClass.lpszClassName = name;
  RegisterClassW(&windowClass);
}

// Turns edges into a size: {20, 20, 160, 100} becomes 140 by 80. With a parent the place counts
// from its client area, without one from the desktop.
HWND AddCard(HWND parent, LPCWSTR title, const RECT& place, COLORREF color) {
  const DWORD style = parent ? WS_CHILD | WS_BORDER : WS_OVERLAPPEDWINDOW;
  const HWND card =
      CreateWindowExW(0, u"Card", title, style, place.left, place.top, place.right - place.left,
                      place.bottom - place.top, parent, nullptr, nullptr, nullptr);
  SetWindowLongPtrW(card, GWLP_USERDATA, static_cast<LONG_PTR>(color));
  ShowWindow(card, SW_SHOWNOACTIVATE);
  return card;
}

// Plays the script against fresh windows and returns the bytes of its three pictures, joined in
// order, so that two runs compare as one string.
std::string RunScene() {
  const std::string pictures[] = {"desktop-menu", "desktop-box", "desktop-end"};
  // The letters are mnemonics: "a" opens Arrange, Escape closes that submenu, "f" picks "Forget
  // all..." and "y" says Yes. Renaming an entry can break the script.
  ScriptedDesktop desktop(
      "window \"Table\"\nclick 60 150 right\nkey Down\nkey a" + DesktopShot(pictures[0]) +
      "key Escape\nkey f" + DesktopShot(pictures[1]) +
      "key y\nwindow \"Behind\"\nclick 20 200\nwait 100" + DesktopShot(pictures[2]));
  Register(u"Card", CardProcedure, COLOR_WINDOW);
  Register(u"Table", TableProcedure, COLOR_BTNFACE);
  AddCard(nullptr, u"Behind", {40, 30, 420, 330}, RGB(214, 226, 240));
  const HWND table = CreateWindowExW(0, u"Table", u"Table", WS_OVERLAPPEDWINDOW | WS_VISIBLE, 150,
                                     90, 440, 330, nullptr, nullptr, nullptr, nullptr);
  AddCard(table, u"One", {20, 20, 160, 100}, RGB(250, 214, 165));
  AddCard(table, u"Two", {120, 60, 260, 140}, RGB(186, 220, 180));
  // The right edge, 480, lies beyond the 440 wide table, so the parent has to clip this card.
  AddCard(table, u"Cut off", {340, 20, 480, 100}, RGB(240, 190, 200));
  MSG message;
  while (GetMessageW(&message, nullptr, 0, 0)) {
    TranslateMessage(&message);
    DispatchMessageW(&message);
  }
  std::string bytes;
  for (const std::string& picture : pictures) {
    std::ifstream file(MakePicturePath(picture), std::ios::binary);
    bytes.append(std::istreambuf_iterator<char>(file), {});
  }
  return bytes;
}

TEST(DesktopScene, LooksTheSameEveryTime) {
  const std::string first = RunScene();
  // Files that can't be read would add no bytes, and two empty strings would be equal; the minimum
  // size rules that out.
  EXPECT_GT(first.size(), 3000u);
  EXPECT_EQ(RunScene(), first);
}

}  // namespace
