#include "framework/controls/CComboBox.h"

#include <algorithm>
#include <utility>

#include "framework/draw/CSystemPort.h"
#include "framework/foundation/Rects.h"
#include "framework/foundation/StandardIDs.h"
#include "framework/menus/CKeyboardMessage.h"
#include "framework/panes/CEditString.h"
#include "framework/window/CWindow.h"
#include "platform/Controls.h"

namespace Vantor {
namespace {

const CPaneBuilder<CComboBox> builder("CComboBox");

constexpr std::int32_t kButtonWidth = 19;
constexpr std::int32_t kButtonSpace = 22;  // beside the text
constexpr std::int32_t kUsualWidth = 54;
constexpr std::int32_t kEditableSpace = 6;  // above and below the text
constexpr std::int32_t kListSpace = 8;

std::int32_t GetHeight(CSystemPort& port, const CFont& font, bool editable) {
  return port.GetFontInfo(font).GetLineHeight() + (editable ? kEditableSpace : kListSpace);
}

std::uint32_t ToRadioOptions(std::uint32_t comboOptions) {
  return comboOptions & kCombo_CustomItems ? std::uint32_t{kRadio_CustomItems} : 0;
}

}  // namespace

// Leaves the decisions on its keys to the combo box, which by default asks it.
class CComboBox::Field : public CEditString {
 public:
  Field(CComboBox& combo, std::int32_t maxCharacters)
      : CEditString(&combo, combo.GetTextInterior(), 0, kBind_Sizeable, kComboBoxEdit, {},
                    kEdit_NoFrame | kEdit_IgnoreFKeys, *combo.GetFont(), kAlign_Left,
                    maxCharacters),
        combo_(combo) {
    SetUpDownExits(true);
  }

  bool IsOwnExitKey(const CKeyboardMessage& key) const { return CEditString::IsExitKey(key); }
  bool AcceptsOwnKey(const CKeyboardMessage& key) const { return CEditString::AcceptsKey(key); }
  bool HandleOwnKey(const CKeyboardMessage& key, bool& passOn) {
    const KeyAnswer answer = CEditString::HandleEditKey(key);
    passOn = answer == KeyAnswer::kToWindow;
    return answer != KeyAnswer::kUnhandled;
  }

 protected:
  bool IsExitKey(const CKeyboardMessage& key) const override { return combo_.FilterKey(key); }
  bool AcceptsKey(const CKeyboardMessage& key) const override { return combo_.AcceptChar(key); }
  KeyAnswer HandleEditKey(const CKeyboardMessage& key) override {
    bool passOn = false;
    const bool handled = combo_.HandleEditKey(key, passOn);
    if (passOn) return KeyAnswer::kToWindow;
    return handled ? KeyAnswer::kHandled : KeyAnswer::kUnhandled;
  }
  bool SendCommand() override {
    return !combo_.GetID().IsNull() && Tell(CCommandMessage(&combo_, combo_.GetID()));
  }

 private:
  CComboBox& combo_;
};

CComboBox::CComboBox(CView* parent, CViewParams& params)
    : CRadioPopup(parent, params, ToRadioOptions(params.GetComboOptions(0)), CBS_DROPDOWNLIST, 4) {
  if (!(params.GetComboOptions(0) & kCombo_Editable)) return;
  field_ = new Field(*this, params.GetMaxCharacters(0));  // this view owns it
  SetTargetLevels(true, true, false);                     // the Tab key goes to the field
  if (!GetNativeControl()) return;
  SetWindowPos(GetNativeControl(), field_->GetNativeControl(), 0, 0, 0, 0,
               SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);  // behind it
}

void CComboBox::Dispose() {
  field_ = nullptr;
  CRadioPopup::Dispose();
}

// The text

CString CComboBox::GetEditText() const { return field_ ? field_->GetText() : CString(); }

void CComboBox::SetEditText(const CString& text, bool localize, bool redrawNow) {
  if (field_) field_->SetText(text, localize, redrawNow);
}

std::uint32_t CComboBox::FindItem(const CString& text) const {
  for (const bool caseSensitive : {true, false}) {
    for (std::uint32_t number = 1; number <= GetItemCount(); ++number) {
      if (IsItemSelectable(number) &&
          text.CollateCompare(GetItemText(number), caseSensitive, true, true) == 0) {
        return number;
      }
    }
  }
  return 0;
}

bool CComboBox::MatchTextToItem() {
  const std::uint32_t number = FindItem(GetEditText());
  if (number == GetValue()) return false;
  StoreValue(number);
  CRadioPopup::SyncSelection(false);  // the list will open at it; what is typed stays
  return true;
}

CString CComboBox::GetItemOrEditText(std::uint32_t number) const {
  return GetItem(number) ? GetItemText(number) : GetEditText();
}

void CComboBox::TextChanged(std::uint32_t code) {
  const std::uint32_t former = GetValue();
  const bool changed = MatchTextToItem();
  if (GetID().IsNull()) return;
  const CViewWatch watch(this);
  PassUpValue(CValueMessage(this, GetID(), code));
  if (changed && watch.IsAlive()) SendSelectionMessage(former, former, GetValue(), false, false);
}

bool CComboBox::HandleValue(const CValueMessage& message) {
  if (!field_ || message.GetSource() != field_) return CRadioPopup::HandleValue(message);
  switch (message.GetCode()) {
    case kValueEdited:
      TextChanged(kValueCommitted);
      break;
    case kValueEditEnds:
      TextChanged(kValueEditEnds);
      break;
    default:
      if (!GetID().IsNull()) PassUpValue(CValueMessage(this, GetID(), message.GetCode()));
  }
  return true;
}

// The list

// A text that is no item's stays when items come.
void CComboBox::InsertItem(std::unique_ptr<CRadioPopupItem> item, std::uint32_t number, bool sync,
                           bool redraw) {
  CRadioPopup::InsertItem(std::move(item), number, sync && GetValue() != 0, redraw);
}

void CComboBox::SyncSelection(bool redraw) {
  CRadioPopup::SyncSelection(redraw);
  SetEditText(GetItemText(GetValue()), false, redraw);
}

void CComboBox::SendSelectionMessage(std::uint32_t start, std::uint32_t former,
                                     std::uint32_t present, bool tracking, bool post) {
  const bool fromList = post && present != former;
  if (fromList) SetEditText(GetItemText(present), false, false);
  CRadioPopup::SendSelectionMessage(start, former, present, tracking, post);
}

// The keyboard comes back to the field.
bool CComboBox::HandleNotification(std::uint16_t notification) {
  const CViewWatch watch(this);
  const bool handled = CRadioPopup::HandleNotification(notification);
  if (notification == CBN_CLOSEUP && watch.IsAlive() && field_ && IsTarget()) {
    field_->SwitchTargetByUser(false);
  }
  return handled;
}

bool CComboBox::FindSelectable(std::uint32_t& number, bool backward) const {
  const std::uint32_t count = GetItemCount();
  if (count == 0) {
    number = 0;
    return false;
  }
  number = std::clamp(number, 1U, count);
  while (!IsItemSelectable(number)) {
    if (number == (backward ? 1 : count)) return false;
    backward ? --number : ++number;
  }
  return true;
}

void CComboBox::StepItem(bool backward) {
  const std::uint32_t former = GetValue();
  if (backward && former == 1) return;
  std::uint32_t next = backward ? former - 1 : former + 1;
  if (former == 0) next = 1;
  if (!FindSelectable(next, backward) || next == former) return;
  SetValue(next, true);
  SendSelectionMessage(former, former, next, false, true);
}

bool CComboBox::FilterKey(const CKeyboardMessage& message) const {
  return field_->IsOwnExitKey(message);
}

bool CComboBox::HandleEditKey(const CKeyboardMessage& message, bool& passOn) {
  return field_->HandleOwnKey(message, passOn);
}

bool CComboBox::AcceptChar(const CKeyboardMessage& message) const {
  return field_->AcceptsOwnKey(message);
}

// As in the system's own lists: the arrows choose, and with Alt they open the list.
bool CComboBox::HandleKey(const CKeyboardMessage& message) {
  const bool up = message.IsKeyDown(EKeyCode::kUp);
  const bool isArrow = up || message.IsKeyDown(EKeyCode::kDown);
  if (!isArrow || !field_ || !field_->IsTarget()) return CRadioPopup::HandleKey(message);
  if (message.GetModifiers().HasAlt()) {
    if (SwitchTarget(false)) SendMessageW(GetNativeControl(), CB_SHOWDROPDOWN, TRUE, 0);
  } else {
    StepItem(up);
  }
  return true;
}

bool CComboBox::DrawItem(const DRAWITEMSTRUCT& request) {
  const bool isNone = static_cast<std::int32_t>(request.itemID) < 0 && !GetCurrentItem();
  return !(field_ && isNone) && CRadioPopup::DrawItem(request);
}

// Size

CRect CComboBox::GetTextRect() const {
  CRect rect = GetBounds();
  rect.right -= kButtonWidth;
  return rect;
}

CRect CComboBox::GetTextInterior() const { return ShrinkBy(GetTextRect(), CEditString::kFrame); }

CRect CComboBox::GetButtonRect() const {
  CRect rect = GetBounds();
  rect.left = rect.right - kButtonWidth;
  return rect;
}

CPoint CComboBox::GetSizeFor(const char* text) const {
  CSystemPort* port = GetPort();
  if (!port) return {};
  return {port->GetTextWidth(text, *GetFont()) + kButtonSpace,
          GetHeight(*port, *GetFont(), field_)};
}

void CPaneBuilder<CComboBox>::RegisterConstants(CViewParams& params) {
  params.DefineConstants(
      {NAMED(kCombo_NoOptions), NAMED(kCombo_Editable), NAMED(kCombo_CustomItems)});
}

void CPaneBuilder<CComboBox>::ResolveSize(CWindow* context, CViewParams& params) {
  const bool editable = params.GetComboOptions(0) & kCombo_Editable;
  params.CompleteSize(
      kUsualWidth + params.GetPadWidth(0),
      GetHeight(*context->GetPort(), params.GetControlFont(), editable) + params.GetPadHeight(0));
  CPaneBuilder<CPane>::ResolveSize(context, params);
}

CView* CPaneBuilder<CComboBox>::Build(CView* parent, CViewParams& params) {
  return new CComboBox(parent, params);  // the parent owns it
}

}  // namespace Vantor
