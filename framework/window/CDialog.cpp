/*
 * Keeps the system menu enabled by answering its message here, and leaves other menu messages to
 * CWindow.
 */
#include "framework/window/CDialog.h"

#include "framework/foundation/StandardIDs.h"
#include "framework/menus/MenuMessages.h"

namespace Vantor {

bool CDialog::HandleMenu(const CMenuMessage& message) {
  if (message.GetID().GetValue() != kMenuSystem.GetValue()) return CWindow::HandleMenu(message);
  message.Enable(true);
  return true;
}

}  // namespace Vantor
