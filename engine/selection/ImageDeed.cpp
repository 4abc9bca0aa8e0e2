/*
 * Changes pixels of the work image so that the change can be taken back and made again. The first
 * Apply saves the area about to change, then lets the subclass draw in Perform. Revert copies the
 * saved pixels back; a step that is no longer nested keeps the drawn ones before that, so a later
 * Apply only restores them. In a drag, a new step can take over the saved pixels of the former
 * one, which must be reverted by then: without them its Revert leaves the image alone.
 */
#include "engine/selection/ImageDeed.h"

#include <stdexcept>

#include "engine/document/Document.h"
#include "engine/image/AreaBlend.h"
#include "engine/image/AreaCopy.h"

namespace Calvora {

namespace {

// The pixels of an area, in a picture of its size.
std::unique_ptr<SavedImageArea> SaveArea(const ImageVariant& image, const IntRect& rect) {
  const IntSize size{rect.width, rect.height};
  std::unique_ptr<ImageVariant> pixels = ImageVariant::CreateLike(image, size, true);
  CopyImageArea(image, *pixels, rect, IntRect::Of(size), CompositeMode::Copy);
  return std::make_unique<SavedImageArea>(std::move(pixels), IntPoint{rect.x, rect.y}, false);
}

}  // namespace

SavedImageArea::SavedImageArea(std::unique_ptr<ImageVariant> pixels, const IntPoint& destination,
                               bool merge)
    : pixels_(std::move(pixels)), destination_(destination), merge_(merge) {
  if (!pixels_) throw std::logic_error("");
  source_ = pixels_->GetBounds();
}

SavedImageArea::SavedImageArea(std::unique_ptr<ImageVariant> pixels, const IntRect& source,
                               const IntPoint& destination, bool merge)
    : pixels_(std::move(pixels)), source_(source), destination_(destination), merge_(merge) {
  if (!pixels_) throw std::logic_error("");
}

IntRect SavedImageArea::GetDestination() const {
  return {destination_.x, destination_.y, source_.width, source_.height};
}

void SavedImageArea::RestoreInto(ImageVariant& image) const {
  if (source_.IsEmpty()) return;
  (merge_ ? MergeImageArea : BlendImageArea)(*pixels_, image, source_, GetDestination(), 0);
}

ImageDeed::ImageDeed(Document& document, ImageVariant* image)
    : SelectionDeed(document, 0, false), image_(image) {
  if (!image) throw std::logic_error("");
}

void ImageDeed::NotifyChange(const IntRect& area) const {
  if (MarqueeService* marquee = GetDocument().GetData().GetMarquee()) {
    marquee->NotifyModifyArea(area, {}, true);
  }
}

void ImageDeed::TakeSavedCells(ImageDeed* former) {
  const std::unique_ptr<SavedImageArea> saved = former ? std::move(former->before_) : nullptr;
  // A buffer from SaveArea is only as large as its area, say 200 by 100 in a picture of 4000 by
  // 3000, and is refused here. One of picture size can take whatever area comes next.
  const bool hasCells = saved && saved->GetPixels().GetSize() == image_->GetSize();
  savedCells_ = hasCells ? saved->TakePixels() : ImageVariant::Clone(*image_, false);
}

void ImageDeed::SaveBefore() {
  const IntRect area = GetAffectedRect().Intersect(image_->GetBounds());
  if (savedCells_) {
    savedCells_->CopyArea(*image_, area, false);
    // Source and destination are the same rectangle, since this buffer has the picture's size; one
    // from SaveArea starts at 0, 0.
    before_ = std::make_unique<SavedImageArea>(std::move(savedCells_), area,
                                               IntPoint{area.x, area.y}, false);
  } else {
    before_ = SaveArea(*image_, area);
  }
}

void ImageDeed::Apply() {
  if (!before_) SaveBefore();
  if (after_) {
    after_->RestoreInto(*image_);
    NotifyChange(after_->GetDestination());
  } else {
    Perform();
  }
  if (!nested_) SelectionDeed::Apply();
}

void ImageDeed::Revert() {
  if (before_) {
    const IntRect area = before_->GetDestination();
    // Has to come before the copy below, which overwrites what was drawn.
    if (!nested_ && !after_) after_ = SaveArea(*image_, area);
    CopyImageArea(before_->GetPixels(), *image_, before_->GetSource(), area, CompositeMode::Copy);
    if (!nested_) NotifyChange(area);
  }
  if (!nested_) SelectionDeed::Revert();
}

}  // namespace Calvora
