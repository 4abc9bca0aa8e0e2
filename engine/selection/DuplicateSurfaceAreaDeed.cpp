/*
 * Renders the floating selection into the picture piece by piece and ties each stamp to the one
 * before it. Apply takes a replaced former stamp out before the pieces are rendered, and Revert
 * puts it back once its own pixels are gone. RenderPiece projects a feathered matte into the alpha
 * of a new image, limits it to the polygon and the host selection, and blends the warped content
 * through it; Finish then heals the whole affected area. A nested step changes pixels only and
 * leaves the selections and the current stamp alone.
 */
#include "engine/selection/DuplicateSurfaceAreaDeed.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "engine/document/Document.h"
#include "engine/geometry/Polygons.h"
#include "engine/image/AlphaFill.h"
#include "engine/image/AreaBlend.h"
#include "engine/image/AreaCopy.h"
#include "engine/image/Feather.h"
#include "engine/image/Healing.h"
#include "engine/image/PolygonFill.h"
#include "engine/image/WarpedBlend.h"
#include "engine/selection/PixelArea.h"
#include "engine/selection/SelectionMatte.h"

namespace Calvora {

namespace {

// What a matte with soft edges depends on.
struct MatteKey {
  IntSize size;
  std::int32_t opacity;
  double radius;
  friend bool operator==(const MatteKey&, const MatteKey&) = default;
};

// The last one stays: a drag stamps the same shape over and over.
const TiledImage<MattePixel>& GetFeatheredMatte(const MatteKey& key) {
  static std::unique_ptr<TiledImage<MattePixel>> matte;
  static MatteKey made;
  if (matte && made == key) return *matte;
  // Freed before the next one is made, so that two mattes need not fit in memory. If making it
  // fails, the null pointer makes the next call start anew, whatever key is stored.
  matte.reset();
  auto next = std::make_unique<TiledImage<MattePixel>>(key.size, true);
  // Percent become alpha, rounded down: 50 gives 127 and 100 gives 255.
  FeatherMatte(*next, next->GetBounds(), static_cast<std::uint8_t>(key.opacity * 255 / 100),
               key.radius);
  matte = std::move(next);
  made = key;
  return *matte;
}

// From where to where a row runs inside a convex quad; from right to left when it doesn't.
std::pair<double, double> GetRowInside(const Quad& quad, double y) {
  double left = std::numeric_limits<double>::max(), right = -left;
  // The corners come in two rows of two, so the outline runs 0, 1, 3, 2.
  for (const auto& [from, to] : {std::pair{0, 1}, {1, 3}, {3, 2}, {2, 0}}) {
    const Point<double>&a = quad[from], &b = quad[to];
    // A corner exactly on the row counts as lying below it. Level sides are thus skipped, for
    // which the division below would be by zero.
    if ((a.y < y) == (b.y < y)) continue;
    const double x = a.x + (b.x - a.x) * (y - a.y) / (b.y - a.y);
    left = std::min(left, x);
    right = std::max(right, x);
  }
  return {left, right};
}

// Sets the alpha of some rows by the matte, whose soft edge is that wide. While the user drags,
// only the edges are resampled: in the middle the matte is all the same.
void ProjectMatte(const TiledImage<MattePixel>& matte, double edge, const Matrix3& matteToImage,
                  ImageVariant& image, const IntRect& rows, StampQuality quality) {
  const double width = matte.GetWidth(), height = matte.GetHeight();
  // This empty middle at the left end makes the right-hand side below span the full rows, so
  // without a usable middle everything is resampled.
  IntRect middle{rows.x, rows.y, 0, rows.height};
  if (quality == StampQuality::kDragging && width > 2 * edge && height > 2 * edge) {
    Quad inner{{{{edge, edge},
                 {width - edge, edge},
                 {edge, height - edge},
                 {width - edge, height - edge}}}};
    TransformQuad(inner, inner, matteToImage);
    // Since the quad is convex, columns inside it on the first and the last row are inside on the
    // rows between as well. With 10 to 90 and 20 to 100 the middle is 20 to 90. A row that misses
    // the quad yields an empty result.
    const auto [left1, right1] = GetRowInside(inner, rows.y);
    const auto [left2, right2] = GetRowInside(inner, rows.Bottom() - 1);
    const IntRect found = CutToPixels(std::ceil(std::max(left1, left2)), rows.y,
                                      std::floor(std::min(right1, right2)), rows.Bottom(), rows);
    if (!found.IsEmpty()) middle = found;
  }
  // One pixel stands for the whole middle, which keeps clear of the soft edges on all four sides.
  const std::uint8_t level = matte.PixelRef(matte.GetWidth() / 2, matte.GetHeight() / 2).alpha;
  image.Visit([&](auto& picture) { SetAlphaInRect(picture, middle, level); });
  for (const IntRect& side : {rows.Clip(rows.x, rows.y, middle.x, rows.Bottom()),
                              rows.Clip(middle.Right(), rows.y, rows.Right(), rows.Bottom())}) {
    WarpImageArea(matte, image, side, Invert(matteToImage), static_cast<int>(quality));
  }
}

}  // namespace

DuplicateSurfaceAreaDeed::DuplicateSurfaceAreaDeed(FloatingCopy& floating, FloatingChange change,
                                                   Document& document,
                                                   const SurfaceSelection& selection,
                                                   ImageVariant* image,
                                                   MarqueeService::SelectionCopy previous,
                                                   StampQuality quality)
    : MultiSurfaceImageDeed(document, selection, image, false),
      floating_(floating),
      change_(change),
      quality_(quality),
      previous_(std::move(previous)) {}

void DuplicateSurfaceAreaDeed::Apply() {
  GetDocument().GetData().CommitBrushWork();
  GetDocument().GetData().GetMarquee()->WithoutMatte([&] {
    const bool replaces = !IsNested() && former_.isReplaced;
    // The former stamp has to go first, else the new one would be blended over it.
    if (replaces) former_.step->RevertAlone();
    try {
      MultiSurfaceImageDeed::Apply();
    } catch (...) {
      // When rendering fails, the picture gets back the stamp it had.
      if (replaces) former_.step->ApplyAlone();
      throw;
    }
    if (IsNested()) return;
    floating_.SetStamp(shared_from_this());
    const bool isNewCopy =
        change_ == FloatingChange::kNewCopy || change_ == FloatingChange::kFreshCopy;
    if (previous_ && isNewCopy) RestorePrevious(GetSelectionBefore());
  });
}

void DuplicateSurfaceAreaDeed::Revert() {
  GetDocument().GetData().CommitBrushWork();
  GetDocument().GetData().GetMarquee()->WithoutMatte([&] {
    // The reverse order of Apply: both stamps may cover the same pixels, so this one has to be
    // gone before the former returns.
    MultiSurfaceImageDeed::Revert();
    if (IsNested()) return;
    if (former_.isReplaced) former_.step->ApplyAlone();
    floating_.SetStamp(former_.step);
    RestorePrevious(previous_);
  });
}

void DuplicateSurfaceAreaDeed::RestorePrevious(
    const MarqueeService::SelectionCopy& selection) const {
  // A null selection leaves what RepeatTransform starts from as it is.
  if (selection) floating_.SetPreviousSelection(selection);
}

void DuplicateSurfaceAreaDeed::ApplyAlone() {
  // The scope gives back the earlier nesting even if Apply throws.
  const NestedScope nested(*this);
  Apply();
}

void DuplicateSurfaceAreaDeed::RevertAlone() {
  const NestedScope nested(*this);
  Revert();
}

void DuplicateSurfaceAreaDeed::RenderPiece(const Quad& sourcePiece, Polygon destinationPiece) {
  std::unique_ptr<Progress> progress;
  if (progress_) progress = std::make_unique<Progress>(progress_.get(), pieceShare_);

  XYRect bounds;
  GetPointListBounds(bounds, destinationPiece);
  const IntRect area = RoundToPixels(bounds, GetImage().GetBounds());
  if (area.IsEmpty()) return;

  const SurfaceSelection& selection = GetSelection();
  SourceImage& content = *selection.GetContentImage();
  const Quad source = selection.GetSourceQuad(false);
  const Quad destination = selection.GetDestinationQuad(false);
  // The radius follows the scale of the content, so a drag on reduced images shows the same
  // softness: 10 at scale 0.5 becomes 5. Content that keeps its alpha gets no soft edge.
  const double feather = content.GetKeepAlpha() ? 0 : selection.GetFeather() * content.GetScale();
  const MatteKey key{
      selection.GetFlatSize(false, GetDocument().GetData().GetSourceImage()->GetSize()),
      selection.GetOpacity(), feather};
  const TiledImage<MattePixel>& matte = GetFeatheredMatte(key);
  const double width = matte.GetWidth(), height = matte.GetHeight();
  const Matrix3 matteToImage = MapPixelsTo(destination, width, height);
  const Matrix3 imageToMatte = Invert(matteToImage);

  // What of the destination's piece this piece of the source can fill, in pixels of the matte.
  Quad available;
  TransformQuad(sourcePiece, available, Invert(MapPixelsTo(source, width, height)));
  XYRect availableBounds;
  Quad::GetBounds(availableBounds, available);
  Polygon filled;
  TransformPolygon(std::move(destinationPiece), filled, imageToMatte);
  filled = ClipPolygonToRect(availableBounds, filled);
  const bool fillsMatte = PolygonFillsRect({0, 0, width, height}, filled);

  std::unique_ptr<ImageVariant> piece = ImageVariant::Clone(*result_, false);
  piece->AllocateRect(area);
  TransformPolygon(std::move(filled), filled, matteToImage);
  const SelectionMatte* limits = GetDocument().GetData().GetHostSelection();
  // Goes from destination to source, because the blend looks up the content for each pixel of the
  // picture.
  const Matrix3 imageToSource = MapQuadOnto(destination, source);
  // A drag goes by few rows, which stay in the cache from one operation to the next.
  const int rowsAtOnce = quality_ == StampQuality::kDragging ? 32 : area.height;
  for (int top = area.y; top < area.Bottom(); top += rowsAtOnce) {
    // The clip trims the last band: 100 rows go as 32, 32, 32 and 4 during a drag.
    const IntRect rows = area.Clip(area.x, top, area.Right(), top + rowsAtOnce);
    // This sets the alpha anew, so the polygon and the host selection can limit it only
    // afterwards, and the blend has to come last.
    ProjectMatte(matte, 2 * feather + 2, matteToImage, *piece, rows, quality_);
    if (!fillsMatte) FillPolygon(*piece, rows, filled);
    if (limits && limits->GetMatte()) MaskImageAlpha(*piece, *limits->GetMatte(), rows, rows);
    BlendWarpedImage(*content.GetWorkImage(), *piece, rows, imageToSource,
                     static_cast<int>(quality_), true, content.GetKeepAlpha(), progress.get());
  }

  // The first piece becomes the result as it is. Later ones are copied into it, after their area
  // has been allocated there.
  if (affected_.IsEmpty()) {
    result_ = std::move(piece);
  } else {
    result_->AllocateRect(area);
    CopyImageArea(*piece, *result_, area, area, CompositeMode::Stamp);
  }
  affected_ = Unite(affected_, area);
}

void DuplicateSurfaceAreaDeed::Finish() {
  std::unique_ptr<Progress> progress;
  if (progress_) progress = std::make_unique<Progress>(progress_.get(), GetFinishShare());
  // Healing works on the united area of the pieces, so it waits until they are all there, and a
  // drag goes without it.
  if (quality_ != StampQuality::kFinal || affected_.IsEmpty()) return;
  const std::int32_t heal = GetSelection().GetHeal();
  if (heal == 0) return;
  (heal == 1 ? HealImageAreaLuma : HealImageAreaColor)(*result_, GetImage(), affected_, affected_,
                                                       progress.get());
}

double DuplicateSurfaceAreaDeed::GetFinishShare() const {
  // The mode is an index here and has to stay within 0 to 2, as SetHeal keeps it. Mode 1 leaves
  // half of the progress to Finish, mode 0 none.
  constexpr double kShares[] = {0, 0.5, 0.7};  // by heal mode
  return quality_ == StampQuality::kFinal ? kShares[GetSelection().GetHeal()] : 0;
}

}  // namespace Calvora
