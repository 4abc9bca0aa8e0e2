/*
 * Keeps up to three masks and hands out one: the reduced copy if there is one, else the marquee's,
 * else the host's. The reduced copy is a snapshot taken by SetScale, so a later change of the
 * marquee's mask shows in it only after another SetScale.
 */
#include "engine/selection/SelectionMatte.h"

#include <algorithm>

#include "engine/image/AreaBlend.h"
#include "engine/image/ScaleImageArea.h"

namespace Calvora {

SelectionMatte::SelectionMatte(std::unique_ptr<Matte> hostMatte)
    : hostMatte_(std::move(hostMatte)) {}

SelectionMatte::Matte* SelectionMatte::GetMatte() const {
  if (reducedMatte_) return reducedMatte_.get();
  return marqueeMatte_ ? marqueeMatte_.get() : hostMatte_.get();
}

void SelectionMatte::SetMarqueeMatte(std::unique_ptr<Matte> matte) {
  marqueeMatte_ = std::move(matte);
  if (!marqueeMatte_ || !hostMatte_) return;
  const IntRect bounds = marqueeMatte_->GetBounds();
  MaskImageAlpha(*marqueeMatte_, *hostMatte_, bounds, bounds);
}

void SelectionMatte::ClearMarqueeMatte() { marqueeMatte_.reset(); }

void SelectionMatte::SetScale(double scale) {
  const Matte* source = marqueeMatte_ ? marqueeMatte_.get() : hostMatte_.get();
  if (!source) return;
  // Dropped before the new one is made, so that a scale of 1 or a lack of memory leaves no
  // outdated copy.
  ClearReducedMatte();
  // Written this way round, it turns NaN away too.
  if (!(scale > 0 && scale < 1)) return;
  try {
    // Fractions are cut off: 1000 by 601 at 0.5 gives 500 by 300.
    auto reduced = std::make_unique<Matte>(IntSize{static_cast<int>(source->GetWidth() * scale),
                                                   static_cast<int>(source->GetHeight() * scale)},
                                           true);
    Matrix3 map;
    // Leads from the copy back to the source: at 0.25, position 10 maps to 40.
    Matrix3::MakeScale(map, 1 / scale, 1 / scale);
    ScaleMatteArea(*source, *reduced, reduced->GetBounds(), map, false);
    reducedMatte_ = std::move(reduced);
    scale_ = scale;
  } catch (const std::bad_alloc&) {
    // The drag goes on without.
  }
}

void SelectionMatte::ClearReducedMatte() {
  reducedMatte_.reset();
  scale_ = 1;
}

}  // namespace Calvora
