/*
 * Holds the brush footprint and runs what is done with it: a preview, which is a deed laid and
 * later undone, or a stroke, which BeginStroke opens, ContinueStroke extends by dabs and EndStroke
 * turns into one undo step. A changed option, a new footprint, a new stroke and CommitBrush first
 * go through FinishPendingWork, which ends the stroke and undoes the preview, so that none paints
 * over the remains of another. Listeners get pointers to a local copy of the old footprint, which
 * ends soon after the broadcast. A plane that is removed or changed takes the footprint with it.
 */
#include "engine/selection/BrushModeManager.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <exception>
#include <utility>

#include "engine/document/Document.h"
#include "engine/geometry/Lines.h"
#include "engine/geometry/Polygons.h"
#include "engine/selection/MarqueeModeManager.h"
#include "engine/tools/SurfacesModeManager.h"

namespace Calvora {

BrushModeManager::BrushModeManager(Document& document) : document_(document) {}

BrushModeManager::~BrushModeManager() = default;

void BrushModeManager::Connect() {
  SurfacesModeManager* planes = document_.GetData().GetSurfacesModeManager();
  if (!planes) return;
  planes->AddListener(static_cast<Listener<RemoveSurfaceMessage const&>*>(this));
  planes->AddListener(static_cast<Listener<ChangeSurfaceMessage const&>*>(this));
}

BrushState BrushModeManager::GetBrushState() const {
  if (strokeActive_) return BrushState::kStroking;
  return brushSelection_ ? BrushState::kReady : BrushState::kNone;
}

ImageVariant* BrushModeManager::GetWorkImage() const {
  SourceImage* source = document_.GetData().GetSourceImage();
  return source ? source->GetWorkImage() : nullptr;
}

// Options

// A preview that is shown is drawn anew. Where there is none, none appears: the picture may be
// about to go.
void BrushModeManager::ChangeFootprint(const std::function<void()>& change) {
  if (!brushSelection_) return change();
  // Comes before the change, so that an open stroke still ends with the tip it was made with.
  const bool hadPreview = FinishPendingWork();
  const SurfaceSelection previous = *brushSelection_;
  change();
  if (hadPreview && brushSelection_->IsValid()) LayPreview();
  changed_.Broadcast({&previous, brushSelection_.get(), true, true});
}

void BrushModeManager::SetDiameter(std::int32_t diameter) {
  ChangeFootprint([&] {
    tip_.diameter = diameter;
    if (!brushSelection_) return;
    const Point<double> size = GetFootprintSize();
    // The footprint grows about its middle: with a centre of (50, 40) and a size of 20, the corner
    // is (40, 30).
    const Point<double> corner = brushSelection_->GetSourceCentre() - size * 0.5;
    brushSelection_->SetRect({corner.x, corner.y, size.x, size.y});
  });
  paramsChanged_.Broadcast({});
}

void BrushModeManager::SetHardness(std::int32_t hardness) {
  ChangeFootprint([&] { tip_.hardness = hardness; });
  paramsChanged_.Broadcast({});
}

void BrushModeManager::SetOpacity(std::int32_t opacity) {
  ChangeFootprint([&] { tip_.opacity = opacity; });
}

void BrushModeManager::SetMultiSurface(bool multiSurface) {
  SetFootprintOption(&SurfaceSelection::SetMultiSurface, multiSurface_, multiSurface);
}

void BrushModeManager::SetClipToSurface(bool clip) {
  SetFootprintOption(&SurfaceSelection::SetClipToSurface, clipToSurface_, clip);
}

void BrushModeManager::SetFootprintOption(void (SurfaceSelection::*set)(bool), bool& option,
                                          bool value) {
  // Setting an option to what it is must not end a stroke or redraw a preview.
  if (option == value) return;
  ChangeFootprint([&] {
    option = value;
    if (brushSelection_) (brushSelection_.get()->*set)(value);
  });
}

// The preview and the stroke

bool BrushModeManager::FinishPendingWork() {
  EndStroke();
  // Taken out of the member first: whatever happens in Undo, it isn't undone a second time.
  const std::unique_ptr<BrushDeed> preview = std::move(previewDeed_);
  if (preview) preview->Undo();
  return preview != nullptr;
}

void BrushModeManager::SaveSelection() {
  savedSelection_ = std::make_unique<SurfaceSelection>(*brushSelection_);
}

void BrushModeManager::RestoreSelection() {
  // The saved footprint is moved, so one SaveSelection serves one restore. A footprint dropped in
  // the meantime stays dropped.
  if (brushSelection_) brushSelection_ = std::move(savedSelection_);
}

void BrushModeManager::SetBrushSelection(const SurfaceSelection& selection) {
  const bool hadPreview = FinishPendingWork();
  const std::unique_ptr<SurfaceSelection> previous =
      std::exchange(brushSelection_, std::make_unique<SurfaceSelection>(selection));
  if (previous) {
    changed_.Broadcast({previous.get(), brushSelection_.get(), false, hadPreview});
  } else {
    new_.Broadcast({brushSelection_.get()});
  }
  OnBrushSelectionSet();
}

bool BrushModeManager::BeginStroke(Surface* plane, const Point<double>& center, bool preview) {
  if (!brushSelection_ || !plane) return false;
  const bool hadPreview = FinishPendingWork();
  MarqueeModeManager* marquee = document_.GetData().GetMarqueeModeManager();
  if (marquee) marquee->FinishOpenGesture();

  const SurfaceSelection previous = *brushSelection_;
  brushSelection_->SetDestinationSurface(plane);
  brushSelection_->SetCenter(center);
  if (!brushSelection_->IsValid()) {
    // The old preview is off the picture already, and listeners have to hear of it although no new
    // one comes.
    if (hadPreview) changed_.Broadcast({&previous, &previous, true, true});
    return false;
  }
  if (preview) {
    if (GetWorkImage()) LayPreview();
  } else {
    // What floats is settled before the first dab goes into the picture. strokeActive_ is set
    // after the dab: if that throws, no stroke is open.
    if (marquee) marquee->SettleFloating();
    if (GetWorkImage()) LayFirstDab();
    strokeActive_ = true;
  }
  changed_.Broadcast({&previous, brushSelection_.get(), preview, false});
  if (!preview) OnStrokeStarted();
  return true;
}

void BrushModeManager::LayPreview() {
  std::unique_ptr<BrushDeed> deed = MakePreviewDeed();
  deed->Do();
  // Stored only once it is done, as FinishPendingWork undoes whatever is stored.
  previewDeed_ = std::move(deed);
}

void BrushModeManager::LayFirstDab() {
  ImageVariant& image = *GetWorkImage();
  const auto make = [&] { return ImageVariant::Clone(image, false); };
  stroke_ =
      std::make_shared<StrokeDeed>(document_, image,
                                   StrokeImages{make(), UsesCloneSource() ? make() : nullptr,
                                                healMode_ != 0 ? make() : nullptr, healMode_});
  try {
    MakeStrokeDeed()->Do();
  } catch (...) {
    // A first dab that fails halfway may have changed the picture. The pixels put aside in start
    // go back, and the stroke is dropped as if it had never begun.
    GetStroke()->start->CopyTilesTo(image);
    stroke_.reset();
    throw;
  }
}

bool BrushModeManager::ContinueStroke(Surface* plane, const Point<double>& center, bool immediate) {
  if (!strokeActive_ || !brushSelection_ || !plane) return false;
  const SurfaceSelection previous = *brushSelection_;
  brushSelection_->SetDestinationSurface(plane);
  brushSelection_->SetCenter(center);
  AlignSource();
  // An invalid place gets no dab and no notice, but the stroke stays open for the next one.
  if (!brushSelection_->IsValid()) return false;
  if (stroke_) MakeDabDeed()->Do();
  changed_.Broadcast({&previous, brushSelection_.get(), immediate, false});
  return true;
}

void BrushModeManager::EndStroke() {
  if (!strokeActive_) return;
  std::exception_ptr failure;
  // Runs a step and keeps the first failure, so that the later steps run as well. If the pending
  // dabs fail, those already laid are still finished and committed, the state is reset, and the
  // caller gets the exception at the end.
  const auto attempt = [&](const auto& work) {
    try {
      work();
    } catch (...) {
      if (!failure) failure = std::current_exception();
    }
  };
  // Pending dabs are laid while strokeActive_ is still set, as ContinueStroke refuses any
  // afterwards. The members are emptied before their contents are used, so that a nested call
  // doesn't use them twice.
  if (DabSource* source = std::exchange(dabSource_, nullptr)) {
    attempt([&] { source->LayPendingDabs(); });
  }
  strokeActive_ = false;
  if (const std::shared_ptr<StrokeDeed> stroke = std::exchange(stroke_, nullptr)) {
    attempt([&] { stroke->Finish(); });
    if (stroke->HasEffect()) attempt([&] { CommitStrokeDeed(stroke); });
  }
  OnStrokeEnded();
  if (failure) std::rethrow_exception(failure);
}

void BrushModeManager::CommitStrokeDeed(const std::shared_ptr<Deed>& stroke) {
  MultiUndoer& undoer = document_.GetData().GetUndoer();
  try {
    undoer.AddDeed(stroke);
  } catch (...) {
    // AddDeed may throw before or after it has taken the stroke. If the stroke is the undo step by
    // then, it stays, as undoing it here would leave a step for work that is already gone.
    if (undoer.GetUndoDeed() != stroke.get()) stroke->Undo();  // else it would be there for good
    throw;
  }
}

void BrushModeManager::CommitBrush(bool broadcastClear, bool drop) {
  FinishPendingWork();
  if (!brushSelection_) return;
  // A copy, since the message goes out after the footprint may have been dropped.
  const SurfaceSelection selection = *brushSelection_;
  if (drop) DropBrushSelection();
  if (broadcastClear) cleared_.Broadcast({&selection});
}

// Sizes

SurfaceSelection BrushModeManager::MakeFootprint(Surface& plane, const Point<double>& imagePoint,
                                                 const Point<double>& size) const {
  SourceImage* image = document_.GetData().GetSourceImage();
  Point<double> center;
  TransformPoint(imagePoint, center, plane.GetImageToSurfaceMatrix(nullptr));
  const Point<double> corner = center - size * 0.5;
  return {image,   image,         &plane,        {corner.x, corner.y, size.x, size.y},
          nullptr, multiSurface_, clipToSurface_};
}

Point<double> BrushModeManager::ComputeBrushSize(const Point<double>& imagePoint,
                                                 const Surface& plane) const {
  constexpr double kStep = 0.1;  // in the plane's units
  Point<double> onPlane;
  TransformPoint(imagePoint, onPlane, plane.GetImageToSurfaceMatrix(nullptr));
  const Matrix3 toImage = plane.GetSurfaceToImageMatrix(nullptr);
  // Gives the side, in units of the plane, that looks as long as the diameter at this point. For a
  // diameter of 40, a step that measures 2 pixels gives 40 * 0.1 / 2 = 2 units, and one of 4
  // pixels gives 1. The smaller is taken, so that the tip exceeds the diameter in neither
  // direction.
  const auto measure = [&](const Point<double>& step) {
    Point<double> stepped;
    TransformPoint(onPlane + step, stepped, toImage);
    return tip_.diameter * kStep / Distance(stepped, imagePoint);
  };
  const double side = std::min(measure({kStep, 0}), measure({0, kStep}));
  return {side, side};
}

int BrushModeManager::MeasureFootprint(const Segment& stroke, bool atStart) const {
  constexpr double kParallel = 9999;
  SurfaceSelection footprint = *brushSelection_;
  if (atStart) {
    const Surface* plane = footprint.GetDestinationSurface();
    Point<double> center;
    TransformPoint(stroke.first, center,
                   plane->GetImageToSurfaceMatrix(footprint.GetSourceSurface()));
    footprint.SetCenter(center);
  }
  const Quad q = footprint.GetDestinationQuad(true);
  const auto middle = [&](int a, int b) { return (q[a] + q[b]) * 0.5; };
  const Point<double> center =
      MeetingPoint({middle(0, 1), middle(2, 3)}, {middle(0, 2), middle(1, 3)});

  std::array<double, 4> distances;
  const std::array<Segment, 4> sides{{{q[0], q[1]}, {q[1], q[3]}, {q[3], q[2]}, {q[2], q[0]}}};
  // The stroke's line is crossed with the lines of all four sides, and the two nearest crossings
  // are where it enters and leaves. A square 20 wide with a level stroke through its centre gives
  // 10, 10, 9999 and 9999, and so 20.
  std::ranges::transform(sides, distances.begin(), [&](const Segment& side) {
    Point<double> crossing;
    return IntersectLines(stroke, side, crossing) ? Distance(crossing, center) : kParallel;
  });
  std::ranges::sort(distances);
  return static_cast<int>(std::lround(std::min(distances[0] + distances[1], 2 * kParallel)));
}

// Notices

void BrushModeManager::AddListener(Listener<NewBrushSelectionMessage const&>* listener) {
  new_.AddListener(listener);
}
void BrushModeManager::AddListener(Listener<ClearBrushSelectionMessage const&>* listener) {
  cleared_.AddListener(listener);
}
void BrushModeManager::AddListener(Listener<ChangeBrushSelectionMessage const&>* listener) {
  changed_.AddListener(listener);
}
void BrushModeManager::AddListener(Listener<ChangeBrushParamsMessage const&>* listener) {
  paramsChanged_.AddListener(listener);
}

void BrushModeManager::HandleMessage(RemoveSurfaceMessage const& message) {
  ForgetFootprint([&](const Surface* surface) { return surface == message.surface; });
}

void BrushModeManager::HandleMessage(ChangeSurfaceMessage const& message) {
  ForgetFootprint([&](const Surface* surface) {
    // A surface is affected when it shares its relations with a changed one, even if it isn't in
    // the list itself. A null surface never is.
    return surface && std::ranges::any_of(*message.changes, [&](const SurfaceBoxChange& change) {
             return change.surface->GetRelations() == surface->GetRelations();
           });
  });
}

// What the stroke still owes isn't laid: there is no place for it any more.
void BrushModeManager::ForgetFootprint(const IsGone& isGone) {
  if (brushSelection_ && (isGone(brushSelection_->GetSourceSurface()) ||
                          isGone(brushSelection_->GetDestinationSurface()))) {
    dabSource_ = nullptr;
    // Dabs already laid are kept: CommitBrush ends the stroke, which can still become an undo
    // step, before it drops the footprint.
    CommitBrush(true, true);
  }
  // Gets the same test even when the footprint stays.
  ForgetSurfaces(isGone);
}

}  // namespace Calvora
