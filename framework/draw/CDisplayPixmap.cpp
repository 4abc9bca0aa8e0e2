/*
 * Keeps a bitmap section in step with the port a pixmap is attached to. Attaching, resizing and
 * detaching all replace the section, and the new one is made before the old is given up, so a
 * failure leaves the earlier state whole. The port is told to let go before its bitmap is deleted.
 */
#include "framework/draw/CDisplayPixmap.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "framework/draw/CImagePort.h"
#include "framework/foundation/CException.h"

namespace Vantor {
namespace {

// Rows of a bitmap section are padded to whole groups of 4 bytes: five pixels of 24 bits take 15
// bytes and occupy 16.
constexpr std::int32_t kSectionAlignment = 4;
constexpr LONG kPixelsPerMeter = 2835;  // 72 dpi

// Colours that are the numbers of entries in the port's palette.
struct IndexedHeader {
  // Laid out like a BITMAPINFO, with 16-bit palette numbers where the colours would follow; the
  // header must stay first.
  BITMAPINFOHEADER header{};
  WORD indexes[256];
};

}  // namespace

CDisplayPixmap::CDisplayPixmap(std::int32_t bitsPerPixel, std::int32_t width, std::int32_t height)
    : CBasicPixmap(bitsPerPixel, width, height, 1, kSectionAlignment) {}

CDisplayPixmap::CDisplayPixmap(CImagePort& port, std::int32_t width, std::int32_t height)
    : CDisplayPixmap(static_cast<std::int32_t>(port.GetPixmapDepth()), width, height) {
  // The base constructor cannot make the section, as no port is known yet, so attaching does it
  // here.
  SetPort(&port);
}

CDisplayPixmap::~CDisplayPixmap() { Detach(); }

void CDisplayPixmap::SetPort(CImagePort* port) {
  if (port == port_) return;
  // May throw, and so comes before anything is changed. The size is that of the layout kept while
  // unattached.
  const Section section = port ? MakeSection(*port, GetLayout()) : Section{};
  Detach();
  section_ = section;
  port_ = port;
  // Last, so that the port already finds the new bitmap when it asks for it.
  if (port_) port_->SetPixmap(this);
}

void CDisplayPixmap::Detach() {
  // The member is cleared before the port is called, and the port lets go before the deletion,
  // because a bitmap still selected into a context cannot be deleted.
  if (port_) std::exchange(port_, nullptr)->SetPixmap(nullptr);
  DeleteSection();
}

void CDisplayPixmap::DeleteSection() {
  // The pixels belong to the bitmap and vanish with it, so the address is cleared too.
  if (section_.bitmap) DeleteObject(section_.bitmap);
  section_ = {};
}

void CDisplayPixmap::MakeStorage(const Layout& layout) {
  // Without a port a new size needs no pixels; SetPort makes them later.
  if (!port_) return;
  const Section section = MakeSection(*port_, layout);
  DeleteSection();
  section_ = section;
}

CDisplayPixmap::Section CDisplayPixmap::MakeSection(const CImagePort& port,
                                                    const Layout& layout) const {
  IndexedHeader info;
  info.header.biSize = sizeof info.header;
  // The system makes no section without area, so an empty pixmap still gets one pixel each way.
  info.header.biWidth = std::max(layout.width, 1);
  info.header.biHeight = -std::max(layout.height, 1);  // the top row first
  info.header.biPlanes = 1;
  info.header.biBitCount = static_cast<WORD>(GetDepth());
  info.header.biCompression = BI_RGB;
  info.header.biXPelsPerMeter = info.header.biYPelsPerMeter = kPixelsPerMeter;
  // Entry n names palette entry n, so pixel values are used directly as palette numbers. This is
  // read only with DIB_PAL_COLORS, for ports of up to 8 bits.
  std::iota(std::begin(info.indexes), std::end(info.indexes), WORD{0});

  void* bits = nullptr;
  const UINT usage = port.GetPixmapDepth() <= 8 ? DIB_PAL_COLORS : DIB_RGB_COLORS;
  HBITMAP bitmap = CreateDIBSection(port.GetDC(), reinterpret_cast<const BITMAPINFO*>(&info), usage,
                                    &bits, nullptr, 0);
  CSystemError::ThrowIfNull(bitmap);
  return {bitmap, static_cast<std::uint8_t*>(bits)};
}

}  // namespace Vantor
