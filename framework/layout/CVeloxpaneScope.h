// The scope of statements: a layout's top level, or the body of a view definition.
//
//   gSpace = 4;                                       // assignment
//   step(0, 1, &kFirst, &kSecond);                    // numbers names
//   align_centers(10, 20, 40, &top1, &top2);          // where sizes have a common middle
//   CFramePane(placement: place_row) { ... }          // a view, with those in it
#pragma once

#include <memory>
#include <vector>

#include "framework/layout/CExpressionScope.h"

namespace Vantor {

class CGenerator;
class CView;
class CViewProxy;

class CVeloxpaneScope : public CExpressionScope {
 public:
  explicit CVeloxpaneScope(CGenerator& generator, const CExpressionScope* parent = nullptr);

  // Reads a whole layout, places its views and has them made. Returns that of the root definition,
  // or null. What is wrong with the text comes as a std::logic_error that names the line.
  CView* ParseLayout(std::string_view text);

 private:
  using ProxyList = std::vector<std::unique_ptr<CViewProxy>>;

  ProxyList ParseStatements(CTextCursor& cursor, const CViewProxy* parent);
  bool ParseStep(CTextCursor& cursor);
  bool ParseAlignCenters(CTextCursor& cursor);
  bool ParseAssignment(CTextCursor& cursor);
  std::unique_ptr<CViewProxy> ParseViewDefinition(CTextCursor& cursor, const CViewProxy* parent);
  static bool ParseParameters(CTextCursor& cursor, CExpressionScope& parameters);

  CGenerator& generator_;
};

}  // namespace Vantor
