// A result code of the host that a call ended with. One that reaches the end of the host's call
// becomes that call's result, and the host tells the user; elsewhere the reporter does.
#pragma once

#include "framework/foundation/CException.h"
#include "plugin/HostInterface.h"

namespace Vantor {

class CCanvaraError : public CException {
 public:
  explicit CCanvaraError(Canvara::Result code) : code_(code) {}

  static void ThrowIfError(Canvara::Result code) {
    if (code != 0) throw CCanvaraError(code);
  }

  Canvara::Result GetCode() const { return code_; }
  void ReadMessageText(CString& message) const override;

 private:
  Canvara::Result code_;
};

}  // namespace Vantor
