// Frames around panes and groups, and dividers along their edges, by the layout language's numbers.
#pragma once

#include <cstdint>

#include "framework/draw/CGraphic.h"
#include "framework/foundation/Geometry.h"

namespace Vantor {

enum EFrameKind : std::uint32_t {
  kFrameEmpty = 0,
  kFramePrimaryGroup = 1,
  kFrameSecondaryGroup = 2,
  kFrameSolidDark = 3,
  kFrameSolidGray = 4,
  kFrameSolidLight = 5,
  kFrameActiveBorder = 6,
  kFrameDimBorder = 7,
  kFrameOut3D = 8,
  kFrameIn3D = 9,
  kFrameScrollerWell = 10,
  kFrameEtched = 11,
  kFrameTargetRing = 12,
  kFramePlacard = 13,
  kDividerLeft = 50,
  kDividerTop = 51,
  kDividerRight = 52,
  kDividerBottom = 53,
  kDividerLeftRight = 54,
  kDividerTopBottom = 55
};

class CFrameGraphic : public CGraphic {
 public:
  explicit CFrameGraphic(std::uint32_t kind) : CFrameGraphic({}, kind) {}
  CFrameGraphic(const CRect& outer, std::uint32_t kind) : rect_(outer), kind_(kind) {}

  // The thickness on each side; zero for an unknown kind, which draws nothing.
  static CRect GetFrameInsets(std::uint32_t kind);
  static void OutsetRect(CRect& rect, std::uint32_t kind);
  static CRect GetOuterRect(const CRect& inner, std::uint32_t kind);

  std::uint32_t GetKind() const { return kind_; }
  const CRect& GetRect() const { return rect_; }  // the frame's outer edge
  void SetRect(const CRect& outer) { rect_ = outer; }
  CRect GetInnerRect() const;

  void Draw(CSystemPort& port) const override;

  // Whether a visual style leaves what is behind the frame to be seen: it must be drawn first.
  virtual bool IsTransparent() const;

 private:
  void DrawEtched(CSystemPort& port) const;
  void DrawTargetRing(CSystemPort& port) const;
  void DrawDividers(CSystemPort& port) const;

  CRect rect_;
  std::uint32_t kind_;
};

}  // namespace Vantor
