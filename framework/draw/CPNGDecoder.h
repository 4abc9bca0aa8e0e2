// Reads PNG pictures into planes of 8-bit samples: gray; gray and alpha; red, green and blue; or
// those and alpha.
//
// It takes every colour type at 8 bits per sample, interlaced or not. Palettes are resolved, and
// transparency given by a palette or by a single colour becomes an alpha plane.
#pragma once

#include <cstdint>
#include <memory>

#include "framework/draw/CMemoryPixmap.h"
#include "framework/draw/CPNGFormat.h"
#include "framework/foundation/CBlock.h"
#include "framework/foundation/CContainer.h"

namespace Vantor {

class CPNGDecoder {
 public:
  // Reads from the container's start. Null for an unknown colour type. Raises a CError for data
  // that is no PNG picture, is damaged, ends too early or has another sample depth.
  std::unique_ptr<CMemoryPixmap> Decode(CContainer& stream);

 private:
  std::uint32_t ReadChunk(CContainer& stream);  // into chunk_; answers its type
  void ReadChunks(CContainer& stream);
  void DoChunk(std::uint32_t type);
  CMemoryBlock Inflate();

  CPNGFormat format_;
  CMemoryContainer chunk_{4096};
  CMemoryBlock compressed_{0, 65536};  // the picture's data so far
};

}  // namespace Vantor
