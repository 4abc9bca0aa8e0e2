// Shows tool tips in the system's tip window, which decides when the mouse has rested long enough.
// A tip that follows on another one within a second shows at once.
#pragma once

#include <string>

#include "framework/window/CTip.h"
#include "platform/Types.h"

struct NMTTDISPINFOW;

namespace Vantor {

class CTipWindow : public CTipDisplay {
 public:
  static CTipWindow& Get();

  void ShowTip(CTip* tip, CTip* former) override;
  void ShowHelp(CTip* tip) override;
  bool HideTip() override;
  void FilterMessage(const MSG& message) override;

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
