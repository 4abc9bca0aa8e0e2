// Runs a function when the scope ends, also when an exception ends it.
//
//   const ScopeExit restore([&] { flag = before; });
#pragma once

#include <utility>

namespace Vantor {

template <typename Function>
class [[nodiscard]] ScopeExit {
 public:
  explicit ScopeExit(Function leave) : leave_(std::move(leave)) {}
  ScopeExit(const ScopeExit&) = delete;
  ScopeExit& operator=(const ScopeExit&) = delete;
  ~ScopeExit() { leave_(); }

 private:
  Function leave_;
};

}  // namespace Vantor
