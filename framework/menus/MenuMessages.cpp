#include "framework/menus/MenuMessages.h"

#include "framework/foundation/CMessenger.h"

namespace Vantor {

std::unique_ptr<CMessage> CMenuMessage::Clone() const {
  return std::make_unique<CMenuMessage>(*this);
}

bool CMenuMessage::RouteTo(CMessenger& messenger) const { return messenger.DispatchMenu(*this); }

void CMenuMessage::Enable(bool enabled) const {
  if (item_) item_->SetEnabled(enabled, menu_, position_);
}

void CMenuMessage::SetText(const CString& text) const {
  if (item_) item_->SetText(text, menu_, position_);
}

std::unique_ptr<CMessage> CMenuCommand::Clone() const {
  return std::make_unique<CMenuCommand>(*this);
}

}  // namespace Vantor
