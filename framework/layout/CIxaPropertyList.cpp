#include "framework/layout/CIxaPropertyList.h"

namespace Vantor {
namespace {

void Require(bool allowed) {
  if (!allowed) throw std::invalid_argument("the property is of another kind");
}

}  // namespace

const std::optional<std::int32_t>& CIxaVariableProperty::GetNumber() const {
  Require(HoldsNumber());
  return number_;
}

const std::optional<std::string>& CIxaVariableProperty::GetText() const {
  Require(GetKind() == EIxaPropertyKind::kText);
  return text_;
}

void CIxaVariableProperty::SetNumber(std::int32_t number) {
  Require(HoldsNumber());
  ClearValue();
  number_ = number;
}

void CIxaVariableProperty::SetText(std::string_view text) {
  Require(!GetKind() || GetKind() == EIxaPropertyKind::kText);
  ClearValue();
  text_ = text;
}

void CIxaVariableProperty::ClearValue() {
  number_.reset();
  text_.reset();
}

void CIxaVariablePropertyList::AddNumber(std::string_view name, std::int32_t number) {
  CIxaVariableProperty property(name, EIxaPropertyKind::kNumber);
  property.SetNumber(number);
  Append(std::move(property));
}

void CIxaVariablePropertyList::AddText(std::string_view name, std::string_view text) {
  CIxaVariableProperty property(name, EIxaPropertyKind::kText);
  property.SetText(text);
  Append(std::move(property));
}

}  // namespace Vantor
