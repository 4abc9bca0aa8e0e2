// Makes the live views of a layout, each through the builder of its class.
#pragma once

#include "framework/layout/CExpressionScope.h"
#include "framework/layout/CGenerator.h"
#include "framework/layout/CVeloxpaneScope.h"

namespace Vantor {

class CViewParams;
class CWindowBuilderBase;

class CIxaGenerator : public CGenerator {
 public:
  explicit CIxaGenerator(CViewParams& params);

  CVeloxpaneScope& GetRootScope() { return root_; }
  // What the getters of CViewParams read; null while no builder is at work.
  const CExpressionScope* GetCurrentScope() const { return current_; }

  void PrepareView(const char* className, const CExpressionScope& parameters,
                   CExpressionScope& node) override;
  CView* CreateView(const char* className, const CExpressionScope& node, CView* parent) override;

 private:
  void PrepareByClass(const char* className);
  void PrepareWindow(CWindowBuilderBase& builder);

  CViewParams& params_;
  CVeloxpaneScope root_;
  const CExpressionScope* current_ = nullptr;
};

}  // namespace Vantor
