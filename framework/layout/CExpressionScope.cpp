#include "framework/layout/CExpressionScope.h"

namespace Vantor {
namespace {

struct NamedNumber {
  const char* name;
  std::int32_t number;
};

constexpr NamedNumber kStandardConstants[] = {
    {"true", 1},         {"false", 0},      {"align_fill", 1},         {"align_center", 2},
    {"align_left", 4},   {"align_top", 4},  {"align_proportional", 3}, {"align_right", 5},
    {"align_bottom", 5}, {"frame_none", 0}, {"frame_bevel", 1},        {"frame_rectangle", 2},
    {"place_column", 0}, {"place_row", 1},  {"place_offscreen", 2},
};

}  // namespace

CLayoutValue::CLayoutValue(std::string_view text) : text(text) {
  if (text.size() != 4) return;
  std::uint32_t code = 0;
  for (const char c : text) code = code << 8 | static_cast<std::uint8_t>(c);
  number = static_cast<std::int32_t>(code);
}

void CExpressionScope::Define(std::string_view name, const CLayoutValue& value) {
  const auto found = variables_.find(name);
  if (found != variables_.end()) {
    found->second = value;
  } else {
    variables_.emplace(strings_.Store(name), value);
  }
}

const CLayoutValue* CExpressionScope::Lookup(std::string_view name) const {
  for (const CExpressionScope* scope = this; scope; scope = scope->parent_) {
    const auto found = scope->variables_.find(name);
    if (found != scope->variables_.end()) return &found->second;
  }
  return nullptr;
}

bool CExpressionScope::GetBool(std::string_view name, bool& value) const {
  const CLayoutValue* found = Lookup(name);
  if (found) value = found->number != 0;
  return found;
}

bool CExpressionScope::GetNumber(std::string_view name, std::int32_t& value) const {
  const CLayoutValue* found = Lookup(name);
  if (found) value = found->number;
  return found;
}

bool CExpressionScope::GetText(std::string_view name, std::string_view& value) const {
  const CLayoutValue* found = Lookup(name);
  if (found) value = found->text;
  return found;
}

bool CExpressionScope::GetGivenNumber(std::string_view name, std::int32_t& value) const {
  for (const CExpressionScope* scope = this; scope; scope = scope->parent_) {
    const auto found = scope->variables_.find(name);
    if (found == scope->variables_.end() || found->second.number == kUndefinedNumber) continue;
    value = found->second.number;
    return true;
  }
  return false;
}

void CExpressionScope::ListVariables(CIxaVariablePropertyList& list) const {
  for (const auto& [name, value] : variables_) {
    if (value.text.data()) {
      list.AddText(name, value.text);
    } else if (value.number != kUndefinedNumber) {
      list.AddNumber(name, value.number);
    } else {
      list.Append(CIxaVariableProperty(name, EIxaPropertyKind::kNone));
    }
  }
}

void DefineStandardConstants(CExpressionScope& scope) {
  for (const auto& [name, number] : kStandardConstants) scope.DefineNumber(name, number);
}

}  // namespace Vantor
