// The host's main window: the document as it is, behind the filter's windows.
#pragma once

#include <memory>
#include <string>

#include "host/Photograph.h"
#include "platform/Types.h"

class Viewer {
 public:
  // The photograph outlives the window.
  Viewer(const Photograph& photograph, const std::string& title);
  ~Viewer();
  Viewer(const Viewer&) = delete;
  Viewer& operator=(const Viewer&) = delete;

  HWND GetWindow() const { return window_; }

 private:
  class Picture;

  std::unique_ptr<Picture> picture_;
  HWND window_;
};
