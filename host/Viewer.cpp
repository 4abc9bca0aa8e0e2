/*
 * Shows a photograph in a top-level window, scaled down to fit and centred on a plain background.
 * The window procedure finds its Picture through the window's user data, which the constructor
 * sets before the window is shown and the destructor clears before it is destroyed. Each WM_PAINT
 * works out the place anew, but the scaled bitmap is made again only when its size changes.
 */
#include "host/Viewer.h"

#include <algorithm>

#include "platform/Drawing.h"
#include "platform/Text.h"
#include "platform/Windows.h"

// The photograph as large as the window shows it.
class Viewer::Picture {
 public:
  explicit Picture(const Photograph& photograph) : photograph_(photograph) {}
  ~Picture() { DeleteObject(bitmap_); }
  Picture(const Picture&) = delete;
  Picture& operator=(const Picture&) = delete;

  void Paint(HWND window);

 private:
  RECT GetPlace(const RECT& client) const;
  void Render(int width, int height);

  const Photograph& photograph_;
  HBITMAP bitmap_ = nullptr;
  int width_ = 0;  // of the bitmap
  int height_ = 0;
};

// The largest rectangle of the picture's shape in the middle of the window, but never enlarged.
RECT Viewer::Picture::GetPlace(const RECT& client) const {
  // A photograph of 4000 x 2000 in a client area of 1000 x 800 gives min(1, 0.25, 0.4) = 0.25, so
  // 1000 x 500 with 150 pixels free above and below. An empty client area gives 0, and the sizes
  // below are then raised to 1.
  const double scale = std::min(
      {1.0, double(client.right) / photograph_.width, double(client.bottom) / photograph_.height});
  const int width = std::max(1, static_cast<int>(photograph_.width * scale));
  const int height = std::max(1, static_cast<int>(photograph_.height * scale));
  const int left = (client.right - width) / 2;
  const int top = (client.bottom - height) / 2;
  return {left, top, left + width, top + height};
}

void Viewer::Picture::Render(int width, int height) {
  // The size is the cache's whole key: repainting at the same size uses the bitmap as it is.
  if (bitmap_ && width == width_ && height == height_) return;
  DeleteObject(bitmap_);
  const std::vector<std::uint32_t> pixels = photograph_.MakePreview(width, height);
  bitmap_ = CreateBitmap(width, height, 1, 32, pixels.data());
  width_ = width;
  height_ = height;
}

void Viewer::Picture::Paint(HWND window) {
  PAINTSTRUCT paint;
  const HDC target = BeginPaint(window, &paint);
  RECT client{};
  GetClientRect(window, &client);
  const RECT place = GetPlace(client);
  FillRect(target, &client, GetSysColorBrush(COLOR_APPWORKSPACE));
  Render(place.right - place.left, place.bottom - place.top);
  const HDC source = CreateCompatibleDC(target);
  const HGDIOBJ before = SelectObject(source, bitmap_);
  BitBlt(target, place.left, place.top, width_, height_, source, 0, 0, SRCCOPY);
  // GDI doesn't delete a bitmap that is still selected into a context, and Render must be able to
  // delete this one later.
  SelectObject(source, before);
  DeleteDC(source);
  EndPaint(window, &paint);
}

namespace {

constexpr DWORD kStyle = WS_OVERLAPPEDWINDOW;

HWND OpenWindow(const Photograph& photograph, const std::string& title, WNDPROC procedure) {
  WNDCLASSW windowClass{};
  // A new size moves and scales the whole picture, so all of the client area has to be repainted,
  // not just the uncovered strip.
  windowClass.style = CS_HREDRAW | CS_VREDRAW;
  windowClass.lpfnWndProc = procedure;
  windowClass.hCursor = LoadCursorW(nullptr, IDC_ARROW);
  windowClass.lpszClassName = u"Photograph";
  RegisterClassW(&windowClass);

  RECT area{};
  SystemParametersInfoW(SPI_GETWORKAREA, 0, &area, 0);
  RECT frame{0, 0, photograph.width, photograph.height};
  // Grows the rectangle from the client area to the whole window. Its left and top can become
  // negative, hence the differences below.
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
    auto* picture = reinterpret_cast<Picture*>(GetWindowLongPtrW(window, GWLP_USERDATA));
    switch (message) {
      case WM_PAINT:
        // Messages that arrive while the window is being created come before the user data is set.
        if (!picture) break;
        picture->Paint(window);
        return 0;
      // Claims the background as erased, since Paint fills all of it anyway; erasing here too
      // would flicker.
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
