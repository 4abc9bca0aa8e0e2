/*
 * Converts between client and screen coordinates by adding or subtracting the screen origin, which
 * a window port asks the system for on each call.
 */
#include "framework/draw/CScreenPort.h"

#include "framework/foundation/Rects.h"
#include "platform/Drawing.h"
#include "platform/Windows.h"

namespace Vantor {

CRect CScreenPort::GetScreenBounds() const {
  CRect bounds = GetPortRect();
  const CPoint origin = GetScreenOrigin();
  bounds.Offset(origin.x, origin.y);
  return bounds;
}

void CScreenPort::ScreenToClient(CRect& rect) const {
  const CPoint origin = GetScreenOrigin();
  rect.Offset(-origin.x, -origin.y);
}

CRect CWindowPort::GetPortRect() const {
  RECT client{};
  if (!GetClientRect(GetWindowHandle(), &client)) return {};
  return ToCRect(client);
}

CPoint CWindowPort::GetScreenOrigin() const {
  POINT corner{};
  ::ClientToScreen(GetWindowHandle(), &corner);
  return {corner.x, corner.y};
}

CRegion CWindowPort::GetWindowRegion() const {
  const HWND window = GetWindowHandle();
  const CRegion client(GetPortRect());
  CRegion region;
  RECT frame{};
  // ERROR is also the answer for a window without a shape of its own.
  if (GetWindowRgn(window, region.GetHandle()) == ERROR || !GetWindowRect(window, &frame)) {
    return client;
  }
  // The shape is measured from the window's outer corner. With that corner at (100, 100) and the
  // client area at (108, 130), the shape moves by (-8, -30).
  POINT corner{frame.left, frame.top};
  ::ScreenToClient(window, &corner);
  region.Offset(corner.x, corner.y);
  region.Intersect(client, region);
  return region;
}

}  // namespace Vantor
