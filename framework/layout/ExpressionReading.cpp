// The values of a layout: expressions, texts and references to variables.
#include <algorithm>
#include <iterator>
#include <limits>

#include "framework/layout/CExpressionScope.h"
#include "framework/layout/CTextCursor.h"

namespace Vantor {
namespace {

constexpr std::int32_t kTrue = 1;
constexpr std::int32_t kFalse = 0;

constexpr bool IsDefined(std::int32_t number) { return number != kUndefinedNumber; }

// Modulo 2^32. A division that has no result is undefined.
std::int32_t Calculate(char sign, std::int32_t a, std::int32_t b) {
  if (!IsDefined(a) || !IsDefined(b)) return kUndefinedNumber;
  const auto x = static_cast<std::uint32_t>(a);
  const auto y = static_cast<std::uint32_t>(b);
  switch (sign) {
    case '+':
      return static_cast<std::int32_t>(x + y);
    case '-':
      return static_cast<std::int32_t>(x - y);
    case '*':
      return static_cast<std::int32_t>(x * y);
    case '/':
      return b == 0 ? kUndefinedNumber : a / b;
    default:
      return b == 0 ? kUndefinedNumber : a % b;
  }
}

// Every comparison with something undefined is false.
template <typename Compare>
std::int32_t Test(std::int32_t a, std::int32_t b, Compare compare) {
  return IsDefined(a) && IsDefined(b) && compare(a, b) ? kTrue : kFalse;
}

using Operation = std::int32_t (*)(std::int32_t, std::int32_t);
struct Operator {
  std::string_view sign;
  Operation apply;
};

// From the loosest binding to the tightest. Those of one rank go from left to right; of the ranks
// of comparisons an expression has at most one operator. Equality binds tighter than order.
struct Rank {
  Operator operators[4];
  bool repeats;
};

constexpr Rank kRanks[] = {
    {{{"||",
       [](std::int32_t a, std::int32_t b) {
         return Test(a, b, [](auto x, auto y) { return x != 0 || y != 0; });
       }}},
     true},
    {{{"&&",
       [](std::int32_t a, std::int32_t b) {
         return Test(a, b, [](auto x, auto y) { return x != 0 && y != 0; });
       }}},
     true},
    {{{"<=", [](std::int32_t a, std::int32_t b) { return Test(a, b, std::less_equal()); }},
      {">=", [](std::int32_t a, std::int32_t b) { return Test(a, b, std::greater_equal()); }},
      {"<", [](std::int32_t a, std::int32_t b) { return Test(a, b, std::less()); }},
      {">", [](std::int32_t a, std::int32_t b) { return Test(a, b, std::greater()); }}},
     false},
    {{{"==", [](std::int32_t a, std::int32_t b) { return Test(a, b, std::equal_to()); }},
      {"!=", [](std::int32_t a, std::int32_t b) { return Test(a, b, std::not_equal_to()); }}},
     false},
    {{{"+", [](std::int32_t a, std::int32_t b) { return Calculate('+', a, b); }},
      {"-", [](std::int32_t a, std::int32_t b) { return Calculate('-', a, b); }}},
     true},
    {{{"*", [](std::int32_t a, std::int32_t b) { return Calculate('*', a, b); }},
      {"/", [](std::int32_t a, std::int32_t b) { return Calculate('/', a, b); }},
      {"%", [](std::int32_t a, std::int32_t b) { return Calculate('%', a, b); }}},
     true},
};
constexpr std::size_t kCondition = 0;
constexpr std::size_t kSum = 4;

class ExpressionReader {
 public:
  ExpressionReader(const CExpressionScope& scope, CTextCursor& cursor)
      : scope_(scope), cursor_(cursor) {}

  // An operator without its second operand is left, and so to whoever comes next.
  bool Read(std::size_t rank, std::int32_t& number) {
    if (rank == std::size(kRanks)) return ReadUnary(number);
    if (!Read(rank + 1, number)) return false;
    do {
      const std::size_t place = cursor_.GetPlace();
      const Operation apply = TakeOperator(kRanks[rank]);
      std::int32_t operand = 0;
      if (!apply || !Read(rank + 1, operand)) {
        cursor_.ReturnTo(place);
        break;
      }
      number = apply(number, operand);
    } while (kRanks[rank].repeats);
    return true;
  }

 private:
  Operation TakeOperator(const Rank& rank) {
    for (const auto& [sign, apply] : rank.operators) {
      if (apply && cursor_.Take(sign)) return apply;
    }
    return nullptr;
  }

  bool ReadUnary(std::int32_t& number) {
    const CTextCursor::Nesting nesting(cursor_);
    if (nesting.IsTooDeep()) return false;
    const std::size_t place = cursor_.GetPlace();
    if (cursor_.Take("!")) {
      if (!ReadUnary(number)) return cursor_.ReturnTo(place);
      number = number == 0 ? kTrue : kFalse;
      return true;
    }
    if (cursor_.Take("+")) return ReadUnary(number) || cursor_.ReturnTo(place);
    if (cursor_.Take("-")) {
      if (!ReadUnary(number)) return cursor_.ReturnTo(place);
      number = Calculate('-', 0, number);
      return true;
    }
    return ReadPrimary(number);
  }

  bool ReadPrimary(std::int32_t& number) {
    if (cursor_.TakeNumber(number) || ReadFunction(number) || ReadParentheses(number)) return true;
    std::string_view name;
    if (!cursor_.TakeIdentifier(name)) return false;
    number = kUndefinedNumber;
    scope_.GetNumber(name, number);
    return true;
  }

  bool ReadParentheses(std::int32_t& number) {
    const std::size_t place = cursor_.GetPlace();
    return (cursor_.Take("(") && Read(kCondition, number) && cursor_.Take(")")) ||
           cursor_.ReturnTo(place);
  }

  bool ReadFunction(std::int32_t& number) {
    constexpr std::size_t kNoLimit = std::numeric_limits<std::size_t>::max();
    const std::size_t place = cursor_.GetPlace();
    std::vector<std::int32_t> arguments;
    if (cursor_.TakeFunction("min")) {
      if (!ReadArguments(2, kNoLimit, arguments)) return cursor_.ReturnTo(place);
      number = std::ranges::min(arguments);
    } else if (cursor_.TakeFunction("max")) {
      if (!ReadArguments(2, kNoLimit, arguments)) return cursor_.ReturnTo(place);
      number = std::ranges::max(arguments);
    } else if (cursor_.TakeFunction("dim")) {  // how much larger, at least 0
      if (!ReadArguments(2, 2, arguments)) return cursor_.ReturnTo(place);
      number = arguments[0] > arguments[1] ? Calculate('-', arguments[0], arguments[1]) : 0;
    } else if (cursor_.TakeFunction("in")) {  // among the others, all from 0 to 31
      if (!ReadArguments(1, kNoLimit, arguments)) return cursor_.ReturnTo(place);
      const std::int32_t x = arguments[0];
      const bool found = std::find(arguments.begin() + 1, arguments.end(), x) != arguments.end();
      number = x >= 0 && x <= 31 && found ? kTrue : kFalse;
    } else {
      return false;
    }
    return true;
  }

  bool ReadArguments(std::size_t least, std::size_t most, std::vector<std::int32_t>& arguments) {
    do {
      std::int32_t argument = 0;
      if (!Read(kSum, argument)) return false;
      arguments.push_back(argument);
    } while (cursor_.Take(","));
    return cursor_.Take(")") && arguments.size() >= least && arguments.size() <= most;
  }

  const CExpressionScope& scope_;
  CTextCursor& cursor_;
};

}  // namespace

bool CExpressionScope::ParseExpression(CTextCursor& cursor, std::int32_t& number) const {
  return ExpressionReader(*this, cursor).Read(kSum, number);
}

bool CExpressionScope::ParseValue(CTextCursor& cursor, std::string_view terminators,
                                  CLayoutValue& value) const {
  const std::size_t place = cursor.GetPlace();
  std::string_view text;
  if (cursor.TakeIdentifier(text) && cursor.IsBefore(terminators)) {
    const CLayoutValue* variable = Lookup(text);
    if (!variable) cursor.Fail("Warning! (variable != NULL)");
    value = *variable;
    return true;
  }
  cursor.ReturnTo(place);
  if (cursor.TakeString(text)) {
    value = CLayoutValue(strings_.Store(text));
    return true;
  }
  value = CLayoutValue(0);
  return ParseExpression(cursor, value.number);
}

}  // namespace Vantor
