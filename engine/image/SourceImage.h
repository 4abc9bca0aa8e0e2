// A picture that is edited or that pixels are taken from, with an optional reduced copy of it, the
// proxy, that stands in for it while the user drags something at a zoom below 100 %.
//
// While there is a proxy, everybody works on it and scales coordinates with the helpers below.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/geometry/Projective.h"
#include "engine/image/ImageVariant.h"

namespace Calvora {

class SourceImage {
 public:
  // The name says what the picture is: "clip" for the clipboard's, "duplicate" for a duplicated
  // area, empty for the document's.
  SourceImage(std::unique_ptr<ImageVariant> full, std::u16string name);
  // Takes over the other's pictures; it is left without.
  SourceImage(SourceImage&& other) noexcept;
  SourceImage& operator=(SourceImage&& other) noexcept;
  virtual ~SourceImage() = default;

  // The proxy if there is one, else the full picture.
  ImageVariant* GetWorkImage() { return proxy_ ? proxy_.get() : full_.get(); }
  const ImageVariant* GetWorkImage() const { return proxy_ ? proxy_.get() : full_.get(); }
  bool HasProxy() const { return proxy_ != nullptr; }
  double GetScale() const { return scale_; }  // proxy size / full size; 1 without a proxy

  // Of the full picture, also while there is a proxy.
  IntSize GetSize() const { return full_ ? full_->GetSize() : IntSize{}; }
  std::u16string GetName() const { return name_; }

  // A picture that keeps its alpha gets a proxy with alpha; others get an opaque one.
  bool GetKeepAlpha() const { return keepAlpha_; }
  void SetKeepAlpha(bool keepAlpha) { keepAlpha_ = keepAlpha; }

  // Replaces the proxy by one of the given scale, of 8 bits whatever the picture's depth. There is
  // none for a scale of 1 or more, nor when memory does not suffice.
  void BuildProxy(double scale);
  void ReleaseProxy();

  // From coordinates of the full picture to those of the work image.
  void ScaleRect(IntRect& rect) const;  // each value cut toward zero on its own
  void ScaleRect(XYRect& rect) const;
  void ScaleQuad(Quad& quad) const;
  void ScalePoints(std::vector<Point<double>>& points) const;
  void ScaleMatrix(Matrix3& matrix) const;  // scales first, then applies the old matrix

 private:
  std::unique_ptr<ImageVariant> full_;
  std::unique_ptr<ImageVariant> proxy_;
  double scale_ = 1;
  std::u16string name_;
  bool keepAlpha_ = false;
};

}  // namespace Calvora
