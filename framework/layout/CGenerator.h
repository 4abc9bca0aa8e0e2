// What the reader of a layout asks for each view that the layout defines.
#pragma once

#include "framework/layout/CStringPool.h"

namespace Vantor {

class CExpressionScope;
class CView;

class CGenerator {
 public:
  virtual ~CGenerator() = default;

  // Before the views are placed: gives the view's own scope what its definition sees and, as its
  // width and height, the view's natural size.
  virtual void PrepareView(const char* className, const CExpressionScope& parameters,
                           CExpressionScope& node) = 0;
  // With its place in the scope. May make none; the views in it then get no parent.
  virtual CView* CreateView(const char* className, const CExpressionScope& node, CView* parent) = 0;

  CStringPool& GetStrings() { return strings_; }

 private:
  CStringPool strings_;
};

}  // namespace Vantor
