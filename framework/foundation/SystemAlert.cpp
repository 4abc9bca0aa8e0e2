#include "framework/foundation/SystemAlert.h"

#include "framework/foundation/CMessenger.h"
#include "framework/foundation/CProcessAccess.h"
#include "framework/foundation/ScopeExit.h"
#include "platform/Dialogs.h"

namespace Vantor {
namespace {

// The box's buttons, and which default identifier picks the second and the third of them.
struct ButtonStyle {
  UINT style;
  const CNamedObjID* second;
  const CNamedObjID* third;
};

constexpr ButtonStyle kYesNoCancelStyle{MB_YESNOCANCEL, &kAlertOther, &kAlertCancel};
constexpr ButtonStyle kYesNoStyle{MB_YESNO, &kAlertOther, nullptr};
constexpr ButtonStyle kButtonStyles[] = {
    {MB_OK, nullptr, nullptr},
    {MB_OKCANCEL, &kAlertCancel, nullptr},
    kYesNoStyle,
    kYesNoCancelStyle,
    {MB_RETRYCANCEL, &kAlertCancel, nullptr},
    {MB_ABORTRETRYIGNORE, &kAlertOk, &kAlertOther},
    kYesNoCancelStyle,
    kYesNoStyle,
    kYesNoCancelStyle,
    {MB_OK, nullptr, nullptr},
};
constexpr UINT kIconStyles[] = {0, MB_ICONINFORMATION, MB_ICONQUESTION, MB_ICONWARNING,
                                MB_ICONERROR};
constexpr UINT kModalityStyles[] = {MB_APPLMODAL, MB_TASKMODAL, MB_SYSTEMMODAL};

UINT GetButtonStyle(EAlertButtons buttons, CObjID defaultButton) {
  const ButtonStyle& row = kButtonStyles[static_cast<int>(buttons)];
  if (row.second && *row.second == defaultButton) return row.style | MB_DEFBUTTON2;
  if (row.third && *row.third == defaultButton) return row.style | MB_DEFBUTTON3;
  return row.style;
}

CObjID GetAnswer(int button) {
  switch (button) {
    case IDOK:
    case IDRETRY:
    case IDYES:
      return kAlertOk;
    case IDCANCEL:
    case IDABORT:
      return kAlertCancel;
    case IDIGNORE:
    case IDNO:
      return kAlertOther;
    default:
      return CObjID();
  }
}

HWND GetProcessWindow() {
  CMessenger* messenger = CProcessAccess::GetCurrentMessenger();
  return messenger ? messenger->GetNativeWindow() : nullptr;
}

CString Localized(CString text) { return text.Localize(); }

}  // namespace

CObjID ShowSystemAlert(EAlertButtons buttons, EAlertIcon icon, EAlertModality modality,
                       const CString& task, const CString& message, const CString& title,
                       CObjID defaultButton, HWND owner) noexcept {
  try {
    CString text = Localized(task);
    const CString explanation = Localized(message);
    const std::u16string caption = Localized(title).ToWide();
    if (explanation.HasText()) text.AppendChar('\n', 2).Append(explanation);

    if (CProcessAccess* process = CProcessAccess::GetCurrent()) process->BeginModal();
    const ScopeExit done([] {
      try {
        if (CProcessAccess* process = CProcessAccess::GetCurrent()) process->EndModal();
      } catch (...) {  // the answer stands
      }
    });
    const UINT style = GetButtonStyle(buttons, defaultButton) |
                       kIconStyles[static_cast<int>(icon)] |
                       kModalityStyles[static_cast<int>(modality)];
    return GetAnswer(MessageBoxW(owner ? owner : GetProcessWindow(), text.ToWide().c_str(),
                                 caption.c_str(), style));
  } catch (...) {
    AlertBeep();
    return kAlertCancel;
  }
}

void AlertBeep() { MessageBeep(MB_ICONEXCLAMATION); }

}  // namespace Vantor
