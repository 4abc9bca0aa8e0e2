#include "framework/foundation/CProcessAccess.h"

namespace Vantor {
namespace {

constinit CProcessAccess* currentProcess = nullptr;

}  // namespace

CProcessAccess* CProcessAccess::GetCurrent() { return currentProcess; }
void CProcessAccess::SetCurrent(CProcessAccess* process) { currentProcess = process; }

CMessenger* CProcessAccess::GetCurrentMessenger() {
  return currentProcess ? currentProcess->GetMessenger() : nullptr;
}

}  // namespace Vantor
