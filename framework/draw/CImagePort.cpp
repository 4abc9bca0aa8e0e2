/*
 * Joins a memory device context to the bitmap of a display pixmap, so that drawing on the port
 * changes the pixmap's pixels. The port doesn't own the pixmap; CImage adds one that it does own.
 * Origin and clip follow the pixmap's bounds whenever it is attached or changed, and an origin set
 * on the port is passed on to the pixmap.
 */
#include "framework/draw/CImagePort.h"

#include <vector>

#include "framework/draw/CDisplayPixmap.h"
#include "framework/foundation/CException.h"
#include "framework/foundation/ScopeExit.h"
#include "platform/Drawing.h"

namespace Vantor {

void CImagePort::ContextDeleter::operator()(HDC context) const { DeleteDC(context); }

CImagePort::CImagePort(EPalette palette, std::uint32_t pixmapDepth)
    : pixmapDepth_(pixmapDepth), context_(CreateCompatibleDC(nullptr)) {
  CSystemError::ThrowIfNoMemory(context_.get());
  // Kept so that a pixmap's bitmap can be taken out of the context again by selecting this one.
  initialBitmap_ = GetCurrentObject(GetDC(), OBJ_BITMAP);
  if (palette == EPalette::kBlack || palette == EPalette::kGray) SelectPalette(palette);
  SetPixmap(nullptr);
}

CImagePort::~CImagePort() = default;

void CImagePort::SelectPalette(EPalette palette) {
  const std::uint32_t count = 1u << pixmapDepth_;
  std::vector<std::uint8_t> bytes(sizeof(LOGPALETTE) + count * sizeof(PALETTEENTRY));
  auto* colors = reinterpret_cast<LOGPALETTE*>(bytes.data());
  colors->palVersion = 0x300;
  colors->palNumEntries = static_cast<WORD>(count);
  if (palette == EPalette::kGray) {
    const std::uint32_t last = count - 1;
    PALETTEENTRY* entries = colors->palPalEntry;
    for (std::uint32_t i = 0; i < count; ++i) {
      // White down to black, rounded: at depth 4 the last index is 15, and entry 1 is 255 - (255 +
      // 7) / 15 = 238. For kBlack the entries stay zero.
      const auto gray = static_cast<BYTE>(255 - (i * 255 + last / 2) / last);
      entries[i] = {gray, gray, gray, 0};
    }
  }
  palette_.reset(CreatePalette(colors));
  CSystemError::ThrowIfNull(palette_.get());
  ::SelectPalette(GetDC(), palette_.get(), FALSE);
  RealizePalette(GetDC());
}

void CImagePort::SetPixmap(CDisplayPixmap* pixmap) {
  pixmap_ = pixmap;
  if (pixmap) {
    SelectObject(GetDC(), pixmap->GetBitmap());
    MatchPixmap();
  } else {
    SelectObject(GetDC(), initialBitmap_);
    CSystemPort::SetOriginAndClip({0, 0}, CRegion());
  }
}

void CImagePort::ChangePixmap(const CRect& bounds) {
  if (!pixmap_) return;
  // GDI can't delete a bitmap while it is selected in a context, so it comes out before the pixmap
  // changes.
  SelectObject(GetDC(), initialBitmap_);
  // A pixmap that can't be resized keeps its pixels, and its place here.
  {
    // Runs even if SetBounds throws, and asks for the bitmap only then, so a new one is picked up.
    const ScopeExit reattach([this] { SelectObject(GetDC(), pixmap_->GetBitmap()); });
    pixmap_->SetBounds(bounds);
  }
  MatchPixmap();
}

void CImagePort::MatchPixmap() {
  const CRect bounds = pixmap_->GetBounds();
  // The base's version is named because the override would set the pixmap's origin, which is where
  // these bounds came from.
  CSystemPort::SetOriginAndClip(bounds.GetTopLeft(), bounds);
}

CRect CImagePort::GetPortRect() const {
  // Starts at zero wherever the pixmap lies: bounds from (100, 50) to (120, 60) give {0, 0, 20,
  // 10}.
  return pixmap_ ? CRect{0, 0, pixmap_->GetWidth(), pixmap_->GetHeight()} : CRect{};
}

void CImagePort::SetOrigin(const CPoint& origin) {
  CSystemPort::SetOrigin(origin);
  if (pixmap_) pixmap_->SetOrigin(origin);
}

void CImagePort::SetOriginAndClip(const CPoint& origin, const CRegion& clip) {
  CSystemPort::SetOriginAndClip(origin, clip);
  if (pixmap_) pixmap_->SetOrigin(origin);
}

CImage::CImage(EPalette palette, std::uint32_t depth, std::int32_t width, std::int32_t height)
    : CImagePort(palette, depth),
      ownPixmap_(std::make_unique<CDisplayPixmap>(*this, width, height)) {}

// The pixmap detaches itself.
CImage::~CImage() = default;

}  // namespace Vantor
