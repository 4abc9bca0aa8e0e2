// A lock that does nothing before Init and after Delete, so that static objects may use it at any
// time.
#pragma once

#include "platform/Kernel.h"

namespace Vantor {

class CCriticalSection {
 public:
  constexpr CCriticalSection() = default;
  CCriticalSection(const CCriticalSection&) = delete;
  CCriticalSection& operator=(const CCriticalSection&) = delete;
  ~CCriticalSection() { Delete(); }

  void Init() {
    if (initialised_) return;
    InitializeCriticalSection(&section_);
    initialised_ = true;
  }
  void Delete() {
    if (!initialised_) return;
    DeleteCriticalSection(&section_);
    initialised_ = false;
  }
  void Enter() {
    if (initialised_) EnterCriticalSection(&section_);
  }
  void Leave() {
    if (initialised_) LeaveCriticalSection(&section_);
  }

  // For std::lock_guard.
  void lock() { Enter(); }
  void unlock() { Leave(); }

 private:
  CRITICAL_SECTION section_{};
  bool initialised_ = false;
};

}  // namespace Vantor
