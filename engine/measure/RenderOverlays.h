// Draws plane grids and measurements into the picture itself, where they become part of the result.
#pragma once

#include <memory>

#include "engine/document/Document.h"
#include "engine/measure/LabelRenderer.h"

namespace Calvora {

// Every plane's outline, and its grid where that is known.
void RenderGridsToImage(Document& document);

// Every enabled measurement, as it looks on the canvas.
void RenderMeasurementsToImage(Document& document, LabelRenderer& labels);

// The document's picture has in it what the user wants rendered, for as long as this exists. A
// picture that couldn't be stored is then as it was before, ready for another try.
class RenderedOverlays {
 public:
  RenderedOverlays(Document& document, LabelRenderer& labels);
  RenderedOverlays(const RenderedOverlays&) = delete;
  RenderedOverlays& operator=(const RenderedOverlays&) = delete;
  ~RenderedOverlays() { Remove(); }

 private:
  void Remove() noexcept;

  ImageVariant* picture_ = nullptr;
  std::unique_ptr<ImageVariant> before_;  // null: nothing is rendered
};

}  // namespace Calvora
