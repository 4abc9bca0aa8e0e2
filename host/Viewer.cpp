#include "host/Viewer.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>

#include "platform/Drawing.h"
#include "platform/Text.h"
#include "platform/Windows.h"

struct Viewer::Picture {
  explicit Picture(const Photograph& photograph)
      : context(CreateCompatibleDC(nullptr)), width(photograph.width), height(photograph.height) {
    BITMAPINFO info{};
    info.bmiHeader.biSize = sizeof info.bmiHeader;
    info.bmiHeader.biWidth = width;
    info.bmiHeader.biHeight = -height;
    info.bmiHeader.biPlanes = 1;
    info.bmiHeader.biBitCount = 32;
    void* bits = nullptr;
    bitmap = CreateDIBSection(nullptr, &info, DIB_RGB_COLORS, &bits, nullptr, 0);
    if (!bitmap) {
      DeleteDC(context);
      throw std::runtime_error("there is no room to show the picture");
    }
    const std::vector<std::uint32_t> pixels = photograph.MakePreview();
    std::memcpy(bits, pixels.data(), pixels.size() * 4);
    before = SelectObject(context, bitmap);
  }
  ~Picture() {
    SelectObject(context, before);
    DeleteDC(context);
    DeleteObject(bitmap);
  }
  Picture(const Picture&) = delete;
  Picture& operator=(const Picture&) = delete;

  void Paint(HWND window) const;

  HDC context;
  HBITMAP bitmap;
  HGDIOBJ before;
  int width;
  int height;

 private:
  RECT GetPlace(const RECT& client) const;
};

// The largest rectangle of the picture's shape in the middle of the window, but never enlarged.
RECT Viewer::Picture::GetPlace(const RECT& client) const {
  const double scale =
      std::min({1.0, double(client.right) / width, double(client.bottom) / height});
  const int shownWidth = std::max(1, static_cast<int>(width * scale));
  const int shownHeight = std::max(1, static_cast<int>(height * scale));
  const int left = (client.right - shownWidth) / 2;
  const int top = (client.bottom - shownHeight) / 2;
  return {left, top, left + shownWidth, top + shownHeight};
}

void Viewer::Picture::Paint(HWND window) const {
  PAINTSTRUCT paint;
  const HDC target = BeginPaint(window, &paint);
  RECT client{};
  GetClientRect(window, &client);
  const RECT place = GetPlace(client);
  FillRect(target, &client, GetSysColorBrush(COLOR_APPWORKSPACE));
  SetStretchBltMode(target, HALFTONE);
  StretchBlt(target, place.left, place.top, place.right - place.left, place.bottom - place.top,
             context, 0, 0, width, height, SRCCOPY);
  EndPaint(window, &paint);
}

namespace {

constexpr DWORD kStyle = WS_OVERLAPPEDWINDOW;

HWND OpenWindow(const Photograph& photograph, const std::string& title, WNDPROC procedure) {
  WNDCLASSW windowClass{};
  windowClass.style = CS_HREDRAW | CS_VREDRAW;
  windowClass.lpfnWndProc = procedure;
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

Viewer::Viewer(const Photograph& photograph, const std::string& title)
    : picture_(std::make_unique<Picture>(photograph)) {
  const WNDPROC procedure = [](HWND window, UINT message, WPARAM wParam, LPARAM lParam) -> LRESULT {
    const auto* picture = reinterpret_cast<Picture*>(GetWindowLongPtrW(window, GWLP_USERDATA));
    switch (message) {
      case WM_PAINT:
        if (!picture) break;
        picture->Paint(window);
        return 0;
      case WM_ERASEBKGND:
        return 1;
      case WM_CLOSE:  // the host ends when its filter has
        PostQuitMessage(0);
        return 0;
      default:
        break;
    }
    return DefWindowProcW(window, message, wParam, lParam);
  };
  window_ = OpenWindow(photograph, title, procedure);
  SetWindowLongPtrW(window_, GWLP_USERDATA, reinterpret_cast<LONG_PTR>(picture_.get()));
  ShowWindow(window_, SW_SHOWNORMAL);
}

Viewer::~Viewer() {
  SetWindowLongPtrW(window_, GWLP_USERDATA, 0);
  DestroyWindow(window_);
}
