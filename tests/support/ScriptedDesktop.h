// An empty desktop and a script that uses it, for one test.
#pragma once

#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <memory>
#include <string>

#include "platform/Clock.h"
#include "platform/Desktop.h"
#include "platform/ScriptUser.h"
#include "platform/Windows.h"
#include "tests/support/PicturePath.h"

// Lines of a script that leave a picture in build/pictures/: of all that is on the desktop, or of
// what is in a window.
inline std::string DesktopShot(const std::string& name) {
  return "\nshot \"" + MakePicturePath(name) + "\"\n";
}
inline std::string WindowShot(const std::string& title, const std::string& name) {
  return "\nshot \"" + title + "\" \"" + MakePicturePath(name) + "\"\n";
}

class ScriptedDesktop {
 public:
  explicit ScriptedDesktop(const std::string& script) {
    if (!Platform::IsClockVirtual()) Platform::UseVirtualClock();
    Platform::ResetDesktop();
    Platform::SetMonitorSize(640, 480);
    std::ofstream(file_) << script;
    user_ = std::make_unique<Platform::ScriptUser>(file_);
    Platform::SetUser(user_.get());
  }

  ~ScriptedDesktop() {
    Platform::SetUser(nullptr);
    Platform::ResetDesktop();
    std::filesystem::remove(file_);
  }

  Platform::ScriptUser& User() { return *user_; }

  // The window "Owner" at the desktop's corner, for dialogs and menus to open from.
  static HWND OpenOwner(WNDPROC procedure = DefWindowProcW) {
    WNDCLASSW windowClass{};
    windowClass.lpfnWndProc = procedure;
    windowClass.lpszClassName = u"Owner";
    RegisterClassW(&windowClass);
    return CreateWindowExW(0, u"Owner", u"Owner", WS_POPUP | WS_VISIBLE, 0, 0, 600, 400, nullptr,
                           nullptr, nullptr, nullptr);
  }

 private:
  std::string file_ =
      std::filesystem::temp_directory_path() / ("script-" + std::to_string(getpid()) + ".txt");
  std::unique_ptr<Platform::ScriptUser> user_;
};
