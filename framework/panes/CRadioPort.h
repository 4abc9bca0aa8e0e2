// A port on the device context that the system lends for drawing one item of a list.
#pragma once

#include "framework/draw/CSystemPort.h"
#include "framework/foundation/Rects.h"
#include "platform/Drawing.h"

namespace Vantor {

class CRadioPort : public CSystemPort {
 public:
  explicit CRadioPort(HDC context) : context_(context) {}

  HDC GetDC() const override { return context_; }
  CRect GetPortRect() const override {
    const CRect bounds = GetBounds();
    return {0, 0, bounds.GetWidth(), bounds.GetHeight()};
  }
  CRect GetBounds() const override {
    RECT box{};
    GetClipBox(context_, &box);
    return ToCRect(box);
  }

 private:
  HDC context_;
};

}  // namespace Vantor
