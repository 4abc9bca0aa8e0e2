// What the filter remembers for its user from one run to the next, in a preferences file.
//
// The file is a header and a row of chunks. Header and chunks begin with five 32-bit values: two
// codes, two zeros and the length of what follows. A zero ends the row. A file that was written
// with the highest byte first is read as well.
#pragma once

#include <cstdint>

#include "framework/foundation/CContainer.h"
#include "framework/window/CWindowState.h"

namespace Project {

struct FilterSettings {
  // Numbers that make no sense become the nearest ones that do. Throws, changing nothing, when the
  // data end too early; data of another kind are passed over.
  void Load(Vantor::CMemoryContainer& data);
  void Save(Vantor::CMemoryContainer& data) const;

  // All of the screen.
  Vantor::CWindowState windowState{Vantor::kMonitor_Main, {-100, -100}, {-50, -50}};

  // Only kept.
  Vantor::CWindowState blockWindowState{Vantor::kMonitor_Main, {-100, -100}, {-50, -50}};
  std::uint8_t storedFlag = 1;

  std::int32_t cloneDiameter = 100;  // pixels
  std::int32_t cloneHardness = 50;   // percent, as the opacity
  std::int32_t cloneOpacity = 100;
  std::int32_t cloneBlending = 0;
  bool cloneAligned = true;

  std::int32_t paintDiameter = 100;
  std::int32_t paintHardness = 50;
  std::int32_t paintOpacity = 100;
  std::int32_t paintBlending = 0;
  std::uint32_t paintColor = 0xFFFFFFFF;  // blue in the lowest byte

  double gridSize = 100;
  bool calcProjection = true;
  bool autoRevert = true;
  bool marqueeMultiSurface = true;
  bool marqueeClipToSurface = true;
  bool brushMultiSurface = true;
  bool brushClipToSurface = true;
};

}  // namespace Project
