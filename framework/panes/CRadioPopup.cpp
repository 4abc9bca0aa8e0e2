/*
 * Runs a native combo box whose rows are drawn from the pane's own item objects. Items are
 * numbered from 1, with 0 for none, while items_ and the native list count from 0; each insertion
 * and removal must reach both lists in the same place. value_ is the accepted choice, and the
 * native selection may differ from it while the user browses the open list. Notifications lead
 * from opening through highlighting to a choice or a cancellation and then to closing, and Choose
 * stores the result and reports it. Separators and disabled items are stepped over here, since the
 * native list would select them.
 */
#include "framework/panes/CRadioPopup.h"

#include <algorithm>
#include <utility>

#include "framework/draw/CDrawTools.h"
#include "framework/foundation/CException.h"
#include "framework/foundation/CProcessEvent.h"
#include "framework/foundation/StandardIDs.h"
#include "framework/menus/CKeyboardMessage.h"
#include "framework/panes/CValMsg.h"
#include "framework/window/CWindow.h"
#include "platform/Controls.h"
#include "platform/Windows.h"

namespace Vantor {
namespace {

const CPaneBuilder<CRadioPopup> builder("CRadioPopup");

constexpr std::uint32_t kForcedOptions = kView_Target | kView_Bullseye | kView_TabStop;
constexpr std::int32_t kUsualRows = 32;
constexpr std::int32_t kButtonSpace = 22;  // beside the text
constexpr std::int32_t kFieldSpace = 8;    // above and below it
constexpr std::int32_t kFrameHeight = 6;   // of that, what the field's own height leaves out
constexpr std::int32_t kRowSpace = 4;      // the same in the open list
constexpr std::int32_t kUsualWidth = 54;

}  // namespace

CRadioPopup::CRadioPopup(CView* parent, CViewParams& params)
    : CRadioPopup(parent, params, params.GetRadioOptions(0), CBS_DROPDOWNLIST, 3) {}

CRadioPopup::CRadioPopup(CView* parent, CViewParams& params, std::uint32_t radioOptions,
                         DWORD style, std::uint32_t signature)
    : CSystemControl(parent, params, {}, params.GetControlFont(), kForcedOptions),
      options_(radioOptions) {
  // The system's own items know neither separators nor that they are disabled.
  CreateNative(u"COMBOBOX", WS_BORDER | WS_VSCROLL | CBS_OWNERDRAWFIXED | CBS_HASSTRINGS | style,
               WS_EX_CLIENTEDGE | WS_EX_NOPARENTNOTIFY, signature);
  if (!GetNativeControl()) return;
  const std::int32_t rows = params.GetMaxItems(kUsualRows);
  // A row count below 1 from the layout falls back to the usual one.
  Send(CB_SETMINVISIBLE, rows < 1 ? kUsualRows : rows);
  // Without the extended interface the arrow keys change the selection of a closed list, a case
  // that Chosen provides for.
  Send(CB_SETEXTENDEDUI, FALSE);
  // Index 0 sets the height of all rows in the list, as they are of fixed height; FitNativeHeight
  // sets the closed field's with index -1.
  Send(CB_SETITEMHEIGHT, 0, GetPort()->GetFontInfo(*GetFont()).GetLineHeight() + kRowSpace);
  FitNativeHeight();
  ShowNative();
  std::int32_t width;
  if (params.FindInt("min_dropdown_width", width)) CRadioPopup::SetDropdownWidth(width);
}

void CRadioPopup::Dispose() {
  CSystemControl::Dispose();
  items_.clear();
}

LRESULT CRadioPopup::Send(UINT message, WPARAM wParam, LPARAM lParam) const {
  // Without a control the answer is CB_ERR, which is -1. GetHighlighted turns that into 0, no
  // item.
  return GetNativeControl() ? SendMessageW(GetNativeControl(), message, wParam, lParam) : CB_ERR;
}

// Size

void CRadioPopup::FitNativeHeight() {
  // A pane 24 high gives a field of 18. The lower limit keeps the height positive in very small
  // panes.
  const std::int32_t height = std::max(GetBounds().GetHeight() - kFrameHeight, 1);
  Send(CB_SETITEMHEIGHT, static_cast<WPARAM>(-1), height);
}

void CRadioPopup::ResizeWithParent(const CRect& delta) {
  const std::int32_t former = GetBounds().GetHeight();
  CSystemControl::ResizeWithParent(delta);
  if (GetBounds().GetHeight() != former) FitNativeHeight();
}

void CRadioPopup::SetDropdownWidth(std::int32_t width) { Send(CB_SETDROPPEDWIDTH, width); }

CPoint CRadioPopup::GetNaturalSize() const {
  CSystemPort* port = GetPort();
  // Without a port no text can be measured, so only the button's space is counted.
  if (!port) return {kButtonSpace, 0};
  std::int32_t width = 0;
  for (const auto& item : items_) {
    width = std::max(width, port->GetTextWidth(item->GetText(), *GetFont()));
  }
  return {width + kButtonSpace, port->GetFontInfo(*GetFont()).GetLineHeight() + kFieldSpace};
}

void CPaneBuilder<CRadioPopup>::RegisterConstants(CViewParams& params) {
  params.DefineConstants(
      {NAMED(kRadio_NoOptions), NAMED(kRadio_CustomItems), NAMED(kRadio_ReportAll)});
}

void CPaneBuilder<CRadioPopup>::ResolveSize(CWindow* context, CViewParams& params) {
  // The width doesn't depend on the items, as the pane and its list don't exist yet.
  params.CompleteSize(kUsualWidth + params.GetPadWidth(0),
                      context->GetPort()->GetFontInfo(params.GetControlFont()).GetLineHeight() +
                          kFieldSpace + params.GetPadHeight(0));
  CPaneBuilder<CPane>::ResolveSize(context, params);
}

CView* CPaneBuilder<CRadioPopup>::Build(CView* parent, CViewParams& params) {
  return new CRadioPopup(parent, params);  // the parent owns it
}

// The value

void CRadioPopup::SetValue(std::uint32_t number, bool redrawNow) {
  // Numbers beyond the last item select the last one, and in an empty list the result is 0. No
  // message is sent from here; only Choose reports what the user did.
  number = std::min(number, GetItemCount());
  if (number == value_) return;
  value_ = number;
  SyncSelection(redrawNow);
}

void CRadioPopup::SyncSelection(bool redraw) {
  SetHighlighted(value_);
  RefreshAll(redraw);
}

void CRadioPopup::SendSelectionMessage(std::uint32_t start, std::uint32_t former,
                                       std::uint32_t present, bool tracking, bool post) {
  if (!GetSupervisor() || GetID().IsNull()) return;
  // A choice that changes nothing is reported only with kRadio_ReportAll.
  if (present == former && !(options_ & kRadio_ReportAll)) return;
  const CValMsg<std::uint32_t> message(this, GetID(), tracking ? kValueChanging : kValueCommitted,
                                       present, former, start);
  if (post) {
    PostMessageEvent(message, GetSupervisor(), EMessageRouting::kTo, 1);
  } else {
    PassUpValue(message);
  }
}

// The items

CRadioPopupItem* CRadioPopup::GetItemAt(std::uint32_t index) const {
  return index < items_.size() ? items_[index].get() : nullptr;
}

CRadioPopupItem* CRadioPopup::GetItem(std::uint32_t number) const {
  // Number 0 must be caught first, as subtracting 1 from it would wrap around.
  return number == 0 ? nullptr : GetItemAt(number - 1);
}

std::uint32_t CRadioPopup::NumberOfItem(const CRadioPopupItem* item) const {
  const auto found = std::ranges::find(items_, item, &std::unique_ptr<CRadioPopupItem>::get);
  return found == items_.end() ? 0 : static_cast<std::uint32_t>(found - items_.begin()) + 1;
}

std::uint32_t CRadioPopup::IndexOfItem(const CRadioPopupItem* item) const {
  // An unknown item gives index 0, as the first item does; NumberOfItem tells the two apart.
  return std::max(NumberOfItem(item), 1U) - 1;
}

bool CRadioPopup::IsItemEnabled(std::uint32_t number) const {
  const CRadioPopupItem* item = GetItem(number);
  return item && item->IsEnabled();
}

bool CRadioPopup::IsItemSeparator(std::uint32_t number) const {
  const CRadioPopupItem* item = GetItem(number);
  return item && item->IsSeparator();
}

bool CRadioPopup::IsItemSelectable(std::uint32_t number) const {
  const CRadioPopupItem* item = GetItem(number);
  return item && item->IsSelectable();
}

CString CRadioPopup::GetItemText(std::uint32_t number) const {
  const CRadioPopupItem* item = GetItem(number);
  return item ? item->GetText() : CString();
}

std::uint64_t CRadioPopup::GetItemData(std::uint32_t number) const {
  const CRadioPopupItem* item = GetItem(number);
  return item ? item->GetData() : 0;
}

void CRadioPopup::SetItemText(std::uint32_t number, const CString& text, bool redraw) {
  if (CRadioPopupItem* item = GetItem(number)) item->SetText(text, redraw);
}

void CRadioPopup::SetItemEnabled(std::uint32_t number, bool enabled, bool redraw) {
  if (CRadioPopupItem* item = GetItem(number)) item->SetEnabled(enabled, redraw);
}

void CRadioPopup::SetItemData(std::uint32_t number, std::uint64_t data) {
  if (CRadioPopupItem* item = GetItem(number)) item->SetData(data);
}

void CRadioPopup::AddItem(const CString& text, bool sync, bool redraw) {
  AppendItem(std::make_unique<CRadioPopupItem>(this, text), sync, redraw);
}

void CRadioPopup::AppendItem(std::unique_ptr<CRadioPopupItem> item, bool sync, bool redraw) {
  InsertItem(std::move(item), GetItemCount() + 1, sync, redraw);
}

void CRadioPopup::PrependItem(std::unique_ptr<CRadioPopupItem> item, bool sync, bool redraw) {
  InsertItem(std::move(item), 1, sync, redraw);
}

void CRadioPopup::InsertItem(std::unique_ptr<CRadioPopupItem> item, std::uint32_t number, bool sync,
                             bool redraw) {
  if (!item) return;
  // Any number is accepted: 0 inserts at the front, and one past the end appends.
  number = std::clamp(number, 1U, GetItemCount() + 1);
  items_.insert(items_.begin() + (number - 1), std::move(item));
  try {
    InsertNativeItem(number - 1);
  } catch (...) {
    items_.erase(items_.begin() + (number - 1));  // so that both lists are numbered alike
    throw;
  }
  // The same item stays selected. With value 3, an insertion at 2 or 3 makes it 4, and one at 4
  // leaves it. This comes after the native insertion, so a failure leaves the value untouched.
  if (value_ >= number) ++value_;
  if (sync) SyncSelection(redraw);
}

void CRadioPopup::InsertNativeItem(std::uint32_t index) {
  if (!GetNativeControl()) return;
  const std::u16string text = items_[index]->GetText().ToWide();
  const LRESULT place = Send(CB_INSERTSTRING, index, reinterpret_cast<LPARAM>(text.c_str()));
  // Both native errors, CB_ERR and CB_ERRSPACE, are negative. InsertItem relies on the exception
  // to take its own item out again.
  if (place < 0) throw CSystemError(CSystemError::kOutOfMemory);
}

void CRadioPopup::RemoveItem(std::uint32_t number, bool sync, bool redraw) {
  if (items_.empty()) return;
  number = std::clamp(number, 1U, GetItemCount());
  items_.erase(items_.begin() + (number - 1));
  // With value 3, removing item 1 keeps the same item selected as number 2. Removing item 3 itself
  // selects the one before it, and removing a selected first item leaves 0, none.
  if (value_ >= number) --value_;
  Send(CB_DELETESTRING, number - 1);
  if (sync) SyncSelection(redraw);
}

void CRadioPopup::RemoveAllItems(bool sync, bool redraw) {
  items_.clear();
  value_ = 0;
  Send(CB_RESETCONTENT);
  if (sync) SyncSelection(redraw);
}

// The native list can't change a text in place.
void CRadioPopup::ItemChanged(std::uint32_t number, bool redraw) {
  const CRadioPopupItem* item = GetItem(number);
  if (!item || item->IsSeparator()) return;
  // Deleting the selected row makes the native list lose its selection, so it is noted here and
  // put back after the new text is in.
  const std::uint32_t highlighted = GetHighlighted();
  Send(CB_DELETESTRING, number - 1);
  InsertNativeItem(number - 1);
  SetHighlighted(highlighted);
  // The closed field shows only the selected item, so a change to another one needs no refresh.
  if (number == value_) RefreshAll(redraw);
}

// The open list

bool CRadioPopup::IsOpen() const { return GetNativeControl() && Send(CB_GETDROPPEDSTATE); }

// None is -1 in the native list.
std::uint32_t CRadioPopup::GetHighlighted() const {
  return static_cast<std::uint32_t>(Send(CB_GETCURSEL) + 1);
}

void CRadioPopup::SetHighlighted(std::uint32_t number) {
  // The signed step makes 0 into -1, which clears the selection; unsigned 32-bit arithmetic would
  // give a large index instead on 64-bit systems.
  Send(CB_SETCURSEL, static_cast<WPARAM>(static_cast<std::intptr_t>(number) - 1));
}

void CRadioPopup::ShowItem(std::uint32_t number) {
  // This moves the native selection only; value_ stays as it is until Choose.
  SetHighlighted(number);
  RefreshAll(true);
}

// The next one in the direction that the user came from, else the former one.
std::uint32_t CRadioPopup::FindSelectableFrom(std::uint32_t number, std::uint32_t former) const {
  // Adding ~0U wraps around and so steps back by one. If item 2 is a separator, coming from 1
  // leads on to 3 and coming from 3 leads back to 1. The search ends at 0 or past the last item,
  // where GetItem finds nothing.
  const std::uint32_t step = number <= former ? ~0U : 1U;
  for (std::uint32_t next = number + step; GetItem(next); next += step) {
    if (IsItemSelectable(next)) return next;
  }
  return former;
}

bool CRadioPopup::HandleNotification(std::uint16_t notification) {
  switch (notification) {
    case CBN_SETFOCUS:
      SwitchTarget(true);
      break;
    case CBN_DROPDOWN:
      // The value at opening is kept so that Closed can return to it after a cancellation.
      openingValue_ = value_;
      cancelled_ = false;
      lastSelectable_ = 0;
      break;
    case CBN_SELCHANGE:
      // In a closed list a changed selection is left to Chosen, which would otherwise find it
      // already corrected.
      if (IsOpen()) Highlighted();
      break;
    case CBN_SELENDOK:
      Chosen();
      break;
    case CBN_SELENDCANCEL:
      ChoiceCancelled();
      break;
    case CBN_CLOSEUP:
      Closed();
      break;
  }
  return false;
}

void CRadioPopup::Highlighted() {
  // 0 means that nothing has been highlighted since the list opened, so the direction is judged
  // from the current value.
  if (lastSelectable_ == 0) lastSelectable_ = value_;
  std::uint32_t number = GetHighlighted();
  if (GetItem(number) && !IsItemSelectable(number)) {
    number = FindSelectableFrom(number, lastSelectable_);
    ShowItem(number);
  }
  lastSelectable_ = number;
}

void CRadioPopup::Chosen() {
  std::uint32_t number = GetHighlighted();
  if (GetItem(number) && !IsItemSelectable(number)) {
    // Picking an unselectable row in the open list returns to the current value. In the closed
    // list the arrow keys got there, so the search goes on in their direction.
    number = IsOpen() ? value_ : FindSelectableFrom(number, value_);
    ShowItem(number);
  }
  // Clearing this keeps Closed from undoing the choice.
  cancelled_ = false;
  lastSelectable_ = 0;
  Choose(number);
}

void CRadioPopup::ChoiceCancelled() {
  if (GetHighlighted() != value_) ShowItem(value_);
  // Only the display is put right here; Closed restores the value and reports it once the list has
  // shut.
  cancelled_ = true;
  lastSelectable_ = 0;
}

void CRadioPopup::Closed() {
  // The stored states are read and reset together, so that none of them carries over to the next
  // opening.
  const std::uint32_t opening = std::exchange(openingValue_, 0);
  lastSelectable_ = 0;
  if (std::exchange(cancelled_, false)) {
    ShowItem(opening);
    Choose(opening);
  }
  EndClick();
}

// The message is posted: the native list is in the middle of its own work.
void CRadioPopup::Choose(std::uint32_t number) {
  // The old value is needed after the new one is in place: it serves the message as both start and
  // former value.
  const std::uint32_t former = std::exchange(value_, number);
  SendSelectionMessage(former, former, number, false, true);
}

// Keys

// The open list takes all keys but shortcuts. The closed one leaves what is typed, and what presses
// buttons or moves on, to the window.
LRESULT CRadioPopup::HandleKeyMessage(const NativeMessage& message) {
  const CKeyboardMessage key(message.message, message.wParam, message.lParam, false);
  const bool open = IsOpen();
  // Shortcuts go to the window even while the list is open.
  bool toWindow = key.GetModifiers().HasCommand();
  if (key.GetID() == kMessageKeyDown) {
    // Remembers where the key press went, because its character message may arrive after the list
    // has closed. Enter in the open list closes it, and without this the character that follows
    // would go to the window as well.
    keyWentToList_ = open;
  } else {
    const CKeyStroke& stroke = key.GetStroke();
    if (key.GetID() == kMessageKeyChar && !open && !keyWentToList_) {
      toWindow |=
          stroke.IsPrintable() || stroke.character == '\t' || stroke.IsEnter() || stroke.IsEscape();
    }
    // The mark holds for one message after the key press, whatever that message is.
    keyWentToList_ = false;
  }
  if (toWindow) return CSystemControl::HandleKeyMessage(message);
  return CallNativeProc(message);
}

// Items that draw themselves

bool CRadioPopup::DrawItem(const DRAWITEMSTRUCT& request) {
  CRadioPort port(request.hDC);
  // The system passes -1 for the closed field when nothing is selected; read as signed, it is
  // negative.
  const bool isNone = static_cast<std::int32_t>(request.itemID) < 0;
  const CRect rect = ToCRect(request.rcItem);
  if (CRadioPopupItem* item = isNone ? GetCurrentItem() : GetItemAt(request.itemID)) {
    // Only with kRadio_CustomItems does an item's own Draw decide its look; the others share the
    // plain form.
    const bool isCustom = options_ & kRadio_CustomItems;
    isCustom ? item->Draw(port, rect, request) : item->DrawPlain(port, rect, request);
    return true;
  }
  // With no item to draw, the area must still be filled, and it looks selected only while the pane
  // can act.
  port.FillItem(request, CanAct() && (request.itemState & ODS_SELECTED));
  if (request.itemState & ODS_FOCUS) DrawFocusRect(request.hDC, &request.rcItem);
  return true;
}

}  // namespace Vantor
