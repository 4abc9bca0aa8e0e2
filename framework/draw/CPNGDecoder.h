// Reads PNG pictures into planes of 8-bit samples: gray; gray and alpha; red, green and blue; or
// those and alpha.
//
// It takes every colour type at 8 bits per sample, interlaced or not. Palettes are resolved, and
// transparency given by a palette or by a single colour becomes an alpha plane.
//
// Subclasses may read more than the pixels: each kind of chunk has a handler.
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
  virtual ~CPNGDecoder() = default;

  // Reads from the container's start. Null for an unknown colour type. Raises a CError for data
  // that is no PNG picture, is damaged, ends too early or has another sample depth.
  std::unique_ptr<CMemoryPixmap> Decode(CContainer& stream);
  // The same from where the stream stands to the end of the picture.
  std::unique_ptr<CMemoryPixmap> DecodeImage(CContainer& stream);

 protected:
  const CPNGFormat& GetFormat() const { return format_; }  // as far as it has been read

  virtual bool ReadSignature(CContainer& stream);  // false when it is another

  // Each answers whether to read on.
  virtual bool DoChunk(std::uint32_t type, CMemoryContainer& chunk);  // calls one of the others
  virtual bool DoIDAT(CMemoryContainer& chunk);
  virtual bool DoPLTE(CMemoryContainer& chunk);
  virtual bool DotRNS(CMemoryContainer& chunk);
  // These tell nothing about the pixels.
  virtual bool DocHRM(CMemoryContainer&) { return true; }
  virtual bool DogAMA(CMemoryContainer&) { return true; }
  virtual bool DoiCCP(CMemoryContainer&) { return true; }
  virtual bool DosBIT(CMemoryContainer&) { return true; }
  virtual bool DosRGB(CMemoryContainer&) { return true; }
  virtual bool DobKGD(CMemoryContainer&) { return true; }
  virtual bool DohIST(CMemoryContainer&) { return true; }
  virtual bool DopHYs(CMemoryContainer&) { return true; }
  virtual bool DosPLT(CMemoryContainer&) { return true; }
  virtual bool DotIME(CMemoryContainer&) { return true; }
  virtual bool DoiTXt(CMemoryContainer&) { return true; }
  virtual bool DotEXt(CMemoryContainer&) { return true; }
  virtual bool DozTXt(CMemoryContainer&) { return true; }
  virtual bool DoUnknown(CMemoryContainer&) { return true; }

 private:
  std::uint32_t ReadChunk(CContainer& stream);  // into chunk_; answers its type
  void ReadChunks(CContainer& stream);
  CMemoryBlock Inflate();

  CPNGFormat format_;
  CMemoryContainer chunk_{4096};
  CMemoryBlock compressed_{0, 65536};  // the picture's data so far
};

}  // namespace Vantor
