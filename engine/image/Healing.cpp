/*
 * Shifts the pixels of a patch by the difference between two smoothed sets of level planes, one
 * read from the patch and one from the backdrop. HealArea and HealStroke build a mask from alpha,
 * then take one Membranes object through Read, Relax and Correct, in that order, since each step
 * works on the planes that the one before left. The mask and the planes have one size and count
 * from the corner of the healed rectangle. LumaLevels or ColorLevels decides how many planes there
 * are.
 */
#include "engine/image/Healing.h"

#include <array>

#include "engine/image/ClipRectPair.h"
#include "engine/image/Relaxation.h"
#include "engine/image/YuvPixel.h"

namespace Calvora {
namespace {

using Mask = Plane<unsigned char>;

// What is healed: how a pixel gives its levels, how shifts of them change it, and how far the heal
// is after reading, after each fill and after each relaxation.
struct LumaLevels {
  static constexpr int kCount = 1;
  // Relax takes the next entry at each report without checking for the end, so there must be one
  // for the start, one for each fill and one for each plane relaxed: 1 + 1 + 2 here, 1 + 2 + 6 for
  // colour.
  static constexpr std::array kProgress{0.2, 0.4, 0.6, 0.8};

  template <class T>
  static std::array<int, kCount> Get(const T& pixel) {
    return {PixelToYuv(pixel).y};
  }
  template <class T>
  static void Shift(T& pixel, const std::array<int, kCount>& shifts) {
    YuvPixel<T> yuv = PixelToYuv(pixel);
    yuv.y = ClampChannel<T>(yuv.y + shifts[0]);
    YuvToPixel(yuv, pixel);
  }
};

struct ColorLevels {
  static constexpr int kCount = 3;
  static constexpr std::array kProgress{0.1, 0.2, 0.3, 0.4, 0.5, 0.6, 0.7, 0.8, 0.9};

  template <class T>
  static std::array<int, kCount> Get(const T& pixel) {
    return {pixel.red, pixel.green, pixel.blue};
  }
  template <class T>
  static void Shift(T& pixel, const std::array<int, kCount>& shifts) {
    // The sum is formed as int and clamped before it is narrowed: in 8 bits, 250 shifted by 20
    // ends at 255, where a bare cast would wrap to 14.
    const auto shift = [](int level, int by) {
      return static_cast<ChannelOf<T>>(ClampChannel<T>(level + by));
    };
    pixel.red = shift(pixel.red, shifts[0]);
    pixel.green = shift(pixel.green, shifts[1]);
    pixel.blue = shift(pixel.blue, shifts[2]);
  }
};

void Report(Progress* progress, double value) {
  if (progress) progress->SetValue(value);
}

// Calls visit(pixels, count, x, y, stored) for every run of the rectangle, which lies inside the
// image; x and y count from the rectangle's corner. Runs that are not stored hold the fill pixel.
template <class T, class Visit>
void ForEachRun(const TiledImage<T>& image, const IntRect& rect, Visit visit) {
  for (int y = 0; y < rect.height; ++y) {
    for (int x = 0; x < rect.width;) {
      const auto run = image.ReadPatch(rect.x + x, rect.y + y, rect.width - x, 1);
      visit(run.pixels, run.width, x, y, run.stride != 0);
      x += run.width;
    }
  }
}

template <class T>
void ReadCoverage(const TiledImage<T>& image, const IntRect& rect, Mask& mask) {
  // Runs that are not stored are read too and give the fill pixel's alpha, so every cell of the
  // mask is written.
  ForEachRun(image, rect, [&](const T* pixels, int count, int x, int y, bool) {
    std::transform(pixels, pixels + count, mask[y] + x, [](const T& pixel) {
      return static_cast<unsigned char>(ConvertChannel<ImagePixel, T>(pixel.alpha));
    });
  });
}

// The smooth surfaces under two pictures, whose difference is what a heal adds to the first.
template <class T, class Levels>
class Membranes {
 public:
  explicit Membranes(IntSize size)
      : patch_(MakePlanes(size, Indices())), backdrop_(MakePlanes(size, Indices())) {}

  void Read(const TiledImage<T>& patch, const IntRect& patchRect, const TiledImage<T>& backdrop,
            const IntRect& backdropRect, const Mask& mask) {
    ReadLevels(patch, patchRect, mask, patch_);
    ReadLevels(backdrop, backdropRect, mask, backdrop_);
  }

  void Relax(const Mask& mask, int radius, Progress* progress) {
    auto done = Levels::kProgress.begin();
    Report(progress, *done++);
    if constexpr (Levels::kCount == 1) {
      // ReadLevels skipped the cells outside the mask, so the fill comes before any relaxation.
      // One call takes up to three planes: the single luma planes of both pictures fit in one,
      // while colour needs a call for each picture.
      FillFromNearestValid<Cell>(patch_[0], backdrop_[0], nullptr, mask);
      Report(progress, *done++);
    } else {
      for (Planes* planes : {&patch_, &backdrop_}) {
        FillFromNearestValid((*planes)[0], (*planes)[1], &(*planes)[2], mask);
        Report(progress, *done++);
      }
    }
    for (Planes* planes : {&patch_, &backdrop_}) {
      for (Plane<Cell>& plane : *planes) {
        // The last argument is 5 steps of a 0 to 255 scale, converted to the pixel type's own
        // range.
        RelaxPlane(plane, mask, radius, 5.0 * PixelTraits<T>::kFull / 255);
        Report(progress, *done++);
      }
    }
  }

  void Correct(TiledImage<T>& patch, const IntRect& rect, const Mask& mask) const {
    ForEachPatch(patch, rect, [&](const PixelPatch<T>& part, int left, int top) {
      for (int row = 0; row < part.height; ++row) {
        // Left and top are positions in the patch image, while the mask and the planes count from
        // the corner of rect, which must be the rectangle given to Read.
        const int y = top - rect.y + row;
        for (int column = 0; column < part.width; ++column) {
          const int x = left - rect.x + column;
          if (!mask[y][x]) continue;
          std::array<int, Levels::kCount> shifts;
          // With relaxed levels of 120 in the backdrop and 100 in the patch, the shift is 20 and a
          // pixel of 90 becomes 110.
          for (int i = 0; i < Levels::kCount; ++i) shifts[i] = backdrop_[i][y][x] - patch_[i][y][x];
          Levels::Shift(part.Row(row)[column], shifts);
        }
      }
    });
  }

 private:
  using Cell = ChannelOf<T>;
  using Planes = std::array<Plane<Cell>, Levels::kCount>;
  using Indices = std::make_index_sequence<Levels::kCount>;

  template <std::size_t... kIndex>
  static Planes MakePlanes(IntSize size, std::index_sequence<kIndex...>) {
    return {(static_cast<void>(kIndex), Plane<Cell>(size))...};
  }

  static void ReadLevels(const TiledImage<T>& image, const IntRect& rect, const Mask& mask,
                         Planes& planes) {
    ForEachRun(image, rect, [&](const T* pixels, int count, int x, int y, bool) {
      for (int i = 0; i < count; ++i) {
        if (!mask[y][x + i]) continue;
        const auto levels = Levels::Get(pixels[i]);
        for (int k = 0; k < Levels::kCount; ++k) {
          planes[k][y][x + i] = static_cast<Cell>(levels[k]);
        }
      }
    });
  }

  Planes patch_;
  Planes backdrop_;
};

template <class Levels, class T>
void HealArea(TiledImage<T>& patch, const TiledImage<T>& backdrop, IntRect patchRect,
              IntRect backdropRect, Progress* progress) {
  Report(progress, 0);
  ClipRectPair(patch.GetBounds(), backdrop.GetBounds(), patchRect, backdropRect);
  const IntSize size{patchRect.width, patchRect.height};
  Mask mask(size);
  ReadCoverage(patch, patchRect, mask);

  Membranes<T, Levels> membranes(size);
  membranes.Read(patch, patchRect, backdrop, backdropRect, mask);
  // Half the smaller side, 40 for 300 by 80, is as far as a pixel can lie from the nearest edge of
  // the rectangle.
  membranes.Relax(mask, std::min(size.width, size.height) / 2, progress);
  // The first step that writes to the patch, so an allocation that fails earlier leaves the
  // picture as it was.
  membranes.Correct(patch, patchRect, mask);
  Report(progress, 1);
}

// The smallest rectangle around the pixels that the target covers and the backdrop stores.
template <class T>
IntRect GetCoveredBounds(const TiledImage<T>& target, const TiledImage<T>& backdrop,
                         const IntRect& rect) {
  // The bounds start inverted, so the first covered run sets them. If there is none they stay
  // inverted, the case for which HealStroke tests IsEmpty.
  int left = rect.width;
  int top = rect.height;
  int right = 0;
  int bottom = 0;
  ForEachRun(target, rect, [&](const T* pixels, int count, int x, int y, bool) {
    // Looked up once per run, which relies on a run of the target staying within one block.
    // GetTile takes the row first.
    if (!backdrop.GetTile((rect.y + y) / TiledImage<T>::kTileSize,
                          (rect.x + x) / TiledImage<T>::kTileSize)) {
      return;
    }
    const auto covers = [](const T& pixel) { return pixel.alpha != 0; };
    const T* first = std::find_if(pixels, pixels + count, covers);
    if (first == pixels + count) return;
    // The search back needs no bound, since it stops at first at the latest.
    const T* last = pixels + count - 1;
    while (!covers(*last)) --last;
    left = std::min(left, x + static_cast<int>(first - pixels));
    right = std::max(right, x + static_cast<int>(last - pixels) + 1);
    top = std::min(top, y);
    bottom = y + 1;
  });
  return rect.Clip(rect.x + left, rect.y + top, rect.x + right, rect.y + bottom);
}

// A stroke is healed from as far as it is thick. Large strokes are measured on a reduced mask.
int GetStrokeRadius(const Mask& mask) {
  const int smallerSide = std::min(mask.width, mask.height);
  // The factor doubles until the smaller side is at most 100 times as large, or until it reaches
  // 16. A side of 250 gives 4, and 5 steps counted on the quarter-size mask then make a radius of
  // 20.
  int factor = 1;
  while (factor < 16 && smallerSide > 100 * factor) factor *= 2;
  if (factor == 1) return CountErosionSteps(mask);
  return CountErosionSteps(*ShrinkPlane(mask, 1.0 / factor)) * factor;
}

// Lays the healed patch over the backdrop, by the target's alpha, into the target.
template <class T>
void BlendStroke(const TiledImage<T>& patch, const TiledImage<T>& backdrop, TiledImage<T>& target,
                 const IntRect& rect) {
  ForEachPatch(target, rect, [&](const PixelPatch<T>& part, int x, int y) {
    const auto over = patch.ReadPatch(x, y, part.width, part.height);
    const auto under = backdrop.ReadPatch(x, y, part.width, part.height);
    if (under.stride == 0) return;
    for (int row = 0; row < part.height; ++row) {
      for (int i = 0; i < part.width; ++i) {
        T& pixel = part.Row(row)[i];
        const unsigned alpha = pixel.alpha;
        const auto mix = [=](unsigned a, unsigned b) {
          constexpr unsigned kFull = PixelTraits<T>::kFull;
          // The weights add up to kFull, so the result stays in range, and the division cuts the
          // fraction: 200 over 100 at alpha 64 of 255 gives 31900 / 255, or 125.
          return static_cast<ChannelOf<T>>((a * alpha + b * (kFull - alpha)) / kFull);
        };
        if (alpha == 0) continue;
        const T& a = over.Row(row)[i];
        const T& b = under.Row(row)[i];
        pixel = {mix(a.blue, b.blue), mix(a.green, b.green), mix(a.red, b.red), pixel.alpha};
      }
    }
  });
}

template <class Levels, class T>
void HealStroke(TiledImage<T>& patch, const TiledImage<T>& backdrop, TiledImage<T>& target,
                Progress* progress) {
  Report(progress, 0);
  // One rectangle serves all three pictures, so a position means the same pixel in each.
  const IntRect shared =
      backdrop.GetAllocatedBounds().Intersect(target.GetBounds()).Intersect(patch.GetBounds());
  const IntRect rect = GetCoveredBounds(target, backdrop, shared);
  if (!rect.IsEmpty()) {
    const IntSize size{rect.width, rect.height};
    Mask mask(size);
    ReadCoverage(target, rect, mask);
    // Without this, ReadLevels would take the fill pixel for backdrop colour. It must follow
    // ReadCoverage, which overwrites the whole mask, and precede GetStrokeRadius, which measures
    // what is left.
    ForEachRun(backdrop, rect, [&](const T*, int count, int x, int y, bool stored) {
      if (!stored) std::fill_n(mask[y] + x, count, 0);
    });

    Membranes<T, Levels> membranes(size);
    membranes.Read(patch, rect, backdrop, rect, mask);
    membranes.Relax(mask, GetStrokeRadius(mask), progress);
    membranes.Correct(patch, rect, mask);
    // Reads the patch as Correct left it, so the patch is changed as well as the target.
    BlendStroke(patch, backdrop, target, rect);
  }
  Report(progress, 1);
}

template <class Levels>
void HealArea(ImageVariant& patch, const ImageVariant& backdrop, const IntRect& patchRect,
              const IntRect& backdropRect, Progress* progress) {
  patch.Visit([&]<class T>(TiledImage<T>& image) {
    if (const TiledImage<T>* under = backdrop.Get<T>()) {
      HealArea<Levels>(image, *under, patchRect, backdropRect, progress);
    }
  });
}

template <class Levels>
void HealStroke(ImageVariant& patch, const ImageVariant& backdrop, ImageVariant& target,
                Progress* progress) {
  patch.Visit([&]<class T>(TiledImage<T>& image) {
    // The patch decides the pixel type; if either of the others holds another one, its pointer is
    // null and not even progress is reported.
    const TiledImage<T>* under = backdrop.Get<T>();
    TiledImage<T>* to = target.Get<T>();
    if (under && to) HealStroke<Levels>(image, *under, *to, progress);
  });
}

}  // namespace

void HealImageAreaLuma(ImageVariant& patch, const ImageVariant& backdrop, const IntRect& patchRect,
                       const IntRect& backdropRect, Progress* progress) {
  HealArea<LumaLevels>(patch, backdrop, patchRect, backdropRect, progress);
}

void HealImageAreaColor(ImageVariant& patch, const ImageVariant& backdrop, const IntRect& patchRect,
                        const IntRect& backdropRect, Progress* progress) {
  HealArea<ColorLevels>(patch, backdrop, patchRect, backdropRect, progress);
}

void HealStrokeLuma(ImageVariant& patch, const ImageVariant& backdrop, ImageVariant& target,
                    Progress* progress) {
  HealStroke<LumaLevels>(patch, backdrop, target, progress);
}

void HealStrokeColor(ImageVariant& patch, const ImageVariant& backdrop, ImageVariant& target,
                     Progress* progress) {
  HealStroke<ColorLevels>(patch, backdrop, target, progress);
}

}  // namespace Calvora
