// A frame as the border of a pane, such as the ring around the one that has the keyboard.
#pragma once

#include <cstdint>

#include "framework/draw/CBorder.h"
#include "framework/draw/CFrameGraphic.h"

namespace Vantor {

class CFrameBorder : public CBorder {
 public:
  explicit CFrameBorder(std::uint32_t kind) : kind_(kind) {}

  std::uint32_t GetKind() const { return kind_; }

  CRegion GetOuterRegion(const CRect& inner) const override;
  CRegion GetInnerRegion(const CRect& inner) const override { return inner; }
  CRegion GetFrameRegion(const CRect& inner) const override;
  void Draw(const CDrawRequest& request, const CRect& inner) override;

 private:
  std::uint32_t kind_;
};

}  // namespace Vantor
