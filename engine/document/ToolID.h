// The editor's tools and what they work on.
#pragma once

#include <cstdint>

enum class EditingMode : std::int32_t {
  kPlanes = 0,
  kCloneStamp = 1,
  kPaintBrush = 2,
  kMarquee = 3,  // also while transforming
  kMeasure = 4,
};

namespace Calvora {

enum class ToolID : std::int32_t {
  kNone = 0,  // before the first tool is chosen
  kEditPlane = 1,
  kCreatePlane = 2,
  kMarquee = 3,
  kCloneStamp = 4,
  kTransform = 5,
  kHand = 6,
  kZoom = 7,
  kEyedropper = 8,
  kPaintBrush = 9,
  kMeasure = 10,
};

// Whether the tool has nothing to work on while there are no planes.
constexpr bool NeedsPlanes(ToolID tool) {
  switch (tool) {
    case ToolID::kNone:
    case ToolID::kCreatePlane:
    case ToolID::kHand:
    case ToolID::kZoom:
    case ToolID::kEyedropper:
      return false;
    default:
      return true;
  }
}

}  // namespace Calvora
