// The pixels of one channel, for the channel ports.
#pragma once

#include <cstdint>
#include <vector>

#include "plugin/HostInterface.h"

namespace Canvara {

struct PortData {
  std::vector<std::uint8_t>* plane;
  std::int32_t width;
  std::int32_t height;
  std::int32_t depth;
  bool hasChanged = false;  // a sample is another than it was
};

}  // namespace Canvara
