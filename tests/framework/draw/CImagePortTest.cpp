/*
 * Checks that ports turn their own coordinates into the right pixels and screen positions. An
 * image port is attached to a pixmap, detached and attached again, and the pixmap's memory is read
 * directly to see where paint arrived. Grey images are checked through the palette GDI applies to
 * their indexes. A port on a real popup window is then asked to convert points both ways, with an
 * origin that is not zero.
 */
#include <gtest/gtest.h>

#include "framework/draw/CDisplayPixmap.h"
#include "framework/draw/CImagePort.h"
#include "framework/draw/CScreenPort.h"
#include "framework/foundation/CService.h"
#include "platform/Drawing.h"
#include "platform/Windows.h"
#include "tests/support/ScriptedDesktop.h"

using namespace Vantor;

namespace {

TEST(CImagePort, DrawsInTheCoordinatesOfItsPixmap) {
  CImagePort port(EPalette::kNone, 32);
  EXPECT_EQ(port.GetBounds(), CRect());
  port.FillRect({0, 0, 1, 1}, CBrush());  // nowhere

  CDisplayPixmap pixmap(port, 100, 100);
  // Gives the pixmap's top left corner the coordinates 100, 50. The port's bounds follow, while
  // its port rectangle still starts at 0, 0.
  port.ChangePixmap({100, 50, 200, 150});
  EXPECT_EQ(port.GetBounds(), (CRect{100, 50, 200, 150}));
  EXPECT_EQ(port.GetPortRect(), (CRect{0, 0, 100, 100}));
  port.FillRect({100, 50, 101, 51}, CBrush(CColor(0x123456)));
  const auto* pixels = reinterpret_cast<const std::uint32_t*>(pixmap.GetBaseAddress());
  // The pixel painted at 100, 50 is the first in memory. The mask drops the top byte, which is no
  // part of the colour.
  EXPECT_EQ(pixels[0] & 0xFFFFFF, 0x123456u);

  port.SetPixmap(nullptr);
  // Without a pixmap even a fill this large must not reach the old one.
  port.FillRect({-500, -500, 500, 500}, CBrush(CColor(0xFFFFFF)));
  EXPECT_EQ(pixels[0] & 0xFFFFFF, 0x123456u);
  // The pixmap is declared after the port and so is destroyed first, while it is attached again.
  port.SetPixmap(&pixmap);
  CService::DestroyAll();
}

TEST(CImagePort, GreyPalettesRunFromWhiteToBlack) {
  CImage image(EPalette::kGray, 8, 3, 1);
  std::uint8_t* indexes = image.GetPixmap()->GetBaseAddress();
  indexes[0] = 0;
  indexes[1] = 128;
  indexes[2] = 255;
  EXPECT_EQ(GetPixel(image.GetDC(), 0, 0), 0xFFFFFFu);
  // Index i shows as 255 - i, so 128 becomes 127, which is 7F.
  EXPECT_EQ(GetPixel(image.GetDC(), 1, 0), 0x7F7F7Fu);
  EXPECT_EQ(GetPixel(image.GetDC(), 2, 0), 0x000000u);
}

// Holds the window's device context from construction to destruction, so it has to go before the
// window does.
class WindowPort : public CWindowPort {
 public:
  explicit WindowPort(HWND window) : window_(window), context_(::GetDC(window)) {}
  ~WindowPort() override { ReleaseDC(window_, context_); }
  HDC GetDC() const override { return context_; }
  HWND GetWindowHandle() const override { return window_; }

 private:
  HWND window_;
  HDC context_;
};

TEST(CWindowPort, KnowsItsPlaceOnTheScreen) {
  const ScriptedDesktop desktop("");
  WNDCLASSW description{};
  description.lpfnWndProc = DefWindowProcW;
  description.lpszClassName = u"PortTest";
  RegisterClassW(&description);
  // A popup without a border has no frame, so its client area is the whole 100 by 50 at 30, 40.
  const HWND window = CreateWindowExW(0, u"PortTest", u"", WS_POPUP | WS_VISIBLE, 30, 40, 100, 50,
                                      nullptr, nullptr, nullptr, nullptr);
  {
    WindowPort port(window);
    // The window's top left corner is now called 5, 6 by the port; local points are shifted by
    // that, screen positions are not.
    port.SetOrigin({5, 6});
    EXPECT_EQ(port.GetBounds(), (CRect{5, 6, 105, 56}));
    EXPECT_EQ(port.GetScreenBounds(), (CRect{30, 40, 130, 90}));
    EXPECT_EQ(port.LocalToScreen({5, 6}), (CPoint{30, 40}));
    EXPECT_EQ(port.ScreenToLocal({30, 40}), (CPoint{5, 6}));
    CPoint device{1, 1};
    // Client coordinates ignore the origin: 1, 1 is simply added to the window's place at 30, 40.
    port.ClientToScreen(device);
    EXPECT_EQ(device, (CPoint{31, 41}));
    CRect area = port.GetScreenBounds();
    port.ScreenToClient(area);
    EXPECT_EQ(area, (CRect{0, 0, 100, 50}));
    EXPECT_EQ(port.GetWindowRegion().GetBounds(), (CRect{0, 0, 100, 50}));
  }
  DestroyWindow(window);
  // Windows refuses to unregister a class that still has a window, hence the order.
  UnregisterClassW(u"PortTest", nullptr);
}

}  // namespace
