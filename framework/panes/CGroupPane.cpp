/*
 * Makes the radio buttons among its direct children exclude each other and treats the ID of the
 * checked one as the group's value. No choice is stored: GetChoice looks at the buttons each time.
 * A click arrives in HandleCommand and goes to Select, which switches the buttons and passes the
 * change up, while SetValue switches them without passing anything up. The arrow keys move the
 * keyboard target between buttons.
 */
#include "framework/panes/CGroupPane.h"

#include "framework/foundation/StandardIDs.h"
#include "framework/menus/CKeyboardMessage.h"
#include "framework/panes/CButtonControl.h"
#include "framework/panes/CValMsg.h"

namespace Vantor {
namespace {

const CPaneBuilder<CGroupPane> builder("CGroupPane");

}  // namespace

// Null for children of other kinds, so the loops can skip them.
CButtonControl* CGroupPane::GetRadioButton(std::uint32_t index) const {
  auto* button = dynamic_cast<CButtonControl*>(GetSubview(index));
  return button && button->IsRadio() ? button : nullptr;
}

// The value

const CButtonControl* CGroupPane::GetChoice() const {
  for (std::uint32_t i = 0; i < CountSubviews(); ++i) {
    const CButtonControl* button = GetRadioButton(i);
    if (button && button->IsChecked()) return button;
  }
  return nullptr;
}

CObjID CGroupPane::GetValue() const {
  const CButtonControl* choice = GetChoice();
  // Without a checked button the value is a default CObjID.
  return choice ? choice->GetID() : CObjID();
}

// A button that goes off is no place for the keyboard.
void CGroupPane::SetValue(CObjID id) {
  for (std::uint32_t i = 0; i < CountSubviews(); ++i) {
    CButtonControl* button = GetRadioButton(i);
    if (!button) continue;
    // An ID that no button has switches all of them off.
    const bool on = button->GetID() == id;
    if (!on) GetSubview(i)->ResignIfTarget(false);
    button->SetChecked(on);
  }
}

void CGroupPane::Select(CButtonControl& button) {
  // Stays a default CObjID if nothing was checked before.
  CObjID former;
  for (std::uint32_t i = 0; i < CountSubviews(); ++i) {
    CButtonControl* other = GetRadioButton(i);
    if (!other) continue;
    if (other->IsChecked()) former = other->GetID();
    other->SetChecked(other == &button);
  }
  // The new choice is on the screen before anyone is told of it, however long the answer takes.
  DrawNow(true);
  if (button.GetID() == former) return;
  PassUpValue(CValMsg<CObjID>(this, GetID(), kValueCommitted, button.GetID(), former, former));
}

// The click goes on to whoever wants it.
bool CGroupPane::HandleCommand(const CCommandMessage& message) {
  if (message.GetID() == kMessageDisposePane) return false;
  for (std::uint32_t i = 0; i < CountSubviews(); ++i) {
    CButtonControl* button = GetRadioButton(i);
    if (!button || message.GetSource() != GetSubview(i) || message.GetID() != button->GetID()) {
      continue;
    }
    Select(*button);
    break;
  }
  return false;
}

// The arrow keys

CView* CGroupPane::GetAdjacentSelectable(const CView* current, bool forward) const {
  if (!CMessenger::IsActive()) return nullptr;
  const std::uint32_t count = CountSubviews();
  const std::uint32_t place = IndexOfSubview(current);
  // A view that isn't a child starts the search just outside: forward the first step reaches child
  // 0, backward the last child.
  const std::uint32_t start = place < count ? place : forward ? count - 1 : 0;
  for (std::uint32_t step = 1; step <= count; ++step) {
    // Going back adds count - step, since the unsigned index can't go below zero. From place 1 of
    // 4 that gives 0, 3, 2 and finally 1 again, the current view itself.
    CView* view = GetSubview((start + (forward ? step : count - step)) % count);
    if (dynamic_cast<CButtonControl*>(view) && view->IsReady()) return view;
  }
  return nullptr;
}

bool CGroupPane::HandleKey(const CKeyboardMessage& message) {
  const bool forward = message.IsKeyDown(EKeyCode::kDown) || message.IsKeyDown(EKeyCode::kRight);
  const bool backward = message.IsKeyDown(EKeyCode::kUp) || message.IsKeyDown(EKeyCode::kLeft);
  if (!IsUsable() || message.GetID() != kMessageKeyDown || (!forward && !backward)) {
    return CFramePane::HandleKey(message);
  }
  CView* next = GetAdjacentSelectable(dynamic_cast<CView*>(GetSubTarget()), forward);
  if (next) next->SwitchTargetByUser(false);
  // The arrow is used up even if no button can take the keyboard.
  return true;
}

CView* CPaneBuilder<CGroupPane>::Build(CView* parent, CViewParams& params) {
  return new CGroupPane(parent, params);  // the parent owns it
}

}  // namespace Vantor
