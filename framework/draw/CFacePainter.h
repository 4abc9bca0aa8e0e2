// Draws a control from its edge inwards: each ring takes one pixel off every side of the area, and
// the last call fills what is left.
#pragma once

#include "framework/draw/CSystemPort.h"

namespace Vantor {

class CFacePainter {
 public:
  CFacePainter(CSystemPort& port, const CRect& area) : port_(port), area_(area) {}

  CFacePainter& Frame(const CBrush* brush) {
    port_.FillFrame(area_, kWidths, *brush);
    return Shrink();
  }

  // The two corners where both brushes meet go to the one drawn last.
  CFacePainter& BevelTopLeftLast(const CBrush* topLeft, const CBrush* bottomRight) {
    port_.FillEdges(area_, kWidths, topLeft, topLeft, bottomRight, bottomRight, true);
    return Shrink();
  }
  CFacePainter& BevelBottomRightLast(const CBrush* topLeft, const CBrush* bottomRight) {
    port_.FillEdges(area_, kWidths, topLeft, topLeft, bottomRight, bottomRight, false);
    return Shrink();
  }

  void Fill(const CBrush* brush) { port_.FillRect(area_, *brush); }

 private:
  static constexpr CRect kWidths{1, 1, 1, 1};

  CFacePainter& Shrink() {
    area_ = {area_.left + 1, area_.top + 1, area_.right - 1, area_.bottom - 1};
    return *this;
  }

  CSystemPort& port_;
  CRect area_;
};

}  // namespace Vantor
