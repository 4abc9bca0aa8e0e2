// The one place where an exception becomes visible to the user: a message box, or a beep.
//
//   try { ... } catch (...) { ReportCurrentException(); }
#pragma once

#include "framework/foundation/CException.h"
#include "framework/foundation/CService.h"

namespace Vantor {

class CReporter {
 public:
  virtual ~CReporter() = default;

  virtual void Report(const CException& exception);
  virtual void ReportUnknown() { Report(CException()); }
};

// Reports the exception being handled. Call it inside a catch block only. The text of a standard
// exception is not meant for users and is not shown; that memory has run out is told.
void ReportCurrentException();

}  // namespace Vantor
