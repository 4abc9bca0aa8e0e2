// Drawing through the host's display procedure.
#include "framework/draw/CBasicPixmap.h"
#include "framework/draw/CDisplayPixmap.h"
#include "framework/draw/CDrawTools.h"
#include "framework/draw/CVirtualPixmap.h"
#include "framework/draw/PixelOperations.h"
#include "framework/window/CPortScope.h"
#include "platform/Drawing.h"
#include "plugin/CCanvaraPlugin.h"

namespace Vantor {
namespace {

// The high byte 2 marks a palette-relative colour, as the Windows macro PALETTERGB builds it, so a
// device with a palette picks its nearest entry.
constexpr COLORREF kPaletteBlack = 0x02000000;
constexpr COLORREF kPaletteWhite = 0x02FFFFFF;

// Set once a host has refused a pixel map newer than version 1.
constinit bool refusesNewMaps = false;

// Counts colour planes alone, without a mask or alpha plane, so that DisplayPlanes can find the
// plane that follows them. A mode not listed counts as one plane.
std::int32_t CountColorPlanes(std::int32_t mode) {
  switch (mode) {
    case 3:
    case 5:
    case 6:
    case 9:
    case 11:
    case 12:
      return 3;
    case 4:
    case 13:
      return 4;
    default:
      return 1;
  }
}

}  // namespace

void CCanvaraPlugin::DisplayPixels(const Canvara::PixelMap& map, const CRect& source,
                                   CSystemPort& port, std::int32_t x, std::int32_t y) {
  // This test also guarantees a filter record, which the next line uses without looking.
  if (!HasDisplayPixels()) return;
  const Canvara::DisplayPixelsProc display = GetFilterRecord()->displayPixels;
  const Canvara::Rect32 rect{source.top, source.left, source.bottom, source.right};

  const CPortScope scope(port);
  // The place is set by shifting the port's origin, so the host is told to draw at 0, 0 in both
  // attempts below.
  port.SubtractFromOrigin({x, y});
  const HDC context = port.GetDC();
  SetBkColor(context, kPaletteBlack);
  SetTextColor(context, kPaletteWhite);
  SetROP2(context, R2_COPYPEN);

  // A newer map is tried as it is. If the host returns an error, the flag stays set for all later
  // calls, which then go straight to version 1.
  if (map.version > 1 && !refusesNewMaps) {
    if (display(&map, &rect, 0, 0, context) == 0) return;
    refusesNewMaps = true;
  }
  // The caller's map is const, so the version is lowered in a copy: 3 becomes 1, while 0 stays 0.
  Canvara::PixelMap plain = map;
  plain.version = std::min(map.version, 1);
  display(&plain, &rect, 0, 0, context);
}

// Describes the pixmap's own memory to the host without copying it. The map and its mask live on
// the stack, so they hold for this one call.
void CCanvaraPlugin::DisplayPlanes(const CBasicPixmap& pixmap, const CRect& source,
                                   CSystemPort& port, std::int32_t x, std::int32_t y, bool withMask,
                                   Canvara::ImageMode mode) {
  const CRect bounds = pixmap.GetBounds();
  const std::int32_t colorPlanes = CountColorPlanes(mode);
  Canvara::PixelMap map{};
  map.version = 1;
  map.bounds = {bounds.top, bounds.left, bounds.bottom, bounds.right};
  map.imageMode = mode;
  map.rowStep = pixmap.GetRowBytes();
  map.columnStep = pixmap.GetBytesPerPixel();
  map.planeStep = static_cast<std::int32_t>(pixmap.GetPlaneBytes());
  map.pixels = pixmap.GetBaseAddress();

  Canvara::PixelMask mask{};
  // The mask is the first plane after the colours. In mode 3 a pixmap of four planes has its mask
  // at three times the plane size; with three planes the mask pointer stays null.
  if (withMask && pixmap.GetPlaneCount() > colorPlanes) {
    mask.pixels = pixmap.GetBaseAddress() + pixmap.GetPlaneBytes() * colorPlanes;
    mask.rowStep = map.rowStep;
    mask.columnStep = map.columnStep;
    map.mask = &mask;
  }
  DisplayPixels(map, source, port, x, y);
}

std::unique_ptr<CVirtualPixmap> CCanvaraPlugin::MakePattern(std::int32_t size,
                                                            std::uint8_t depthIndex,
                                                            CImage& scratch) {
  const std::uint8_t tiles = CVirtualPixmap::kSquareTiles | (size < 129 ? 1 : 2);
  auto pattern = std::make_unique<CVirtualPixmap>(depthIndex, size, size, 1, tiles, false, false);
  // Without the host's procedure the pattern goes back as it was constructed, and the callers keep
  // it all the same.
  if (!HasDisplayPixels()) return pattern;

  // All colours and the mask read from one row of zeros.
  const std::vector<std::uint8_t> zeros(size);
  Canvara::PixelMask mask{};
  mask.pixels = zeros.data();
  mask.columnStep = 1;
  // The row and plane steps stay 0 here and in the mask, so all rows and planes reread the same
  // bytes: at size 128, 128 bytes serve 128 x 128 pixels.
  Canvara::PixelMap map{};
  map.version = 1;
  map.bounds = {0, 0, size, size};
  map.imageMode = Canvara::kRGBColor;
  map.columnStep = 1;
  map.pixels = zeros.data();
  map.mask = &mask;

  const CRect rect{0, 0, size, size};
  DisplayPixels(map, rect, scratch, 0, 0);
  // The scratch image is borrowed, so its pixels are copied into the pattern that the plug-in
  // keeps.
  CopyPixels(*pattern, *scratch.GetPixmap(), rect, rect);
  return pattern;
}

// The pattern is made at the first call, whose size holds from then on.
const CVirtualPixmap& CCanvaraPlugin::GetTransparencyPattern(std::int32_t size) {
  const CRect rect{0, 0, size, size};
  if (!pattern32_) {
    pattern32_ = MakePattern(size, 5, *CDrawTools::Get()->GetScratchImage(rect));
  }
  return *pattern32_;
}

const CVirtualPixmap& CCanvaraPlugin::GetTransparencyPattern8(std::int32_t size) {
  const CRect rect{0, 0, size, size};
  if (!pattern8_) pattern8_ = MakePattern(size, 3, *CDrawTools::Get()->GetScratchMask(rect));
  return *pattern8_;
}

}  // namespace Vantor
