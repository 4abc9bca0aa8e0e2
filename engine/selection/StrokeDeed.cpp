/*
 * Closes a brush stroke and makes it undoable. Finish heals, restores the alpha and lets go of
 * everything but the saved blocks. From then on Apply and Revert exchange these blocks with the
 * image, so one set of blocks serves both directions.
 */
#include "engine/selection/StrokeDeed.h"

#include <algorithm>
#include <exception>
#include <utility>

#include "engine/document/Document.h"
#include "engine/image/Healing.h"
#include "engine/image/Progress.h"
#include "engine/selection/SurfaceSelection.h"

namespace Calvora {

StrokeDeed::StrokeDeed(Document& document, ImageVariant& image, StrokeImages images)
    : SelectionDeed(document, 0, true), image_(image), images_(std::move(images)) {}

void StrokeDeed::Finish() {
  std::exception_ptr failure;
  try {
    Heal();
  } catch (...) {
    failure = std::current_exception();
  }
  images_.start->UniteAlpha(image_);
  // The members not named here, result and piece, become null too, and their memory is freed.
  images_ = {std::move(images_.start), nullptr, nullptr};
  if (failure) std::rethrow_exception(failure);
}

void StrokeDeed::Heal() const {
  if (!images_.unhealed) return;
  Progress progress;
  const auto heal = images_.healMode == 1 ? HealStrokeLuma : HealStrokeColor;
  heal(*images_.unhealed, *images_.start, image_, &progress);
}

bool StrokeDeed::HasEffect() const {
  bool hasTiles = false;
  // Blocks are saved only when a dab is about to touch them, so a single allocated one means
  // paint.
  images_.start->Visit(
      [&](const auto& tiles) { hasTiles = !tiles.GetAllocatedBounds().IsEmpty(); });
  return hasTiles || (GetSelectionBefore() && GetSelectionBefore()->IsFloating());
}

void StrokeDeed::Apply() {
  GetDocument().GetData().CommitBrushWork();
  SwapTiles();
  SelectionDeed::Apply();
}

void StrokeDeed::Revert() {
  GetDocument().GetData().CommitBrushWork();
  // The same exchange as in Apply. The two must alternate, as a second swap cancels the first.
  SwapTiles();
  SelectionDeed::Revert();
}

// In place: it needs no memory and so can't fail halfway.
void StrokeDeed::SwapTiles() {
  IntRect area;
  images_.start->Visit([&]<class T>(TiledImage<T>& tiles) {
    // The image must have the same pixel type as the saved blocks.
    TiledImage<T>& image = *image_.Get<T>();
    area = tiles.GetAllocatedBounds();
    for (int row = 0; row < tiles.GetRows(); ++row) {
      for (int column = 0; column < tiles.GetColumns(); ++column) {
        Image<T>* kept = tiles.GetTile(row, column);
        Image<T>* shown = image.GetTile(row, column);
        // A block that was not saved was not touched, and stays.
        if (!kept || !shown) continue;
        // Swaps the whole block as one run, which needs rows without gaps and both blocks equally
        // large.
        std::swap_ranges(kept->Row(0), kept->Row(kept->GetHeight()), shown->Row(0));
      }
    }
  });
  if (MarqueeService* marquee = GetDocument().GetData().GetMarquee()) {
    marquee->NotifyModifyArea(area, {}, true);
  }
}

}  // namespace Calvora
