#include "framework/foundation/Memory.h"

#include <cstdlib>
#include <cstring>

#include "framework/foundation/CException.h"
#include "framework/foundation/Module.h"
#include "framework/foundation/ScopeExit.h"
#include "platform/Kernel.h"

namespace Vantor {
namespace {

constinit CMemoryReserve* currentReserve = nullptr;
constinit bool isPurging = false;

// One attempt, and a second one after a purge when there is a reserve that can be asked. Null when
// both failed.
template <typename Attempt>
void* AttemptWithPurge(std::uint64_t bytes, Attempt attempt) {
  void* memory = attempt();
  if (memory || !bytes || !currentReserve || isPurging) return memory;
  {
    isPurging = true;
    const ScopeExit done([] { isPurging = false; });
    currentReserve->PurgeForAllocation(bytes);
  }
  return attempt();
}

void* RequireMemory(void* memory, std::uint64_t bytes) {
  if (!memory && bytes) throw CSystemError(CSystemError::kOutOfMemory);
  return memory;
}

}  // namespace

void CMemoryReserve::SetCurrent(CMemoryReserve* reserve) { currentReserve = reserve; }
CMemoryReserve* CMemoryReserve::GetCurrent() { return currentReserve; }

void* AllocMemory(std::uint64_t bytes) {
  return RequireMemory(AttemptWithPurge(bytes, [=] { return std::malloc(bytes); }), bytes);
}

void* ReallocMemory(void* memory, std::uint64_t bytes) {
  if (!memory) return AllocMemory(bytes);
  if (!bytes) {
    std::free(memory);
    return nullptr;
  }
  return RequireMemory(AttemptWithPurge(bytes, [=] { return std::realloc(memory, bytes); }), bytes);
}

void* ReallocMemory(void* memory, std::uint64_t, std::uint64_t bytes) {
  return ReallocMemory(memory, bytes);
}

void FreeMemory(void* memory, std::uint64_t) { std::free(memory); }

void* HeapAllocMemory(std::uint64_t bytes) {
  const auto attempt = [=] { return HeapAlloc(GetFrameworkHeap(), 0, bytes); };
  return RequireMemory(AttemptWithPurge(bytes, attempt), bytes);
}

void* HeapReallocMemory(void* memory, std::uint64_t bytes) {
  if (!memory) return HeapAllocMemory(bytes);
  SIZE_T oldBytes = HeapSize(GetFrameworkHeap(), 0, memory);
  if (oldBytes == static_cast<SIZE_T>(-1)) oldBytes = 0;
  if (oldBytes == bytes) return memory;
  const auto attempt = [=] { return HeapReAlloc(GetFrameworkHeap(), 0, memory, bytes); };
  void* result = bytes > oldBytes ? AttemptWithPurge(bytes, attempt) : attempt();
  CSystemError::ThrowIfNull(result);
  return result;
}

void HeapFreeMemory(void* memory) {
  if (memory) HeapFree(GetFrameworkHeap(), 0, memory);
}

void* BlockMove(const void* source, void* destination, std::uint32_t count) {
  if (count) std::memmove(destination, source, count);
  return destination;
}

}  // namespace Vantor
