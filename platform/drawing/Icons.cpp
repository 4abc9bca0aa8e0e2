/*
 * Keeps icons and cursors in one map from handle to sole owner, and makes, scales, copies, draws
 * and takes them apart. An icon has two planes of 32-bit pixels: `keep` is ANDed with what lies
 * beneath, then `colors` is XORed over it. Where the colours carry alpha they are blended instead.
 * Drawing and copying work on a scaled copy, so the kept record does not change.
 */
#include "platform/drawing/Icons.h"

#include <unordered_map>

#include "platform/Kernel.h"
#include "platform/drawing/Blending.h"
#include "platform/drawing/DeviceContext.h"
#include "platform/drawing/Paint.h"
#include "platform/drawing/Scaling.h"

using namespace Platform;

namespace {

using IconMap = std::unordered_map<HICON, std::unique_ptr<IconRecord>>;

// Never destroyed: libraries still delete their cursors while the program ends.
IconMap& LivingIcons() {
  static IconMap* const icons = new IconMap;
  return *icons;
}

// The pointer is borrowed from the map and is good until the icon is destroyed.
const IconRecord* FindIcon(HICON handle) {
  const auto found = LivingIcons().find(handle);
  return found == LivingIcons().end() ? nullptr : found->second.get();
}

// A view, not a copy: `plane` must outlive it and hold width times height pixels.
Pixels PixelsOf(const IconRecord& icon, const std::vector<std::uint32_t>& plane) {
  // Only ever read.
  auto* first = const_cast<std::uint32_t*>(plane.data());
  return {icon.width,
          icon.height,
          32,
          reinterpret_cast<std::uint8_t*>(first),
          std::ptrdiff_t{4} * icon.width,
          {}};
}

std::uint32_t Premultiplied(std::uint32_t pixel) {
  // The colours are scaled by the alpha in the top byte, and that byte is then put back as it was.
  return (Scaled(pixel, pixel >> 24) & 0xFFFFFF) | (pixel & 0xFF000000);
}

// The mask, and below it for a black and white icon its colours, as bits.
HBITMAP MaskBitmap(const IconRecord& icon) {
  // Rows of a CreateBitmap picture are padded to 16 bits: 16 pixels take 2 bytes, 17 take 4.
  const int rowBytes = (icon.width + 15) / 16 * 2;
  const int halves = icon.isMonochrome ? 2 : 1;
  std::vector<std::uint8_t> bits(static_cast<std::size_t>(rowBytes) *
                                 static_cast<std::size_t>(icon.height * halves));
  const auto write = [&](const std::vector<std::uint32_t>& plane, int top) {
    for (int y = 0; y < icon.height; ++y) {
      for (int x = 0; x < icon.width; ++x) {
        const auto pixel = static_cast<std::size_t>(y) * static_cast<std::size_t>(icon.width) +
                           static_cast<std::size_t>(x);
        // Any colour but black sets the bit; the top byte does not count.
        if (plane[pixel] & 0xFFFFFF) {
          // The leftmost pixel is the highest bit: x = 10 is bit 0x20 of the row's second byte.
          bits[static_cast<std::size_t>((top + y) * rowBytes + x / 8)] |=
              static_cast<std::uint8_t>(0x80 >> (x & 7));
        }
      }
    }
  };
  write(icon.keep, 0);
  // The same double height that CreateIconIndirect expects of a mask without a colour bitmap.
  if (icon.isMonochrome) write(icon.colors, icon.height);
  return CreateBitmap(icon.width, icon.height * halves, 1, 1, bits.data());
}

}  // namespace

HICON Platform::AdoptIcon(std::unique_ptr<IconRecord> icon) {
  // Read before the move below empties `icon`.
  const HICON handle = icon.get();
  LivingIcons()[handle] = std::move(icon);
  return handle;
}

WORD Platform::IconNumber(HICON handle) {
  const IconRecord* icon = FindIcon(handle);
  return icon ? icon->number : 0;
}

std::unique_ptr<IconRecord> Platform::ScaledIcon(const IconRecord& icon, int width, int height) {
  // Copies every field, `isShared` included, so a caller that hands the result out must decide on
  // that flag anew.
  auto scaled = std::make_unique<IconRecord>(icon);
  if (width == icon.width && height == icon.height) return scaled;
  const RECT from{0, 0, icon.width, icon.height};
  const RECT to{0, 0, width, height};
  if (icon.hasAlpha) {
    // Averages need colours that count as much as they cover.
    std::vector<std::uint32_t> covering = icon.colors;
    for (std::uint32_t& pixel : covering) pixel = Premultiplied(pixel);
    scaled->colors = ScaleSmooth(PixelsOf(icon, covering), from, to, to);
    for (std::uint32_t& pixel : scaled->colors) {
      const std::uint32_t alpha = pixel >> 24;
      // Nothing can be recovered from a pixel that covers nothing, and the division below would be
      // by zero.
      if (alpha == 0) continue;
      const auto channel = [&](int shift) {
        // Undoes the weighting, rounded to nearest: a channel of 64 under alpha 128 gives (64 *
        // 255 + 64) / 128 = 128. The cap keeps a rounding excess from spilling into the next
        // channel.
        return std::min(255u, ((pixel >> shift & 255) * 255 + alpha / 2) / alpha) << shift;
      };
      pixel = alpha << 24 | channel(16) | channel(8) | channel(0);
    }
  } else {
    scaled->colors = ScaleNearest(PixelsOf(icon, icon.colors), from, to, to);
  }
  // The mask is combined bit by bit, so an averaged value would let through odd bits of the
  // picture beneath. The nearest pixel keeps it all or nothing.
  scaled->keep = ScaleNearest(PixelsOf(icon, icon.keep), from, to, to);
  // The hot spot moves in proportion: x = 10 of 32 becomes 15 of 48.
  scaled->hotSpot = {icon.hotSpot.x * width / icon.width, icon.hotSpot.y * height / icon.height};
  scaled->width = width;
  scaled->height = height;
  return scaled;
}

HICON CreateIconIndirect(const ICONINFO* info) {
  const auto mask = info ? Find<BitmapObject>(info->hbmMask) : nullptr;
  const auto color = info ? Find<BitmapObject>(info->hbmColor) : nullptr;
  // A colour bitmap that is named but not found is an error, not a black and white icon.
  if (!mask || (info->hbmColor && !color)) {
    SetLastError(ERROR_INVALID_PARAMETER);
    return nullptr;
  }
  const Pixels& maskPixels = mask->pixels;
  // Without a colour bitmap the mask holds both planes, one above the other: 32 by 64 makes a 32
  // by 32 icon.
  const int height = color ? color->pixels.height : maskPixels.height / 2;
  const int width = color ? color->pixels.width : maskPixels.width;
  // The mask may be larger than the colours, in which case its upper left part is used, but not
  // smaller, since the loop below reads width by height pixels of it.
  if (height == 0 || maskPixels.width < width || maskPixels.height < height) {
    SetLastError(ERROR_INVALID_PARAMETER);
    return nullptr;
  }
  auto icon = std::make_unique<IconRecord>(width, height);
  icon->isCursor = !info->fIcon;
  // An icon's hot spot is its centre whatever the caller gave; a cursor takes the given one.
  icon->hotSpot = info->fIcon
                      ? POINT{width / 2, height / 2}
                      : POINT{static_cast<LONG>(info->xHotspot), static_cast<LONG>(info->yHotspot)};
  icon->isMonochrome = !color;
  for (int y = 0; y < height; ++y) {
    const std::ptrdiff_t row = std::ptrdiff_t{y} * width;
    maskPixels.Load(0, y, width, icon->keep.data() + row);
    if (!color) maskPixels.Load(0, y + height, width, icon->colors.data() + row);
  }
  if (color) icon->colors = color->pixels.LoadAll();
  // Colours whose top bytes are all zero carry no alpha; taken as alpha they would make the icon
  // invisible.
  icon->hasAlpha = color && std::any_of(icon->colors.begin(), icon->colors.end(),
                                        [](std::uint32_t pixel) { return pixel >> 24 != 0; });
  return AdoptIcon(std::move(icon));
}

// The bitmaps are made anew at each call and belong to the caller, who has to delete them.
// `hbmColor` stays null for a black and white icon, whose colours are in the lower half of the
// mask.
BOOL GetIconInfo(HICON handle, ICONINFO* info) {
  const IconRecord* icon = FindIcon(handle);
  if (!icon || !info) {
    SetLastError(ERROR_INVALID_HANDLE);
    return FALSE;
  }
  *info = {!icon->isCursor, static_cast<DWORD>(icon->hotSpot.x),
           static_cast<DWORD>(icon->hotSpot.y), MaskBitmap(*icon), nullptr};
  if (!icon->isMonochrome) {
    info->hbmColor = CreateBitmap(icon->width, icon->height, 1, 32, icon->colors.data());
  }
  return TRUE;
}

BOOL DestroyIcon(HICON handle) {
  const IconRecord* icon = FindIcon(handle);
  if (!icon) return FALSE;
  // A shared icon stays for its other users, and the call still reports success.
  if (!icon->isShared) LivingIcons().erase(handle);
  return TRUE;
}

BOOL DestroyCursor(HCURSOR cursor) { return DestroyIcon(cursor); }

BOOL DrawIconEx(HDC context, int x, int y, HICON handle, int width, int height, UINT,
                HBRUSH background, UINT flags) {
  const IconRecord* icon = FindIcon(handle);
  if (!context || !icon || width < 0 || height < 0) return FALSE;
  // A size of zero means 32 with DI_DEFAULTSIZE, and otherwise the icon's own size.
  if (width == 0) width = flags & DI_DEFAULTSIZE ? 32 : icon->width;
  if (height == 0) height = flags & DI_DEFAULTSIZE ? 32 : icon->height;
  const auto scaled = ScaledIcon(*icon, width, height);
  const RECT rect{x, y, x + width, y + height};
  if (background) FillRect(context, &rect, background);

  Canvas canvas(context);
  const POINT corner = canvas.ToPixel(x, y);
  // Alpha already says how much of the ground stays, so the mask is left out when such an image is
  // drawn. With DI_MASK alone it is still used.
  const bool usesMask = flags & DI_MASK && !(scaled->hasAlpha && flags & DI_IMAGE);
  const bool usesImage = flags & DI_IMAGE;
  // Room for one row is enough, since a run never reaches beyond the rectangle.
  std::vector<std::uint32_t> over(static_cast<std::size_t>(width));
  canvas.Draw(canvas.ToPixels(rect), [&](std::uint32_t* pixels, int left, int row, int count) {
    // Clipping may start a run inside the icon. With the corner at (100, 50) and a width of 32, a
    // run at (104, 52) begins at pixel 2 * 32 + 4 = 68.
    const std::ptrdiff_t first = std::ptrdiff_t{row - corner.y} * width + (left - corner.x);
    const std::uint32_t* colors = scaled->colors.data() + first;
    const std::uint32_t* keep = scaled->keep.data() + first;
    if (scaled->hasAlpha && usesImage) {
      std::transform(colors, colors + count, over.begin(), Premultiplied);
      BlendRow(pixels, over.data(), count);
      return;
    }
    for (int i = 0; i < count; ++i) {
      // The AND has to come first. A white mask with black colours leaves the ground, a black mask
      // replaces it, and white in both inverts it.
      if (usesMask) pixels[i] &= keep[i];
      if (usesImage) pixels[i] ^= colors[i];
    }
  });
  return TRUE;
}

HANDLE CopyImage(HANDLE image, UINT type, int width, int height, UINT flags) {
  // Any type other than a bitmap is looked up as an icon or cursor.
  if (type != IMAGE_BITMAP) {
    const IconRecord* icon = FindIcon(static_cast<HICON>(image));
    if (!icon) {
      SetLastError(ERROR_INVALID_HANDLE);
      return nullptr;
    }
    auto copy =
        ScaledIcon(*icon, width > 0 ? width : icon->width, height > 0 ? height : icon->height);
    // The copy is the caller's own; with the flag taken over, DestroyIcon would not free it.
    copy->isShared = false;
    // `icon` may be gone after this, so the copy had to be finished before.
    if (flags & LR_COPYDELETEORG) DestroyIcon(static_cast<HICON>(image));
    return AdoptIcon(std::move(copy));
  }
  const auto bitmap = Find<BitmapObject>(image);
  if (!bitmap) {
    SetLastError(ERROR_INVALID_HANDLE);
    return nullptr;
  }
  const Pixels& pixels = bitmap->pixels;
  if (width <= 0) width = pixels.width;
  if (height <= 0) height = pixels.height;
  const HBITMAP copy = CopyBitmap(*bitmap, width, height);
  // The original goes once the copy exists, so a failure leaves the caller with what it had.
  if (copy && flags & LR_COPYDELETEORG) DeleteObject(image);
  return copy;
}
