/*
 * Holds a full picture and, on demand, a reduced 8-bit copy of it, and converts coordinates of the
 * full picture to those of the one in use. One factor ties the two together: it is set only when
 * the copy is complete and returns to 1 when the copy goes, so without a copy the conversions
 * change nothing.
 */
#include "engine/image/SourceImage.h"

#include <algorithm>

#include "engine/image/ScaleImageArea.h"

namespace Calvora {

SourceImage::SourceImage(std::unique_ptr<ImageVariant> full, std::u16string name)
    : full_(std::move(full)), name_(std::move(name)) {}

SourceImage::SourceImage(SourceImage&& other) noexcept { *this = std::move(other); }

SourceImage& SourceImage::operator=(SourceImage&& other) noexcept {
  if (this == &other) return *this;
  full_ = std::move(other.full_);
  proxy_ = std::move(other.proxy_);
  // The other loses its proxy here, so its factor must go back to 1.
  scale_ = std::exchange(other.scale_, 1.0);
  name_ = std::move(other.name_);
  keepAlpha_ = other.keepAlpha_;
  return *this;
}

void SourceImage::BuildProxy(double scale) {
  ReleaseProxy();
  // The negated test also turns away a scale that is not a number.
  if (!full_ || !(scale > 0 && scale < 1)) return;
  const IntSize size{static_cast<int>(GetSize().width * scale),
                     static_cast<int>(GetSize().height * scale)};
  try {
    auto proxy = std::make_unique<ImageVariant>(
        std::make_unique<TiledImage<ImagePixel>>(size, true), nullptr);
    Matrix3 map;
    // The map leads from the proxy to the full picture: at scale 0.25, proxy pixel 10 shows pixel
    // 40.
    Matrix3::MakeScale(map, 1 / scale, 1 / scale);
    ScaleImageArea(*full_, *proxy, proxy->GetBounds(), map, !keepAlpha_);
    // The proxy and its scale are set together and last; a failure before this leaves no proxy and
    // a scale of 1.
    proxy_ = std::move(proxy);
    scale_ = scale;
  } catch (const std::bad_alloc&) {
    // The full picture serves as well, only more slowly.
  }
}

void SourceImage::ReleaseProxy() {
  proxy_.reset();
  scale_ = 1;
}

void SourceImage::ScaleRect(IntRect& rect) const {
  for (std::int32_t* value : {&rect.x, &rect.y, &rect.width, &rect.height}) {
    *value = static_cast<std::int32_t>(*value * scale_);
  }
}

void SourceImage::ScaleRect(XYRect& rect) const {
  for (double* value : {&rect.x, &rect.y, &rect.width, &rect.height}) *value *= scale_;
}

void SourceImage::ScaleQuad(Quad& quad) const {
  for (Point<double>& corner : quad.corners) corner = {corner.x * scale_, corner.y * scale_};
}

void SourceImage::ScalePoints(std::vector<Point<double>>& points) const {
  for (Point<double>& point : points) point = {point.x * scale_, point.y * scale_};
}

void SourceImage::ScaleMatrix(Matrix3& matrix) const {
  Matrix3 scaling;
  Matrix3::MakeScale(scaling, scale_, scale_);
  matrix.Multiply(scaling);
}

}  // namespace Calvora
