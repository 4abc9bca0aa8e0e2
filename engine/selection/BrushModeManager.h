// What the clone stamp and the paint brush have in common: their options, the footprint under the
// mouse with its preview, and the stroke.
//
// The footprint is a SurfaceSelection. Its destination is where the next dab lands, its source
// where the pixels come from.
//
// Whatever ends the pending state of the brush or changes an option also ends a stroke that is
// still open, as if the button had been let go.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>

#include "engine/document/ManagerServices.h"
#include "engine/selection/BrushDeed.h"
#include "engine/selection/SelectionMessages.h"
#include "engine/selection/SurfaceSelection.h"
#include "engine/tools/SurfaceMessages.h"

namespace Calvora {

class Document;

enum class BrushState : std::int32_t { kNone = 0, kReady = 1, kStroking = 2 };

// Lays the dabs of a stroke, some of them later than the mouse passed.
class DabSource {
 public:
  virtual void LayPendingDabs() = 0;  // the stroke ends

 protected:
  ~DabSource() = default;
};

class BrushModeManager : public virtual BrushService,
                         public Listener<RemoveSurfaceMessage const&>,
                         public Listener<ChangeSurfaceMessage const&> {
 public:
  explicit BrushModeManager(Document& document);
  ~BrushModeManager() override;

  void Connect() override;

  const SurfaceSelection* GetBrushSelection() const { return brushSelection_.get(); }
  BrushState GetBrushState() const;

  // ---- Options. The preview under the mouse follows ----

  std::int32_t GetDiameter() const { return tip_.diameter; }  // in image pixels, 1 to 500
  std::int32_t GetHardness() const { return tip_.hardness; }  // 0 to 100
  std::int32_t GetOpacity() const { return tip_.opacity; }    // 1 to 100
  std::int32_t GetHealMode() const { return healMode_; }      // 0 off, 1 luminance, 2 on
  bool GetMultiSurface() const override { return multiSurface_; }
  bool GetClipToSurface() const override { return clipToSurface_; }
  void SetDiameter(std::int32_t diameter);
  void SetHardness(std::int32_t hardness);
  void SetOpacity(std::int32_t opacity);
  void SetHealMode(std::int32_t mode) { healMode_ = mode; }  // of the next stroke
  void SetMultiSurface(bool multiSurface) override;
  void SetClipToSurface(bool clip) override;

  // ---- The stroke. Points are in the plane's units; false: the brush can't be used there ----

  void SetBrushSelection(const SurfaceSelection& selection);
  bool BeginStroke(Surface* plane, const Point<double>& center, bool preview);
  bool ContinueStroke(Surface* plane, const Point<double>& center, bool immediate);
  // What healing or a pending dab throws gets out when the stroke is in the undo history.
  void EndStroke();

  // Who is asked for the rest of the open stroke when it ends.
  void SetDabSource(DabSource* source) { dabSource_ = source; }
  const DabSource* GetDabSource() const { return dabSource_; }

  void CommitBrush(bool broadcastClear, bool drop) override;

  // Puts the footprint back, at the end of the scope, to where it is now.
  class KeepFootprint;

  // Where the last stroke ended, in the picture.
  const std::optional<Point<double>>& GetLastStrokeEnd() const { return lastStrokeEnd_; }
  void SetLastStrokeEnd(const Point<double>& point) { lastStrokeEnd_ = point; }

  // ---- Sizes ----

  // A square footprint on a plane, without a destination yet, about a point of the picture.
  SurfaceSelection MakeFootprint(Surface& plane, const Point<double>& imagePoint,
                                 const Point<double>& size) const;

  // The size, in the plane's units, of a square that is as wide as the tip at an image point.
  Point<double> ComputeBrushSize(const Point<double>& imagePoint, const Surface& plane) const;

  // How long the footprint is, in image pixels, in the direction of a stroke: where it is, or as if
  // it stood on the stroke's first point.
  int MeasureFootprint(const Segment& stroke, bool atStart) const;

  // ---- Notices ----

  void AddListener(Listener<NewBrushSelectionMessage const&>* listener);
  void AddListener(Listener<ClearBrushSelectionMessage const&>* listener);
  void AddListener(Listener<ChangeBrushSelectionMessage const&>* listener);
  void AddListener(Listener<ChangeBrushParamsMessage const&>* listener);
  void HandleMessage(RemoveSurfaceMessage const& message) override;
  void HandleMessage(ChangeSurfaceMessage const& message) override;

 protected:
  using IsGone = std::function<bool(const Surface*)>;

  // Each makes the step for a dab of the footprint, which it may align first.
  virtual std::unique_ptr<BrushDeed> MakePreviewDeed() = 0;
  virtual std::unique_ptr<BrushDeed> MakeStrokeDeed() = 0;  // for a stroke's first dab
  virtual std::unique_ptr<BrushDeed> MakeDabDeed() { return MakeStrokeDeed(); }

  // Puts the step of a finished stroke into the undo history. A brush may wrap it in one of its
  // own, which is to count as done.
  virtual void CommitStrokeDeed(const std::shared_ptr<Deed>& stroke);

  virtual bool UsesCloneSource() const { return false; }
  virtual Point<double> GetFootprintSize() const = 0;  // for the diameter
  virtual void OnStrokeStarted() {}
  virtual void AlignSource() {}  // the footprint has moved within a stroke
  virtual void OnStrokeEnded() {}
  virtual void OnBrushSelectionSet() {}
  virtual void DropBrushSelection() { brushSelection_.reset(); }
  virtual void ForgetSurfaces(const IsGone& /*isGone*/) {}  // they were removed or reshaped

  // For a while the footprint goes elsewhere. One at a time is kept.
  virtual void SaveSelection();
  virtual void RestoreSelection();  // not one that was dropped meanwhile

  // Changes an option that shows in the picture. The preview under the mouse follows.
  void ChangeFootprint(const std::function<void()>& change);

  Document& GetDocument() const { return document_; }
  ImageVariant* GetWorkImage() const;  // null without a picture
  SurfaceSelection* GetFootprint() const { return brushSelection_.get(); }
  const BrushTip& GetTip() const { return tip_; }
  StrokeImages* GetStroke() { return &stroke_->GetImages(); }  // while one runs

 private:
  bool FinishPendingWork();  // the open stroke and the preview; whether there was a preview
  void LayPreview();
  void LayFirstDab();
  void ForgetFootprint(const IsGone& isGone);
  void SetFootprintOption(void (SurfaceSelection::*set)(bool), bool& option, bool value);

  Document& document_;
  std::unique_ptr<SurfaceSelection> brushSelection_;
  std::unique_ptr<SurfaceSelection> savedSelection_;
  BrushTip tip_{50, 50, 100};
  std::int32_t healMode_ = 0;
  bool multiSurface_ = false;
  bool clipToSurface_ = false;
  std::optional<Point<double>> lastStrokeEnd_;

  std::unique_ptr<BrushDeed> previewDeed_;  // its dab is in the picture
  bool strokeActive_ = false;
  DabSource* dabSource_ = nullptr;
  std::shared_ptr<StrokeDeed> stroke_;  // while one runs

  Broadcaster<NewBrushSelectionMessage const&> new_;
  Broadcaster<ClearBrushSelectionMessage const&> cleared_;
  Broadcaster<ChangeBrushSelectionMessage const&> changed_;
  Broadcaster<ChangeBrushParamsMessage const&> paramsChanged_;
};

class BrushModeManager::KeepFootprint {
 public:
  explicit KeepFootprint(BrushModeManager& manager) : manager_(manager) { manager.SaveSelection(); }
  KeepFootprint(const KeepFootprint&) = delete;
  KeepFootprint& operator=(const KeepFootprint&) = delete;
  ~KeepFootprint() { manager_.RestoreSelection(); }

 private:
  BrushModeManager& manager_;
};

}  // namespace Calvora
