// A pixmap in plain memory.
#pragma once

#include <cstdint>

#include "framework/draw/CBasicPixmap.h"
#include "framework/foundation/CBlock.h"

namespace Vantor {

class CMemoryPixmap : public CBasicPixmap {
 public:
  // With a chunk, memory only grows, in multiples of the chunk, until the pixmap is emptied:
  // resizing it often costs little. Without one, it always has exactly the size of the pixels.
  CMemoryPixmap(std::int32_t bitsPerPixel, std::int32_t width, std::int32_t height,
                std::int32_t planeCount, std::int32_t rowAlignment, std::uint32_t chunk = 0);
  CMemoryPixmap(const CRect& bounds, std::int32_t bitsPerPixel, std::int32_t planeCount,
                std::int32_t rowAlignment, std::uint32_t chunk = 0);
  CMemoryPixmap(const CMemoryPixmap&) = default;  // the pixels too

  std::uint8_t* GetBaseAddress() const override {
    return const_cast<std::uint8_t*>(pixels_.GetData());
  }
  void Empty() override;

  void Reserve(std::uint64_t bytes);
  void ReleaseMemory() { pixels_.Free(); }
  std::uint64_t GetReserved() const { return pixels_.GetSize(); }

 protected:
  void MakeStorage(const Layout& layout) override { Reserve(layout.storageBytes); }

 private:
  CMemoryBlock pixels_;
  std::uint32_t chunk_;
};

}  // namespace Vantor
