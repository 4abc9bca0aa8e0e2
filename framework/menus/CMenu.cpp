#include "framework/menus/CMenu.h"

#include <utility>

#include "framework/foundation/CException.h"
#include "framework/foundation/CMessenger.h"
#include "framework/foundation/Clock.h"
#include "framework/foundation/StandardIDs.h"
#include "platform/Menus.h"

namespace Vantor {
namespace {

MENUITEMINFOW MakeInfo(UINT mask) {
  MENUITEMINFOW info{};
  info.cbSize = sizeof info;
  info.fMask = mask;
  return info;
}

LPWSTR ToTypeData(const std::u16string& text) { return const_cast<LPWSTR>(text.c_str()); }

// The flag of the third that the alignment lies in.
UINT ChooseFlag(double alignment, UINT middle, UINT end) {
  return alignment > 2.0 / 3.0 ? end : alignment > 1.0 / 3.0 ? middle : 0;
}

}  // namespace

// Gives the menu its target for as long as it shows. What is chosen may delete the menu.
class CMenu::Showing {
 public:
  Showing(CMenu& menu, CMessenger* target)
      : menu_(&menu),
        former_(menu.SwapTarget(target)),
        outer_(std::exchange(menu.showing_, this)) {}
  Showing(const Showing&) = delete;
  Showing& operator=(const Showing&) = delete;
  ~Showing() {
    if (!menu_) return;
    menu_->SwapTarget(former_);
    menu_->closedAt_ = lastClosedAt_ = GetTickSeconds();
    menu_->showing_ = outer_;
  }

  bool IsOver() const { return !menu_; }
  void MenuGone() {
    menu_ = nullptr;
    if (outer_) outer_->MenuGone();
  }

 private:
  CMenu* menu_;
  CMessenger* former_;
  Showing* outer_;
};

CMenu::CMenu(CMessenger* target, CMenuID id, std::uint32_t options)
    : CGroupItem(CCommandID(id.GetValue())),
      CItemState(options & (kMenuItem_NoStatus | kMenuItem_KeepState | kMenuItem_Enabled |
                            kMenuItem_EnabledByDefault)),
      handle_(CreatePopupMenu()),
      target_(target) {
  if (!handle_) throw CSystemError(CSystemError::kOutOfMemory);
}

CMenu::~CMenu() {
  if (showing_) showing_->MenuGone();
  CMenu::RemoveAllItems();
  DestroyMenu(handle_);
}

void CMenu::RemoveAllItems() {
  Detach();
  DeleteAllItems();
}

void CMenu::Detach() {
  if (CMenuOwner* owner = std::exchange(owner_, nullptr)) owner->MenuDetached(*this);
  CGroupItem::Detach();
}

CMessenger* CMenu::SwapTarget(CMessenger* target) { return std::exchange(target_, target); }

CMessenger* CMenu::GetTarget() {
  if (target_) return target_;
  if (CMessenger* target = owner_ ? owner_->GetMenuTarget() : nullptr) return target;
  return GetParent() ? GetParent()->GetTarget() : CMessenger::GetTarget();
}

// Showing

void CMenu::PopUp(CMessenger* target, const CMouseButtonEvent& event, double alignX,
                  double alignY) {
  if (!target) target = CMessenger::GetTarget();
  const HWND window = target ? target->GetNativeWindow() : nullptr;
  if (!window) return;
  const Showing showing(*this, target);

  const UINT flags = TPM_RETURNCMD | TPM_NONOTIFY |
                     (event.button == kMouseButtonContext ? TPM_RIGHTBUTTON : 0) |
                     ChooseFlag(alignX, TPM_CENTERALIGN, TPM_RIGHTALIGN) |
                     ChooseFlag(alignY, TPM_VCENTERALIGN, TPM_BOTTOMALIGN);
  UpdateStatus(false, false);
  const BOOL chosen =
      TrackPopupMenu(handle_, flags, event.location.x, event.location.y - 1, 0, window, nullptr);
  if (chosen == 0 || chosen == -1 || showing.IsOver()) return;
  CMenuItem* item = FindItem(CCommandID(static_cast<std::uint32_t>(chosen)));
  if (item) item->Invoke(CCommandEvent(item, event.modifiers, event.time, false, false));
}

bool CMenu::ClosedSince(double time) const {
  return closedAt_ && GetSecondsBetween(time, *closedAt_) >= 0;
}

bool CMenu::AnyClosedSince(double time) {
  return lastClosedAt_ && GetSecondsBetween(time, *lastClosedAt_) >= 0;
}

// State

void CMenu::SetEnabled(bool enabled, CMenu*, std::uint32_t) {
  if (enabled != IsEnabled()) {
    Set(kMenuItem_Enabled, enabled);
    if (owner_) owner_->MenuEnabledChanged(*this);
    CMenu* menu;
    std::uint32_t position;
    if (LocateNative(menu, position)) menu->SetNativeItemEnabled(position, enabled);
  }
  Set(kEnabledKnown, true);
}

void CMenu::SetText(const CString& text, CMenu*, std::uint32_t) {
  CString title = text;
  if (title.Localize() == title_) return;
  title_ = title;
  if (owner_) owner_->MenuTitleChanged(*this);
  CMenu* menu;
  std::uint32_t position;
  if (LocateNative(menu, position)) menu->SetNativeItemText(position, title_.ToWide());
}

std::uint32_t CMenu::ResetNative(CMenu*, std::uint32_t position) {
  if (ResetsUnanswered()) SetEnabled(IsEnabledByDefault(), nullptr, 0);
  CGroupItem::ResetNative(this, 0);
  return position + 1;
}

std::uint32_t CMenu::SendStatus(CMessenger& target, CMenu* menu, std::uint32_t position,
                                bool keysOnly, bool skip) {
  if (WantsStatus()) {
    Set(kEnabledKnown, false);
    target.DispatchMenu(
        CMenuMessage(CObjID(GetCommandID().GetValue()), this, menu, position, keysOnly));
    if (ResetsUnanswered() && !Has(kEnabledKnown)) SetEnabled(IsEnabledByDefault(), nullptr, 0);
  }
  CGroupItem::SendStatus(target, this, 0, keysOnly, skip);
  return position + 1;
}

// As an item

CMenuItem* CMenu::FindMenu(CMenuID id) {
  return id == GetMenuID() ? this : CGroupItem::FindMenu(id);
}

CMenuItem* CMenu::FindByNativePosition(std::uint32_t position) {
  std::uint32_t counter = 0;
  return CGroupItem::FindFrom(position, counter);
}

CMenuItem* CMenu::FindFrom(std::uint32_t position, std::uint32_t& counter) {
  return counter++ == position ? this : nullptr;
}

std::uint32_t CMenu::InsertNative(CMenu& menu, std::uint32_t position) {
  menu.InsertNativeItem(position, MFT_STRING, IsEnabled() ? MFS_ENABLED : MFS_DISABLED,
                        GetCommandID().GetValue(), title_.ToWide(), handle_);
  return position + 1;
}

std::uint32_t CMenu::RemoveNative(CMenu& menu, std::uint32_t end) {
  menu.RemoveNativeItem(end - 1);
  return end - 1;
}

// Native entries

void CMenu::InsertNativeItem(std::uint32_t position, UINT type, UINT state, std::uint32_t command,
                             const std::u16string& text, HMENU subMenu) {
  const bool isSeparator = type & MFT_SEPARATOR;
  MENUITEMINFOW info = MakeInfo(isSeparator ? MIIM_TYPE : MIIM_STATE | MIIM_ID | MIIM_TYPE);
  if (subMenu) info.fMask |= MIIM_SUBMENU;
  info.fType = type;
  info.fState = state;
  info.wID = command;
  info.hSubMenu = subMenu;
  info.dwTypeData = ToTypeData(text);
  InsertMenuItemW(handle_, position, TRUE, &info);
}

void CMenu::RemoveNativeItem(std::uint32_t position) {
  RemoveMenu(handle_, position, MF_BYPOSITION);
}

void CMenu::ChangeNativeState(std::uint32_t position, UINT bits, bool on) {
  MENUITEMINFOW info = MakeInfo(MIIM_STATE);
  if (!GetMenuItemInfoW(handle_, position, TRUE, &info)) return;
  info.fState = on ? info.fState | bits : info.fState & ~bits;
  SetMenuItemInfoW(handle_, position, TRUE, &info);
}

void CMenu::SetNativeItemEnabled(std::uint32_t position, bool enabled) {
  ChangeNativeState(position, MFS_DISABLED, !enabled);
}

void CMenu::SetNativeItemChecked(std::uint32_t position, bool checked) {
  ChangeNativeState(position, MFS_CHECKED, checked);
}

void CMenu::SetNativeItemText(std::uint32_t position, const std::u16string& text) {
  MENUITEMINFOW info = MakeInfo(MIIM_TYPE);
  info.fType = MFT_STRING;
  info.dwTypeData = ToTypeData(text);
  SetMenuItemInfoW(handle_, position, TRUE, &info);
}

}  // namespace Vantor
