// What the clone stamp and the paint brush have in common: their options, the footprint under the
// mouse with its preview, and the stroke.
//
// The footprint is a SurfaceSelection. Its destination is where the next dab lands, its source
// where the pixels come from.
#pragma once

#include <cstdint>
#include <memory>

#include "engine/document/ManagerServices.h"
#include "engine/selection/SelectionMessages.h"
#include "engine/selection/SurfaceSelection.h"
#include "engine/tools/SurfaceMessages.h"

namespace Calvora {

class BrushDeed;
class Document;
class ImageVariant;

enum class BrushState : std::int32_t { kNone = 0, kReady = 1, kStroking = 2 };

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

  std::int32_t GetDiameter() const { return diameter_; }  // in image pixels, 1 to 500
  std::int32_t GetHardness() const { return hardness_; }  // 0 to 100
  std::int32_t GetOpacity() const { return opacity_; }    // 1 to 100
  std::int32_t GetHealMode() const { return healMode_; }  // 0 off, 1 luminance, 2 on
  bool GetMultiSurface() const override { return multiSurface_; }
  bool GetClipToSurface() const override { return clipToSurface_; }
  virtual void SetDiameter(std::int32_t diameter) = 0;
  void SetHardness(std::int32_t hardness);
  void SetOpacity(std::int32_t opacity);
  void SetHealMode(std::int32_t mode) { healMode_ = mode; }
  void SetMultiSurface(bool multiSurface) override;
  void SetClipToSurface(bool clip) override;

  // ---- The stroke. Points are in the plane's units; false: the brush can't be used there ----

  void SetBrushSelection(const SurfaceSelection& selection);
  bool BeginStroke(Surface* plane, const Point<double>& center, bool preview);
  bool ContinueStroke(Surface* plane, const Point<double>& center, bool immediate);
  void EndStroke();

  void CommitBrush(bool broadcastClear, bool drop) override;

  void AddListener(Listener<NewBrushSelectionMessage const&>* listener);
  void AddListener(Listener<ClearBrushSelectionMessage const&>* listener);
  void AddListener(Listener<ChangeBrushSelectionMessage const&>* listener);
  void AddListener(Listener<ChangeBrushParamsMessage const&>* listener);
  void HandleMessage(RemoveSurfaceMessage const& message) override;
  void HandleMessage(ChangeSurfaceMessage const& message) override;

 private:
  Document& document_;
  std::unique_ptr<SurfaceSelection> brushSelection_;
  std::int32_t diameter_ = 50;
  std::int32_t hardness_ = 50;
  std::int32_t opacity_ = 100;
  std::int32_t healMode_ = 0;
  bool multiSurface_ = false;
  bool clipToSurface_ = false;
};

}  // namespace Calvora
