// Shows tool tips in the system's tip window, which decides when the mouse has rested long enough.
// A tip that follows on another one within a second shows at once.
#pragma once

#include <string>

#include "platform/Types.h"

struct MSG;
struct NMTTDISPINFOW;

namespace Vantor {

class CTip;

class CTipWindow {
 public:
  static CTipWindow& Get();

  // For CTip, which tells of every change; the tip may be null. The former one may be on its way
  // out.
  void ShowTip(CTip* tip, CTip* former);
  static void ShowHelp(CTip* tip);
  // The tip stays the current one. False: there was none to be seen.
  bool HideTip();

  // Each message that the program takes from its queue, before its window gets it: a press or a key
  // hides the tip.
  void FilterMessage(const MSG& message);

  // The system's tip window asks for a text that the tip leaves to its owner.
  void AnswerTextRequest(NMTTDISPINFOW& request);

 private:
  void Open(const CTip& tip, bool immediately);
  void Close();
  bool IsVisible() const;
  void NoteHidden();

  HWND window_ = nullptr;
  std::u16string text_;  // the tip window's answer lies here
  bool recentlyHidden_ = false;
  double lastHiddenTime_ = 0;
};

}  // namespace Vantor
