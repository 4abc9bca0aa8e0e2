// What a device context can select. Handles are looked up among the living objects, so that a
// stale one is refused instead of followed; contexts share ownership of what they have selected.
#pragma once

#include <memory>
#include <vector>

#include "platform/Drawing.h"
#include "platform/Region.h"
#include "platform/drawing/Pixels.h"

namespace Platform {

struct DrawingObject {
  virtual ~DrawingObject() = default;
  bool isStock = false;
};

// What a brush or pen paints with: nothing, one colour or a repeated picture.
struct PaintSource {
  bool isNull = false;
  std::uint32_t color = 0;  // 0x00RRGGBB
  int width = 0;            // of the picture; 0: the plain colour
  int height = 0;
  bool isMonochrome = false;  // the picture holds 0 and 1
  std::vector<std::uint32_t> picture;
};

// 0x00RRGGBB, as pixels have it, and the other way round.
inline std::uint32_t PixelOf(COLORREF color) {
  return (color & 0xFF) << 16 | (color & 0xFF00) | (color >> 16 & 0xFF);
}
inline COLORREF ColorOf(std::uint32_t pixel) { return PixelOf(pixel); }

// Makes an object known, and its handle.
void Register(std::shared_ptr<DrawingObject> object);
std::shared_ptr<DrawingObject> FindObject(HGDIOBJ handle);  // null for a stale or foreign handle

template <class Object>
std::shared_ptr<Object> Find(HGDIOBJ handle) {
  return std::dynamic_pointer_cast<Object>(FindObject(handle));
}

template <class Object>
Object* Adopt(std::shared_ptr<Object> object) {
  Register(object);
  return object.get();
}

template <class Object>
std::shared_ptr<Object> FindStock(int index) {
  return Find<Object>(GetStockObject(index));
}

// A brush handle where a system colour's index plus one may stand instead.
std::shared_ptr<BrushObject> FindBrush(HBRUSH handle);

}  // namespace Platform

struct RegionObject : Platform::DrawingObject {
  Platform::Region region;
};

struct PenObject : Platform::DrawingObject {
  Platform::PaintSource paint;
  DWORD style = PS_SOLID;
  int width = 1;
  bool IsGeometric() const { return style & PS_GEOMETRIC; }
};

struct BrushObject : Platform::DrawingObject {
  Platform::PaintSource paint;
  LOGBRUSH description{};
};

struct FontObject : Platform::DrawingObject {
  LOGFONTW description{};
};

struct PaletteObject : Platform::DrawingObject {
  std::vector<std::uint32_t> colors;
};

struct BitmapObject : Platform::DrawingObject {
  Platform::Pixels pixels;
  std::vector<std::uint8_t> memory;
  std::vector<std::uint32_t> colorTable;
  bool isSection = false;
  int rowBytes = 0;

  // One bit a pixel without colours of its own: a context's two colours stand for the bits.
  bool IsMonochrome() const { return pixels.bits == 1 && !isSection; }
};

namespace Platform {

int KindOf(const Region& region);  // NULLREGION, SIMPLEREGION or COMPLEXREGION

// A copy of the same depth and colours, stretched where the size is another. Null for want of
// memory.
HBITMAP CopyBitmap(const BitmapObject& bitmap, int width, int height);

}  // namespace Platform
