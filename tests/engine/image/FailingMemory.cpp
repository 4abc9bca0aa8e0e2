#include "tests/engine/image/FailingMemory.h"

#include <cstdlib>
#include <limits>
#include <new>

namespace {

constexpr std::size_t kLargest = std::size_t{1} << 33;
int successesLeft = std::numeric_limits<int>::max();

void* Allocate(std::size_t size) {
  if (size > kLargest || successesLeft == 0) throw std::bad_alloc();
  if (successesLeft != std::numeric_limits<int>::max()) --successesLeft;
  if (void* memory = std::malloc(size ? size : 1)) return memory;
  throw std::bad_alloc();
}

}  // namespace

FailingMemory::FailingMemory(int successes) { successesLeft = successes; }
FailingMemory::~FailingMemory() { successesLeft = std::numeric_limits<int>::max(); }

void* operator new(std::size_t size) { return Allocate(size); }
void* operator new[](std::size_t size) { return Allocate(size); }
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete[](void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
void operator delete[](void* memory, std::size_t) noexcept { std::free(memory); }
