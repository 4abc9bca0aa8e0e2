// The filter's settings between its document and the preferences file.
#include "engine/document/Transaction.h"
#include "engine/selection/CloneBrushModeManager.h"
#include "engine/selection/MarqueeModeManager.h"
#include "engine/selection/PaintBrushModeManager.h"
#include "engine/tools/SurfacesModeManager.h"
#include "framework/foundation/CColor.h"
#include "plugin/PFilter.h"

namespace Project {
namespace {

// Loading and saving share this name, so a run finds what an earlier one wrote.
constexpr char kFileName[] = "$$$/Quadrane/Prefs/FileName=Tarvex Quadrane QZ4 Prefs";

}  // namespace

FilterSettings& PFilter::GetSettings() {
  if (settings_) return *settings_;
  // The record exists before the keys and the file are looked at, so the early return has the
  // defaults to give. Later calls stop at the first line and don't read the file again.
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
  // The assignment fills the same record, so references to it stay good. RunDialog holds one while
  // the dialog runs, and afterwards reads back and saves through it.
  GetSettings() = {};
  ApplySettings(GetSettings());
  document_.GetData().SetTool(Calvora::ToolID::kEditPlane);
}

void PFilter::ApplySettings(const FilterSettings& settings) {
  // It lives to the end of the function, so the setters below share one transaction.
  const Calvora::Transaction transaction(document_);
  Calvora::DocumentData& data = document_.GetData();
  // The record's calcProjection and autoRevert aren't read here; ReadBackSettings fills them.
  data.SetCalcProjection(true);  // each run starts with these two
  data.SetAutoRevert(true);
  data.GetSurfacesModeManager()->SetGridSize(settings.gridSize);

  Calvora::CloneBrushModeManager& clone = *data.GetCloneBrushModeManager();
  clone.SetDiameter(settings.cloneDiameter);
  clone.SetHardness(settings.cloneHardness);
  clone.SetOpacity(settings.cloneOpacity);
  clone.SetHealMode(settings.cloneBlending);
  clone.SetAligned(settings.cloneAligned);
  Calvora::PaintBrushModeManager& paint = *data.GetPaintBrushModeManager();
  paint.SetDiameter(settings.paintDiameter);
  paint.SetHardness(settings.paintHardness);
  paint.SetOpacity(settings.paintOpacity);
  paint.SetHealMode(settings.paintBlending);
  const HostColor color = GetHostColor();  // the user's in the host, not that of the last run
  paint.SetColor({0, color.red, color.green, color.blue});
  // Both brushes share one pair of flags in the record. The casts give the list a single element
  // type, without which it can't be deduced.
  for (Calvora::BrushModeManager* brush : {static_cast<Calvora::BrushModeManager*>(&clone),
                                           static_cast<Calvora::BrushModeManager*>(&paint)}) {
    brush->SetMultiSurface(settings.brushMultiSurface);
    brush->SetClipToSurface(settings.brushClipToSurface);
  }

  Calvora::MarqueeModeManager& marquee = *data.GetMarqueeModeManager();
  marquee.SetMultiSurface(settings.marqueeMultiSurface);
  marquee.SetClipToSurface(settings.marqueeClipToSurface);
  Calvora::FloatingCopy& floating = marquee.GetFloatingCopy();
  floating.SetFeather(1, false);  // these are not kept from run to run
  floating.SetOpacity(100, false);
  floating.SetHeal(0);
  marquee.SetMoveMode(Calvora::MoveMode::kDestination);
}

void PFilter::ReadBackSettings(FilterSettings& settings) const {
  const Calvora::DocumentData& data = document_.GetData();
  settings.calcProjection = data.GetCalcProjection();
  settings.autoRevert = data.GetAutoRevert();
  settings.gridSize = data.GetSurfacesModeManager()->GetGridSize();

  const Calvora::CloneBrushModeManager& clone = *data.GetCloneBrushModeManager();
  settings.cloneDiameter = clone.GetDiameter();
  settings.cloneHardness = clone.GetHardness();
  settings.cloneOpacity = clone.GetOpacity();
  settings.cloneBlending = clone.GetHealMode();
  settings.cloneAligned = clone.IsAligned();
  // The pair stands for both brushes, as ApplySettings sets them alike; the clone brush's is the
  // one kept.
  settings.brushMultiSurface = clone.GetMultiSurface();
  settings.brushClipToSurface = clone.GetClipToSurface();
  const Calvora::PaintBrushModeManager& paint = *data.GetPaintBrushModeManager();
  settings.paintDiameter = paint.GetDiameter();
  settings.paintHardness = paint.GetHardness();
  settings.paintOpacity = paint.GetOpacity();
  settings.paintBlending = paint.GetHealMode();
  const Calvora::Color& color = paint.GetColor();
  // The top byte stays as it was and the lower 24 bits come from the brush: the mask clears them,
  // and the new colour is made with 0 for its top byte. From 0xFF102030 the mask leaves 0xFF000000
  // to be filled.
  settings.paintColor = (settings.paintColor & 0xFF000000) |
                        Vantor::CColor(color.red, color.green, color.blue, 0).GetValue();

  const Calvora::MarqueeModeManager& marquee = *data.GetMarqueeModeManager();
  settings.marqueeMultiSurface = marquee.GetMultiSurface();
  settings.marqueeClipToSurface = marquee.GetClipToSurface();
}

void PFilter::LoadPreferences(FilterSettings& settings) const {
  Vantor::CMemoryContainer data(4096);
  // When nothing is read, Load isn't called and the settings stay. What Load throws passes on to
  // GetSettings, which catches it.
  if (ReadPreferences({}, {}, kFileName, data, false)) settings.Load(data);
}

void PFilter::SavePreferences(const FilterSettings& settings) const {
  Vantor::CMemoryContainer data(4096);
  settings.Save(data);
  WritePreferences({}, {}, kFileName, data, false);
}

Vantor::CDirectory PFilter::GetPreferencesFolder() const {
  // Casting const away is lawful as long as the filter object itself isn't declared const.
  auto& host = const_cast<PFilter&>(*this);  // what it finds out about the host it remembers
  // The tests go in this order, so a host that passed both would get the first folder; one that
  // passes neither gets the last.
  const char* const hostFolder =
      host.IsSiblingHostC()          ? "$$$/private/Prefs/Directory/Rastrel=Rastrel"
      : host.IsConsumerEditionHost() ? "$$$/private/Prefs/Directory/Pavane=Pavane"
                                     : "$$$/private/Prefs/Directory/Canvara=Canvara";
  Vantor::CDirectory folder(Vantor::EFolderKind::kApplicationData);
  // Each turn makes `folder` the child of the one before, so the host's own folder comes innermost
  // and the three kinds of host keep separate preferences.
  for (const char* name :
       {"$$$/private/Prefs/Directory/Tarvex=Tarvex", "$$$/private/Prefs/Directory/SubDir=Plugins",
        "$$$/private/Prefs/Directory/Quadrane=Tarvex Quadrane QZ4", hostFolder}) {
    folder = Vantor::CDirectory(folder, name, true);
  }
  return folder;
}

}  // namespace Project
