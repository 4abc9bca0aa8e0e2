#include "framework/window/CMenuBar.h"

#include "framework/foundation/Clock.h"
#include "framework/window/CWindow.h"

namespace Vantor {

CMenuBar::CMenuBar(CMessenger* target)
    : menu_(target, CMenuID(), kMenuItem_NoStatus | kMenuItem_KeepState | kMenuItem_Enabled) {}

CMenuBar::~CMenuBar() {
  if (window_) window_->DetachMenuBar();
}

void CMenuBar::AddMenu(CMenu* menu) {
  menu_.AppendItem(menu);
  menu->SetOwner(this);
  Redraw();
}

bool CMenuBar::Invoke(CCommandID command) {
  CMenuItem* item = menu_.FindItem(command);
  if (!item) return false;
  item->Invoke(CCommandEvent(item, CKeyModifiers(true), GetTickSeconds(), false, false));
  return true;
}

void CMenuBar::Redraw() {
  if (window_) window_->RedrawMenuBar();
}

}  // namespace Vantor
