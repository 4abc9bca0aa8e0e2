#include "platform/users/ScreenScale.h"

#include <X11/Xlib.h>

#include <algorithm>
#include <cstdlib>

namespace Platform {

int ScaleOfX11Screen() {
  constexpr double kUsualDpi = 96;
  constexpr int kMost = 8;
  // The resource is what desktops set, and the variable what users set in its place. The screen's
  // size in millimetres tells nothing of either's will, and is often wrong.
  double scale = 1;
  if (const char* chosen = std::getenv("GDK_SCALE")) {
    scale = std::atof(chosen);
  } else if (Display* display = XOpenDisplay(nullptr)) {
    if (const char* dpi = XGetDefault(display, "Xft", "dpi")) scale = std::atof(dpi) / kUsualDpi;
    XCloseDisplay(display);
  }
  return static_cast<int>(std::clamp<double>(scale, 1, kMost));
}

}  // namespace Platform
