/*
 * Scales a picture into a low buffer, band after band, and hands each band to the caller's
 * function. Draw first works out which picture column each view column shows and splits these into
 * runs within one tile. FillRow then goes through a row run by run, converting neighbouring pixels
 * at once and picking others singly. The buffer and the column list are kept for the next call.
 */
#include "engine/tools/ViewPicture.h"

#include <algorithm>
#include <cstring>

#include "processor/Vectorized.h"

namespace Calvora {

namespace {

constexpr int kBandRows = 64;  // so that a band is shown while it is in the processor's cache
constexpr int kTileSize = TiledImage<ImagePixel>::kTileSize;

// The picture's pixel at a position of the view, the outermost one beyond the picture.
int GetNearestPixel(int position, int origin, double step, int size) {
  // The size must be at least 1, or the clamp's bounds would cross. Position 7, origin 2 and step
  // 0.5 give 2.5 + 0.5, so pixel 3.
  return static_cast<int>(std::clamp((position - origin) * step + 0.5, 0.0, size - 1.0));
}

struct ConvertChannels {
  VECTORIZED void Run(const std::uint16_t* from, std::uint8_t* to, int count) {
    for (int i = 0; i < count; ++i) to[i] = ConvertChannel<ImagePixel, ImagePixel16>(from[i]);
  }
};

void ConvertRow(const ImagePixel* from, ImagePixel* to, int count) {
  std::memcpy(to, from, sizeof(ImagePixel) * count);
}

void ConvertRow(const ImagePixel16* from, ImagePixel* to, int count) {
  // Takes the row as plain channels, four to a pixel, so blue has to be the first one in both
  // formats.
  Processor::Run<ConvertChannels>(&from->blue, &to->blue, count * 4);
}

// Columns of the view that show one block of the picture.
struct Run {
  int begin;
  int end;
  bool isPlain;  // they show one column after the other
};

std::vector<Run> FindRuns(const std::vector<int>& columns) {
  std::vector<Run> runs;
  for (int i = 0; i < static_cast<int>(columns.size()); ++i) {
    if (i == 0 || columns[i] / kTileSize != columns[i - 1] / kTileSize)
      runs.push_back({i, i, true});
    Run& run = runs.back();
    run.end = i + 1;
    // Columns 5, 6, 7 are plain; 5, 5, 6 are not, as the second is no step further.
    run.isPlain = run.isPlain && columns[i] - columns[run.begin] == i - run.begin;
  }
  return runs;
}

template <class T>
void FillRow(const TiledImage<T>& picture, int row, int laterRow, const std::vector<int>& columns,
             const std::vector<Run>& runs, ImagePixel* to) {
  for (const auto& [begin, end, isPlain] : runs) {
    const int first = columns[begin];
    const int count = end - begin;
    const T* from = picture.ReadPatch(first, row, kTileSize, 1).pixels;
    if (isPlain) {
      ConvertRow(from, to + begin, count);
      continue;
    }
    const T* later = picture.ReadPatch(first, laterRow, kTileSize, 1).pixels;
    T found[kTileSize];
    // Zoomed in, a run can be wider than a tile, while `found` holds one tile's worth.
    for (int done = 0; done < count; done += kTileSize) {
      const int part = std::min(count - done, kTileSize);
      const int* column = columns.data() + begin + done;
      for (int i = 0; i < part; ++i) {
        // Brings a row that is due soon into the cache; its pixels aren't used here.
        __builtin_prefetch(later + (column[i] - first));
        found[i] = from[column[i] - first];
      }
      ConvertRow(found, to + begin + done, part);
    }
  }
}

}  // namespace

void ViewPicture::Draw(const ImageVariant& picture, const ViewPlace& place, const IntRect& viewRect,
                       const Show& show) {
  const IntSize size = picture.GetSize();
  if (viewRect.IsEmpty() || size.width < 1 || size.height < 1) return;
  if (!band_ || band_->GetSize().width < viewRect.width) {
    band_.reset();
    band_ = std::make_unique<PixelBuffer>(IntSize{viewRect.width, kBandRows}, 32, false);
  }
  columns_.resize(viewRect.width);
  for (int x = 0; x < viewRect.width; ++x) {
    columns_[x] = GetNearestPixel(viewRect.x + x, place.origin.x, place.step.x, size.width);
  }
  const std::vector<Run> runs = FindRuns(columns_);
  const auto getSourceRow = [&](int y) {
    return GetNearestPixel(viewRect.y + y, place.origin.y, place.step.y, size.height);
  };
  const auto getBandRow = [&](int y) {
    return reinterpret_cast<ImagePixel*>(band_->GetData() + (y % kBandRows) * band_->GetRowBytes());
  };
  for (int top = 0; top < viewRect.height; top += kBandRows) {
    const int bottom = std::min(top + kBandRows, viewRect.height);
    picture.Visit([&](const auto& image) {
      for (int y = top; y < bottom; ++y) {
        const int row = getSourceRow(y);
        // Zoomed in, neighbouring view rows show the same picture row, which is then copied
        // instead of picked again.
        if (y > top && row == getSourceRow(y - 1)) {
          ConvertRow(getBandRow(y - 1), getBandRow(y), viewRect.width);
        } else {
          FillRow(image, row, getSourceRow(y + 2), columns_, runs, getBandRow(y));
        }
      }
    });
    // The last band may be lower: a height of 100 gives 64 and 36 rows.
    show(*band_, {0, 0, viewRect.width, bottom - top}, {viewRect.x, viewRect.y + top});
  }
}

}  // namespace Calvora
