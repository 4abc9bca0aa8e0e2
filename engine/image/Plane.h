// Two-dimensional arrays of plain numbers, on which smoothing, feathering and healing do their
// numerical work. (Unrelated to perspective planes.)
#pragma once

#include <cstdint>
#include <memory>

#include "engine/image/IntRect.h"
#include "engine/image/TiledImage.h"

namespace Calvora {

struct FreePlaneRows {
  void operator()(void* rows) const { ::operator delete(rows); }
};

// The row table of a plane: cell (x, y) is rows[y][x]. Table and cells are one block of memory.
template <class T>
using PlaneRows = std::unique_ptr<T*[], FreePlaneRows>;

// Every cell is zero. Throws bad_alloc_image, also for a negative size.
template <class T = float>
PlaneRows<T> AllocatePlaneRows(IntSize size);

// T is float, unsigned char or unsigned short.
template <class T>
struct Plane {
  explicit Plane(IntSize size)
      : width(size.width), height(size.height), rows(AllocatePlaneRows<T>(size)) {}

  void Release() { rows.reset(); }  // width and height stay

  IntSize GetSize() const { return {width, height}; }
  IntRect GetBounds() const { return {0, 0, width, height}; }
  T* operator[](int y) { return rows[y]; }
  const T* operator[](int y) const { return rows[y]; }

  std::int32_t width;
  std::int32_t height;
  PlaneRows<T> rows;
};

// A plane of (width * scale, height * scale) cells, each the mean of a block of the source. Scale
// is 1/f for a whole power of two f; what is left over at the right and bottom is not read. Means
// of bytes are truncated.
template <class T>
std::unique_ptr<Plane<T>> ShrinkPlane(const Plane<T>& source, double scale);

// Fills the destination, which is factor times as large, by bilinear interpolation. With a mask,
// cells where it is 0 are left alone.
void ExpandPlane(const Plane<float>& source, double factor, Plane<float>& destination,
                 const Plane<unsigned char>* mask);

// The plane has the matte's size, and values from 0 to 255, which are truncated.
void CopyPlaneToMatte(const Plane<float>& plane, TiledImage<MattePixel>& matte);
void CopyCellsToPixels(const float* cells, MattePixel* pixels, int count);  // a run of them

}  // namespace Calvora
