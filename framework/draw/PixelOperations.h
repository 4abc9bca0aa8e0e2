// Elementary operations on the pixels of any pixmap.
//
// Rectangles are clipped to their pixmaps. Samples have 8, 16 or 32 bits; pixmaps of other depths
// stay as they are. `values` holds one sample of the pixmap's width for each plane of the range.
#pragma once

#include "framework/draw/CPixelAccess.h"
#include "framework/draw/CPixmap.h"

namespace Vantor {

// Copies plane after plane, sample by sample. Of rectangles that differ in size the common part
// from the top left corner is copied; nothing between pixmaps of different depths.
void CopyPixels(CPixmap& destination, const CPixmap& source, const CRect& destinationRect,
                const CRect& sourceRect, std::int32_t destinationFirstPlane = 0,
                std::int32_t destinationPlaneCount = -1, std::int32_t sourceFirstPlane = 0,
                std::int32_t sourcePlaneCount = -1);

void FillPixels(CPixmap& pixmap, const CRect& rect, const void* values, std::int32_t firstPlane = 0,
                std::int32_t planeCount = -1);

// Every sample becomes its bitwise complement.
void InvertPixels(CPixmap& pixmap, const CRect& rect, std::int32_t firstPlane = 0,
                  std::int32_t planeCount = -1);

// These write the part of `outer`, which the access covers, around `inner`, which lies inside it:
// with one value for each plane, or with the nearest pixel of `inner`.
void FillMargin(const CPixelAccess& access, const CRect& outer, const CRect& inner,
                const void* values);
void ExtendMargin(const CPixelAccess& access, const CRect& outer, const CRect& inner);

}  // namespace Vantor
