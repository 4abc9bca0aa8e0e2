// Scales a rectangle of one pixmap into a rectangle of another.
//
//   CPixmapScaler(destination, source, destinationRect, sourceRect,
//   ESampleType::kByte).FinishAll();
//
// The destination is cut into cells of 128 by 128 pixels. Shrinking cuts a cell further, so that a
// step reads no more than about as many source pixels across. The pixels of a step are final.
#pragma once

#include "framework/draw/CPixScaler.h"

namespace Vantor {

class CPixmapScaler : public CPixScaler {
 public:
  // There is nothing to do when a rectangle is empty or leaves its pixmap, or when a pixmap's depth
  // is not that of the samples. The pixmaps must outlive the scaler's work.
  CPixmapScaler(CPixmap& destination, const CPixmap& source, const CRect& destinationRect,
                const CRect& sourceRect, ESampleType type,
                const CPlaneRange& destinationPlanes = {}, const CPlaneRange& sourcePlanes = {});

  void Reset() override;
  void SetRects(const CRect& destination, const CRect& source) override;  // starts afresh

  void Set(CPixmap& destination, const CPixmap& source, const CRect& destinationRect,
           const CRect& sourceRect, const CPlaneRange& destinationPlanes = {},
           const CPlaneRange& sourcePlanes = {});
  void SetWhole(CPixmap& destination, const CPixmap& source,
                const CPlaneRange& destinationPlanes = {}, const CPlaneRange& sourcePlanes = {});
  void Clear();  // forgets the pixmaps

  bool StepCell(std::int32_t column, std::int32_t row, std::int32_t& counter,
                const Callback& callback) override;
  bool RunBlock(const CRect& cells, std::int32_t& counter, const Callback& callback) override;

 private:
  bool CanScale(const CRect& destination, const CRect& source) const;
  void ScalePart(const CRect& part);
  std::int32_t FindStripEnd(const CRect& cells, std::int32_t column, std::int32_t row) const;

  CPixmap* destination_ = nullptr;
  const CPixmap* source_ = nullptr;
  CPlaneRange destinationPlanes_;
  CPlaneRange sourcePlanes_;
  std::int32_t xParts_ = 0;  // a cell is cut into xParts_ * yParts_ steps
  std::int32_t yParts_ = 0;
};

}  // namespace Vantor
