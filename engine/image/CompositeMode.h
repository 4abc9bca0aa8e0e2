// How area copies bring a source pixel into the destination. Opaque is full alpha at the
// destination's depth. A number that is not listed writes nothing.
#pragma once

#include <cstdint>

namespace Calvora {

enum class CompositeMode : std::int32_t {
  Copy = 0,         // colour and alpha
  CopyColor = 1,    // the destination keeps its alpha
  CopyAlpha = 2,    // the destination keeps its colour
  CopyOpaque = 3,   // colour, made opaque
  StampOpaque = 4,  // only where the source's alpha is not 0: colour, made opaque
  Stamp = 5,        // only where the source's alpha is not 0: colour and alpha
};

}  // namespace Calvora
