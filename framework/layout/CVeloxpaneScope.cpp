#include "framework/layout/CVeloxpaneScope.h"

#include <algorithm>

#include "framework/layout/CGenerator.h"
#include "framework/layout/CTextCursor.h"
#include "framework/layout/CViewProxy.h"

namespace Vantor {

CVeloxpaneScope::CVeloxpaneScope(CGenerator& generator, const CExpressionScope* parent)
    : CExpressionScope(generator.GetStrings(), parent), generator_(generator) {}

CView* CVeloxpaneScope::ParseLayout(std::string_view text) {
  CTextCursor cursor(text);
  const ProxyList roots = ParseStatements(cursor, nullptr);
  if (!cursor.IsAtEnd()) cursor.Fail("Warning! (*definition == 0)");
  if (roots.size() != 1) cursor.Fail("Warning! (viewProxyList->size() == 1)");
  return roots.front()->Build(generator_);
}

// Ends before the first text that is no statement.
CVeloxpaneScope::ProxyList CVeloxpaneScope::ParseStatements(CTextCursor& cursor,
                                                            const CViewProxy* parent) {
  ProxyList proxies;
  for (;;) {
    if (ParseStep(cursor) || ParseAlignCenters(cursor) || ParseAssignment(cursor)) continue;
    std::unique_ptr<CViewProxy> proxy = ParseViewDefinition(cursor, parent);
    if (!proxy) return proxies;
    proxies.push_back(std::move(proxy));
  }
}

// What is defined before such a statement fails stays defined.
bool CVeloxpaneScope::ParseStep(CTextCursor& cursor) {
  const std::size_t place = cursor.GetPlace();
  std::int32_t start = 0;
  std::int32_t increment = 0;
  if (!cursor.TakeFunction("step") || !ParseExpression(cursor, start) || !cursor.Take(",") ||
      !ParseExpression(cursor, increment)) {
    return cursor.ReturnTo(place);
  }
  auto number = static_cast<std::uint32_t>(start);
  bool hasName = false;
  for (std::string_view name; cursor.Take(",");) {
    if (!cursor.Take("&") || !cursor.TakeIdentifier(name)) return cursor.ReturnTo(place);
    DefineNumber(name, static_cast<std::int32_t>(number));
    number += static_cast<std::uint32_t>(increment);
    hasName = true;
  }
  return (hasName && cursor.Take(")") && cursor.Take(";")) || cursor.ReturnTo(place);
}

bool CVeloxpaneScope::ParseAlignCenters(CTextCursor& cursor) {
  const std::size_t place = cursor.GetPlace();
  std::int32_t base = 0;
  if (!cursor.TakeFunction("align_centers") || !ParseExpression(cursor, base)) {
    return cursor.ReturnTo(place);
  }
  std::vector<std::int32_t> sizes;
  while (cursor.Take(",") && !cursor.IsBefore("&")) {
    std::int32_t size = 0;
    if (!ParseExpression(cursor, size)) return cursor.ReturnTo(place);
    sizes.push_back(size);
  }
  const std::int64_t largest = sizes.empty() ? 0 : std::max(0, std::ranges::max(sizes));
  for (std::size_t i = 0; i < sizes.size(); ++i) {
    std::string_view name;
    if ((i > 0 && !cursor.Take(",")) || !cursor.Take("&") || !cursor.TakeIdentifier(name)) {
      return cursor.ReturnTo(place);
    }
    DefineNumber(name, static_cast<std::int32_t>(base + (largest - sizes[i]) / 2));
  }
  return (!sizes.empty() && cursor.Take(")") && cursor.Take(";")) || cursor.ReturnTo(place);
}

bool CVeloxpaneScope::ParseAssignment(CTextCursor& cursor) {
  const std::size_t place = cursor.GetPlace();
  std::string_view name;
  CLayoutValue value;
  if (!cursor.TakeIdentifier(name) || !cursor.Take("=") || !ParseValue(cursor, ";", value) ||
      !cursor.Take(";")) {
    return cursor.ReturnTo(place);
  }
  Define(name, value);
  return true;
}

// The view is prepared before its body is read: a window has to be there for the views in it. The
// body does not see the parameters of its own view.
std::unique_ptr<CViewProxy> CVeloxpaneScope::ParseViewDefinition(CTextCursor& cursor,
                                                                 const CViewProxy* parent) {
  const CTextCursor::Nesting nesting(cursor);
  const std::size_t place = cursor.GetPlace();
  const auto fail = [&cursor, place] {
    cursor.ReturnTo(place);
    return nullptr;
  };
  std::string_view className;
  if (nesting.IsTooDeep() || !cursor.TakeIdentifier(className)) return fail();

  std::unique_ptr<CViewProxy> proxy;
  {
    CExpressionScope parameters(GetStrings(), this);
    if (!ParseParameters(cursor, parameters)) return fail();
    proxy = std::make_unique<CViewProxy>(className, parameters, parent, generator_);
  }
  if (cursor.Take(";")) return proxy;
  if (!cursor.Take("{")) return fail();
  CVeloxpaneScope body(generator_, this);
  proxy->SetChildren(body.ParseStatements(cursor, proxy.get()));
  if (!cursor.Take("}")) return fail();
  return proxy;
}

bool CVeloxpaneScope::ParseParameters(CTextCursor& cursor, CExpressionScope& parameters) {
  if (!cursor.Take("(")) return false;
  if (cursor.Take(")")) return true;
  do {
    std::string_view name;
    CLayoutValue value;
    if (!cursor.TakeIdentifier(name) || !cursor.Take(":") ||
        !parameters.ParseValue(cursor, ",)", value)) {
      return false;
    }
    parameters.Define(name, value);
  } while (cursor.Take(","));
  return cursor.Take(")");
}

}  // namespace Vantor
