/*
 * Replaces the program's global new and delete so that a test can make allocations fail at a
 * chosen point. While a FailingMemory lives, requests of at least the given size use up its
 * successes, and then each further one throws; its destructor lifts the limit.
 */
#include "tests/engine/image/FailingMemory.h"

#include <cstdlib>
#include <limits>
#include <new>

namespace {

// Larger requests, above 8 GiB, fail even without a FailingMemory.
constexpr std::size_t kLargest = std::size_t{1} << 33;
int successesLeft = std::numeric_limits<int>::max();
std::size_t smallestCounted = 0;

void* Allocate(std::size_t size) {
  // The largest int means that no limit is set, so it is never counted down.
  const bool counts = size >= smallestCounted && successesLeft != std::numeric_limits<int>::max();
  if (size > kLargest || (counts && successesLeft == 0)) throw std::bad_alloc();
  if (counts) --successesLeft;
  if (void* memory = std::malloc(size ? size : 1)) return memory;
  throw std::bad_alloc();
}

}  // namespace

FailingMemory::FailingMemory(int successes, std::size_t smallest) {
  successesLeft = successes;
  smallestCounted = smallest;
}
FailingMemory::~FailingMemory() { successesLeft = std::numeric_limits<int>::max(); }

void* operator new(std::size_t size) { return Allocate(size); }
void* operator new[](std::size_t size) { return Allocate(size); }
// Requests through this form are not counted and report failure as null.
void* operator new(std::size_t size, const std::nothrow_t&) noexcept {
  return std::malloc(size ? size : 1);
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete[](void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
void operator delete[](void* memory, std::size_t) noexcept { std::free(memory); }
