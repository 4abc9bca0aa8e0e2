// A stroke of a brush: what its dabs share while it runs, and afterwards its undo step.
//
// While a stroke runs, the work image's alpha is the stroke's coverage. Each pixel ends with the
// largest coverage that any dab gave it, so the opacity bounds the stroke and not the dab. Blocks
// of the image are saved, once each, before the first dab touches them; the undo step consists of
// nothing else.
#pragma once

#include "engine/document/SelectionDeed.h"
#include "engine/image/ImageVariant.h"

namespace Calvora {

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

class StrokeDeed final : public SelectionDeed {
 public:
  // Begins a stroke; the dabs are laid with its images.
  StrokeDeed(Document& document, ImageVariant& image, StrokeImages images);

  StrokeImages& GetImages() { return images_; }

  // After the last dab: heals the stroke, and gives the work image back its alpha. What healing
  // throws gets out after all the rest is done; then the stroke is there unhealed.
  void Finish();
  // Whether the finished stroke left paint, or put a floating selection down.
  bool HasEffect() const;

  void Apply() override;
  void Revert() override;

 private:
  void Heal() const;
  void SwapTiles();

  ImageVariant& image_;
  StrokeImages images_;  // of a finished stroke, only the start: while undone, it is the end
};

}  // namespace Calvora
