/*
 * Keeps the editor's state and tells the listeners when it changes; a tool or setting is stored
 * before it is announced, so a listener that asks back gets the new value. A change of tool first
 * ends open work, then may change the editing mode. The surface options aren't stored here: the
 * current tool decides which manager is asked or set. Managers may be missing, so their pointers
 * are tested before use. Transactions are counted, and just the outermost one is announced.
 */
#include "engine/document/DocumentData.h"

#include <array>
#include <optional>

#include "engine/document/Document.h"

namespace Calvora {

namespace {

// By ToolID. The tools without a mode work over that of the tool before.
constexpr std::array<std::optional<EditingMode>, 11> kModes{
    std::nullopt,
    EditingMode::kPlanes,      // edit plane
    EditingMode::kPlanes,      // create plane
    EditingMode::kMarquee,     // marquee
    EditingMode::kCloneStamp,  // clone stamp
    EditingMode::kMarquee,     // transform
    std::nullopt,              // hand
    std::nullopt,              // zoom
    std::nullopt,              // eyedropper
    EditingMode::kPaintBrush,  // paint brush
    EditingMode::kMeasure,     // measure
};

}  // namespace

void DocumentData::ConnectManagers() {
  if (MeasurementService* measurements = GetMeasurements()) measurements->Connect();
  for (SurfaceOptionsService* manager : std::initializer_list<SurfaceOptionsService*>{
           cloneBrush_.GetService(), paintBrush_.GetService(), marquee_.GetService()}) {
    if (manager) manager->Connect();
  }
}

void DocumentData::SetSourceImage(std::unique_ptr<SourceImage> image) {
  sourceImage_ = std::move(image);
}

void DocumentData::SetHostSelection(std::shared_ptr<SelectionMatte> selection) {
  hostSelection_ = std::move(selection);
}

// Halves are kept: a picture of 1001 by 600 has its middle at (500.5, 300). Without a picture a
// fixed point stands in, so callers needn't test for one.
Point<double> DocumentData::GetViewCenter() const {
  if (!sourceImage_) return {250, 250};
  const IntSize size = sourceImage_->GetSize();
  return {size.width * 0.5, size.height * 0.5};
}

void DocumentData::SetTool(ToolID tool) {
  if (tool == tool_) return;
  // Must come before tool_ changes: CommitBrushWork finds the brush by the current tool, and would
  // miss the one being left.
  FinishPendingWork();
  tool_ = tool;
  // From paint brush to hand there is no mode to set, so kPaintBrush stays and only the tool is
  // announced. On the way back the mode is announced again, although it is the same.
  if (const std::optional<EditingMode> mode = kModes.at(static_cast<std::size_t>(tool))) {
    SetEditingMode(*mode);
  }
  toolBroadcaster_.Broadcast(tool);
}

void DocumentData::NotifyToolDoubleClick(ToolID tool) {
  FinishPendingWork();
  toolDoubleClickBroadcaster_.Broadcast(tool);
}

void DocumentData::SetEditingMode(EditingMode mode) {
  editingMode_ = mode;
  editingModeBroadcaster_.Broadcast(mode);
}

BrushService* DocumentData::GetCurrentBrush() const {
  if (tool_ == ToolID::kPaintBrush) return paintBrush_.GetService();
  if (tool_ == ToolID::kCloneStamp) return cloneBrush_.GetService();
  return nullptr;
}

void DocumentData::CommitBrushWork() {
  if (BrushService* brush = GetCurrentBrush()) brush->CommitBrush(true, false);
}

void DocumentData::FinishPendingWork() {
  pendingWorkBroadcaster_.Broadcast({});
  // The marquee ends its gesture whatever the tool is, a brush only while it is the current tool.
  if (MarqueeService* marquee = GetMarquee()) marquee->FinishOpenGesture();
  CommitBrushWork();
}

void DocumentData::NotifySetting(DocumentSettingMessage::Kind kind) {
  settingBroadcaster_.Broadcast({&document_, kind});
}

void DocumentData::SetSetting(bool& setting, bool value, DocumentSettingMessage::Kind kind) {
  if (setting == value) return;
  setting = value;
  NotifySetting(kind);
}

void DocumentData::SetShowEdges(bool show) {
  SetSetting(showEdges_, show, DocumentSettingMessage::kShowEdges);
}

void DocumentData::SetShowMeasurements(bool show) {
  SetSetting(showMeasurements_, show, DocumentSettingMessage::kShowMeasurements);
}

void DocumentData::SetRenderGrids(bool render) {
  SetSetting(renderGrids_, render, DocumentSettingMessage::kOutput);
}

void DocumentData::SetRenderMeasurements(bool render) {
  SetSetting(renderMeasurements_, render, DocumentSettingMessage::kOutput);
}

void DocumentData::SetReturn3DLayer(bool giveBack) {
  SetSetting(return3DLayer_, giveBack, DocumentSettingMessage::kOutput);
}

void DocumentData::SetCalcProjection(bool calculate) {
  if (calculate == calcProjection_) return;
  calcProjection_ = calculate;
  // calcProjection_ is set by now, and the networks are invalidated before the listeners hear of
  // it, so that nobody who reacts at once works with a projection from the old setting.
  if (const PlaneService* planes = GetPlanes()) {
    for (SurfaceRelations* network : planes->GetSurfaceGroups(true)) {
      network->InvalidateProjection();
    }
  }
  NotifySetting(DocumentSettingMessage::kCalcProjection);
}

const SurfaceOptionsService* DocumentData::GetCurrentOptions() const {
  // Null both for a tool without these options and for a missing manager; the getters then answer
  // false. The cast gives the two branches a common type.
  return IsMarqueeTool() ? static_cast<SurfaceOptionsService*>(GetMarquee()) : GetCurrentBrush();
}

bool DocumentData::ToolUsesSurfaceOptions() const {
  return IsMarqueeTool() || tool_ == ToolID::kPaintBrush || tool_ == ToolID::kCloneStamp;
}

bool DocumentData::GetMultiSurfaceOperations() const {
  const SurfaceOptionsService* options = GetCurrentOptions();
  return options && options->GetMultiSurface();
}

bool DocumentData::GetClipToSurfaceEdges() const {
  const SurfaceOptionsService* options = GetCurrentOptions();
  return options && options->GetClipToSurface();
}

void DocumentData::SetMultiSurfaceOperations(bool multiSurface) {
  SetSurfaceOption(&SurfaceOptionsService::SetMultiSurface, multiSurface,
                   DocumentSettingMessage::kMultiSurface);
}

void DocumentData::SetClipToSurfaceEdges(bool clip) {
  SetSurfaceOption(&SurfaceOptionsService::SetClipToSurface, clip,
                   DocumentSettingMessage::kClipToSurface);
}

void DocumentData::SetSurfaceOption(void (SurfaceOptionsService::*set)(bool), bool value,
                                    DocumentSettingMessage::Kind kind) {
  if (!ToolUsesSurfaceOptions()) return;
  if (IsMarqueeTool()) {
    if (!GetMarquee()) return;
    (GetMarquee()->*set)(value);
  } else {
    // Both brushes get the value, whichever is current: clipping switched on with the paint brush
    // is also on after a change to the clone stamp.
    for (BrushService* brush :
         std::initializer_list<BrushService*>{paintBrush_.GetService(), cloneBrush_.GetService()}) {
      if (brush) (brush->*set)(value);
    }
  }
  NotifySetting(kind);
}

void DocumentData::BeginTransaction() {
  // Counted before the broadcast: a transaction that a listener opens during kBegin raises the
  // depth from 1 to 2 and stays silent.
  if (++transactionDepth_ != 1) return;
  try {
    documentBroadcaster_.Broadcast({&document_, DocumentMessage::kBegin});
  } catch (...) {
    --transactionDepth_;  // there will be no end
    throw;
  }
}

// The end comes from a destructor, perhaps while an error is on its way already: a listener's own
// error stays here.
void DocumentData::EndTransaction() noexcept {
  // The depth is 0 again before kEnd goes out, so a transaction opened by a listener at that point
  // is an outermost one, with its own begin and ends, all before this one's kAfterEnd.
  if (--transactionDepth_ != 0) return;
  for (const auto kind : {DocumentMessage::kEnd, DocumentMessage::kAfterEnd}) {
    // One try for each kind: an error during kEnd cuts that round short, but kAfterEnd still goes
    // out. Leaving this noexcept function, it would end the program.
    try {
      documentBroadcaster_.Broadcast({&document_, kind});
    } catch (...) {
    }
  }
}

}  // namespace Calvora
