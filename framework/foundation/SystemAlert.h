// The system's message box, asked in the framework's terms.
#pragma once

#include <cstdint>

#include "framework/foundation/CString.h"
#include "framework/foundation/StandardIDs.h"
#include "platform/Types.h"

namespace Vantor {

enum class EAlertButtons : std::uint32_t {
  kOk,
  kOkCancel,
  kYesNo,
  kYesNoCancel,
  kRetryCancel,
  kAbortRetryIgnore,
  kSaveDontSaveCancel,
  kApplyDontApply,
  kApplyDontApplyCancel,
  kYesYesToAllNoCancel,
};

enum class EAlertIcon : std::uint32_t { kNone, kInformation, kQuestion, kWarning, kError };
enum class EAlertModality : std::uint32_t { kApplication, kTask, kSystem };

// Shows the box, texts localised, and answers with kAlertOk, kAlertCancel or kAlertOther (what the
// other buttons are named after, see StandardIDs.h). Null when the box could not be shown. Without
// an owner the process's window is taken. Never throws: a failure beeps and answers kAlertCancel.
CObjID ShowSystemAlert(EAlertButtons buttons, EAlertIcon icon, EAlertModality modality,
                       const CString& task, const CString& message, const CString& title,
                       CObjID defaultButton, HWND owner = nullptr) noexcept;

// The system's exclamation sound.
void AlertBeep();

}  // namespace Vantor
