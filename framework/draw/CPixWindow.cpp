#include "framework/draw/CPixWindow.h"

#include <utility>
#include <vector>

#include "framework/draw/PixelOperations.h"

namespace Vantor {

CPixWindow::CPixWindow(CPixmap& pixmap, const CRect& rect, const CPlaneRange& planes,
                       EOutside outside, bool alwaysCopy)
    : CPixWindow(pixmap, &pixmap, rect, planes, outside, alwaysCopy) {}

CPixWindow::CPixWindow(const CPixmap& pixmap, const CRect& rect, const CPlaneRange& planes,
                       EOutside outside)
    : CPixWindow(pixmap, nullptr, rect, planes, outside, false) {}

CPixWindow::CPixWindow(const CPixmap& pixmap, CPixmap* writable, const CRect& rect,
                       const CPlaneRange& planes, EOutside outside, bool alwaysCopy)
    : pixmap_(pixmap),
      writable_(writable),
      planes_(planes.ClipTo(pixmap.GetPlaneCount())),
      outside_(outside),
      alwaysCopy_(alwaysCopy),
      tiles_(pixmap, planes_),
      copy_(pixmap.GetDepth(), 0, 0, planes_.count, 4) {
  SetRect(rect);
}

CPixWindow::~CPixWindow() {
  try {
    WriteBack();
  } catch (...) {
    // Whoever let the window go without closing it is on the way out with an error of its own.
  }
}

void CPixWindow::SetRect(const CRect& rect, bool force) {
  if (rect.IsEmpty()) return Close();
  if (!force && rect == rect_) return;
  try {
    WriteBack();
    rect_ = rect;
    Show();
  } catch (...) {
    Forget();
    throw;
  }
}

void CPixWindow::Show() {
  tiles_.SetRect(rect_);
  const CRect inside = tiles_.GetClippedRect();
  usesCopy_ = alwaysCopy_ || inside != rect_ || tiles_.IsMultiTile();
  if (usesCopy_) return ShowCopy(inside);
  tiles_.SeekTile(0, 0);
  tiles_.SetAccess();
}

void CPixWindow::ShowCopy(const CRect& inside) {
  copy_.SetBounds(rect_);
  copy_.GetPixelAccess(copyAccess_);
  if (!inside.IsEmpty()) {
    CopyPixels(copy_, pixmap_, inside, inside, 0, -1, planes_.first, planes_.count);
  }
  if (inside != rect_ && outside_ != EOutside::kUndefined) FillOutside(inside);
}

void CPixWindow::FillOutside(const CRect& inside) {
  const std::vector<std::uint32_t> zeros(planes_.count);
  if (inside.IsEmpty()) {
    FillPixels(copy_, rect_, zeros.data());
  } else if (outside_ == EOutside::kZero) {
    FillMargin(copyAccess_, rect_, inside, zeros.data());
  } else {
    ExtendMargin(copyAccess_, rect_, inside);
  }
}

void CPixWindow::MarkWritten() {
  if (usesCopy_) {
    isModified_ = true;
  } else {
    tiles_.MarkTilesModified();
  }
}

void CPixWindow::WriteBack() {
  if (!std::exchange(isModified_, false) || !writable_ || !tiles_.HasTiles()) return;
  const CRect inside = tiles_.GetClippedRect();
  CopyPixels(*writable_, copy_, inside, inside, planes_.first, planes_.count);
}

void CPixWindow::Close() {
  try {
    WriteBack();
  } catch (...) {
    Forget();
    throw;
  }
  Forget();
}

void CPixWindow::Forget() {
  isModified_ = usesCopy_ = false;
  rect_ = {};
  copyAccess_.Reset();
  tiles_.Reset();
  copy_.Resize(0, 0);
}

}  // namespace Vantor
