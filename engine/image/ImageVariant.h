// Pictures whose depth is known only at run time.
//
// Each holder owns one picture of 8 or of 16 bits per channel, or none. Operations run at the depth
// of the picture held and do nothing on an empty holder, or when the other holder involved has
// another depth.
#pragma once

#include <memory>
#include <utility>

#include "engine/image/TiledImage.h"

namespace Calvora {

enum class ImageKind : std::int32_t { Depth8 = 0, Depth16 = 1, Empty = 2 };

template <template <class> class Picture>
class DepthVariant {
 public:
  DepthVariant() = default;
  DepthVariant(std::unique_ptr<Picture<ImagePixel>> image) : image8_(std::move(image)) {}
  DepthVariant(std::unique_ptr<Picture<ImagePixel16>> image) : image16_(std::move(image)) {}
  // At most one of the two is set.
  DepthVariant(std::unique_ptr<Picture<ImagePixel>> image8,
               std::unique_ptr<Picture<ImagePixel16>> image16)
      : image8_(std::move(image8)), image16_(std::move(image16)) {}

  ImageKind GetKind() const {
    return image8_ ? ImageKind::Depth8 : image16_ ? ImageKind::Depth16 : ImageKind::Empty;
  }
  IntSize GetSize() const {
    return image8_ ? image8_->GetSize() : image16_ ? image16_->GetSize() : IntSize{};
  }
  IntRect GetBounds() const { return IntRect::Of(GetSize()); }

  // Null unless the picture has that depth.
  Picture<ImagePixel>* Get8() { return image8_.get(); }
  const Picture<ImagePixel>* Get8() const { return image8_.get(); }
  Picture<ImagePixel16>* Get16() { return image16_.get(); }
  const Picture<ImagePixel16>* Get16() const { return image16_.get(); }

  // The same by pixel type, for kernels written once for both depths.
  template <class T>
  Picture<T>* Get() {
    if constexpr (std::is_same_v<T, ImagePixel>) {
      return image8_.get();
    } else {
      return image16_.get();
    }
  }
  template <class T>
  const Picture<T>* Get() const {
    return const_cast<DepthVariant*>(this)->template Get<T>();
  }

  // Calls visit(picture) with the picture held, if any: the one place where the depth is chosen.
  template <class Visitor>
  void Visit(Visitor&& visit) {
    if (image8_) {
      visit(*image8_);
    } else if (image16_) {
      visit(*image16_);
    }
  }
  template <class Visitor>
  void Visit(Visitor&& visit) const {
    if (image8_) {
      visit(std::as_const(*image8_));
    } else if (image16_) {
      visit(std::as_const(*image16_));
    }
  }

 private:
  std::unique_ptr<Picture<ImagePixel>> image8_;
  std::unique_ptr<Picture<ImagePixel16>> image16_;
};

class ImageVariant : public DepthVariant<TiledImage> {
 public:
  using DepthVariant::DepthVariant;

  // A picture of the source's depth and size, with or without its pixels.
  static std::unique_ptr<ImageVariant> Clone(const ImageVariant& source, bool copyPixels);
  // A picture of the model's depth.
  static std::unique_ptr<ImageVariant> CreateLike(const ImageVariant& model, IntSize size,
                                                  bool allocateAll);

  // These run the operation of the same name of TiledImage.
  void AllocateRect(const IntRect& rect);
  void CopyTiles(const ImageVariant& source, const ImageVariant& mask);
  void CopyArea(ImageVariant& source, const IntRect& rect, bool clearSourceAlpha);
  IntRect CopyTilesTo(ImageVariant& target) const;  // (0, 0, 0, 0) when empty
  void UniteAlpha(ImageVariant& target) const;
};

// A single untiled picture.
class ImageTileVariant : public DepthVariant<Image> {
 public:
  using DepthVariant::DepthVariant;

  // Pixels are undefined. Empty for the kind Empty.
  static ImageTileVariant Create(ImageKind kind, IntSize size);
};

}  // namespace Calvora
