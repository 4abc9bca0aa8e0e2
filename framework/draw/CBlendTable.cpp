/*
 * Fills the table row by row, a choosing the row and x the column, as GetRow expects.
 */
#include "framework/draw/CBlendTable.h"

namespace Vantor {

CBlendTable::CBlendTable() : table_(256 * 256) {
  std::uint8_t* entry = table_.GetData();
  for (int a = 0; a < 256; ++a) {
    // Adding 127, just under half of 255, rounds to the nearest: 128 * 128 gives 16511 / 255 = 64.
    for (int x = 0; x < 256; ++x) *entry++ = static_cast<std::uint8_t>((a * x + 127) / 255);
  }
}

}  // namespace Vantor
