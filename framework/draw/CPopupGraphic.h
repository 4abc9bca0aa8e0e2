// The small bevelled button with an arrow that says: this opens something.
#pragma once

#include <cstdint>

#include "framework/draw/CGraphic.h"
#include "framework/draw/CIcon.h"
#include "framework/foundation/Geometry.h"

namespace Vantor {

class CPopupGraphic : public CGraphic {
 public:
  enum Direction : std::uint32_t { kDown = 0, kUp = 1, kRight = 2, kLeft = 3 };

  // Looks normal, pressed, or from EIconState::kInactive on dimmed.
  CPopupGraphic(const CRect& rect, std::uint32_t direction, EIconState look)
      : rect_(rect), direction_(direction), look_(look) {}

  void Draw(CSystemPort& port) const override;

 private:
  CRect rect_;
  std::uint32_t direction_;
  EIconState look_;
};

}  // namespace Vantor
