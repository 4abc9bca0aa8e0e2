// While it lives, system calls work with the versions of system libraries that the library's
// manifest asks for.
#pragma once

#include "platform/Kernel.h"

namespace Vantor {

class CActivationContext {
 public:
  CActivationContext();
  CActivationContext(const CActivationContext&) = delete;
  CActivationContext& operator=(const CActivationContext&) = delete;
  ~CActivationContext();

  // False when there should be a context and could not be made.
  bool IsReady() const { return ready_; }

 private:
  HANDLE context_;
  ULONG_PTR cookie_ = 0;
  bool ready_;
};

}  // namespace Vantor
