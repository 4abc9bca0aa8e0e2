// A pen: what lines and outlines are drawn with.
//
// Pens, brushes and fonts are handles to shared records. A copy costs a counted reference, and a
// change of one never shows in another.
#pragma once

#include <cstdint>
#include <memory>

#include "framework/foundation/CColor.h"
#include "platform/Types.h"

namespace Vantor {

class CBitmap;
class CSystemPort;
struct DrawPaint;

class CPen {
 public:
  // A negative height means the width. Modes are transfer modes: 0 copies, 2 inverts where the pen
  // is black.
  explicit CPen(std::int32_t width = 1, std::int32_t height = -1, std::int32_t mode = 0);
  explicit CPen(const CColor& color, std::int32_t width = 1, std::int32_t height = -1,
                std::int32_t mode = 0);
  explicit CPen(const CPattern& pattern, std::int32_t width = 1, std::int32_t height = -1,
                std::int32_t mode = 0);
  explicit CPen(const CBitmap& image, std::int32_t width = 1, std::int32_t height = -1,
                std::int32_t mode = 0);

  void SetColor(const CColor& color);
  void SetPattern(const CPattern& pattern);
  void SetSize(std::int32_t width, std::int32_t height);

  CColor GetColor() const;
  std::int32_t GetWidth() const;
  std::int32_t GetHeight() const;
  std::int32_t GetMode() const;
  bool IsThin() const;  // one plain pixel wide: the system leaves out the last pixel of its lines
  bool IsPatterned() const;
  const DrawPaint& GetPaint() const;

  HPEN GetHandle() const;
  HBRUSH GetBrushHandle() const;  // the same paint, for dots and the frames of regions

  // Makes the port's context draw outlines with the pen, and fill nothing.
  HDC Select(const CSystemPort& port) const;

  bool IsSameRecord(const CPen& other) const { return record_ == other.record_; }

 private:
  struct Record;

  Record& Own();  // copy on write
  void Rebuild();

  std::shared_ptr<Record> record_;
};

}  // namespace Vantor
