// The filter's settings between its document and the preferences file.
#include "engine/document/Transaction.h"
#include "engine/tools/SurfacesModeManager.h"
#include "plugin/PFilter.h"

namespace Project {
namespace {

constexpr char kFileName[] = "$$$/Quadrane/Prefs/FileName=Tarvex Quadrane QZ4 Prefs";

}  // namespace

FilterSettings& PFilter::GetSettings() {
  if (settings_) return *settings_;
  settings_.emplace();
  const Vantor::CKeyModifiers now(false);
  if (now.HasControl() && now.HasAlt() && now.HasShift()) return *settings_;
  try {
    LoadPreferences(*settings_);
  } catch (...) {  // a damaged file: the defaults, then
  }
  return *settings_;
}

void PFilter::ResetSettings() {
  GetSettings() = {};
  ApplySettings(GetSettings());
  document_.GetData().SetTool(Calvora::ToolID::kEditPlane);
}

void PFilter::ApplySettings(const FilterSettings& settings) {
  const Calvora::Transaction transaction(document_);
  Calvora::DocumentData& data = document_.GetData();
  data.SetCalcProjection(true);  // each run starts with these two
  data.SetAutoRevert(true);
  data.GetSurfacesModeManager()->SetGridSize(settings.gridSize);
}

void PFilter::ReadBackSettings(FilterSettings& settings) const {
  const Calvora::DocumentData& data = document_.GetData();
  settings.calcProjection = data.GetCalcProjection();
  settings.autoRevert = data.GetAutoRevert();
  settings.gridSize = data.GetSurfacesModeManager()->GetGridSize();
}

void PFilter::LoadPreferences(FilterSettings& settings) const {
  Vantor::CMemoryContainer data(4096);
  if (ReadPreferences({}, {}, kFileName, data, false)) settings.Load(data);
}

void PFilter::SavePreferences(const FilterSettings& settings) const {
  Vantor::CMemoryContainer data(4096);
  settings.Save(data);
  WritePreferences({}, {}, kFileName, data, false);
}

Vantor::CDirectory PFilter::GetPreferencesFolder() const {
  auto& host = const_cast<PFilter&>(*this);  // what it finds out about the host it remembers
  const char* const hostFolder =
      host.IsSiblingHostC()          ? "$$$/private/Prefs/Directory/Rastrel=Rastrel"
      : host.IsConsumerEditionHost() ? "$$$/private/Prefs/Directory/Pavane=Pavane"
                                     : "$$$/private/Prefs/Directory/Canvara=Canvara";
  Vantor::CDirectory folder(Vantor::EFolderKind::kApplicationData);
  for (const char* name :
       {"$$$/private/Prefs/Directory/Tarvex=Tarvex", "$$$/private/Prefs/Directory/SubDir=Plugins",
        "$$$/private/Prefs/Directory/Quadrane=Tarvex Quadrane QZ4", hostFolder}) {
    folder = Vantor::CDirectory(folder, name, true);
  }
  return folder;
}

}  // namespace Project
