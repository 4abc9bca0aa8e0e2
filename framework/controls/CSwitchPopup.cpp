/*
 * Keeps a radio pop-up menu and a switch pane in step, item number and case index being the same.
 * The pane is looked up by its identifier when it is needed and not held, so it may come and go. A
 * choice reaches it in SendSelectionMessage; SyncCase goes the other way and sets the menu's value
 * from the pane.
 */
#include "framework/controls/CSwitchPopup.h"

#include "framework/panes/CSwitchPane.h"
#include "framework/window/CContext.h"

namespace Vantor {
namespace {

const CPaneBuilder<CSwitchPopup> builder("CSwitchPopup");

void ShowCase(CSwitchPane& pane, std::uint32_t index) {
  pane.SetCurrentCaseAtPosition(pane.IndexToPosition(index));
}

}  // namespace

CSwitchPopup::CSwitchPopup(CView* parent, CViewParams& params)
    : CRadioPopup(parent, params), switchID_(params.GetObjID("switch_id", CObjID())) {}

CView* CPaneBuilder<CSwitchPopup>::Build(CView* parent, CViewParams& params) {
  return new CSwitchPopup(parent, params);  // the parent owns it
}

CSwitchPane* CSwitchPopup::GetSwitchPane() const {
  if (switchID_.IsNull() || !GetContext()) return nullptr;
  // A view of another class with this identifier counts as no pane.
  return dynamic_cast<CSwitchPane*>(GetContext()->FindSubviewByID(switchID_));
}

CObjID CSwitchPopup::GetCurrentCaseID() const {
  const CSwitchPane* pane = GetSwitchPane();
  return pane ? pane->GetCurrentCaseID() : CObjID();
}

std::uint32_t CSwitchPopup::GetCurrentCaseIndex() const {
  const CSwitchPane* pane = GetSwitchPane();
  return pane ? pane->PositionToIndex(pane->GetCurrentCasePosition()) : 0;
}

void CSwitchPopup::SelectCaseID(CObjID id) {
  if (CSwitchPane* pane = GetSwitchPane()) pane->SetCurrentCase(id);
  // Asks the pane again, so the menu shows the case that the pane really has now.
  SyncCase();
}

void CSwitchPopup::SelectCaseIndex(std::uint32_t index) {
  if (CSwitchPane* pane = GetSwitchPane()) ShowCase(*pane, index);
  SyncCase();
}

void CSwitchPopup::FillItems() {
  RemoveAllItems(false, false);
  const CSwitchPane* pane = GetSwitchPane();
  const std::uint32_t count = pane ? pane->CountCases() : 0;
  for (std::uint32_t index = 1; index <= count; ++index) {
    const CCasePane* item = pane->GetCaseByIndex(index);
    // An index without a case pane still gets an item, with a blank title, so that the later
    // numbers don't shift.
    AddItem(item ? item->GetTitle() : CString(), false, false);
  }
  SyncSelection(false);
}

void CSwitchPopup::FinishCreate() {
  FillItems();
  SyncCase();
}

void CSwitchPopup::SendSelectionMessage(std::uint32_t start, std::uint32_t former,
                                        std::uint32_t present, bool tracking, bool post) {
  CSwitchPane* pane = tracking || present == former ? nullptr : GetSwitchPane();
  // Done before the message goes out, so that its receivers find the new case chosen.
  if (pane) ShowCase(*pane, present);
  CRadioPopup::SendSelectionMessage(start, former, present, false, post);
}

}  // namespace Vantor
