// How the platform's functions report failure: the last error, then a plain answer.
#pragma once

#include "platform/Kernel.h"

namespace Platform {

template <typename Answer = BOOL>
Answer Fail(DWORD code, Answer answer = {}) {
  SetLastError(code);
  return answer;
}

DWORD ErrorOf(int linuxError);  // an errno value

}  // namespace Platform
