// Products of two bytes taken as fractions of 255: entry (a, x) is a * x / 255, rounded. Made once
// and shared by all who fade or premultiply single bytes.
#pragma once

#include <cstdint>

#include "framework/foundation/CBlock.h"
#include "framework/foundation/CService.h"

namespace Vantor {

class CBlendTable {
 public:
  CBlendTable();

  const std::uint8_t* GetRow(std::uint8_t a) const { return table_.GetData() + a * 256; }

 private:
  CMemoryBlock table_;
};

}  // namespace Vantor
