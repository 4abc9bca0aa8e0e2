/*
 * Renders one selection across several planes. The selection is cut into pieces on its source side
 * and on its destination side, and every source piece is rendered against every destination piece.
 * Perform sets selection_ up for each pair and lets RenderPiece work from it; afterwards result_
 * becomes the saved after-area, which is put into the image and kept. Meanwhile selection_ is only
 * scratch, so it has to be set back to the original on every way out.
 */
#include "engine/document/Document.h"
#include "engine/geometry/Lines.h"
#include "engine/geometry/Polygons.h"
#include "engine/geometry/SurfaceRelations.h"
#include "engine/selection/ImageDeed.h"
#include "engine/selection/PixelArea.h"

namespace Calvora {

namespace {

// Corners 0, 1 and 3 follow each other round a quad, with 2 between 3 and 0, so the turn they make
// tells a mirrored plane from an unmirrored one.
bool IsPositive(const Surface& surface) {
  const Quad& q = surface.GetBox().GetQuad();
  return IsPositiveOrientation(q[0], q[1], q[3]);
}

Point<double> MapOnto(const Surface& plane, const Surface* reference, const Point<double>& point) {
  Point<double> mapped;
  TransformPoint(point, mapped, plane.GetImageToSurfaceMatrix(reference));
  return mapped;
}

}  // namespace

MultiSurfaceImageDeed::MultiSurfaceImageDeed(Document& document, const SurfaceSelection& selection,
                                             ImageVariant* image, bool merge)
    : ImageDeed(document, image), selection_(selection), merge_(merge) {}

IntRect MultiSurfaceImageDeed::GetAffectedRect() const {
  return RoundToPixels(selection_.GetBounds(false, false), GetImage().GetBounds());
}

std::unique_ptr<ImageVariant> MultiSurfaceImageDeed::MakeResult() {
  return ImageVariant::Clone(GetImage(), false);
}

void MultiSurfaceImageDeed::Perform() {
  // What is built here goes again if anything fails.
  struct Scope {
    MultiSurfaceImageDeed& deed;
    // Copied through deed, which must therefore stay declared before it.
    SurfaceSelection selection = deed.selection_;
    ~Scope() {
      deed.selection_ = selection;
      deed.result_.reset();
      deed.progress_.reset();
    }
  } const scope{*this};

  if (OwnsProgress()) progress_ = std::make_unique<Progress>();
  Prepare();
  result_ = MakeResult();
  affected_ = {};
  const std::vector<SelectionPiece> sources = GetPieces(true);
  const std::vector<SelectionPiece> destinations = GetPieces(false);
  // With a finishing share of 0.2, 2 sources and 4 destinations, each pair counts for 0.8 / 8 =
  // 0.1.
  pieceShare_ = (1 - GetFinishShare()) / static_cast<double>(sources.size() * destinations.size());

  for (const SelectionPiece& source : sources) {
    // Works from the untouched copy, so that swapped scales and negated angles don't add up from
    // one source to the next.
    StandOnSource(scope.selection, *source.plane);
    for (const SelectionPiece& destination : destinations) {
      selection_.SetSourceSurface(source.plane);
      selection_.SetSourceCentre(MapOnto(*source.plane, nullptr, source.center));
      selection_.SetDestinationSurface(destination.plane);
      selection_.SetCenter(MapOnto(*destination.plane, source.plane, destination.center));
      RenderPiece(PolygonToQuad(source.polygon), destination.polygon);
    }
  }
  // Finish gets the whole selection again, not the last pair.
  selection_ = scope.selection;
  Finish();
  auto after = std::make_unique<SavedImageArea>(std::move(result_), affected_,
                                                IntPoint{affected_.x, affected_.y}, merge_);
  after->RestoreInto(GetImage());
  SetAfterArea(std::move(after));
}

// Scale, angle and mirroring are told in the axes of the source plane, which change places across
// each fold.
void MultiSurfaceImageDeed::StandOnSource(const SurfaceSelection& original, const Surface& plane) {
  const Surface* home = original.GetSourceSurface();
  // When turned, a scale of (2, 1) becomes (1, 2), and flip and flop trade places.
  const bool isTurned =
      home != &plane && home->GetRelations()->FindPath(home, &plane).size() % 2 == 0;
  const Point<double>& scale = original.GetScale();
  selection_.SetScale(isTurned ? Point<double>{scale.y, scale.x} : scale);
  selection_.SetFlip(isTurned ? original.GetFlop() : original.GetFlip());
  selection_.SetFlop(isTurned ? original.GetFlip() : original.GetFlop());
  // On a plane of opposite orientation the same turn runs the other way: 30 becomes -30.
  selection_.SetAngle(IsPositive(*home) == IsPositive(plane) ? original.GetAngle()
                                                             : -original.GetAngle());
}

}  // namespace Calvora
