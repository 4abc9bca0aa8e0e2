// The framework's own allocations. One that fails while a memory reserve exists (the tile heap) has
// the reserve give memory back and is tried once more; a second failure raises CSystemError 14.
#pragma once

#include <cstdint>

namespace Vantor {

// Something that holds memory which it can do without. There is at most one at a time.
class CMemoryReserve {
 public:
  virtual ~CMemoryReserve() = default;
  virtual void PurgeForAllocation(std::uint64_t bytes) = 0;

  // The reserve to ask, or null for none. It is never asked again while it is purging.
  static void SetCurrent(CMemoryReserve* reserve);
  static CMemoryReserve* GetCurrent();
};

void* AllocMemory(std::uint64_t bytes);
void* ReallocMemory(void* memory, std::uint64_t bytes);  // 0 bytes frees and gives null
void* ReallocMemory(void* memory, std::uint64_t oldBytes, std::uint64_t bytes);
void FreeMemory(void* memory, std::uint64_t bytes = 0);

// The same on the process heap.
void* HeapAllocMemory(std::uint64_t bytes);
void* HeapReallocMemory(void* memory, std::uint64_t bytes);
void HeapFreeMemory(void* memory);

// Source first. The ranges may overlap.
void* BlockMove(const void* source, void* destination, std::uint32_t count);

}  // namespace Vantor
