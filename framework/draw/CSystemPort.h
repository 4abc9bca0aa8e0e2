// The drawing interface of everything the framework shows: lines, shapes, text and pictures on a
// device context that the subclass supplies.
//
// Drawing takes local coordinates: local point p lies at device pixel p - origin. The port's owner
// sets origin and clip before each drawing; both stay in the context until they are set again.
//
// The port has a current brush, pen, background brush and font. An operation that is given one
// makes it the current one: after FillRect(a, red) a plain FillRect(b) is red too, and after
// InvertRect it inverts.
#pragma once

#include <cstdint>

#include "framework/draw/CBrush.h"
#include "framework/draw/CFont.h"
#include "framework/draw/CGraphicsPort.h"
#include "framework/draw/CPen.h"
#include "framework/draw/CRegion.h"
#include "framework/draw/TextStyle.h"
#include "framework/foundation/CString.h"
#include "framework/foundation/Geometry.h"
#include "platform/Types.h"

namespace Vantor {

class CBitmap;
class CGraphic;
class CPicture;
class CPixmap;

// What a device context has selected, for those who change it behind the port's back.
struct CDrawState {
  HGDIOBJ brush = nullptr;
  HGDIOBJ pen = nullptr;
  HGDIOBJ font = nullptr;
  COLORREF textColor = 0;
  COLORREF backgroundColor = 0;
  CPoint brushOrigin;
  int rop2 = 0;
  int backgroundMode = 0;
};

// An icon of the system; whoever fills it in owns the handle.
struct CSystemIcon {
  HICON handle = nullptr;
  std::int32_t width = 0;
  std::int32_t height = 0;
};

class CSystemPort : public CGraphicsPort {
 public:
  CSystemPort();

  // ---- The device ----

  virtual HDC GetDC() const = 0;
  virtual CRect GetPortRect() const = 0;  // in device coordinates
  CRect GetBounds() const;                // the same in local coordinates

  std::int32_t GetDepth() const { return 32; }
  bool IsColor() const { return GetDepth() > 1; }
  bool IsIndexed() const { return GetDepth() < 9; }

  // ---- Origin, clip and state ----

  CPoint GetOrigin() const;
  virtual void SetOrigin(const CPoint& origin);  // patterns begin at local (0, 0) again
  void AddToOrigin(const CPoint& d) { SetOrigin(GetOrigin() + d); }
  void SubtractFromOrigin(const CPoint& d) { SetOrigin(GetOrigin() - d); }
  void ResetOrigin() { SetOrigin({0, 0}); }

  CRegion GetClip() const;  // in local coordinates; the bounds when nothing is clipped
  void SetClip(const CRegion& clip);
  void ResetClip() { SetClip(GetBounds()); }

  void GetOriginAndClip(CPoint& origin, CRegion& clip) const;
  virtual void SetOriginAndClip(const CPoint& origin, const CRegion& clip);
  void ResetOriginAndClip();

  // The neutral state: no origin, the whole bounds, nothing selected.
  HDC Reset();

  void SaveDrawState(CDrawState& state) const;
  void RestoreDrawState(const CDrawState& state);
  HDC ResetDrawState();  // the port's current resources stay

  // ---- Current resources ----

  HDC SetBrush(const CBrush& brush);
  HDC SetPen(const CPen& pen);
  HDC SetBrushAndPen(const CBrush& brush, const CPen& pen);
  HDC SetBackground(const CBrush& brush);
  HDC SetFont(const CFont& font);
  const CBrush& GetBrush() const { return brush_; }
  const CPen& GetPen() const { return pen_; }
  const CBrush& GetBackground() const { return background_; }
  const CFont& GetFont() const { return font_; }

  void SetPatternOrigin(std::int32_t x, std::int32_t y);  // where 8 x 8 patterns begin
  void ResetPatternOrigin() { SetPatternOrigin(0, 0); }

  // ---- Lines ----
  // Both ends are drawn by thin pens. A line to where it starts is a dot as large as the pen.

  void StrokeLine(std::int32_t x1, std::int32_t y1, std::int32_t x2, std::int32_t y2,
                  const CPen& pen);
  void MoveTo(const CPoint& p) { location_ = p; }
  void MoveTo(std::int32_t x, std::int32_t y) { MoveTo({x, y}); }
  void LineTo(const CPoint& p) { DrawLine(location_, p, pen_); }
  void LineTo(std::int32_t x, std::int32_t y) { LineTo({x, y}); }
  void Line(const CPoint& d) { LineTo(location_ + d); }
  void Line(std::int32_t dx, std::int32_t dy) { Line({dx, dy}); }
  void DrawLine(const CPoint& from, const CPoint& to, const CPen& pen);
  void DrawLine(const CPoint& from, const CPoint& to) { DrawLine(from, to, pen_); }
  void DrawLine(std::int32_t x1, std::int32_t y1, std::int32_t x2, std::int32_t y2,
                const CPen& pen) {
    DrawLine({x1, y1}, {x2, y2}, pen);
  }
  void DrawLine(std::int32_t x1, std::int32_t y1, std::int32_t x2, std::int32_t y2) {
    DrawLine({x1, y1}, {x2, y2}, pen_);
  }

  // ---- Shapes ----
  // Each family has one primitive, which fills or erases and outlines as the resources given to it
  // say (null: not), and the same forms: Fill, Frame, Paint (both), Erase (with the background
  // brush) and Invert.

  void DrawRect(const CRect& rect, const CBrush* fill, const CPen* frame, const CBrush* erase);
  void FillRect(const CRect& rect, const CBrush& b) { DrawRect(rect, &b, nullptr, nullptr); }
  void FillRect(const CRect& rect) { FillRect(rect, brush_); }
  void FrameRect(const CRect& rect, const CPen& p) { DrawRect(rect, nullptr, &p, nullptr); }
  void FrameRect(const CRect& rect) { FrameRect(rect, pen_); }
  void PaintRect(const CRect& rect, const CBrush& b, const CPen& p) {
    DrawRect(rect, &b, &p, nullptr);
  }
  void PaintRect(const CRect& rect) { PaintRect(rect, brush_, pen_); }
  void EraseRect(const CRect& rect, const CBrush& b) { DrawRect(rect, nullptr, nullptr, &b); }
  void EraseRect(const CRect& rect) { EraseRect(rect, background_); }
  void InvertRect(const CRect& rect) { FillRect(rect, InvertBrush()); }

  void DrawOval(const CRect& rect, const CBrush* fill, const CPen* frame, const CBrush* erase);
  void FillOval(const CRect& rect, const CBrush& b) { DrawOval(rect, &b, nullptr, nullptr); }
  void FillOval(const CRect& rect) { FillOval(rect, brush_); }
  void FrameOval(const CRect& rect, const CPen& p) { DrawOval(rect, nullptr, &p, nullptr); }
  void FrameOval(const CRect& rect) { FrameOval(rect, pen_); }
  void PaintOval(const CRect& rect, const CBrush& b, const CPen& p) {
    DrawOval(rect, &b, &p, nullptr);
  }
  void PaintOval(const CRect& rect) { PaintOval(rect, brush_, pen_); }
  void EraseOval(const CRect& rect, const CBrush& b) { DrawOval(rect, nullptr, nullptr, &b); }
  void EraseOval(const CRect& rect) { EraseOval(rect, background_); }
  void InvertOval(const CRect& rect) { FillOval(rect, InvertBrush()); }

  // Corners are quarters of an oval of the given size; a negative height means the width.
  void DrawRoundRect(const CRect& rect, std::int32_t width, std::int32_t height, const CBrush* fill,
                     const CPen* frame, const CBrush* erase);
  void FillRoundRect(const CRect& rect, std::int32_t w, std::int32_t h, const CBrush& b) {
    DrawRoundRect(rect, w, h, &b, nullptr, nullptr);
  }
  void FillRoundRect(const CRect& rect, std::int32_t w, std::int32_t h) {
    FillRoundRect(rect, w, h, brush_);
  }
  void FrameRoundRect(const CRect& rect, std::int32_t w, std::int32_t h, const CPen& p) {
    DrawRoundRect(rect, w, h, nullptr, &p, nullptr);
  }
  void FrameRoundRect(const CRect& rect, std::int32_t w, std::int32_t h) {
    FrameRoundRect(rect, w, h, pen_);
  }
  void PaintRoundRect(const CRect& rect, std::int32_t w, std::int32_t h, const CBrush& b,
                      const CPen& p) {
    DrawRoundRect(rect, w, h, &b, &p, nullptr);
  }
  void PaintRoundRect(const CRect& rect, std::int32_t w, std::int32_t h) {
    PaintRoundRect(rect, w, h, brush_, pen_);
  }
  void EraseRoundRect(const CRect& rect, std::int32_t w, std::int32_t h, const CBrush& b) {
    DrawRoundRect(rect, w, h, nullptr, nullptr, &b);
  }
  void EraseRoundRect(const CRect& rect, std::int32_t w, std::int32_t h) {
    EraseRoundRect(rect, w, h, background_);
  }
  void InvertRoundRect(const CRect& rect, std::int32_t w, std::int32_t h) {
    FillRoundRect(rect, w, h, InvertBrush());
  }

  void DrawRegion(const CRegion& region, const CBrush* fill, const CPen* frame,
                  const CBrush* erase);
  void FillRegion(const CRegion& region, const CBrush& b) {
    DrawRegion(region, &b, nullptr, nullptr);
  }
  void FillRegion(const CRegion& region) { FillRegion(region, brush_); }
  void FrameRegion(const CRegion& region, const CPen& p) {
    DrawRegion(region, nullptr, &p, nullptr);
  }
  void FrameRegion(const CRegion& region) { FrameRegion(region, pen_); }
  void PaintRegion(const CRegion& region, const CBrush& b, const CPen& p) {
    DrawRegion(region, &b, &p, nullptr);
  }
  void PaintRegion(const CRegion& region) { PaintRegion(region, brush_, pen_); }
  void EraseRegion(const CRegion& region, const CBrush& b) {
    DrawRegion(region, nullptr, nullptr, &b);
  }
  void EraseRegion(const CRegion& region) { EraseRegion(region, background_); }
  void InvertRegion(const CRegion& region) { FillRegion(region, InvertBrush()); }

  // ---- Borders ----
  // `insets` holds the widths of the four sides. A null brush leaves its piece out.

  void FillBorder(const CRect& rect, const CRect& insets, const CBrush* left, const CBrush* topLeft,
                  const CBrush* top, const CBrush* topRight, const CBrush* right,
                  const CBrush* bottomRight, const CBrush* bottom, const CBrush* bottomLeft);
  // Full-length strips; the corners belong to those drawn last.
  void FillEdges(const CRect& rect, const CRect& insets, const CBrush* left, const CBrush* top,
                 const CBrush* right, const CBrush* bottom, bool topLeftLast);
  void FillFrame(const CRect& rect, const CRect& insets, const CBrush& brush);

  // ---- Text ----
  // One line each, but for DrawTextBox. Without a font: the current one. See TextStyle.h for codes.

  CFontInfo GetFontInfo(const CFont& font);
  CFontInfo GetFontInfo() { return GetFontInfo(font_); }
  std::int32_t GetTextWidth(const CString& text, const CFont& font, TextStyle style = 0);
  std::int32_t GetTextWidth(const CString& text, TextStyle style = 0) {
    return GetTextWidth(text, font_, style);
  }
  CPoint GetTextSize(const CString& text, const CFont& font, std::int32_t wrapWidth,
                     TextStyle style = 0);

  // Shortens a text with an ellipsis until it fits; nothing is left when not one character does.
  void TrimText(CString& text, const CFont& font, std::int32_t width, std::int32_t trim,
                TextStyle style = 0);
  void TrimText(CString& text, std::int32_t width, std::int32_t trim, TextStyle style = 0) {
    TrimText(text, font_, width, trim, style);
  }

  void DrawString(const CString& text, const CPoint& point, const CFont& font, std::int32_t align,
                  std::int32_t anchor, TextStyle style = 0);
  void DrawString(const CString& text, const CPoint& point, std::int32_t align, std::int32_t anchor,
                  TextStyle style = 0) {
    DrawString(text, point, font_, align, anchor, style);
  }
  void DrawTextInRect(const CString& text, const CRect& rect, const CFont& font,
                      std::int32_t horizontal, std::int32_t vertical, TextStyle style = 0);
  void DrawTextInRect(const CString& text, const CRect& rect, std::int32_t horizontal,
                      std::int32_t vertical, TextStyle style = 0) {
    DrawTextInRect(text, rect, font_, horizontal, vertical, style);
  }

  // Wrapped at words, from the top of the rectangle.
  void DrawTextBox(const CString& text, const CRect& rect, const CFont& font,
                   const CBrush& background, std::int32_t align, TextStyle style = 0);
  void DrawTextBox(const CString& text, const CRect& rect, const CFont& font, std::int32_t align,
                   TextStyle style = 0) {
    DrawTextBox(text, rect, font, background_, align, style);
  }
  void DrawTextBox(const CString& text, const CRect& rect, std::int32_t align,
                   TextStyle style = 0) {
    DrawTextBox(text, rect, font_, background_, align, style);
  }

  // ---- Pictures ----
  // Stretched into a rectangle, or in their own size so that the point at the given fractions of
  // them lies on `p`: (0, 0) their top left, (0.5, 0.5) their middle. Empty ones draw nothing.

  void DrawIcon(const CSystemIcon& icon, const CRect& rect);
  void DrawIcon(const CSystemIcon& icon, const CPoint& p, double fractionX, double fractionY,
                Rounding round);
  void DrawPicture(const CPicture& picture, const CRect& rect);
  void DrawPicture(const CPicture& picture, const CPoint& p, double fractionX, double fractionY,
                   Rounding round);
  void DrawBitmap(const CBitmap& bitmap, const CRect& rect);
  void DrawBitmap(const CBitmap& bitmap, const CPoint& p, double fractionX, double fractionY,
                  Rounding round);

  // Paints a brush through the picture: its alpha, or the grey of one without, says how strongly.
  void DrawPictureMask(const CPicture& picture, const CRect& rect, const CBrush& brush,
                       bool invert);
  void DrawPictureMask(const CPicture& picture, const CPoint& p, const CBrush& brush, bool invert,
                       double fractionX, double fractionY, Rounding round);

  // Pixmaps in one block with 8-bit planes: grey, grey and alpha, colour, colour and alpha. What
  // the source rectangle has outside the pixmap is left out of the destination too.
  void DrawPixmap(const CPixmap& pixmap, const CRect& source, const CRect& destination);
  void DrawPixmapMask(const CPixmap& pixmap, const CRect& source, const CRect& destination,
                      const CBrush& brush, bool invert);

  void DrawGraphic(const CGraphic& graphic);

  // ---- Moving pixels ----

  // Moves the rectangle's pixels inside it. `update` becomes what has to be drawn now.
  void ScrollRect(const CRect& rect, std::int32_t dx, std::int32_t dy, CRegion& update);
  void CopyBits(const CSystemPort& source, const CRect& sourceRect, const CRect& destinationRect);
  // By way of a picture off the screen.
  void CopyBitsBuffered(const CSystemPort& source, const CRect& sourceRect,
                        const CRect& destinationRect);

  void DeviceToLocal(CRegion& region) const;
  void LocalToDevice(CRegion& region) const;

 private:
  static const CBrush& InvertBrush();

  HDC SelectForShape(const CBrush* fill, const CPen* frame, const CBrush* erase);
  void SelectTextColor(HDC context, TextStyle style) const;
  std::int32_t MeasureWidth(HDC context, const CString& text, TextStyle style) const;
  CString TrimTo(const CString& text, std::int32_t limit, std::int32_t trim, TextStyle style) const;

  CPoint location_;  // of the pen
  CBrush brush_;
  CPen pen_;
  CBrush background_;
  CFont font_;
};

}  // namespace Vantor
