#include "framework/menus/CMenuItem.h"

#include <algorithm>
#include <numeric>

#include "framework/foundation/CMessenger.h"
#include "framework/menus/CKeyboardMessage.h"
#include "framework/menus/CMenu.h"
#include "platform/Menus.h"

namespace Vantor {

// Any item

std::uint32_t CMenuItem::GetIndex() const { return parent_ ? parent_->IndexOf(this) : 0; }
CMenu* CMenuItem::GetMenu() { return parent_ ? parent_->GetMenu() : nullptr; }
CMessenger* CMenuItem::GetTarget() { return parent_ ? parent_->GetTarget() : nullptr; }

void CMenuItem::Detach() {
  if (parent_) parent_->RemoveItem(this);
}

std::uint32_t CMenuItem::GetNativePosition() const {
  return parent_ ? parent_->NativePositionOf(this) : 0;
}

CMenuItem* CMenuItem::FindByNativePosition(std::uint32_t position) {
  std::uint32_t counter = GetNativePosition();
  return FindFrom(position, counter);
}

bool CMenuItem::LocateNative(CMenu*& menu, std::uint32_t& position) const {
  menu = parent_ ? parent_->GetMenu() : nullptr;
  position = menu ? parent_->NativePositionOf(this) : 0;
  return menu;
}

void CMenuItem::AttachNative() {
  CMenu* menu;
  std::uint32_t position;
  if (LocateNative(menu, position)) InsertNative(*menu, position);
}

void CMenuItem::DetachNative() {
  CMenu* menu;
  std::uint32_t position;
  if (LocateNative(menu, position)) RemoveNative(*menu, position + GetNativeCount());
}

void CMenuItem::UpdateStatus(bool keysOnly, bool skip) {
  CMenu* menu = GetMenu();
  CMessenger* target = GetTarget();
  if (!target) {
    ResetNative(menu, GetNativePosition());
    return;
  }
  if (!skip) target->NotifyUpward(menu, keysOnly);
  SendStatus(*target, menu, GetNativePosition(), keysOnly, skip);
}

void CMenuItem::Refresh() {
  if (CMenu* menu = GetMenu()) ResetNative(menu, GetNativePosition());
}

// Groups

CGroupItem::~CGroupItem() {
  CMenuItem::Detach();
  DeleteAllItems();
}

void CGroupItem::InsertItem(std::uint32_t index, CMenuItem* item) {
  item->CMenuItem::Detach();
  items_.insert(items_.begin() + std::min(index, GetItemCount()), item);
  item->parent_ = this;
  item->AttachNative();
}

CMenuItem* CGroupItem::RemoveItemAt(std::uint32_t index) {
  if (index >= items_.size()) return nullptr;
  CMenuItem* item = items_[index];
  item->DetachNative();
  item->parent_ = nullptr;
  items_.erase(items_.begin() + index);
  return item;
}

void CGroupItem::DetachAllItems() {
  while (!items_.empty()) RemoveItemAt(GetItemCount() - 1);
}

void CGroupItem::DeleteAllItems() {
  while (!items_.empty()) DeleteItemAt(GetItemCount() - 1);
}

std::uint32_t CGroupItem::IndexOf(const CMenuItem* item) const {
  return static_cast<std::uint32_t>(std::ranges::find(items_, item) - items_.begin());
}

std::uint32_t CGroupItem::NativeCountBefore(const CMenuItem* item) const {
  return std::accumulate(
      items_.begin(), std::ranges::find(items_, item), 0U,
      [](std::uint32_t count, const CMenuItem* each) { return count + each->GetNativeCount(); });
}

CMenuItem* CGroupItem::FindMenu(CMenuID id) {
  for (CMenuItem* item : items_) {
    if (CMenuItem* found = item->FindMenu(id)) return found;
  }
  return nullptr;
}

CMenuItem* CGroupItem::FindItem(CCommandID id) {
  if (id.IsNull()) return nullptr;
  if (id == GetCommandID()) return this;
  for (CMenuItem* item : items_) {
    if (CMenuItem* found = item->FindItem(id)) return found;
  }
  return nullptr;
}

CMenuItem* CGroupItem::FindFrom(std::uint32_t position, std::uint32_t& counter) {
  for (CMenuItem* item : items_) {
    if (CMenuItem* found = item->FindFrom(position, counter)) return found;
  }
  return nullptr;
}

bool CGroupItem::HandleKey(const CKeyboardMessage& message) {
  // A command may change the menu: nothing here is touched after it.
  for (CMenuItem* item : items_) {
    if (item->HandleKey(message)) return true;
  }
  return false;
}

std::uint32_t CGroupItem::InsertNative(CMenu& menu, std::uint32_t position) {
  for (CMenuItem* item : items_) position = item->InsertNative(menu, position);
  return position;
}

std::uint32_t CGroupItem::RemoveNative(CMenu& menu, std::uint32_t end) {
  for (std::size_t i = items_.size(); i-- > 0;) end = items_[i]->RemoveNative(menu, end);
  return end;
}

std::uint32_t CGroupItem::ResetNative(CMenu* menu, std::uint32_t position) {
  for (CMenuItem* item : items_) position = item->ResetNative(menu, position);
  return position;
}

std::uint32_t CGroupItem::SendStatus(CMessenger& target, CMenu* menu, std::uint32_t position,
                                     bool keysOnly, bool skip) {
  if (skip) return position + GetNativeCount();
  for (std::size_t i = 0; i < items_.size(); ++i) {
    position = items_[i]->SendStatus(target, menu, position, keysOnly, false);
  }
  return position;
}

// Items with one entry

std::uint32_t CSoloItem::RemoveNative(CMenu& menu, std::uint32_t end) {
  menu.RemoveNativeItem(end - 1);
  return end - 1;
}

CSeparatorItem::CSeparatorItem(CGroupItem* group) : CSoloItem(CCommandID()) {
  if (group) group->AppendItem(this);
}

std::uint32_t CSeparatorItem::InsertNative(CMenu& menu, std::uint32_t position) {
  menu.InsertNativeItem(position, MFT_SEPARATOR, 0, 0, {});
  return position + 1;
}

CTextItem::CTextItem(CGroupItem* group, const CString& text, const CKeyCommand& keys, CCommandID id,
                     std::uint32_t options)
    : CSoloItem(id), CItemState(options & 0xFF), baseText_(text), keys_(keys) {
  text_ = baseText_.Localize();
  if (group) group->AppendItem(this);
}

std::u16string CTextItem::GetLabel() const {
  std::u16string label = text_.ToWide();
  CString shortcut;
  if (keys_.GetText(shortcut)) label += u"\t" + shortcut.ToWide();
  if (!Has(kMenuItem_LiteralAmpersands)) return label;
  for (std::size_t i = 0; (i = label.find(u'&', i)) != std::u16string::npos; i += 2) {
    label.insert(i, 1, u'&');
  }
  return label;
}

std::uint32_t CTextItem::InsertNative(CMenu& menu, std::uint32_t position) {
  const UINT state = (IsChecked() ? MFS_CHECKED : 0) | (IsEnabled() ? MFS_ENABLED : MFS_DISABLED);
  menu.InsertNativeItem(position, MFT_STRING, state, GetCommandID().GetValue(), GetLabel());
  return position + 1;
}

void CTextItem::SetEnabled(bool enabled, CMenu* menu, std::uint32_t position) {
  if (enabled != IsEnabled()) {
    Set(kMenuItem_Enabled, enabled);
    if (menu || LocateNative(menu, position)) menu->SetNativeItemEnabled(position, enabled);
  }
  Set(kEnabledKnown, true);
}

void CTextItem::SetChecked(bool checked, CMenu* menu, std::uint32_t position) {
  if (checked != IsChecked()) {
    Set(kMenuItem_Checked, checked);
    if (menu || LocateNative(menu, position)) menu->SetNativeItemChecked(position, checked);
  }
  Set(kCheckedKnown, true);
}

void CTextItem::SetText(const CString& text, CMenu* menu, std::uint32_t position) {
  CString shown = text;
  if (shown.Localize() != text_) {
    text_ = shown;
    ShowLabel(menu, position);
  }
  Set(kTextKnown, true);
}

void CTextItem::SetKeyCommand(const CKeyCommand& keys) {
  if (keys == keys_) return;
  keys_ = keys;
  ShowLabel(nullptr, 0);
}

void CTextItem::ShowLabel(CMenu* menu, std::uint32_t position) {
  if (menu || LocateNative(menu, position)) menu->SetNativeItemText(position, GetLabel());
}

void CTextItem::ApplyDefaults(CMenu* menu, std::uint32_t position) {
  if (!ResetsUnanswered()) return;
  if (!Has(kEnabledKnown)) SetEnabled(IsEnabledByDefault(), menu, position);
  if (!Has(kCheckedKnown)) SetChecked(IsCheckedByDefault(), menu, position);
  if (!Has(kTextKnown)) SetText(baseText_, menu, position);
}

std::uint32_t CTextItem::ResetNative(CMenu* menu, std::uint32_t position) {
  Set(kEnabledKnown | kCheckedKnown | kTextKnown, false);
  ApplyDefaults(menu, position);
  return position + 1;
}

std::uint32_t CTextItem::SendStatus(CMessenger& target, CMenu* menu, std::uint32_t position,
                                    bool keysOnly, bool skip) {
  const bool asks = !skip && WantsStatus() && (!keysOnly || keys_.key != EKeyCode::kNone);
  if (asks) {
    Set(kEnabledKnown | kCheckedKnown | kTextKnown, false);
    target.DispatchMenu(
        CMenuMessage(CObjID(GetCommandID().GetValue()), this, menu, position, keysOnly));
    ApplyDefaults(menu, position);
  }
  return position + 1;
}

bool CTextItem::HandleKey(const CKeyboardMessage& message) {
  if (!IsEnabled() || keys_.key == EKeyCode::kNone || !keys_.Matches(message, false)) return false;
  Invoke(CCommandEvent(this, message.GetModifiers(), message.GetTime(), true, false));
  return true;
}

bool CCommandItem::Invoke(const CCommandEvent&) {
  CMessenger* target = GetTarget();
  return target && target->DispatchCommand(CMenuCommand(this));
}

}  // namespace Vantor
