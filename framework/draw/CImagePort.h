// A port whose drawing lands in the pixels of a display pixmap.
//
// Its local coordinates are the pixmap's own: one whose bounds start at (100, 50) is drawn on from
// (100, 50) on. Without a pixmap nothing is drawn.
#pragma once

#include <cstdint>
#include <memory>

#include "framework/draw/CSystemPort.h"
#include "framework/draw/DrawPaint.h"

namespace Vantor {

class CDisplayPixmap;

// The colour table of pixmaps with few colours.
enum class EPalette : std::uint32_t {
  kNone = 0,
  kBlack = 1,
  kGray = 2  // from white to black
};

class CImagePort : public CSystemPort {
 public:
  CImagePort(EPalette palette, std::uint32_t pixmapDepth);
  CImagePort(const CImagePort&) = delete;
  CImagePort& operator=(const CImagePort&) = delete;
  ~CImagePort() override;

  // Bits per pixel of the pixmaps that belong here. (GetDepth speaks of what can be drawn.)
  std::uint32_t GetPixmapDepth() const { return pixmapDepth_; }

  // Attaches a pixmap whose section exists, or none. Pixmaps call it themselves, see
  // CDisplayPixmap::SetPort.
  void SetPixmap(CDisplayPixmap* pixmap);
  CDisplayPixmap* GetPixmap() const { return pixmap_; }

  // Moves and resizes the attached pixmap; its pixels are undefined afterwards.
  void ChangePixmap(const CRect& bounds);

  HDC GetDC() const override { return context_.get(); }
  CRect GetPortRect() const override;
  void SetOrigin(const CPoint& origin) override;  // the pixmap's too
  void SetOriginAndClip(const CPoint& origin, const CRegion& clip) override;

 private:
  struct ContextDeleter {
    void operator()(HDC context) const;
  };

  void SelectPalette(EPalette palette);
  void MatchPixmap();

  CDisplayPixmap* pixmap_ = nullptr;
  std::uint32_t pixmapDepth_;
  OwnedObject<HPALETTE> palette_;  // goes after the context that has it selected
  std::unique_ptr<std::remove_pointer_t<HDC>, ContextDeleter> context_;
  HGDIOBJ initialBitmap_;
};

// An image port with a pixmap of its own: an off-screen picture.
class CImage : public CImagePort {
 public:
  CImage(EPalette palette, std::uint32_t depth, std::int32_t width, std::int32_t height);
  ~CImage() override;

 private:
  std::unique_ptr<CDisplayPixmap> ownPixmap_;
};

}  // namespace Vantor
