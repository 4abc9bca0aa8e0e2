// A pixmap whose pixels lie in one block, plane after plane.
#pragma once

#include <cstdint>

#include "framework/draw/CPixelAccess.h"
#include "framework/draw/CPixmap.h"

namespace Vantor {

class CBasicPixmap : public CPixmap {
 public:
  virtual std::uint8_t* GetBaseAddress() const = 0;  // of plane 0; null without pixels
  std::int64_t GetPixelCount() const { return std::int64_t{GetWidth()} * GetHeight(); }

  // The whole pixmap.
  void GetPixelAccess(CPixelAccess& access) const;

  // A rectangle from the top left corner of the bounds, which must lie inside them. A width or
  // height below 1 reaches to the far edge.
  void GetPixelAccess(CPixelAccess& access, std::int32_t x, std::int32_t y, std::int32_t width,
                      std::int32_t height, std::int32_t firstPlane, std::int32_t planeCount) const;

  // The part of a rectangle that lies inside the bounds. The access is empty when there is none.
  void GetPixelAccess(CPixelAccess& access, const CRect& rect, std::int32_t firstPlane = 0,
                      std::int32_t planeCount = -1) const;

  void Resize(std::int32_t width, std::int32_t height) final;
  std::int32_t GetWidth() const override { return layout_.width; }
  std::int32_t GetHeight() const override { return layout_.height; }
  std::int32_t GetPlaneCount() const override { return planeCount_; }
  std::int32_t GetDepth() const override { return bitsPerPixel_; }
  std::int32_t GetRowBytes() const override { return layout_.rowBytes; }
  std::int64_t GetPlaneBytes() const override;
  std::int32_t GetTileWidth() const override { return layout_.width; }
  std::int32_t GetTileHeight() const override { return layout_.height; }
  std::int32_t GetTileLeft(std::int32_t) const override { return GetOrigin().x; }
  std::int32_t GetTileTop(std::int32_t) const override { return GetOrigin().y; }
  std::int32_t GetTileColumn(std::int32_t) const override { return 0; }
  std::int32_t GetTileRow(std::int32_t) const override { return 0; }
  std::int32_t GetTileX(std::int32_t x) const override { return x - GetOrigin().x; }
  std::int32_t GetTileY(std::int32_t y) const override { return y - GetOrigin().y; }

 protected:
  struct Layout {
    std::int32_t width = 0;
    std::int32_t height = 0;
    std::int32_t rowBytes = 0;
    std::uint64_t storageBytes = 0;  // of all planes
  };

  // Rows start at multiples of the alignment, in bytes.
  CBasicPixmap(std::int32_t bitsPerPixel, std::int32_t width, std::int32_t height,
               std::int32_t planeCount, std::int32_t rowAlignment);

  const Layout& GetLayout() const { return layout_; }

  // Provides pixels for a new layout, which holds from its return on. One that throws must leave
  // the old pixels.
  virtual void MakeStorage(const Layout& layout) = 0;

 private:
  Layout MakeLayout(std::int32_t width, std::int32_t height) const;

  std::int32_t bitsPerPixel_;
  std::int32_t planeCount_;
  std::int32_t rowAlignment_;
  Layout layout_;
};

}  // namespace Vantor
