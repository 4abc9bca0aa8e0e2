// A window with controls that a user can reach, and what they have told it.
#pragma once

#include <string>
#include <utility>

#include "platform/Controls.h"
#include "tests/platform/PlayedUser.h"

class ControlWindow : public DesktopTest {
 protected:
  ControlWindow() { parent_ = Make(WS_POPUP | WS_VISIBLE, {0, 0, 400, 300}); }

  HWND MakeControl(LPCWSTR name, DWORD style, RECT place, LPCWSTR text = u"",
                   DWORD exStyle = 0) const {
    return CreateWindowExW(exStyle, name, text, WS_CHILD | WS_VISIBLE | style, place.left,
                           place.top, place.right - place.left, place.bottom - place.top, parent_,
                           reinterpret_cast<HMENU>(INT_PTR{7}), nullptr, nullptr);
  }

  static std::u16string TextOf(HWND window) {
    std::u16string text(static_cast<std::size_t>(GetWindowTextLengthW(window)) + 1, u'\0');
    text.resize(static_cast<std::size_t>(
        GetWindowTextW(window, text.data(), static_cast<int>(text.size()))));
    return text;
  }

  // Keys that are struck one after the other; those with Ctrl or Shift as 'C' and 'S' in `held`.
  void Strike(int key, const std::string& held = "", const std::u16string& text = {}) {
    for (const char modifier : held) user.Key(modifier == 'C' ? VK_CONTROL : VK_SHIFT, true);
    user.Key(key, true, text);
    user.Key(key, false);
    for (const char modifier : held) user.Key(modifier == 'C' ? VK_CONTROL : VK_SHIFT, false);
    Settle();
  }
  void Type(const std::u16string& text) {
    for (const char16_t unit : text) Strike(0xE7, "", std::u16string(1, unit));
  }
  // A shortcut that reaches a field as its control character.
  void Control(char letter, const std::string& held = "C") {
    Strike(letter, held, std::u16string(1, static_cast<char16_t>(letter - 'A' + 1)));
  }

  // Lets time pass as a program does that waits for messages.
  static void Rest(int milliseconds) {
    const std::uint64_t end =
        Platform::ClockMilliseconds() + static_cast<std::uint64_t>(milliseconds);
    while (Platform::ClockMilliseconds() < end) {
      Platform::PassTime(10);
      Settle();
    }
  }

  void Save(const std::string& name) const {
    const Platform::Raster& desktop = Platform::ComposeDesktop();
    SavePicture(name, 400, 300, desktop.pixels.data(), desktop.width * 4);
  }

  HWND parent_;
};
