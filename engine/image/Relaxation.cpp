#include "engine/image/Relaxation.h"

#include <algorithm>
#include <array>

#include "engine/image/PlaneFilter.h"

namespace Calvora {
namespace {

constexpr float kUnreached = 99999;

// Spreads the values of covered cells along rows and columns into uncovered ones, the nearer value
// winning, and of equally near ones the first to arrive.
template <class T>
class NearestFill {
 public:
  NearestFill(Plane<T>& first, Plane<T>& second, Plane<T>* third, const Plane<unsigned char>& mask)
      : planes_{&first, &second, third}, mask_(mask), distance_(mask.GetSize()) {
    for (int y = 0; y < mask.height; ++y) std::fill_n(distance_[y], mask.width, kUnreached);
  }

  // Cells on the plane's border spread nothing.
  void SpreadFromCovered() {
    for (int y = 1; y < mask_.height - 1; ++y) {
      for (int x = 1; x < mask_.width - 1; ++x) {
        if (!mask_[y][x]) continue;
        Walk(x, y, 0, -1);
        Walk(x, y, 0, 1);
        Walk(x, y, -1, 0);
        Walk(x, y, 1, 0);
      }
    }
  }

  // Ends of rows that nothing has reached take the nearest value in their half of the row.
  void FillRowEnds() {
    const int half = mask_.width / 2;
    for (int y = 0; y < mask_.height; ++y) {
      if (mask_.width == 0) return;
      if (!HasValue(0, y)) {
        for (int x = 1; x < half; ++x) {
          if (!HasValue(x, y)) continue;
          for (int to = 0; to < x; ++to) Take(x, y, to, y, 1);
          break;
        }
      }
      if (!HasValue(mask_.width - 1, y)) {
        for (int x = mask_.width - 2; x > half; --x) {
          if (!HasValue(x, y)) continue;
          for (int to = x + 1; to < mask_.width; ++to) Take(x, y, to, y, 1);
          break;
        }
      }
    }
  }

 private:
  bool HasValue(int x, int y) const { return mask_[y][x] || distance_[y][x] != kUnreached; }

  void Take(int fromX, int fromY, int x, int y, float distance) {
    distance_[y][x] = distance;
    for (Plane<T>* plane : planes_) {
      if (plane) plane->rows[y][x] = plane->rows[fromY][fromX];
    }
  }

  void Walk(int fromX, int fromY, int stepX, int stepY) {
    float distance = 1;
    for (int x = fromX + stepX, y = fromY + stepY;
         x >= 0 && x < mask_.width && y >= 0 && y < mask_.height && !mask_[y][x];
         x += stepX, y += stepY, ++distance) {
      if (distance_[y][x] > distance) Take(fromX, fromY, x, y, distance);
    }
  }

  std::array<Plane<T>*, 3> planes_;
  const Plane<unsigned char>& mask_;
  Plane<float> distance_;  // from the cell whose value a cell has taken
};

IntRect GetInside(IntSize size) { return {1, 1, size.width - 2, size.height - 2}; }

// Returns the radius that is left.
int SweepDownTo(int last, PlaneFilter& filter, IntSize size, int radius, double threshold) {
  while (radius > last) {
    if (filter.BoxSweep(GetInside(size), radius) < threshold) radius /= 2;
  }
  return radius;
}

// Relaxes a reduced copy first: wide sweeps need no detail.
int RelaxReduced(int factor, Plane<float>& plane, const Plane<unsigned char>& mask, int radius,
                 double threshold) {
  constexpr int kLastReducedRadius = 10;
  const auto small = ShrinkPlane(plane, 1.0 / factor);
  const auto smallMask = ShrinkPlane(mask, 1.0 / factor);
  PlaneFilter filter(small->rows.get(), small->GetSize(), smallMask->rows.get());
  radius = SweepDownTo(kLastReducedRadius, filter, small->GetSize(), radius / factor, threshold);
  ExpandPlane(*small, factor, plane, &mask);
  return radius * factor;
}

}  // namespace

template <class T>
void FillFromNearestValid(Plane<T>& first, Plane<T>& second, Plane<T>* third,
                          const Plane<unsigned char>& mask) {
  NearestFill<T> fill(first, second, third, mask);
  fill.SpreadFromCovered();
  fill.FillRowEnds();
}

template <class T>
void RelaxPlane(Plane<T>& plane, const Plane<unsigned char>& mask, int radius, double threshold) {
  const IntSize size = plane.GetSize();
  Plane<float> surface(size);
  for (int y = 0; y < size.height; ++y) std::copy_n(plane[y], size.width, surface[y]);

  PlaneFilter filter(surface.rows.get(), size, mask.rows.get());
  const int smallerSide = std::min(size.width, size.height);
  if (smallerSide > 200) {
    radius = RelaxReduced(smallerSide > 400 ? 4 : 2, surface, mask, radius, threshold);
  }
  SweepDownTo(1, filter, size, radius, threshold);
  filter.BoxSweep(surface.GetBounds(), 1);  // the only sweep that reaches the border

  for (int y = 0; y < size.height; ++y) {
    std::transform(surface[y], surface[y] + size.width, plane[y],
                   [](float value) { return static_cast<T>(value); });
  }
}

// The distance to the nearest uncovered cell, counted in steps along rows and columns, is the
// number of layers outside a cell.
int CountErosionSteps(const Plane<unsigned char>& mask) {
  Plane<unsigned short> depth(mask.GetSize());
  for (int y = 1; y < mask.height - 1; ++y) {
    for (int x = 1; x < mask.width - 1; ++x) {
      if (mask[y][x]) depth[y][x] = std::min(depth[y - 1][x], depth[y][x - 1]) + 1;
    }
  }
  int deepest = 0;
  for (int y = mask.height - 2; y > 0; --y) {
    for (int x = mask.width - 2; x > 0; --x) {
      const int fromFar = std::min(depth[y + 1][x], depth[y][x + 1]) + 1;
      depth[y][x] = static_cast<unsigned short>(std::min<int>(depth[y][x], fromFar));
      deepest = std::max<int>(deepest, depth[y][x]);
    }
  }
  return deepest + 1;
}

template void FillFromNearestValid(Plane<unsigned char>&, Plane<unsigned char>&,
                                   Plane<unsigned char>*, const Plane<unsigned char>&);
template void FillFromNearestValid(Plane<unsigned short>&, Plane<unsigned short>&,
                                   Plane<unsigned short>*, const Plane<unsigned char>&);
template void RelaxPlane(Plane<unsigned char>&, const Plane<unsigned char>&, int, double);
template void RelaxPlane(Plane<unsigned short>&, const Plane<unsigned char>&, int, double);

}  // namespace Calvora
