/*
 * Renders one dab: a flat matte of the tip is warped onto the footprint piece by piece, cut to
 * shape and then coloured by the subclass. GetAffectedRect bounds what may change, and RenderPiece
 * adds each piece to result_ and to affected_. In a stroke, Apply uses images in StrokeImages that
 * last from dab to dab: it copies old pixels aside before it changes the picture, and keeps the
 * result image for the next dab. A preview has no such images and takes the ordinary way of an
 * ImageDeed.
 */
#include "engine/selection/BrushDeed.h"

#include <algorithm>

#include "engine/document/Document.h"
#include "engine/geometry/Polygons.h"
#include "engine/image/AlphaFill.h"
#include "engine/image/AreaBlend.h"
#include "engine/image/AreaCopy.h"
#include "engine/image/PolygonFill.h"
#include "engine/image/RenderDiscMatte.h"
#include "engine/selection/PixelArea.h"
#include "engine/selection/SelectionMatte.h"

namespace Calvora {

namespace {

// A flat picture of a tip, with its soft edge. Dab after dab and preview after preview want the
// same one.
const TiledImage<MattePixel>& GetTipMatte(const BrushTip& tip) {
  // One matte is kept for the whole program. The reference given out holds until a call asks for
  // another size, hardness or opacity, which frees the old matte.
  struct Drawn {
    std::unique_ptr<TiledImage<MattePixel>> matte;
    std::int32_t hardness;
    std::int32_t opacity;
  };
  static Drawn drawn;

  constexpr double kSoftness = 0.55;  // how much of the radius the softest edge takes
  constexpr int kFinest = 10;
  constexpr int kFine = 20;
  // In few pixels a disc is all edge. A small tip is drawn larger, and its dabs reduce it.
  const int diameter =
      tip.diameter < kFinest ? tip.diameter * (kFine / tip.diameter) : tip.diameter;
  const int radius = std::max(diameter / 2 - 1, 1);
  // A diameter of 40 at hardness 50 gives a radius of 19 and an edge of 5, from 0.5 * 19 * 0.55 =
  // 5.2, and so a matte 50 pixels wide. At hardness 100 the edge is still 1.
  const int edge = std::max(static_cast<int>((100 - tip.hardness) / 100.0 * radius * kSoftness), 1);
  const IntSize size{diameter + 2 * edge, diameter + 2 * edge};
  if (!drawn.matte || drawn.matte->GetSize() != size || drawn.hardness != tip.hardness ||
      drawn.opacity != tip.opacity) {
    auto matte = std::make_unique<TiledImage<MattePixel>>(size, true);
    RenderDiscMatte(*matte, radius, static_cast<std::uint8_t>(tip.opacity * 255 / 100), edge);
    drawn = {std::move(matte), tip.hardness, tip.opacity};
  }
  return *drawn.matte;
}

// A tip that is narrower or lower than this may fall between the pixels. There it is stretched and
// put onto the nearest.
constexpr double kSmallestTip = 2;

Matrix3 MakeVisible(const Quad& tip) {
  XYRect bounds;
  Quad::GetBounds(bounds, tip);
  Matrix3 matrix;
  // Stretches one direction about its middle and moves that to a whole number. From 10.1 with a
  // width of 0.5, the middle is 10.35, the stretch 4 and the shift 10 - 41.4 = -31.4, so the tip
  // then reaches from 9 to 11.
  const auto fit = [&matrix](int row, double start, double size) {
    if (size >= kSmallestTip) return;
    const double center = start + size / 2;
    const double stretch = kSmallestTip / size;
    matrix[row * 4] = stretch;
    matrix[row * 3 + 2] = RoundHalfAway(center) - center * stretch;
  };
  fit(0, bounds.x, bounds.width);
  fit(1, bounds.y, bounds.height);
  return matrix;
}

void ClearAlpha(ImageVariant& image, const IntRect& rect) {
  image.Visit([&](auto& picture) { SetAlphaInRect(picture, rect, 0); });
}

}  // namespace

BrushDeed::BrushDeed(Document& document, const SurfaceSelection& footprint, ImageVariant* image,
                     const BrushTip& tip, SamplingMode sampling, StrokeImages* stroke)
    : MultiSurfaceImageDeed(document, footprint, image, stroke != nullptr),
      tip_(tip),
      sampling_(sampling),
      stroke_(stroke) {}

void BrushDeed::Apply() {
  if (!stroke_) return ImageDeed::Apply();
  const IntRect area = GetAffectedRect();
  if (stroke_->cloneSource) stroke_->cloneSource->CopyArea(GetImage(), area, false);
  stroke_->start->CopyArea(GetImage(), area, true);
  // The result image still has the last dab in it. Its coverage is cleared where this one goes,
  // MakeResult moves it out for Perform, and afterwards it is taken back. If Perform throws in
  // between, it stays null and the next dab gets a new one.
  if (stroke_->result) ClearAlpha(*stroke_->result, area);
  Perform();
  stroke_->result = TakeAfterArea()->TakePixels();
}

std::vector<SelectionPiece> BrushDeed::GetPieces(bool sourceSide) const {
  return GetSelection().GetPiecesInside(false, sourceSide);
}

IntRect BrushDeed::GetAffectedRect() const {
  if (GetPieces(true).empty() || GetPieces(false).empty()) return {};
  XYRect bounds = GetSelection().GetBounds(false, false);
  // MakeVisible can reach beyond the footprint, by 1 pixel from the middle to either side and up
  // to half a pixel more by rounding. What is painted there has to be inside the area too.
  bounds = {bounds.x - kSmallestTip, bounds.y - kSmallestTip, bounds.width + 2 * kSmallestTip,
            bounds.height + 2 * kSmallestTip};
  return CoverPixels(bounds, GetImage().GetBounds());
}

const TiledImage<MattePixel>& BrushDeed::PrepareBrushMatte() const { return GetTipMatte(tip_); }

std::unique_ptr<ImageVariant> BrushDeed::MakeResult() {
  if (stroke_ && stroke_->result) return std::move(stroke_->result);
  return MultiSurfaceImageDeed::MakeResult();
}

// The first piece is drawn where it is wanted at once, and most dabs have no other. There is a
// block under all of the area, and no coverage in it.
ImageVariant& BrushDeed::PrepareTarget(const IntRect& area) {
  result_->AllocateRect(area);
  if (affected_.IsEmpty()) return *result_;
  std::unique_ptr<ImageVariant>& piece = stroke_ ? stroke_->piece : piece_;
  if (!piece) piece = ImageVariant::Clone(*result_, false);
  piece->AllocateRect(area);
  ClearAlpha(*piece, area);
  return *piece;
}

void BrushDeed::RenderPiece(const Quad& sourcePiece, Polygon piece) {
  Quad tip = GetSelection().GetDestinationQuad(false);
  const Matrix3 visible = MakeVisible(tip);
  // Tip and piece need the same stretch, or the piece would cut the wrong part out of the tip.
  TransformQuad(tip, tip, visible);
  TransformPolygon(piece, piece, visible);
  XYRect bounds;
  GetPointListBounds(bounds, piece);
  const IntRect area = CoverPixels(bounds, GetImage().GetBounds());
  if (area.IsEmpty()) return;

  const int side = matte_->GetWidth();
  const Matrix3 toImage = MapPixelsTo(tip, side, side);
  const Matrix3 toMatte = Invert(toImage);
  TransformPolygon(piece, piece, toMatte);
  piece = LimitPiece(sourcePiece, std::move(piece), side);
  if (piece.empty()) return;

  ImageVariant& target = PrepareTarget(area);
  WarpImageArea(*matte_, target, area, toMatte, sampling_);
  if (!PolygonFillsRect({0, 0, double(side), double(side)}, piece)) {
    TransformPolygon(piece, piece, toImage);
    FillPolygon(target, area, std::move(piece));
  }
  const SelectionMatte* selection = GetDocument().GetData().GetHostSelection();
  if (const SelectionMatte::Matte* mask = selection ? selection->GetMatte() : nullptr) {
    MaskImageAlpha(target, *mask, area, area);
  }
  if (stroke_) ClearCoveredAlpha(target, GetImage(), area, area);
  // The covered pixels get their colour once the coverage has had its last cut.
  ColorPiece(target, area);
  if (&target != result_.get()) {
    CopyImageArea(target, *result_, area, area, CompositeMode::Stamp);
  }
  affected_ = Unite(affected_, area);
}

void BrushDeed::Finish() {
  if (!stroke_ || !stroke_->unhealed) return;
  stroke_->unhealed->CopyArea(GetImage(), affected_, false);
  CopyImageArea(*result_, *stroke_->unhealed, affected_, affected_, CompositeMode::StampOpaque);
}

Polygon CloneBrushDeed::LimitPiece(const Quad& sourcePiece, Polygon piece, int side) {
  // The pieces are compared in pixels of the matte, where one place means the same spot in source
  // and destination. With a side of 50 and a source piece that fills the right half of its
  // footprint, the destination keeps x from 25 to 50.
  Quad source;
  TransformQuad(sourcePiece, source,
                Invert(MapPixelsTo(GetSelection().GetSourceQuad(false), side, side)));
  XYRect bounds;
  Quad::GetBounds(bounds, source);
  return ClipPolygonToRect(bounds, piece);
}

void CloneBrushDeed::ColorPiece(ImageVariant& piece, const IntRect& area) {
  const Quad source = GetSelection().GetSourceQuad(false);
  const Matrix3 toSource = MapQuadOnto(GetSelection().GetDestinationQuad(false), source);

  ImageVariant* from = &GetImage();
  if (GetStroke()) {
    XYRect bounds;
    Quad::GetBounds(bounds, source);
    // One pixel more before the source and two after it, for the neighbours that sampling reads:
    // 10 to 20 becomes 9 to 22.
    bounds = {bounds.x - 1, bounds.y - 1, bounds.width + 3, bounds.height + 3};
    from = GetStroke()->cloneSource.get();
    from->CopyArea(GetImage(), RoundToPixels(bounds, GetImage().GetBounds()), false);
  }
  BlendWarpedImage(*from, piece, area, toSource, GetSampling(), true, false, nullptr);
}

// A colour comes from nowhere: one piece of the source is enough, wherever it lies.
std::vector<SelectionPiece> PaintBrushDeed::GetPieces(bool sourceSide) const {
  if (!sourceSide) return BrushDeed::GetPieces(false);
  return {GetSelection().GetPieces(false, true).front()};
}

void PaintBrushDeed::ColorPiece(ImageVariant& piece, const IntRect& area) {
  // The tip's opacity is in the coverage already, by GetTipMatte, so the colour goes in opaque and
  // the alpha of color_ isn't used.
  RecolorImageArea({color_.blue, color_.green, color_.red, 255}, piece, area);
}

}  // namespace Calvora
