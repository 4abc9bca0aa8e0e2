// From the framework's planar pictures to the pixels that the system draws: 32 bits each, blue
// first, premultiplied by their alpha.
//
// Each operation converts as many pixels as both rectangles have in common size, inside their
// pixmaps. Planes have 8-bit samples; pixmaps of another kind are left alone.
#pragma once

#include <cstdint>

#include "framework/draw/CPixmap.h"
#include "framework/draw/CPixmapScaler.h"
#include "framework/foundation/Geometry.h"

namespace Vantor {

class CBasicPixmap;
class CBlendTable;
class CPixelAccess;

// Grey to an 8-bit picture whose colour table runs from white to black.
void CopyInverted(const CBasicPixmap& source, CBasicPixmap& destination, const CRect& sourceRect,
                  const CRect& destinationRect);
// Red, green and blue; the fourth byte stays.
void PlanarToBGRX(const CBasicPixmap& source, CBasicPixmap& destination, const CRect& sourceRect,
                  const CRect& destinationRect);
void GrayAlphaToBGRA(const CBasicPixmap& source, CBasicPixmap& destination, const CRect& sourceRect,
                     const CRect& destinationRect);
void RGBAToBGRA(const CBasicPixmap& source, CBasicPixmap& destination, const CRect& sourceRect,
                const CRect& destinationRect);

// Shapes pixels by a mask, which becomes their alpha.
void PremultiplyByMask(const CBasicPixmap& mask, CBasicPixmap& pixels, const CRect& maskRect,
                       const CRect& pixelsRect);

// Multiplies every byte by `a` / 255.
void ApplyBlendRow(const CPixelAccess& access, const CBlendTable& table, std::uint8_t a);

// Hue, saturation and value become red, green and blue. The hue has six sectors of 43.
void HsvToRgb(std::uint8_t& h, std::uint8_t& s, std::uint8_t& v);

// Runs a whole CPixmapScaler at once; see there for the arguments.
void ScalePixmap(CPixmap& destination, const CPixmap& source, const CRect& destinationRect,
                 const CRect& sourceRect, ESampleType type,
                 const CPlaneRange& destinationPlanes = {}, const CPlaneRange& sourcePlanes = {});

}  // namespace Vantor
