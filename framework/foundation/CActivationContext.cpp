/*
 * Activates the context described by a manifest resource on construction and undoes it on
 * destruction. Activation belongs to the calling thread, so both must happen on the same one.
 */
#include "framework/foundation/CActivationContext.h"

#include "framework/foundation/Module.h"

namespace Vantor {
namespace {

constexpr WORD kManifest = 2;

// A system without these functions counts as ready, just without a context.
bool IsMissingFunction(DWORD error) {
  return error == ERROR_CALL_NOT_IMPLEMENTED || error == ERROR_MOD_NOT_FOUND ||
         error == ERROR_PROC_NOT_FOUND;
}

}  // namespace

CActivationContext::CActivationContext() {
  ACTCTXW description{};
  description.cbSize = sizeof description;
  description.dwFlags = ACTCTX_FLAG_RESOURCE_NAME_VALID | ACTCTX_FLAG_HMODULE_VALID;
  description.lpResourceName = MAKEINTRESOURCEW(kManifest);
  description.hModule = GetResourceModule();
  context_ = CreateActCtxW(&description);
  ready_ = context_ != INVALID_HANDLE_VALUE ? ActivateActCtx(context_, &cookie_) != FALSE
                                            : IsMissingFunction(GetLastError());
}

CActivationContext::~CActivationContext() {
  // The cookie is set only by a successful activation, which must end before the context is
  // released.
  if (cookie_) DeactivateActCtx(0, cookie_);
  if (context_ != INVALID_HANDLE_VALUE) ReleaseActCtx(context_);
}

}  // namespace Vantor
