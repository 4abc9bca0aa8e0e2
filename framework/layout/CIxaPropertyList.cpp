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
  text_ = std::string(text);
}

void CIxaVariableProperty::ClearValue() {
  number_.reset();
  text_.reset();
}

void CIxaVariablePropertyList::AddNumberWithFlags(std::string_view name, std::int32_t number,
                                                  Flag first, Flag second) {
  CIxaVariableProperty property(name, EIxaPropertyKind::kNumber);
  property.SetNumber(number);
  AppendFlagged(std::move(property), first, second);
}

void CIxaVariablePropertyList::AddTextWithFlags(std::string_view name, std::string_view text,
                                                Flag first, Flag second) {
  CIxaVariableProperty property(name, EIxaPropertyKind::kText);
  property.SetText(text);
  AppendFlagged(std::move(property), first, second);
}

void CIxaVariablePropertyList::AppendFlagged(CIxaVariableProperty property, Flag first,
                                             Flag second) {
  if (first) property.SetFirstFlag(*first);
  if (second) property.SetSecondFlag(*second);
  Append(std::move(property));
}

}  // namespace Vantor
