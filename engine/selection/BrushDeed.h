// The work of the brushes: lays one dab into the work image and, at the end of a stroke, becomes
// the undo step of the whole stroke.
//
// While a stroke runs, the work image's alpha is the stroke's coverage. Each pixel ends with the
// largest coverage that any dab gave it, so the opacity bounds the stroke and not the dab. Blocks
// of the image are saved, once each, before the first dab touches them; the undo step consists of
// nothing else.
//
// A preview is an edit of its own: it is applied under the resting mouse and taken back again.
#pragma once

#include "engine/image/WarpedBlend.h"
#include "engine/selection/ImageDeed.h"

namespace Calvora {

struct BrushTip {
  std::int32_t diameter;  // in image pixels
  std::int32_t hardness;  // 0 to 100
  std::int32_t opacity;   // 1 to 100
};

// What a running stroke remembers of the work image, block by block.
struct StrokeImages {
  std::unique_ptr<ImageVariant> start;        // what the stroke touched, as it was before
  std::unique_ptr<ImageVariant> cloneSource;  // what it copies from, likewise; null for paint
  std::unique_ptr<ImageVariant> unhealed;     // all that was painted, opaque; null without healing
  std::int32_t healMode = 0;

  // What the last dab was put together in, for the next one. Null before the first.
  std::unique_ptr<ImageVariant> result = nullptr;
  std::unique_ptr<ImageVariant> piece = nullptr;
};

class BrushDeed : public MultiSurfaceImageDeed {
 public:
  // Without a stroke, a preview.
  BrushDeed(Document& document, const SurfaceSelection& footprint, ImageVariant* image,
            const BrushTip& tip, SamplingMode sampling, StrokeImages* stroke);

  void Apply() override;
  void Revert() override;

  // Makes the stroke's last dab the step of the whole stroke: heals it, gives the work image back
  // its alpha and takes over what was saved. What healing throws gets out after all the rest is
  // done; then the stroke is there unhealed.
  void FinishStroke();
  // Whether the finished stroke left paint, or put a floating selection down.
  bool HasEffect() const;

 protected:
  IntRect GetAffectedRect() const final;
  std::vector<SelectionPiece> GetPieces(bool sourceSide) const override;
  void Prepare() final { matte_ = &PrepareBrushMatte(); }
  void RenderPiece(const Quad& sourcePiece, Polygon destinationPiece) override;
  void Finish() override;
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
  void Heal() const;
  void SwapTiles();

  BrushTip tip_;
  const TiledImage<MattePixel>* matte_ = nullptr;  // the tip, while a dab is rendered
  SamplingMode sampling_;
  StrokeImages* stroke_;
  std::unique_ptr<ImageVariant> piece_;  // to draw further pieces on
  std::unique_ptr<ImageVariant>
      tiles_;  // of the whole stroke: before it or, while undone, after it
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
