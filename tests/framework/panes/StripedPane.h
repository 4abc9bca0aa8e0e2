// Panes whose every pixel tells where in them it lies, so that anything drawn in the wrong place or
// not at all shows.
#pragma once

#include "framework/draw/CSystemPort.h"
#include "framework/panes/CScrollPane.h"

namespace Vantor {

template <typename Base>
class Striped : public Base {
 public:
  using Base::Base;

  void Draw(const CDrawRequest& request) override {
    ++draws;
    const CRect box = request.GetBounds();
    drawn = drawn.Union(this->LocalToContext(box));
    CSystemPort* port = this->GetPort();
    // With big coordinates it is the content that moves.
    const CPoint o = this->HasBigCoordinates() ? this->GetContent().GetTopLeft() : CPoint{};
    const auto first = [](std::int32_t x) { return x - ((x % 8) + 8) % 8; };
    for (std::int32_t y = first(box.top - o.y); y + o.y < box.bottom; y += 8) {
      for (std::int32_t x = first(box.left - o.x); x + o.x < box.right; x += 8) {
        const std::uint32_t shade = (x * 5 & 0x3F) | ((y * 3 & 0x3F) << 8);
        port->FillRect({x + o.x, y + o.y, x + o.x + 8, y + o.y + 8}, CBrush(CColor(color ^ shade)));
      }
    }
  }
  void DrawContent(const CDrawRequest& request) override { Draw(request); }

  std::uint32_t color = 0xC08040;
  int draws = 0;
  CRect drawn;  // in the window
};

using StripedPane = Striped<CPane>;
using StripedScrollPane = Striped<CScrollPane>;

}  // namespace Vantor
