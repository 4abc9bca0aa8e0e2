#include "engine/image/Feather.h"

#include <cmath>
#include <vector>

#include "engine/image/AlphaFill.h"
#include "engine/image/GaussianBlur.h"

namespace Calvora {
namespace {

// Lengths along one side of a rectangle whose soft edges leave a part in the middle that is the
// same everywhere. The cut side has one pixel of it.
struct SoftSide {
  SoftSide(int length, double edge)
      : cut(static_cast<int>(std::min<double>(length, 2 * edge + 1))),
        middle(cut / 2),
        repeated(length - cut + 1) {}

  int cut;
  int middle;    // where the cut side has that pixel
  int repeated;  // how often the whole side has it
};

}  // namespace

void FeatherMatte(TiledImage<MattePixel>& matte, const IntRect& /*rect*/, std::uint8_t value,
                  double radius) {
  if (!(radius > 0)) {
    SetAlphaInRect(matte, matte.GetBounds(), value);
    return;
  }
  // The blur reaches as far as the rectangle is inset, and up to a pixel more.
  const double edge = 2 * std::floor(radius) + 2;
  const SoftSide columns(matte.GetWidth(), edge);
  const SoftSide rows(matte.GetHeight(), edge);
  const IntSize size{columns.cut, rows.cut};
  GaussianBlur blur(size, static_cast<float>(radius));
  const int inset = static_cast<int>(radius);  // the blur's kernel limits the radius
  const IntRect inside =
      IntRect{inset, inset, size.width - 2 * inset, size.height - 2 * inset}.Intersect(
          IntRect::Of(size));
  std::vector<MattePixel> row;
  try {
    row.resize(matte.GetWidth());
  } catch (const std::bad_alloc&) {
    throw bad_alloc_image();
  }
  blur.Run(
      IntRect::Of(size),
      [&](int y, float* cells) {
        std::fill_n(cells, size.width, 0.0f);
        if (y >= inside.y && y < inside.Bottom())
          std::fill_n(cells + inside.x, inside.width, value);
      },
      [&](int y, const float* cells) {
        const int rest = columns.middle + columns.repeated;
        CopyCellsToPixels(cells, row.data(), columns.middle + 1);
        std::fill_n(row.data() + columns.middle, columns.repeated, row[columns.middle]);
        CopyCellsToPixels(cells + columns.middle + 1, row.data() + rest, matte.GetWidth() - rest);
        const int top = y > rows.middle ? y + rows.repeated - 1 : y;
        const int count = y == rows.middle ? rows.repeated : 1;
        ForEachPatch(matte, {0, top, matte.GetWidth(), count},
                     [&](const PixelPatch<MattePixel>& patch, int x, int) {
                       for (int i = 0; i < patch.height; ++i) {
                         std::copy_n(row.data() + x, patch.width, patch.Row(i));
                       }
                     });
      });
}

void BlurMatte(TiledImage<MattePixel>& matte, double radius) {
  if (!(radius > 0)) return;
  GaussianBlur blur(matte.GetSize(), static_cast<float>(radius));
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

}  // namespace Calvora
