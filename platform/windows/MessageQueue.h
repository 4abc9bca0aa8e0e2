// The message queue, for the rest of the platform.
#pragma once

#include "platform/Windows.h"

namespace Platform {

struct MessageFilter {
  HWND window = nullptr;  // with its children; null: any
  UINT first = 0;
  UINT last = 0;  // both 0: any message

  bool AdmitsWindow(HWND target) const;
  bool AdmitsMessage(UINT message) const {
    return (first == 0 && last == 0) || (message >= first && message <= last);
  }
  bool AdmitsRange(UINT from, UINT to) const {
    return (first == 0 && last == 0) || (first <= to && last >= from);
  }
  bool Admits(HWND target, UINT message) const {
    return AdmitsWindow(target) && AdmitsMessage(message);
  }
};

void ForgetMessagesOf(HWND window);  // its timers too
void ResetMessages();                // with the input

}  // namespace Platform
