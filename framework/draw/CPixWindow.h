// Shows any rectangle of a pixmap as one area of memory: the tile's own when the rectangle lies in
// one tile, a copy otherwise.
//
//   CPixWindow window(pixmap, rect, {}, EOutside::kZero);
//   Write(window.GetAccess());
//   window.MarkWritten();
//   window.Close();
#pragma once

#include "framework/draw/CMemoryPixmap.h"
#include "framework/draw/CPixTileIterator.h"

namespace Vantor {

// What a window shows beside its pixmap: anything, zeros, or the nearest pixel.
enum class EOutside { kUndefined, kZero, kNearest };

class CPixWindow {
 public:
  // With `alwaysCopy` the pixmap never changes before the copy is written back.
  CPixWindow(CPixmap& pixmap, const CRect& rect, const CPlaneRange& planes, EOutside outside,
             bool alwaysCopy = false);
  CPixWindow(const CPixmap& pixmap, const CRect& rect, const CPlaneRange& planes,
             EOutside outside);  // for reading only
  CPixWindow(const CPixWindow&) = delete;
  CPixWindow& operator=(const CPixWindow&) = delete;
  ~CPixWindow();  // tries to write back; a caller that must know of failure closes the window first

  // Moves the window, after writing back. The same rectangle again changes nothing unless forced.
  void SetRect(const CRect& rect, bool force = false);

  const CPixelAccess& GetAccess() const { return usesCopy_ ? copyAccess_ : tiles_.GetAccess(); }
  void MarkWritten();

  void Close();  // writes back and lets go of the pixmap

 private:
  CPixWindow(const CPixmap& pixmap, CPixmap* writable, const CRect& rect, const CPlaneRange& planes,
             EOutside outside, bool alwaysCopy);

  void Show();
  void ShowCopy(const CRect& inside);
  void FillOutside(const CRect& inside);
  void WriteBack();
  void Forget();

  const CPixmap& pixmap_;
  CPixmap* writable_;  // the same one; null for reading only
  CPlaneRange planes_;
  EOutside outside_;
  bool alwaysCopy_;
  CPixTileIterator tiles_;
  CMemoryPixmap copy_;
  CPixelAccess copyAccess_;
  CRect rect_;
  bool usesCopy_ = false;
  bool isModified_ = false;  // the copy differs from the pixmap
};

}  // namespace Vantor
