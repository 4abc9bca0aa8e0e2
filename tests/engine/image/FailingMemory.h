// Lets memory run out in the middle of an operation.
#pragma once

#include <cstddef>

// While it lives, the given number of allocations with new succeed and all later ones fail.
// (Requests beyond any real memory always fail.) Requests below the smallest size don't count, and
// succeed.
class FailingMemory {
 public:
  explicit FailingMemory(int successes, std::size_t smallest = 0);
  ~FailingMemory();
};
