/*
 * Scales a colour's brightness by a round trip through YUV that changes only the luma.
 */
#include "engine/image/ColorLuma.h"

#include "engine/image/YuvPixel.h"

namespace Calvora {

Color ScaleColorLuma(Color color, double factor) {
  ImagePixel pixel{color.blue, color.green, color.red, color.alpha};
  YuvPixel<ImagePixel> yuv = PixelToYuv(pixel);
  // Clamped before the cast, which then drops the fraction.
  yuv.y = static_cast<int>(std::clamp(yuv.y * factor, 1.0, 255.0));
  YuvToPixel(yuv, pixel);
  return {pixel.alpha, pixel.red, pixel.green, pixel.blue};
}

}  // namespace Calvora
