// What pens and brushes have in common: a colour, an 8 x 8 pattern or a picture, and how it mixes
// with the pixels below.
#pragma once

#include <memory>
#include <type_traits>

#include "framework/draw/CBitmap.h"
#include "framework/foundation/CColor.h"
#include "platform/Types.h"

namespace Vantor {

// Transfer modes 0 to 7 as the system's mix modes; any other mode copies, like 0.
int TransferModeToROP2(std::int32_t mode);

struct DrawPaint {
  DrawPaint() = default;
  DrawPaint(const CColor& color, std::int32_t mode) : foreground(color), mode(mode) {}
  DrawPaint(const CPattern& pattern, std::int32_t mode) : pattern(pattern), mode(mode) {}
  DrawPaint(const CBitmap& image, std::int32_t mode) : image(image), mode(mode) {}

  CColor foreground{0, 0, 0};
  CColor background{255, 255, 255};  // of a pattern's clear bits
  CPattern pattern;
  CBitmap image;  // replaces the pattern when there is one
  std::int32_t mode = 0;

  bool IsPatterned() const { return !image.GetHandle() && !pattern.IsSolid(); }
  bool IsPlain() const { return !image.GetHandle() && pattern.IsSolid(); }
};

struct ObjectDeleter {
  void operator()(void* object) const;
};
template <typename Handle>
using OwnedObject = std::unique_ptr<std::remove_pointer_t<Handle>, ObjectDeleter>;

// The system's objects of a paint. Where a patterned one can't be had, it is a plain one.
OwnedObject<HBRUSH> MakeBrush(const DrawPaint& paint);
OwnedObject<HPEN> MakeGeometricPen(const DrawPaint& paint, std::int32_t width);

// Prepares a context for painting with it: colours, mix mode and opaque background.
void SelectPaint(HDC context, const DrawPaint& paint);
void SelectPaintColors(HDC context, const DrawPaint& paint);

}  // namespace Vantor
