// What the user does with the selected area in one go: copy and paste, duplicate, nudge.
#include <algorithm>
#include <utility>

#include "engine/document/Transaction.h"
#include "engine/selection/MarqueeModeManager.h"
#include "engine/selection/PixelArea.h"

namespace Calvora {

namespace {

// Keeps the picture under the selection's source, and the planes that it lies on.
std::shared_ptr<PseudoClipboard> CopyArea(const SurfaceSelection& selection, SourceImage& picture,
                                          std::u16string name) {
  ImageVariant& pixels = *picture.GetWorkImage();
  // The copy has the size of the whole picture, so the selection's coordinates hold in it
  // unchanged, though only the selected area is filled in.
  std::unique_ptr<ImageVariant> copy = ImageVariant::Clone(pixels, false);
  copy->CopyArea(pixels, RoundToPixels(selection.GetBounds(true, true), pixels.GetBounds()), false);
  return std::make_shared<PseudoClipboard>(
      std::make_shared<SourceImage>(std::move(copy), std::move(name)),
      *selection.GetSourceSurface(), selection.GetSourceRect());
}

}  // namespace

bool MarqueeModeManager::Duplicate(bool interactive, bool inPlace) {
  FinishOpenGesture();
  if (!HasPlainSelection() || !document_.GetData().GetSourceImage()) return false;
  // Taken before InstallSnapshot, which replaces the current selection with one that draws from
  // the copied pixels.
  const SurfaceSelection original = *current_;
  if (!inPlace && !InstallSnapshot()) return false;
  const Transaction transaction(document_);
  SaveSelection();
  try {
    if (floating_.StartFloating(FloatingChange::kNewCopy, current_->FloatInPlace(),
                                interactive ? StampQuality::kDragging : StampQuality::kFinal)) {
      return true;
    }
  } catch (...) {
    // A failed StartFloating goes back to the saved selection, which may be the snapshot by now.
    // The user's own has to be put back by hand, here and after a plain refusal.
    PutSelection(original, true);
    throw;
  }
  PutSelection(original, true);
  return false;
}

// The same selection, carrying a copy of its pixels.
bool MarqueeModeManager::InstallSnapshot() {
  SourceImage* picture = document_.GetData().GetSourceImage();
  const std::shared_ptr<PseudoClipboard> copy = CopyArea(*current_, *picture, u"duplicate");
  // The copy is passed twice: as the image to draw from, and as the owner that keeps that image
  // alive.
  return InstallSelection({copy->GetImage().get(), picture, current_->GetSourceSurface(),
                           copy->GetArea(), copy, GetMultiSurface(), GetClipToSurface()});
}

void MarqueeModeManager::Copy() {
  FinishOpenGesture();
  DocumentData& data = document_.GetData();
  if (!current_ || !data.GetSourceImage()) return;
  data.pseudoClipboard = CopyArea(*current_, *data.GetSourceImage(), u"clip");
}

void MarqueeModeManager::Paste() {
  FinishOpenGesture();
  const std::shared_ptr<PseudoClipboard> clipboard = document_.GetData().pseudoClipboard;
  if (!clipboard) return;
  // Saved before the pasted area is installed, so that a refused float leads back to what was
  // selected before the paste.
  SaveSelection();
  Surface* plane = FindPasteSurface(*clipboard);
  const auto select = [&](Surface* surface, const XYRect& area) {
    return SurfaceSelection(clipboard->GetImage().get(), document_.GetData().GetSourceImage(),
                            surface, area, clipboard, GetMultiSurface(), GetClipToSurface());
  };
  // The plane may have got other units since.
  const Quad outline = select(clipboard->GetSurface(), clipboard->GetArea()).GetSourceQuad(true);
  // The outline comes from the copied plane and is measured again on the target. If that plane now
  // counts ten units for each former one, an area of 2 by 1 becomes 20 by 10 and covers the same
  // pixels.
  if (!InstallSelection(select(plane, GetRectOn(*plane, outline)))) return;
  const Transaction transaction(document_);
  floating_.StartFloating(FloatingChange::kNewCopy, current_->FloatInPlace(), StampQuality::kFinal);
}

// The plane that the area was copied off, if the document still has its planes as they were, or has
// such ones again. Else the copied plane itself.
Surface* MarqueeModeManager::FindPasteSurface(const PseudoClipboard& clipboard) const {
  const std::vector<Surface*> copies = clipboard.GetSurface()->GetRelations()->GetSurfaces(true);
  const PlaneService* planes = document_.GetData().GetPlanes();
  if (!planes) return clipboard.GetSurface();
  for (const SurfaceRelations* network : planes->GetSurfaceGroups(false)) {
    const std::vector<Surface*> surfaces = network->GetSurfaces(true);
    const auto find = [&](const Surface* copy) {
      return std::ranges::find_if(
          surfaces, [&](const Surface* surface) { return surface->GetBox() == copy->GetBox(); });
    };
    // A group fits only if each copied plane has one with an equal box in it; further planes don't
    // matter. With three planes copied, a group of five that holds all three is taken, while one
    // where a single box differs is passed over. The first that fits wins.
    if (std::ranges::all_of(copies, [&](Surface* copy) { return find(copy) != surfaces.end(); })) {
      return *find(clipboard.GetSurface());
    }
  }
  return clipboard.GetSurface();
}

void MarqueeModeManager::Nudge(const Point<double>& offset, KeyPhase phase, double zoom) {
  // An offset of (3, -3) gives 2 | 4 = 6. A release must point the same way as its press, or its
  // bit stays set and the nudge doesn't end.
  const unsigned arrow = (offset.x < 0 ? 1 : 0) | (offset.x > 0 ? 2 : 0) | (offset.y < 0 ? 4 : 0) |
                         (offset.y > 0 ? 8 : 0);
  if (!current_ || (floating_.IsInteractive() && nudge_ != NudgeState::kRepeating)) return;
  // A press only notes the arrow. The selection moves with each repeat and release, by the offset
  // that comes with it.
  if (phase == KeyPhase::kPress) {
    if (nudge_ == NudgeState::kIdle) {
      nudge_ = NudgeState::kPressed;
      arrowsDown_ = 0;
    }
    arrowsDown_ |= arrow;
    return;
  }
  // FinishOpenGesture may have ended the nudge while a key was down; its repeats and release are
  // then ignored until the next press.
  if (nudge_ == NudgeState::kIdle) return;
  if (phase == KeyPhase::kRelease) arrowsDown_ &= ~arrow;
  // With left and up held the bits are 5. Letting go of left leaves 4, so the nudge goes on;
  // letting go of up leaves 0 and ends it.
  const bool isLast = phase == KeyPhase::kRelease && arrowsDown_ == 0;

  SurfaceSelection moved = *current_;
  // The offset is in image pixels, so the centre goes from plane to image, is shifted there and
  // goes back. A centre seen at (400, 300) and nudged by (-1, 0) returns to the plane from (399,
  // 300), however the plane is tilted.
  const auto shift = [&](const Point<double>& centre, const Matrix3& toImage,
                         const Matrix3& toPlane) {
    Point<double> point;
    TransformPoint(centre, point, toImage);
    TransformPoint(point + offset, point, toPlane);
    return point;
  };
  const Surface* source = moved.GetSourceSurface();
  if (const Surface* plane = moved.GetDestinationSurface()) {
    moved.SetCenter(shift(moved.GetCenter(), plane->GetSurfaceToImageMatrix(source),
                          plane->GetImageToSurfaceMatrix(source)));
    NudgeFloating(moved, phase, isLast, zoom);
  } else {
    moved.SetSourceCentre(shift(moved.GetSourceCentre(), source->GetSurfaceToImageMatrix(nullptr),
                                source->GetImageToSurfaceMatrix(nullptr)));
    NudgePlain(moved, isLast);
  }
}

void MarqueeModeManager::NudgeFloating(const SurfaceSelection& moved, KeyPhase phase, bool isLast,
                                       double zoom) {
  if (phase == KeyPhase::kRelease && nudge_ == NudgeState::kPressed) {  // a tap
    if (isLast) nudge_ = NudgeState::kIdle;
    // Kept over the edit, since a FinishOpenGesture on the way would set kIdle, and the release of
    // a second arrow would then be lost.
    const NudgeState state = nudge_;
    floating_.EditFloating(FloatingChange::kMove, true,
                           [&](SurfaceSelection& selection) { selection = moved; });
    nudge_ = state;
    return;
  }
  if (nudge_ == NudgeState::kPressed) {
    // The first repeat opens one gesture for the whole series, so all its moves end up in one
    // step.
    floating_.BeginInteractive(FloatingChange::kMove, zoom);
    nudge_ = NudgeState::kRepeating;
  }
  floating_.UpdateFloating(moved);
  if (isLast) FinishOpenGesture();
}

void MarqueeModeManager::NudgePlain(const SurfaceSelection& moved, bool isLast) {
  // Saves just once, before the first move, so undo leads back to where the series began. A tap
  // passes here too: its release sets kRepeating, and that is what makes FinishOpenGesture record
  // the move.
  if (nudge_ == NudgeState::kPressed) {
    SaveSelection();
    nudge_ = NudgeState::kRepeating;
  }
  InstallSelection(moved);
  if (isLast) FinishOpenGesture();
}

void MarqueeModeManager::SettleFloating() {
  FinishOpenGesture();
  SaveSelection();
  if (!IsFloating()) return;
  // Worked out while the copy still floats, as both branches below replace the selection. The
  // stamp isn't taken out, so its pixels stay in the picture. A rotated copy leaves nothing
  // selected; otherwise the area under it becomes a plain selection, without a broadcast.
  const SurfaceSelection settled = floating_.SelectUnderFloating();
  WithoutMatte([&] {
    if (current_->GetAngle() != 0) {
      ClearSelection();
    } else {
      InstallSelection(settled, false);
    }
  });
}

}  // namespace Calvora
