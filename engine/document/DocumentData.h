// What a document consists of: the picture, the managers of what lies on it, the undo history, the
// current tool and the settings of the editor.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <utility>

#include "engine/document/Broadcaster.h"
#include "engine/document/ManagerServices.h"
#include "engine/document/MultiUndoer.h"
#include "engine/document/ToolID.h"
#include "engine/image/SourceImage.h"

namespace Calvora {

class CloneBrushModeManager;
class Document;
class MarqueeModeManager;
class MeasurementManager;
class PaintBrushModeManager;
class PseudoClipboard;
class SelectionMatte;
class SurfacesModeManager;

// The outermost Transaction has begun, or has ended: then both kinds of end follow each other.
struct DocumentMessage {
  enum Kind : std::int32_t { kBegin = 0, kEnd = 1, kAfterEnd = 2 };
  Document* document;
  Kind kind;
};

// Whoever has something open that the user is still at ends it now.
struct PendingWorkMessage {};

struct DocumentSettingMessage {
  enum Kind : std::int32_t {
    kShowEdges = 0,
    kShowMeasurements = 1,
    kMultiSurface = 2,
    kClipToSurface = 3,
    kCalcProjection = 4,
    kOutput = 5,  // one of the settings for the result, or just a request to look again
  };
  Document* document;
  Kind kind;
};

// Holds a manager that is implemented in a folder above this one. The document works with it as a
// Service; who includes the manager's own header gets it as what it is.
template <typename Manager, typename Service>
class ManagerPlace {
 public:
  void Set(std::unique_ptr<Manager> manager) {
    manager_ = manager.get();
    service_ = std::move(manager);
  }
  Manager* GetManager() const { return manager_; }
  Service* GetService() const { return service_.get(); }

 private:
  Manager* manager_ = nullptr;
  std::unique_ptr<Service> service_;
};

class DocumentData {
 public:
  explicit DocumentData(Document& document) : document_(document) {}
  DocumentData(const DocumentData&) = delete;
  DocumentData& operator=(const DocumentData&) = delete;

  // --- The managers. Null when the program has none ---

  // Only while the document is being constructed.
  template <typename Manager>
  void SetManager(std::unique_ptr<Manager> manager) {
    GetPlace(manager.get()).Set(std::move(manager));
  }
  void ConnectManagers();

  SurfacesModeManager* GetSurfacesModeManager() const { return planes_.GetManager(); }
  MarqueeModeManager* GetMarqueeModeManager() const { return marquee_.GetManager(); }
  CloneBrushModeManager* GetCloneBrushModeManager() const { return cloneBrush_.GetManager(); }
  PaintBrushModeManager* GetPaintBrushModeManager() const { return paintBrush_.GetManager(); }
  MeasurementManager* GetMeasurementManager() const { return measurements_.GetManager(); }

  // The same for the document's own folder.
  PlaneService* GetPlanes() const { return planes_.GetService(); }
  MarqueeService* GetMarquee() const { return marquee_.GetService(); }
  PaintBrushService* GetPaintBrush() const { return paintBrush_.GetService(); }
  MeasurementService* GetMeasurements() const { return measurements_.GetService(); }

  MultiUndoer& GetUndoer() { return undoer_; }
  const MultiUndoer& GetUndoer() const { return undoer_; }

  // --- The picture ---

  SourceImage* GetSourceImage() const { return sourceImage_.get(); }  // null before the first Set
  void SetSourceImage(std::unique_ptr<SourceImage> image);

  // The middle of the full picture.
  Point<double> GetViewCenter() const;

  SelectionMatte* GetHostSelection() const { return hostSelection_.get(); }  // null: none
  void SetHostSelection(std::shared_ptr<SelectionMatte> selection);

  const std::string& GetSavedPlanes() const { return savedPlanes_; }
  void SetSavedPlanes(std::string text) { savedPlanes_ = std::move(text); }

  // The area copied last, and which content of the host it was made from.
  std::shared_ptr<PseudoClipboard> pseudoClipboard;
  std::uint32_t pseudoClipboardStamp = 0;

  // --- Tools ---

  ToolID GetTool() const { return tool_; }
  EditingMode GetEditingMode() const { return editingMode_; }

  // Ends the pending work of a brush that is left. Hand, zoom and eyedropper keep the mode of the
  // tool used before. Listeners hear of the editing mode first, then of the tool.
  void SetTool(ToolID tool);

  // Ends the pending work of the current tool when it is a brush.
  void CommitBrushWork();

  // The same, and whatever else is still open, such as a move of the marquee. Whoever is going to
  // undo, redo or accept the edit calls this first.
  void FinishPendingWork();

  // What the tool does then may be an edit: whatever is open ends before it.
  void NotifyToolDoubleClick(ToolID tool);

  // Hand or zoom stand in for another tool while a key is down.
  bool IsTemporaryTool() const { return temporaryTool_; }
  void SetTemporaryTool(bool temporary) { temporaryTool_ = temporary; }

  // --- Settings. A change is announced ---

  bool GetShowEdges() const { return showEdges_; }
  void SetShowEdges(bool show);
  bool GetShowMeasurements() const { return showMeasurements_; }
  void SetShowMeasurements(bool show);

  // Whether the planes' principal point is computed from their vanishing points.
  bool GetCalcProjection() const { return calcProjection_; }
  void SetCalcProjection(bool calculate);

  // What becomes of grids, measurements and planes when the edit is accepted.
  bool GetRenderGrids() const { return renderGrids_; }
  void SetRenderGrids(bool render);
  bool GetRenderMeasurements() const { return renderMeasurements_; }
  void SetRenderMeasurements(bool render);
  bool GetReturn3DLayer() const { return return3DLayer_; }
  void SetReturn3DLayer(bool giveBack);

  // Two options of the current tool, when it is one of those that select or paint on planes. The
  // two brushes share them. Announced whether they change or not.
  bool ToolUsesSurfaceOptions() const;
  bool GetMultiSurfaceOperations() const;
  void SetMultiSurfaceOperations(bool multiSurface);
  bool GetClipToSurfaceEdges() const;
  void SetClipToSurfaceEdges(bool clip);

  void NotifySettingsChanged() { NotifySetting(DocumentSettingMessage::kOutput); }

  // Back to editing after a plane was created. Not announced.
  bool GetAutoRevert() const { return autoRevert_; }
  void SetAutoRevert(bool revert) { autoRevert_ = revert; }

  // --- Listeners ---

  void AddToolListener(Listener<ToolID const>* listener) { toolBroadcaster_.AddListener(listener); }
  void AddToolDoubleClickListener(Listener<ToolID const>* listener) {
    toolDoubleClickBroadcaster_.AddListener(listener);
  }
  void AddEditingModeListener(Listener<EditingMode const>* listener) {
    editingModeBroadcaster_.AddListener(listener);
  }
  void AddPendingWorkListener(Listener<PendingWorkMessage const&>* listener) {
    pendingWorkBroadcaster_.AddListener(listener);
  }
  void AddDocumentListener(Listener<DocumentMessage const&>* listener) {
    documentBroadcaster_.AddListener(listener);
  }
  void AddSettingListener(Listener<DocumentSettingMessage const&>* listener) {
    settingBroadcaster_.AddListener(listener);
  }

  // --- For Transaction ---

  void BeginTransaction();
  void EndTransaction() noexcept;

 private:
  using PlanePlace = ManagerPlace<SurfacesModeManager, PlaneService>;
  using MarqueePlace = ManagerPlace<MarqueeModeManager, MarqueeService>;
  using CloneBrushPlace = ManagerPlace<CloneBrushModeManager, BrushService>;
  using PaintBrushPlace = ManagerPlace<PaintBrushModeManager, PaintBrushService>;
  using MeasurementPlace = ManagerPlace<MeasurementManager, MeasurementService>;

  PlanePlace& GetPlace(SurfacesModeManager*) { return planes_; }
  MarqueePlace& GetPlace(MarqueeModeManager*) { return marquee_; }
  CloneBrushPlace& GetPlace(CloneBrushModeManager*) { return cloneBrush_; }
  PaintBrushPlace& GetPlace(PaintBrushModeManager*) { return paintBrush_; }
  MeasurementPlace& GetPlace(MeasurementManager*) { return measurements_; }

  bool IsMarqueeTool() const { return tool_ == ToolID::kMarquee || tool_ == ToolID::kTransform; }
  void SetEditingMode(EditingMode mode);
  BrushService* GetCurrentBrush() const;
  const SurfaceOptionsService* GetCurrentOptions() const;
  void SetSurfaceOption(void (SurfaceOptionsService::*set)(bool), bool value,
                        DocumentSettingMessage::Kind kind);
  void SetSetting(bool& setting, bool value, DocumentSettingMessage::Kind kind);
  void NotifySetting(DocumentSettingMessage::Kind kind);

  // The order of the members is that of their dependence: managers stop listening before the planes
  // go, undo steps hold planes, and dying planes ask for the picture.
  Document& document_;
  std::unique_ptr<SourceImage> sourceImage_;
  PlanePlace planes_;
  MultiUndoer undoer_;
  std::shared_ptr<SelectionMatte> hostSelection_;
  MarqueePlace marquee_;
  CloneBrushPlace cloneBrush_;
  PaintBrushPlace paintBrush_;
  MeasurementPlace measurements_;

  Broadcaster<ToolID const> toolBroadcaster_;
  Broadcaster<ToolID const> toolDoubleClickBroadcaster_;
  Broadcaster<EditingMode const> editingModeBroadcaster_;
  Broadcaster<PendingWorkMessage const&> pendingWorkBroadcaster_;
  Broadcaster<DocumentMessage const&> documentBroadcaster_;
  Broadcaster<DocumentSettingMessage const&> settingBroadcaster_;

  std::string savedPlanes_;
  EditingMode editingMode_ = EditingMode::kPlanes;
  ToolID tool_ = ToolID::kNone;
  int transactionDepth_ = 0;
  bool temporaryTool_ = false;
  bool autoRevert_ = true;
  bool showEdges_ = true;
  bool showMeasurements_ = true;
  bool calcProjection_ = true;
  bool renderGrids_ = false;
  bool renderMeasurements_ = false;
  bool return3DLayer_ = false;
};

}  // namespace Calvora
