// The variables of one place in a layout, and how values are read there. A name that the scope
// doesn't have is looked up in the scopes around it.
#pragma once

#include <cstdint>
#include <string_view>
#include <unordered_map>

#include "framework/layout/CIxaPropertyList.h"
#include "framework/layout/CStringPool.h"

namespace Vantor {

class CTextCursor;

// What a variable has when it is no number.
inline constexpr std::int32_t kUndefinedNumber = INT32_MIN;

// An expression has no text (the view without data), a text no number. A text of four bytes has
// both: it may be meant as a four-character code.
struct CLayoutValue {
  CLayoutValue() = default;
  explicit CLayoutValue(std::int32_t number) : number(number) {}
  explicit CLayoutValue(std::string_view text);

  std::int32_t number = kUndefinedNumber;
  std::string_view text;
};

class CExpressionScope {
 public:
  // The pool keeps the names and texts.
  explicit CExpressionScope(CStringPool& strings, const CExpressionScope* parent = nullptr)
      : strings_(strings), parent_(parent) {}
  CExpressionScope(const CExpressionScope&) = delete;
  CExpressionScope& operator=(const CExpressionScope&) = delete;

  const CExpressionScope* GetParent() const { return parent_; }
  CStringPool& GetStrings() const { return strings_; }

  // Hides a variable of that name further out. The value's text has to be in the pool.
  void Define(std::string_view name, const CLayoutValue& value);
  void DefineNumber(std::string_view name, std::int32_t number) {
    Define(name, CLayoutValue(number));
  }
  void DefineText(std::string_view name, std::string_view text) {
    Define(name, CLayoutValue(strings_.Store(text)));
  }

  const CLayoutValue* Lookup(std::string_view name) const;  // null: there is none
  bool IsDefined(std::string_view name) const { return Lookup(name); }
  // Each leaves the result alone and answers false when the name is not defined.
  bool GetBool(std::string_view name, bool& value) const;
  bool GetNumber(std::string_view name, std::int32_t& value) const;
  bool GetText(std::string_view name, std::string_view& value) const;
  // Passes over what is no number: a misspelt name in an expression doesn't hide what holds around.
  bool GetGivenNumber(std::string_view name, std::int32_t& value) const;

  // Its own variables, not those further out.
  void ListVariables(CIxaVariablePropertyList& list) const;

  // Each moves the cursor behind what it has read, or answers false and leaves it.
  bool ParseExpression(CTextCursor& cursor, std::int32_t& number) const;
  // Up to one of the terminators, which is left.
  bool ParseValue(CTextCursor& cursor, std::string_view terminators, CLayoutValue& value) const;

 private:
  CStringPool& strings_;
  const CExpressionScope* parent_;
  std::unordered_map<std::string_view, CLayoutValue> variables_;
};

// The names that every layout has for alignments, placements, true and false.
void DefineStandardConstants(CExpressionScope& scope);

}  // namespace Vantor
