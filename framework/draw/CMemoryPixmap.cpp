/*
 * Backs a pixmap with one memory block: construction and MakeStorage both go through Reserve,
 * which decides between an exact fit and growth by chunks.
 */
#include "framework/draw/CMemoryPixmap.h"

namespace Vantor {

CMemoryPixmap::CMemoryPixmap(std::int32_t bitsPerPixel, std::int32_t width, std::int32_t height,
                             std::int32_t planeCount, std::int32_t rowAlignment,
                             std::uint32_t chunk)
    : CBasicPixmap(bitsPerPixel, width, height, planeCount, rowAlignment),
      pixels_(0, chunk),
      chunk_(chunk) {
  // A virtual call made in the base constructor would not reach this class's MakeStorage, so the
  // first memory is taken here.
  Reserve(GetLayout().storageBytes);
}

CMemoryPixmap::CMemoryPixmap(const CRect& bounds, std::int32_t bitsPerPixel,
                             std::int32_t planeCount, std::int32_t rowAlignment,
                             std::uint32_t chunk)
    : CMemoryPixmap(bitsPerPixel, bounds.GetWidth(), bounds.GetHeight(), planeCount, rowAlignment,
                    chunk) {
  SetOrigin(bounds.GetTopLeft());
}

void CMemoryPixmap::Empty() {
  CBasicPixmap::Empty();
  ReleaseMemory();
}

void CMemoryPixmap::Reserve(std::uint64_t bytes) {
  if (!chunk_) return pixels_.SetSize(bytes);
  if (bytes <= pixels_.GetSize()) return;
  pixels_.SetSize(bytes);  // which takes whole chunks
  // With a chunk of 4096, 5000 bytes become 8192, and a later request for 8000 returns early.
  pixels_.SetSize(pixels_.GetCapacity());
}

}  // namespace Vantor
