// A window's port that draws into a picture.
#pragma once

#include "framework/draw/CScreenPort.h"
#include "tests/framework/draw/DrawnImage.h"

class ImageWindow : public Vantor::CWindowPort {
 public:
  explicit ImageWindow(DrawnImage& image) : image_(image) {}

  // Just a handle that isn't null; the system knows no such window, so it must not reach real
  // window functions.
  HWND GetWindowHandle() const override { return reinterpret_cast<HWND>(&image_); }
  HDC GetDC() const override { return image_.GetDC(); }
  Vantor::CRect GetPortRect() const override { return image_.GetPortRect(); }
  Vantor::CPoint GetScreenOrigin() const override { return {}; }

 private:
  // Not owned, so the picture must outlive this port.
  DrawnImage& image_;
};
