#include "framework/foundation/CReporter.h"

#include <exception>
#include <new>
#include <utility>

#include "framework/foundation/SystemAlert.h"

namespace Vantor {

void CReporter::Report(const CException& exception) {
  if (exception.IsSilent()) return;
  if (!exception.WantsAlert()) return AlertBeep();

  CString task = exception.GetTask();
  CString message = exception.GetMessageText();
  if (task.IsEmpty()) std::swap(task, message);
  if (task.IsEmpty()) task = "$$$/Vantor/Reporter/Default=The operation could not be completed.";
  ShowSystemAlert(EAlertButtons::kOk, EAlertIcon::kError, EAlertModality::kSystem, task, message,
                  "$$$/Vantor/Reporter/Title=Error", kAlertOk);
}

void ReportCurrentException() {
  CReporter* reporter = CServiceT<CReporter>::Get(true);
  try {
    throw;
  } catch (const CException& exception) {
    reporter->Report(exception);
  } catch (const std::bad_alloc&) {
    reporter->Report(CSystemError(CSystemError::kOutOfMemory));
  } catch (const std::exception&) {
    reporter->Report(CError());
  } catch (...) {
    reporter->ReportUnknown();
  }
}

}  // namespace Vantor
