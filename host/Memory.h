// The memory that filters borrow from the host.
#pragma once

#include <string>

#include "plugin/HostInterface.h"

namespace Memory {

extern const Canvara::HandleProcs kHandleProcs;
extern const Canvara::BufferProcs kBufferProcs;

std::string GetBytes(Canvara::Handle handle);
Canvara::Handle MakeHandle(const std::string& bytes);

// What is lent out now.
struct Lent {
  int handles = 0;
  int locks = 0;
  int buffers = 0;
  bool operator==(const Lent&) const = default;
};
const Lent& GetLent();

}  // namespace Memory
