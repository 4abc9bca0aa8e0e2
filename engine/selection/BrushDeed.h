// The work of the brushes: lays one dab into the work image. Those of a stroke stay there, and the
// stroke is undone as a whole. A preview is an edit of its own: it is applied under the resting
// mouse and taken back again.
#pragma once

#include "engine/image/WarpedBlend.h"
#include "engine/selection/ImageDeed.h"
#include "engine/selection/StrokeDeed.h"

namespace Calvora {

struct BrushTip {
  std::int32_t diameter;  // in image pixels
  std::int32_t hardness;  // 0 to 100
  std::int32_t opacity;   // 1 to 100
};

class BrushDeed : public MultiSurfaceImageDeed {
 public:
  // Without a stroke, a preview.
  BrushDeed(Document& document, const SurfaceSelection& footprint, ImageVariant* image,
            const BrushTip& tip, SamplingMode sampling, StrokeImages* stroke);

  void Apply() override;

 protected:
  // All that the dab may change: nothing else is saved to be taken back. That is what lies under
  // the footprint, unless a brush paints beyond it.
  IntRect GetAffectedRect() const override;
  std::vector<SelectionPiece> GetPieces(bool sourceSide) const override;
  void Prepare() final { matte_ = &PrepareBrushMatte(); }
  void RenderPiece(const Quad& sourcePiece, Polygon destinationPiece) override;
  void Finish() override;
  std::unique_ptr<ImageVariant> MakeResult() final;
  double GetFinishShare() const final { return 0; }
  bool OwnsProgress() const final { return false; }

  // The tip seen flat: a square whose alpha is the coverage. It stays until the next dab.
  virtual const TiledImage<MattePixel>& PrepareBrushMatte() const;
  // The part of a piece that the piece of the source can fill. The piece is given in pixels of a
  // matte of that many pixels a side that covers the footprint.
  virtual Polygon LimitPiece(const Quad& /*sourcePiece*/, Polygon piece, int /*side*/) {
    return piece;
  }
  // Gives the covered pixels of a piece their colour.
  virtual void ColorPiece(ImageVariant& piece, const IntRect& area) = 0;

  SamplingMode GetSampling() const { return sampling_; }
  StrokeImages* GetStroke() const { return stroke_; }  // null for a preview

 private:
  ImageVariant& PrepareTarget(const IntRect& area);

  BrushTip tip_;
  const TiledImage<MattePixel>* matte_ = nullptr;  // the tip, while a dab is rendered
  SamplingMode sampling_;
  StrokeImages* stroke_;
  std::unique_ptr<ImageVariant> piece_;  // to draw further pieces of a preview on
};

// Copies what lies under the footprint's source, from the picture as it was before the stroke.
class CloneBrushDeed final : public BrushDeed {
 public:
  using BrushDeed::BrushDeed;

 protected:
  Polygon LimitPiece(const Quad& sourcePiece, Polygon piece, int side) override;
  void ColorPiece(ImageVariant& piece, const IntRect& area) override;
};

class PaintBrushDeed final : public BrushDeed {
 public:
  PaintBrushDeed(const Color& color, Document& document, const SurfaceSelection& footprint,
                 ImageVariant* image, const BrushTip& tip, StrokeImages* stroke)
      : BrushDeed(document, footprint, image, tip, kSampleBilinear, stroke), color_(color) {}

 protected:
  std::vector<SelectionPiece> GetPieces(bool sourceSide) const override;
  void ColorPiece(ImageVariant& piece, const IntRect& area) override;

 private:
  Color color_;
};

}  // namespace Calvora
