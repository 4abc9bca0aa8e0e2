// What the user does, on its way to becoming messages.
#pragma once

#include "platform/User.h"
#include "platform/windows/MessageQueue.h"

namespace Platform {

// The physical state of mouse and keys changes at once, the message waits.
void AcceptAction(const UserAction& action);

bool IsInputWaiting();

// The first waiting input that the filter admits. Taking it changes the key state that programs see
// and may activate a window, set the cursor or find that nobody wants the input; the latter is then
// dropped and the next one tried.
bool FindInput(const MessageFilter& filter, bool take, MSG& message);

// Whether a press and then that one make a double click, as far as time and place tell.
bool MakeDoubleClick(DWORD time, POINT place, const MSG& second);

void ForgetWhatIsHeld();  // keys and buttons: the desktop may not hear of their release
void ResetInput();

}  // namespace Platform
