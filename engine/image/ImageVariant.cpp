/*
 * Passes operations on a picture of either depth on to the TiledImage<T> inside the variant. Visit
 * supplies the pixel type, and Get<T> then asks the other pictures for the same one; where it
 * gives null, the operation is skipped without an error. The functions that make a new variant
 * take the pixel type from an existing one in the same way.
 */
#include "engine/image/ImageVariant.h"

namespace Calvora {

std::unique_ptr<ImageVariant> ImageVariant::Clone(const ImageVariant& source, bool copyPixels) {
  // Remains the result if Visit does not call the lambda, so the caller gets an empty variant and
  // not a null pointer.
  auto clone = std::make_unique<ImageVariant>();
  source.Visit([&]<class T>(const TiledImage<T>& image) {
    clone = std::make_unique<ImageVariant>(std::make_unique<TiledImage<T>>(image, copyPixels));
  });
  return clone;
}

std::unique_ptr<ImageVariant> ImageVariant::CreateLike(const ImageVariant& model, IntSize size,
                                                       bool allocateAll) {
  auto created = std::make_unique<ImageVariant>();
  model.Visit([&]<class T>(const TiledImage<T>&) {
    created = std::make_unique<ImageVariant>(std::make_unique<TiledImage<T>>(size, allocateAll));
  });
  return created;
}

void ImageVariant::AllocateRect(const IntRect& rect) {
  Visit([&](auto& image) { image.AllocateRect(rect); });
}

void ImageVariant::CopyTiles(const ImageVariant& source, const ImageVariant& mask) {
  Visit([&]<class T>(TiledImage<T>& image) {
    if (source.Get<T>() && mask.Get<T>()) image.CopyTiles(*source.Get<T>(), *mask.Get<T>());
  });
}

void ImageVariant::CopyArea(ImageVariant& source, const IntRect& rect, bool clearSourceAlpha) {
  Visit([&]<class T>(TiledImage<T>& image) {
    if (source.Get<T>()) image.CopyArea(*source.Get<T>(), rect, clearSourceAlpha);
  });
}

IntRect ImageVariant::CopyTilesTo(ImageVariant& target) const {
  // Stays a default rectangle when the target has another pixel type and nothing is copied.
  IntRect bounds;
  Visit([&]<class T>(const TiledImage<T>& image) {
    if (target.Get<T>()) bounds = image.CopyTilesTo(*target.Get<T>());
  });
  return bounds;
}

void ImageVariant::UniteAlpha(ImageVariant& target) const {
  Visit([&]<class T>(const TiledImage<T>& image) {
    if (target.Get<T>()) image.UniteAlpha(*target.Get<T>());
  });
}

ImageTileVariant ImageTileVariant::Create(ImageKind kind, IntSize size) {
  switch (kind) {
    case ImageKind::Depth8:
      // The pixels are left undefined, so they must be written before they are read.
      return {std::make_unique<Image<ImagePixel>>(size, false), nullptr};
    case ImageKind::Depth16:
      return {nullptr, std::make_unique<Image<ImagePixel16>>(size, false)};
    default:
      return {};
  }
}

}  // namespace Calvora
