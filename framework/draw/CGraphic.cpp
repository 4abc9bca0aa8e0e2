#include "framework/draw/CGraphic.h"

#include <map>

#include "framework/draw/CSystemPort.h"

namespace Vantor {
namespace {

// Static objects register their classes: the map has to be there before them.
std::map<std::string, CGraphic::Factory>& Registry() {
  static std::map<std::string, CGraphic::Factory> registry;
  return registry;
}

}  // namespace

void CGraphic::RegisterClass(const std::string& name, Factory factory) {
  Registry().emplace(name, factory);
}

void CGraphic::UnregisterClass(const std::string& name) { Registry().erase(name); }

std::unique_ptr<CGraphic> CGraphic::Create(const std::string& name) {
  const auto found = Registry().find(name);
  return found == Registry().end() ? nullptr : found->second();
}

void CSystemPort::DrawGraphic(const CGraphic& graphic) { graphic.Draw(*this); }

}  // namespace Vantor
