/*
 * Maps each pixel of a destination rectangle to a position in the source and writes the nearest
 * source pixel, converted to the destination's type. The work goes patch by patch. If the map
 * neither turns nor shears, ColumnMap works out a patch's source columns once and reuses them for
 * each of its rows; otherwise each pixel is looked up on its own. Whether alpha is forced is
 * settled at compile time, so the pixel loops do not test for it.
 */
#include "engine/image/ScaleImageArea.h"

#include "engine/image/ImageSampler.h"

namespace Calvora {
namespace {

template <bool kForceOpaque, class To, class From>
To MakePixel(const From& source) {
  To result = ConvertPixel<To>(source);
  if constexpr (kForceOpaque) result.alpha = PixelTraits<To>::kFull;
  return result;
}

// The source columns that a run of destination pixels shows, grouped by the block that they lie in.
template <class Source>
class ColumnMap {
 public:
  static constexpr int kTileSize = Source::kTileSize;

  // Positions start at sx and advance by step. There are at most 256.
  ColumnMap(double sx, double step, int count, int sourceWidth) {
    for (int i = 0; i < count; ++i, sx += step) {
      const int column = RoundToPixel(sx, sourceWidth);
      const int tile = column < 0 ? -1 : column / kTileSize;
      // A new group starts where the block changes. From sx 0 with step 4, positions 0 to 63 show
      // columns 0 to 252 of block 0, and position 64 shows column 256, which opens a group for
      // block 1.
      if (groupCount_ == 0 || groups_[groupCount_ - 1].tile != tile)
        groups_[groupCount_++] = {tile, i};
      groups_[groupCount_ - 1].end = i + 1;
      columns_[i] = static_cast<std::uint8_t>(column < 0 ? 0 : column % kTileSize);
    }
  }

  // A reduction skips rows, and with them what the processor would fetch by itself: laterRow, which
  // lies in the source, is fetched for a later call.
  template <bool kForceOpaque, class To>
  void FillRow(const Source& source, int sourceRow, int laterRow, To* destination) const {
    using From = typename Source::Pixel;
    std::array<From, kTileSize> found;
    int i = 0;
    for (int group = 0; group < groupCount_; ++group) {
      const auto [tile, end] = groups_[group];
      if (tile < 0 || sourceRow < 0) {
        for (; i < end; ++i) found[i] = PixelTraits<From>::kFill;
      } else {
        // The patch starts at the block's first column, so columns_ indexes it directly. A cell
        // without a block gives a row of kTileSize fill pixels, which the same index reads.
        const From* row = source.ReadPatch(tile * kTileSize, sourceRow, kTileSize, 1).pixels;
        const From* later = source.ReadPatch(tile * kTileSize, laterRow, kTileSize, 1).pixels;
        for (; i < end; ++i) {
          __builtin_prefetch(later + columns_[i]);
          found[i] = row[columns_[i]];
        }
      }
    }
    // Fill pixels pass through the conversion too, so forced alpha also covers what lies outside
    // the source.
    for (int x = 0; x < i; ++x) destination[x] = MakePixel<kForceOpaque, To>(found[x]);
  }

 private:
  struct Group {
    int tile;  // -1 outside the source
    int end;
  };
  std::array<std::uint8_t, kTileSize> columns_;  // within the block
  std::array<Group, kTileSize> groups_;
  int groupCount_ = 0;
};

template <bool kForceOpaque, class From, class To>
void ScaleArea(const TiledImage<From>& source, TiledImage<To>& destination, const IntRect& rect,
               const Matrix3& map) {
  const IntRect area = rect.Intersect(destination.GetBounds());
  // Then the source column depends on x alone and the source row on y alone.
  const bool isUpright = map[1] == 0 && map[3] == 0;
  ForEachPatch(destination, area, [&](const PixelPatch<To>& patch, int left, int top) {
    // Positions are summed up from the rectangle's edge, so that no block's edge shows.
    const auto rowStart = [&](int y) {
      Point<double> position{map[0] * area.x + map[1] * y + map[2],
                             map[3] * area.x + map[4] * y + map[5]};
      // Repeating the additions gives a patch that starts at 256 the very value that one run from
      // the edge would have there. A product could differ in its last bits and round to another
      // pixel.
      for (int x = area.x; x < left; ++x) position = {position.x + map[0], position.y + map[3]};
      return position;
    };
    if (isUpright) {
      const ColumnMap<TiledImage<From>> columns(rowStart(top).x, map[0], patch.width,
                                                source.GetWidth());
      const auto sourceRow = [&](int y) {
        return RoundToPixel(map[3] * area.x + map[4] * y + map[5], source.GetHeight());
      };
      for (int y = 0; y < patch.height; ++y) {
        // The row fetched ahead is the one shown two rows further down. It may lie outside the
        // source, and row 0 then takes its place.
        columns.template FillRow<kForceOpaque>(source, sourceRow(top + y),
                                               std::max(0, sourceRow(top + y + 2)), patch.Row(y));
      }
      return;
    }
    for (int y = 0; y < patch.height; ++y) {
      Point<double> position = rowStart(top + y);
      To* row = patch.Row(y);
      for (int x = 0; x < patch.width; ++x) {
        row[x] = MakePixel<kForceOpaque, To>(
            source.GetPixel(RoundToPixel(position.x, source.GetWidth()),
                            RoundToPixel(position.y, source.GetHeight())));
        position = {position.x + map[0], position.y + map[3]};
      }
    }
  });
}

}  // namespace

void ScaleImageArea(const ImageVariant& source, ImageVariant& destination, const IntRect& rect,
                    const Matrix3& map, bool forceOpaque) {
  TiledImage<ImagePixel>* target = destination.Get8();
  // Without an 8-bit picture in the destination, nothing is written.
  if (!target) return;
  source.Visit([&](const auto& image) {
    forceOpaque ? ScaleArea<true>(image, *target, rect, map)
                : ScaleArea<false>(image, *target, rect, map);
  });
}

void ScaleMatteArea(const TiledImage<MattePixel>& source, TiledImage<MattePixel>& destination,
                    const IntRect& rect, const Matrix3& map, bool forceOpaque) {
  forceOpaque ? ScaleArea<true>(source, destination, rect, map)
              : ScaleArea<false>(source, destination, rect, map);
}

}  // namespace Calvora
