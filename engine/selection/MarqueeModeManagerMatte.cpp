// The matte that limits the brushes to the marquee.
#include "engine/document/Document.h"
#include "engine/geometry/Polygons.h"
#include "engine/image/AreaCopy.h"
#include "engine/image/Feather.h"
#include "engine/image/PolygonFill.h"
#include "engine/image/WarpedBlend.h"
#include "engine/selection/MarqueeModeManager.h"
#include "engine/selection/PixelArea.h"

namespace Calvora {

// Suspend and resume must be paired. From a count of 1, two suspends give 0 and -1, and the matte
// is cleared at 0. Two resumes then give 0 and 1, and it is rebuilt only at 1.
void MarqueeModeManager::SuspendMatte() {
  if (--matteCount_ != 0) return;
  if (SelectionMatte* matte = document_.GetData().GetHostSelection()) matte->ClearMarqueeMatte();
}

void MarqueeModeManager::ResumeMatte() {
  if (++matteCount_ == 1) RebuildMatte();
}

void MarqueeModeManager::RebuildMatte() {
  SelectionMatte* matte = document_.GetData().GetHostSelection();
  if (!matte || !matteWanted_ || matteCount_ < 1) return;
  if (auto built = BuildSelectionMatte()) matte->SetMarqueeMatte(std::move(built));
}

void MarqueeModeManager::SetMatteWanted(bool wanted) {
  if (wanted == matteWanted_) return;
  matteWanted_ = wanted;
  SelectionMatte* matte = document_.GetData().GetHostSelection();
  if (wanted) {
    RebuildMatte();
  } else if (matte) {
    matte->ClearMarqueeMatte();
  }
}

// Makes one feathered matte for the flat selection and warps it onto each piece, so the soft edge
// follows the perspective. Returns null without a selection or a picture.
std::unique_ptr<SelectionMatte::Matte> MarqueeModeManager::BuildSelectionMatte() const {
  using Matte = SelectionMatte::Matte;
  const SourceImage* picture = document_.GetData().GetSourceImage();
  if (!current_ || !picture) return nullptr;
  const IntSize size = picture->GetSize();
  auto result = std::make_unique<Matte>(size, false);

  // The soft edge is made once, on the selection seen flat.
  Matte flat(current_->GetFlatSize(true, size), true);
  FeatherMatte(flat, flat.GetBounds(), PixelTraits<MattePixel>::kFull, current_->GetFeather());
  const double width = flat.GetWidth(), height = flat.GetHeight();

  for (const SelectionPiece& piece : current_->GetPieces(true, false)) {
    XYRect bounds;
    Quad::GetBounds(bounds, piece.selectionOutline);
    const IntRect area = RoundToPixels(bounds, result->GetBounds());
    Matte part(size, false);
    part.AllocateRect(area);
    // The warp needs to know for a picture pixel where to read in the flat matte, hence the
    // inverse of the mapping onto the outline.
    const Matrix3 toFlat = Invert(MapPixelsTo(piece.selectionOutline, width, height));
    WarpMatteArea(flat, part, area, toFlat, 1);

    Polygon flatPolygon;
    TransformPolygon(piece.polygon, flatPolygon, toFlat);
    // Tested in flat coordinates, where an uncut piece is just the rectangle from 0, 0 to width,
    // height, whatever its shape in the picture.
    if (!PolygonFillsRect({0, 0, width, height}, flatPolygon)) {
      FillPolygon(part, area, piece.polygon);
    }
    result->AllocateRect(area);
    // Each piece is finished in a matte of its own before it is merged, so its polygon can't
    // disturb pieces already in the result.
    CopyMatteArea(part, *result, area, area, CompositeMode::Stamp);
  }
  return result;
}

}  // namespace Calvora
