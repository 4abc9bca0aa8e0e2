// The user in front of the desktop: a person at an SDL window, or a script.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "platform/Raster.h"
#include "platform/Region.h"
#include "platform/Types.h"

namespace Platform {

// One thing that the user does. Positions are desktop pixels.
struct UserAction {
  enum class Kind {
    kMove,
    kPress,
    kRelease,
    kWheel,
    kMouseLeft,  // the desktop, until the next move
    kKeyDown,
    kKeyUp,
    kFocusGained,
    kFocusLost
  };
  Kind kind = Kind::kMove;
  POINT position{};       // kMove, kPress, kRelease
  int button = 0;         // kPress, kRelease: 0 left, 1 right, 2 middle
  int wheel = 0;          // kWheel: notches, away from the user is positive
  WORD virtualKey = 0;    // kKeyDown, kKeyUp
  bool extended = false;  // kKeyDown, kKeyUp: the key of its kind on the right or in the grey block
  std::u16string text{};  // kKeyDown: what the key types under the present layout, often nothing
};

// The desktop asks for one action at a time, and only when the program asks for input and nothing
// earlier waits in its queue: the key and button states are then those of that moment.
class User {
 public:
  virtual ~User() = default;

  virtual std::optional<UserAction> NextAction() = 0;

  // Nothing is waiting: lets up to `milliseconds` pass, less when the user acts before.
  virtual void Wait(std::uint64_t milliseconds) = 0;

  // The desktop's pixels have changed inside `changed`. Called before the desktop waits or asks for
  // an action, with the cursor not drawn in.
  virtual void Show(const Raster& desktop, const Region& changed) = 0;

  // The title of the window that fills the desktop, and how small it can be.
  virtual void Entitle(const std::u16string& title, SIZE smallest) {
    (void)title;
    (void)smallest;
  }

  // None fills it, and this is the size of the one that is there.
  virtual void FitTo(SIZE window) { (void)window; }

  // The answer prepared for a message box or file dialog: a button's text or a file's path. None:
  // the dialog waits for mouse and keys. A dialog asks when it opens and after every message, and a
  // user who has an answer later posts a WM_NULL.
  virtual std::optional<std::u16string> TakeAnswer() { return std::nullopt; }

  // The dialog can't use the answer that it took.
  virtual void RefuseAnswer(const std::u16string& reason) { (void)reason; }

  // The text on the clipboard that this user shares with other programs; none: it shares none.
  virtual std::optional<std::u16string> SharedClipboard() { return std::nullopt; }
  virtual void ShareClipboard(const std::u16string& text) { (void)text; }

  // A message box has opened or a sound was played; scripts log it.
  virtual void Notice(const std::u16string& text) { (void)text; }
};

// Who uses the desktop from now on; null for nobody (then waiting for input never ends, and is an
// error). The caller owns the user and keeps it until the next call.
void SetUser(User* user);
User* GetUser();

}  // namespace Platform
