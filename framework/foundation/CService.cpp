/*
 * Links the live services into a list, newest first; DestroyAll ends because CServiceT's
 * DestroyInstance takes its holder off.
 */
#include "framework/foundation/CService.h"

namespace Vantor {
namespace {

constinit CService* newestService = nullptr;

}  // namespace

CService::~CService() { Delist(); }

void CService::DestroyAll() {
  while (newestService) newestService->DestroyInstance();
}

void CService::Enlist() {
  next_ = newestService;
  newestService = this;
}

void CService::Delist() {
  // Walking the links themselves makes the head no special case.
  CService** link = &newestService;
  while (*link && *link != this) link = &(*link)->next_;
  if (!*link) return;
  *link = next_;
  next_ = nullptr;
}

}  // namespace Vantor
