// A brush: what areas are painted with. See CPen.h for how such handles are shared.
#pragma once

#include <cstdint>
#include <memory>

#include "framework/foundation/CColor.h"
#include "platform/Types.h"

namespace Vantor {

class CBitmap;
class CPen;
class CSystemPort;

class CBrush {
 public:
  explicit CBrush(std::int32_t mode = 0);
  explicit CBrush(const CColor& color, std::int32_t mode = 0);
  explicit CBrush(const CPattern& pattern, std::int32_t mode = 0);
  explicit CBrush(const CBitmap& image, std::int32_t mode = 0);

  void SetColor(const CColor& color);
  CColor GetColor() const;
  std::int32_t GetMode() const;

  HBRUSH GetHandle() const;

  // Makes the port's context fill with the brush, and outline with a thin pen of the same paint or
  // with a pen of its own.
  HDC Select(const CSystemPort& port) const;
  HDC SelectWithPen(const CSystemPort& port, const CPen& pen) const;

  bool IsSameRecord(const CBrush& other) const { return record_ == other.record_; }

 private:
  struct Record;

  std::shared_ptr<const Record> record_;
};

}  // namespace Vantor
