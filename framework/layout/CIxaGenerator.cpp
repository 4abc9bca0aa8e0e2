#include "framework/layout/CIxaGenerator.h"

#include <iostream>

#include "framework/foundation/ScopeExit.h"
#include "framework/layout/CViewBuilder.h"
#include "framework/layout/StandardRecord.h"
#include "framework/window/CWindow.h"

namespace Vantor {
namespace {

void CopyVariables(const CExpressionScope& from, CExpressionScope& to) {
  CIxaVariablePropertyList variables;
  from.ListVariables(variables);
  for (const auto* variable = variables.First(); variable; variable = variables.Next(variable)) {
    if (variable->GetKind() == EIxaPropertyKind::kNumber) {
      to.DefineNumber(*variable->GetName(), *variable->GetNumber());
    } else if (variable->GetKind() == EIxaPropertyKind::kText) {
      to.DefineText(*variable->GetName(), *variable->GetText());
    }
  }
}

// From the outside to the inside, so that the innermost definition of a name wins. The root's own
// variables are for expressions only.
void CopyScopeChain(const CExpressionScope& from, CExpressionScope& to) {
  if (!from.GetParent()) return;
  CopyScopeChain(*from.GetParent(), to);
  CopyVariables(from, to);
}

CViewBuilderBase* FindBuilder(const char* className) {
  CViewBuilderBase* builder = CViewBuilderBase::FindBuilder(className);
  if (!builder) std::cerr << "layout: there is no class " << className << '\n';
  return builder;
}

}  // namespace

CIxaGenerator::CIxaGenerator(CViewParams& params) : params_(params), root_(*this) {
  DefineStandardConstants(root_);
}

void CIxaGenerator::PrepareView(const char* className, const CExpressionScope& parameters,
                                CExpressionScope& node) {
  CopyScopeChain(parameters, node);
  params_.record_ = ReadStandardRecord(parameters);
  {
    current_ = &node;
    const ScopeExit leave([this] { current_ = nullptr; });
    PrepareByClass(className);
  }
  WriteStandardRecord(params_.record_, node);
}

void CIxaGenerator::PrepareByClass(const char* className) {
  CViewBuilderBase* builder = FindBuilder(className);
  if (auto* windowBuilder = dynamic_cast<CWindowBuilderBase*>(builder)) {
    PrepareWindow(*windowBuilder);
  } else if (auto* paneBuilder = dynamic_cast<CPaneBuilderBase*>(builder)) {
    if (params_.currentWindow_) paneBuilder->ResolveSize(params_.currentWindow_, params_);
  }
}

// Only the root definition makes a window, and none when there is one to build into.
void CIxaGenerator::PrepareWindow(CWindowBuilderBase& builder) {
  if (CWindow* target = params_.targetWindow_) {
    builder.PrepareParameters(params_);
    target->BuildNativeWindow();
    params_.builtWindow_ = params_.currentWindow_ = target;
  } else if (!params_.builtWindow_) {
    builder.PrepareParameters(params_);
    std::unique_ptr<CWindow> window(builder.Build(nullptr, params_));
    if (!window) return;
    window->BuildNativeWindow();
    params_.builtWindow_ = params_.currentWindow_ = window.release();
  }
}

CView* CIxaGenerator::CreateView(const char* className, const CExpressionScope& node,
                                 CView* parent) {
  current_ = &node;
  const ScopeExit leave([this] { current_ = nullptr; });
  params_.record_ = ReadStandardRecord(node);
  CViewBuilderBase* builder = CViewBuilderBase::FindBuilder(className);
  if (auto* windowBuilder = dynamic_cast<CWindowBuilderBase*>(builder)) {
    if (params_.builtWindow_) windowBuilder->InitWindow(params_.builtWindow_, params_);
    return params_.builtWindow_;
  }
  auto* paneBuilder = dynamic_cast<CPaneBuilderBase*>(builder);
  return paneBuilder && parent ? paneBuilder->Build(parent, params_) : nullptr;
}

}  // namespace Vantor
