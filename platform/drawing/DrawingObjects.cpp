/*
 * Makes the pens, brushes, fonts and palettes that contexts select, and keeps living objects in
 * one map from handle to shared owner. The makers build an object, Adopt enters it in the map and
 * returns its address as the handle, and lookups go back through the map with a cast to the wanted
 * kind. Deleting takes away the map's share alone, so an object that a context still holds lives
 * on without a valid handle. Stock objects are made at their first request and stay in the map.
 */
#include "platform/drawing/DrawingObjects.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <unordered_map>

namespace Platform {
namespace {

using ObjectMap = std::unordered_map<HGDIOBJ, std::shared_ptr<DrawingObject>>;

// Never destroyed: libraries still delete their objects while the program ends.
ObjectMap& LivingObjects() {
  static ObjectMap* const objects = new ObjectMap;
  return *objects;
}

// `description` is what GetObjectW reports and `paint` is what drawing uses, so both are set
// together. PixelOf swaps red and blue: RGB(255, 0, 0) is 0x0000FF as a COLORREF and 0xFF0000 as a
// pixel.
std::shared_ptr<BrushObject> MakeBrush(COLORREF color) {
  auto brush = std::make_shared<BrushObject>();
  brush->description = {BS_SOLID, color, 0};
  brush->paint.color = PixelOf(color);
  return brush;
}

std::shared_ptr<PenObject> MakePen(DWORD style, int width, COLORREF color) {
  auto pen = std::make_shared<PenObject>();
  pen->style = style;
  // Zero and negative widths become one pixel.
  pen->width = std::max(width, 1);
  pen->paint.color = PixelOf(color);
  // The line style sits in the low four bits, with type, caps and joins above them. PS_GEOMETRIC |
  // PS_NULL is 0x10005 and still gives a null pen.
  pen->paint.isNull = (style & 0xF) == PS_NULL;
  return pen;
}

std::shared_ptr<FontObject> MakeFont(LPCWSTR face, int height, LONG weight) {
  auto font = std::make_shared<FontObject>();
  font->description.lfHeight = height;
  font->description.lfWeight = weight;
  // The description starts zeroed, so the name ends in a zero although the loop stops before
  // copying one. The names given here are far shorter than the field.
  for (int i = 0; face[i]; ++i) font->description.lfFaceName[i] = face[i];
  return font;
}

std::shared_ptr<DrawingObject> MakeStockObject(int index) {
  switch (index) {
    case WHITE_BRUSH:
      return MakeBrush(RGB(255, 255, 255));
    case LTGRAY_BRUSH:
      return MakeBrush(RGB(192, 192, 192));
    case GRAY_BRUSH:
      return MakeBrush(RGB(128, 128, 128));
    case DKGRAY_BRUSH:
      return MakeBrush(RGB(64, 64, 64));
    case BLACK_BRUSH:
      return MakeBrush(RGB(0, 0, 0));
    case NULL_BRUSH: {
      auto brush = MakeBrush(0);
      // Both halves have to say null: the style for those who ask about the brush, the flag for
      // those who paint with it.
      brush->description.lbStyle = BS_NULL;
      brush->paint.isNull = true;
      return brush;
    }
    case WHITE_PEN:
      return MakePen(PS_SOLID, 1, RGB(255, 255, 255));
    case BLACK_PEN:
      return MakePen(PS_SOLID, 1, RGB(0, 0, 0));
    case NULL_PEN:
      return MakePen(PS_NULL, 1, RGB(0, 0, 0));
    case SYSTEM_FONT:
      return MakeFont(u"System", 16, FW_BOLD);
    case DEFAULT_GUI_FONT:
      // A negative height is the size of the characters themselves, while the positive 16 above is
      // the height of a whole line. FontFor tells the two apart.
      return MakeFont(u"Tahoma", -11, FW_NORMAL);
    case DEFAULT_PALETTE: {
      auto palette = std::make_shared<PaletteObject>();
      palette->colors = {0x000000, 0xFFFFFF};
      return palette;
    }
    default:
      return nullptr;
  }
}

// Fills in the picture of a pattern brush; false when the bitmap is none.
bool ReadPattern(const LOGBRUSH& description, PaintSource& paint) {
  // For a pattern brush `lbHatch` carries the bitmap's handle. The picture is loaded into the
  // brush, so the bitmap can be deleted afterwards.
  const auto bitmap = Find<BitmapObject>(reinterpret_cast<HGDIOBJ>(description.lbHatch));
  if (!bitmap) return false;
  Pixels pixels = bitmap->pixels;
  static constexpr std::uint32_t kBits[] = {0, 1};
  // The table is replaced in the local copy of the view, not in the bitmap. The picture then holds
  // plain bits, and colours can be put in their place at painting time.
  if (bitmap->IsMonochrome()) pixels.table = kBits;
  paint.isMonochrome = bitmap->IsMonochrome();
  paint.width = pixels.width;
  paint.height = pixels.height;
  paint.picture = pixels.LoadAll();
  return true;
}

// Solid, null and pattern styles are accepted; any other, such as a hatch, gives false and the
// callers make no object. Both `color` and `isNull` are overwritten whatever the result.
bool ReadPaint(const LOGBRUSH& description, PaintSource& paint) {
  paint.color = PixelOf(description.lbColor);
  paint.isNull = description.lbStyle == BS_NULL;
  if (description.lbStyle == BS_PATTERN) return ReadPattern(description, paint);
  return description.lbStyle == BS_SOLID || description.lbStyle == BS_NULL;
}

template <class Description>
int WriteDescription(const Description& description, int size, void* buffer) {
  const int whole = static_cast<int>(sizeof(Description));
  if (!buffer) return whole;
  const int written = std::clamp(size, 0, whole);
  std::memcpy(buffer, &description, static_cast<std::size_t>(written));
  return written;
}

}  // namespace

void Register(std::shared_ptr<DrawingObject> object) {
  // The handle is the address of the whole object; all kinds begin with their base.
  const HGDIOBJ handle = object.get();
  // The handle was read above because the move empties `object`. A deleted object that a context
  // still holds keeps its address occupied, so no new object can get the same handle meanwhile.
  LivingObjects()[handle] = std::move(object);
}

// The caller gets a share of its own, so the object outlasts a DeleteObject that comes while it is
// in use.
std::shared_ptr<DrawingObject> FindObject(HGDIOBJ handle) {
  const auto found = LivingObjects().find(handle);
  return found == LivingObjects().end() ? nullptr : found->second;
}

std::shared_ptr<BrushObject> FindBrush(HBRUSH handle) {
  const auto number = reinterpret_cast<ULONG_PTR>(handle);
  // Zero is left out so that a null handle does not turn into index -1. The number 6, COLOR_WINDOW
  // + 1, becomes the brush of index 5.
  if (number > 0 && number <= COLOR_INFOBK + 1) {
    handle = GetSysColorBrush(static_cast<int>(number) - 1);
  }
  return Find<BrushObject>(handle);
}

}  // namespace Platform

using namespace Platform;

HGDIOBJ GetStockObject(int index) {
  static std::array<HGDIOBJ, DEFAULT_GUI_FONT + 1> stock{};
  if (index < 0 || index >= static_cast<int>(stock.size())) return nullptr;
  HGDIOBJ& handle = stock[static_cast<std::size_t>(index)];
  // An index within the array that MakeStockObject does not know yields null, and is tried again
  // at the next call.
  if (!handle) {
    if (auto object = MakeStockObject(index)) {
      // Without the mark DeleteObject would erase the object, and the handle cached here would go
      // stale for every later caller.
      object->isStock = true;
      handle = Adopt(std::move(object));
    }
  }
  return handle;
}

BOOL DeleteObject(HGDIOBJ handle) {
  const auto object = FindObject(handle);
  if (!object) return FALSE;
  // A stock object stays, yet the call reports success. For others `object` still holds a share,
  // so the destructor cannot run before the map has finished erasing.
  if (!object->isStock) LivingObjects().erase(handle);
  return TRUE;
}

HPEN CreatePen(int style, int width, COLORREF color) {
  return Adopt(MakePen(static_cast<DWORD>(style), width, color));
}

HPEN ExtCreatePen(DWORD style, DWORD width, const LOGBRUSH* brush, DWORD, const DWORD*) {
  if (!brush) return nullptr;
  // The width is capped before the cast, since a huge DWORD would turn negative as an int and come
  // out of MakePen as 1.
  auto pen = MakePen(style, static_cast<int>(std::min<DWORD>(width, 0x7FFF)), brush->lbColor);
  // A null pen must skip the brush: ReadPaint sets `isNull` from the brush's style, and a solid
  // brush would make the pen visible again.
  if (!pen->paint.isNull && !ReadPaint(*brush, pen->paint)) return nullptr;
  return Adopt(std::move(pen));
}

HBRUSH CreateSolidBrush(COLORREF color) { return Adopt(MakeBrush(color)); }

HBRUSH CreatePatternBrush(HBITMAP bitmap) {
  const LOGBRUSH description{BS_PATTERN, 0, reinterpret_cast<ULONG_PTR>(bitmap)};
  return CreateBrushIndirect(&description);
}

HBRUSH CreateBrushIndirect(const LOGBRUSH* description) {
  auto brush = std::make_shared<BrushObject>();
  if (!description || !ReadPaint(*description, brush->paint)) return nullptr;
  // Stored once the paint has been read. For a pattern the description still names the bitmap's
  // handle, which may go stale without harm to the picture.
  brush->description = *description;
  return Adopt(std::move(brush));
}

HPALETTE CreatePalette(const LOGPALETTE* description) {
  if (!description || description->palNumEntries == 0) return nullptr;
  auto palette = std::make_shared<PaletteObject>();
  // The entries run on past the declared end of the structure; the caller must supply
  // `palNumEntries` of them.
  const PALETTEENTRY* entries = description->palPalEntry;
  for (int i = 0; i < description->palNumEntries; ++i) {
    palette->colors.push_back(
        PixelOf(RGB(entries[i].peRed, entries[i].peGreen, entries[i].peBlue)));
  }
  return Adopt(std::move(palette));
}

// Tries the kinds in turn by cast. Palettes, regions and unknown handles match none and give 0.
int GetObjectW(HGDIOBJ handle, int size, void* buffer) {
  if (const auto bitmap = Find<BitmapObject>(handle)) {
    const Pixels& pixels = bitmap->pixels;
    // With a negative stride the rows run backwards through memory, so the last row has the lowest
    // address, which is where the bits begin.
    const std::uint8_t* first = pixels.stride < 0 ? pixels.Row(pixels.height - 1) : pixels.Row(0);
    const BITMAP description{0,
                             pixels.width,
                             pixels.height,
                             bitmap->rowBytes,
                             1,
                             static_cast<WORD>(pixels.bits),
                             bitmap->isSection ? const_cast<std::uint8_t*>(first) : nullptr};
    return WriteDescription(description, size, buffer);
  }
  if (const auto font = Find<FontObject>(handle)) {
    return WriteDescription(font->description, size, buffer);
  }
  if (const auto brush = Find<BrushObject>(handle)) {
    return WriteDescription(brush->description, size, buffer);
  }
  if (const auto pen = Find<PenObject>(handle)) {
    const LOGPEN description{pen->style, {pen->width, 0}, ColorOf(pen->paint.color)};
    return WriteDescription(description, size, buffer);
  }
  return 0;
}
