#include "engine/image/Feather.h"

#include "engine/image/AlphaFill.h"
#include "engine/image/GaussianBlur.h"

namespace Calvora {
namespace {

void RunBlur(GaussianBlur& blur, TiledImage<MattePixel>& matte) {
  const auto getRow = [&](int y) { return IntRect{0, y, matte.GetWidth(), 1}; };
  blur.Run(
      matte.GetBounds(),
      [&](int y, float* cells) {
        // Cells without a block read as 0.
        std::fill_n(cells, matte.GetWidth(), 0.0f);
        ForEachPatch(matte, getRow(y), [&](const PixelPatch<MattePixel>& patch, int x, int) {
          for (int i = 0; i < patch.width; ++i) cells[x + i] = patch.pixels[i].alpha;
        });
      },
      [&](int y, const float* cells) {
        ForEachPatch(matte, getRow(y), [&](const PixelPatch<MattePixel>& patch, int x, int) {
          CopyCellsToPixels(cells + x, patch.pixels, patch.width);
        });
      });
}

}  // namespace

void FeatherMatte(TiledImage<MattePixel>& matte, const IntRect& /*rect*/, std::uint8_t value,
                  double radius) {
  if (!(radius > 0)) {
    SetAlphaInRect(matte, matte.GetBounds(), value);
    return;
  }
  GaussianBlur blur(matte.GetSize(), static_cast<float>(radius));
  SetAlphaInRect(matte, matte.GetBounds(), 0);
  const int inset = static_cast<int>(radius);  // the blur's kernel limits the radius
  SetAlphaInRect(matte, {inset, inset, matte.GetWidth() - 2 * inset, matte.GetHeight() - 2 * inset},
                 value);
  RunBlur(blur, matte);
}

void BlurMatte(TiledImage<MattePixel>& matte, double radius) {
  if (!(radius > 0)) return;
  GaussianBlur blur(matte.GetSize(), static_cast<float>(radius));
  RunBlur(blur, matte);
}

}  // namespace Calvora
