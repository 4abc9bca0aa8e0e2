#include "host/Viewer.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>

#include "platform/Drawing.h"
#include "platform/WideText.h"
#include "platform/Windows.h"

namespace {

constexpr DWORD kStyle = WS_OVERLAPPEDWINDOW;

struct Picture {
  HDC context;
  int width;
  int height;
};

// The largest rectangle of the picture's shape in the middle of the window, but never enlarged.
RECT PlaceOf(const Picture& picture, const RECT& client) {
  const double scale =
      std::min({1.0, double(client.right) / picture.width, double(client.bottom) / picture.height});
  const int width = std::max(1, static_cast<int>(picture.width * scale));
  const int height = std::max(1, static_cast<int>(picture.height * scale));
  const int left = (client.right - width) / 2;
  const int top = (client.bottom - height) / 2;
  return {left, top, left + width, top + height};
}

void Paint(HWND window, const Picture& picture) {
  PAINTSTRUCT paint;
  const HDC context = BeginPaint(window, &paint);
  RECT client{};
  GetClientRect(window, &client);
  const RECT place = PlaceOf(picture, client);
  FillRect(context, &client, GetSysColorBrush(COLOR_APPWORKSPACE));
  SetStretchBltMode(context, HALFTONE);
  StretchBlt(context, place.left, place.top, place.right - place.left, place.bottom - place.top,
             picture.context, 0, 0, picture.width, picture.height, SRCCOPY);
  EndPaint(window, &paint);
}

LRESULT CALLBACK WindowProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  const auto* picture = reinterpret_cast<Picture*>(GetWindowLongPtrW(window, GWLP_USERDATA));
  switch (message) {
    case WM_PAINT:
      if (!picture) break;
      Paint(window, *picture);
      return 0;
    case WM_ERASEBKGND:
      return 1;
    case WM_KEYDOWN:
      if (wParam == VK_ESCAPE) DestroyWindow(window);
      return 0;
    case WM_DESTROY:
      PostQuitMessage(0);
      return 0;
    default:
      break;
  }
  return DefWindowProcW(window, message, wParam, lParam);
}

HBITMAP MakeBitmap(const Photograph& photograph) {
  BITMAPINFO info{};
  info.bmiHeader.biSize = sizeof info.bmiHeader;
  info.bmiHeader.biWidth = photograph.width;
  info.bmiHeader.biHeight = -photograph.height;
  info.bmiHeader.biPlanes = 1;
  info.bmiHeader.biBitCount = 32;
  void* bits = nullptr;
  const HBITMAP bitmap = CreateDIBSection(nullptr, &info, DIB_RGB_COLORS, &bits, nullptr, 0);
  if (!bitmap) throw std::runtime_error("there is no room to show the picture");
  std::memcpy(bits, photograph.pixels.data(), photograph.pixels.size() * 4);
  return bitmap;
}

HWND OpenWindow(const Photograph& photograph, const std::string& title) {
  WNDCLASSW windowClass{};
  windowClass.style = CS_HREDRAW | CS_VREDRAW;
  windowClass.lpfnWndProc = WindowProcedure;
  windowClass.hCursor = LoadCursorW(nullptr, IDC_ARROW);
  windowClass.lpszClassName = u"Photograph";
  RegisterClassW(&windowClass);

  RECT area{};
  SystemParametersInfoW(SPI_GETWORKAREA, 0, &area, 0);
  RECT frame{0, 0, photograph.width, photograph.height};
  AdjustWindowRectEx(&frame, kStyle, FALSE, 0);
  const int width = std::min(frame.right - frame.left, area.right - area.left);
  const int height = std::min(frame.bottom - frame.top, area.bottom - area.top);
  return CreateWindowExW(0, u"Photograph", Platform::ToUtf16(title).c_str(), kStyle,
                         (area.left + area.right - width) / 2,
                         (area.top + area.bottom - height) / 2, width, height, nullptr, nullptr,
                         nullptr, nullptr);
}

}  // namespace

void ShowPhotograph(const Photograph& photograph, const std::string& title) {
  const HBITMAP bitmap = MakeBitmap(photograph);
  Picture picture{CreateCompatibleDC(nullptr), photograph.width, photograph.height};
  const HGDIOBJ before = SelectObject(picture.context, bitmap);

  const HWND window = OpenWindow(photograph, title);
  SetWindowLongPtrW(window, GWLP_USERDATA, reinterpret_cast<LONG_PTR>(&picture));
  ShowWindow(window, SW_SHOWNORMAL);
  MSG message;
  while (GetMessageW(&message, nullptr, 0, 0)) {
    TranslateMessage(&message);
    DispatchMessageW(&message);
  }

  SelectObject(picture.context, before);
  DeleteDC(picture.context);
  DeleteObject(bitmap);
}
