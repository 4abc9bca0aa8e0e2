/*
 * Supplies the clone stamp's deeds and keeps its source in step with its destination. Choosing a
 * source stores a copy of the footprint and clears the anchor; the start of a stroke stores
 * another copy as the new anchor. While the brush is aligned, previews and stroke starts work out
 * the source anew from that anchor, else the end of a stroke puts the anchor's source back.
 */
#include "engine/selection/CloneBrushModeManager.h"

namespace Calvora {

void CloneBrushModeManager::SetAligned(bool aligned) {
  if (aligned == aligned_) return;
  // Without an anchor there is no stroke to go on from, so only the flag changes.
  if (anchor_) {
    CommitBrush(true, false);
    if (aligned) {
      AlignSource();
    } else {
      GetFootprint()->SetSourceCentre(cloneSource_->GetSourceCentre());
    }
  }
  aligned_ = aligned;
}

// The source lies as far from where it was at the start of the stroke as the destination does.
void CloneBrushModeManager::AlignSource() {
  if (!anchor_) return;
  SurfaceSelection& footprint = *GetFootprint();
  SurfaceSelection anchor = *anchor_;
  if (anchor.GetDestinationSurface() != footprint.GetDestinationSurface()) {
    anchor.MoveDestinationToSurface(footprint.GetDestinationSurface());
  }
  // The way is in units of the destination, and dividing by both scales turns it into units of the
  // source. A way of 30 at scale 2 and network scale 1.5 moves the source by 10.
  const Point<double> way = footprint.GetCenter() - anchor.GetCenter();
  const Point<double> scale = footprint.GetScale();
  const Point<double> networkScale = footprint.GetDestinationNetworkScale();
  footprint.SetSourceCentre(
      anchor.GetSourceCentre() +
      Point<double>{way.x / (scale.x * networkScale.x), way.y / (scale.y * networkScale.y)});
}

std::unique_ptr<BrushDeed> CloneBrushModeManager::MakeDeed(SamplingMode sampling,
                                                           StrokeImages* stroke) const {
  return std::make_unique<CloneBrushDeed>(GetDocument(), *GetFootprint(), GetWorkImage(), GetTip(),
                                          sampling, stroke);
}

std::unique_ptr<BrushDeed> CloneBrushModeManager::MakePreviewDeed() {
  if (aligned_) AlignSource();
  return MakeDeed(kSampleBilinear, nullptr);
}

std::unique_ptr<BrushDeed> CloneBrushModeManager::MakeStrokeDeed() {
  if (aligned_) AlignSource();
  // Has to follow AlignSource, so that the anchor pairs the first destination of the stroke with
  // the source in use there.
  anchor_ = std::make_unique<SurfaceSelection>(*GetFootprint());
  return MakeDeed(kSampleBicubic, GetStroke());
}

std::unique_ptr<BrushDeed> CloneBrushModeManager::MakeDabDeed() {
  return MakeDeed(kSampleBicubic, GetStroke());
}

// At the place that the source was chosen.
Point<double> CloneBrushModeManager::GetFootprintSize() const {
  Point<double> point;
  TransformPoint(cloneSource_->GetSourceCentre(), point, cloneSource_->GetSourceSurfaceToImage());
  return ComputeBrushSize(point, *cloneSource_->GetSourceSurface());
}

void CloneBrushModeManager::OnStrokeEnded() {
  if (!aligned_ && anchor_ && GetFootprint()) {
    GetFootprint()->SetSourceCentre(anchor_->GetSourceCentre());
  }
}

void CloneBrushModeManager::OnBrushSelectionSet() {
  cloneSource_ = std::make_unique<SurfaceSelection>(*GetFootprint());
  // An anchor from the former source would pull the new one back to the old way.
  anchor_.reset();
}

void CloneBrushModeManager::DropBrushSelection() {
  BrushModeManager::DropBrushSelection();
  cloneSource_.reset();
  anchor_.reset();
}

// Without the place where the last stroke began, the next one starts from where the source is now.
void CloneBrushModeManager::ForgetSurfaces(const IsGone& isGone) {
  if (anchor_ && isGone(anchor_->GetDestinationSurface())) anchor_.reset();
}

}  // namespace Calvora
