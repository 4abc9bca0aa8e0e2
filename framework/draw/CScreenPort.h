// Ports on the screen: positions in them are positions on the screen too.
#pragma once

#include "framework/draw/CSystemPort.h"

namespace Vantor {

class CScreenPort : public CSystemPort {
 public:
  virtual CPoint GetScreenOrigin() const = 0;  // of device point (0, 0)
  CRect GetScreenBounds() const;
  CPoint GetLocalToScreenOffset() const { return GetOrigin() - GetScreenOrigin(); }

  CPoint LocalToScreen(const CPoint& p) const { return p - GetLocalToScreenOffset(); }
  CPoint ScreenToLocal(const CPoint& p) const { return p + GetLocalToScreenOffset(); }

  // Between device and screen coordinates, in place.
  void ClientToScreen(CPoint& p) const { p = p + GetScreenOrigin(); }
  void ScreenToClient(CPoint& p) const { p = p - GetScreenOrigin(); }
  void ScreenToClient(CRect& rect) const;
};

// The client area of a window.
class CWindowPort : public CScreenPort {
 public:
  virtual HWND GetWindowHandle() const = 0;

  CRect GetPortRect() const override;  // all zero without a window
  CPoint GetScreenOrigin() const override;

  // What of the client area the window's own shape leaves, in client coordinates.
  CRegion GetWindowRegion() const;
};

}  // namespace Vantor
