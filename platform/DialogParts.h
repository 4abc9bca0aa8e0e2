// What the system's own dialogs share.
#pragma once

#include <vector>

#include "platform/Types.h"

namespace Platform {

// Disables the windows that a dialog keeps from being used, and gives them and the focus back.
class Modality {
 public:
  Modality(HWND owner, bool wholeTask);  // without an owner: nothing, or every window
  Modality(const Modality&) = delete;
  Modality& operator=(const Modality&) = delete;
  ~Modality();

  void End();  // before the dialog goes, so that its owner is active next

 private:
  void Disable(HWND window);

  HWND focus_;
  std::vector<HWND> disabled_;
};

// Where a window of that size stands in the middle of its owner, or of the screen, and never beyond
// the screen's edge.
POINT CentredOn(HWND owner, int width, int height);

void DrawPushButton(HDC context, RECT rect, LPCWSTR label, bool focused, bool pushed);

}  // namespace Platform
