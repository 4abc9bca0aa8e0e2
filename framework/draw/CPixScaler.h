// Resamples parts of one rectangle into another: each axis shrinks by averaging the covered area,
// grows by linear interpolation or keeps its size.
#pragma once

#include <cstdint>

#include "framework/draw/CPixProcess.h"
#include "framework/draw/CPixmap.h"
#include "framework/draw/Resampling.h"

namespace Vantor {

enum class ESampleType : std::int32_t { kByte = 0, kShort = 1, kFloat = 2 };

class CPixScaler : public CPixProcess {
 public:
  explicit CPixScaler(ESampleType type) : type_(type) {}

  void Reset() override;
  virtual void SetRects(const CRect& destination, const CRect& source);
  CRect MapToSource(const CRect& destinationPart) const;

  // Both parts lie in the rectangles, and the source part is the one that belongs to the other.
  void ScaleRect(CPixmap& destination, const CPixmap& source, const CRect& destinationPart,
                 const CRect& sourcePart, const CPlaneRange& destinationPlanes,
                 const CPlaneRange& sourcePlanes);

 protected:
  std::int32_t GetSampleBits() const { return 8 << static_cast<std::int32_t>(type_); }
  const CRect& GetDestinationRect() const { return destination_; }

 private:
  ESampleType type_;
  CRect destination_;
  CRect source_;
  ResampleAxis x_;
  ResampleAxis y_;
  CMemoryBlock scratch_;
};

}  // namespace Vantor
