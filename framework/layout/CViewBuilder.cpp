#include "framework/layout/CViewBuilder.h"

#include <map>
#include <string>

namespace Vantor {
namespace {

using Registry = std::map<std::string, CViewBuilderBase*, std::less<>>;

// Made by the first builder, whichever that is, and gone after the last.
Registry& GetRegistry() {
  static Registry registry;
  return registry;
}

const CViewBuilder<CView> viewBuilder("CView");
const CViewBuilder<CContext> contextBuilder("CContext");

}  // namespace

CViewBuilderBase::CViewBuilderBase(const char* className) {
  GetRegistry().insert_or_assign(className, this);
}

CViewBuilderBase* CViewBuilderBase::FindBuilder(const char* className) {
  const auto found = GetRegistry().find(std::string_view(className ? className : ""));
  return found == GetRegistry().end() ? nullptr : found->second;
}

void CViewBuilderBase::RegisterAllConstants(CViewParams& params) {
  for (const auto& [name, builder] : GetRegistry()) builder->RegisterConstants(params);
}

}  // namespace Vantor
