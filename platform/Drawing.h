// Drawing: device contexts, the objects that they select, shapes, images, text, icons and cursors.
//
// Coordinates are pixels. A context's window origin maps logical to device coordinates; clip
// regions are in device coordinates. The top byte of a colour says nothing here and is ignored.
// Objects may be deleted while a context still has them selected: they live on until it lets go.
#pragma once

#include "platform/Region.h"
#include "platform/Types.h"

// ---- Device contexts ----

// A context that draws into the bitmap selected into it; at first a single black pixel.
HDC CreateCompatibleDC(HDC context);
// A context that only answers questions about a device.
HDC CreateICW(LPCWSTR driver, LPCWSTR device, LPCWSTR output, const void* mode);
BOOL DeleteDC(HDC context);

inline constexpr int BITSPIXEL = 12;
inline constexpr int PLANES = 14;
inline constexpr int LOGPIXELSX = 88;
inline constexpr int LOGPIXELSY = 90;
int GetDeviceCaps(HDC context, int index);

int SaveDC(HDC context);
BOOL RestoreDC(HDC context, int saved);  // -1 for the state saved last

// Selects a pen, brush, font or bitmap and returns the one that it replaces. A region is copied
// into the clip, and the answer is the kind of region.
HGDIOBJ SelectObject(HDC context, HGDIOBJ object);
inline constexpr UINT OBJ_PEN = 1;
inline constexpr UINT OBJ_BRUSH = 2;
inline constexpr UINT OBJ_PAL = 5;
inline constexpr UINT OBJ_FONT = 6;
inline constexpr UINT OBJ_BITMAP = 7;
HGDIOBJ GetCurrentObject(HDC context, UINT kind);
BOOL DeleteObject(HGDIOBJ object);

inline constexpr int WHITE_BRUSH = 0;
inline constexpr int LTGRAY_BRUSH = 1;
inline constexpr int GRAY_BRUSH = 2;
inline constexpr int DKGRAY_BRUSH = 3;
inline constexpr int BLACK_BRUSH = 4;
inline constexpr int NULL_BRUSH = 5;
inline constexpr int HOLLOW_BRUSH = NULL_BRUSH;
inline constexpr int WHITE_PEN = 6;
inline constexpr int BLACK_PEN = 7;
inline constexpr int NULL_PEN = 8;
inline constexpr int SYSTEM_FONT = 13;
inline constexpr int DEFAULT_PALETTE = 15;
inline constexpr int DEFAULT_GUI_FONT = 17;
HGDIOBJ GetStockObject(int index);

BOOL GetWindowOrgEx(HDC context, POINT* origin);
BOOL SetWindowOrgEx(HDC context, int x, int y, POINT* previous);
BOOL GetViewportExtEx(HDC context, SIZE* extent);  // as far as it can draw from its corner
BOOL GetBrushOrgEx(HDC context, POINT* origin);
BOOL SetBrushOrgEx(HDC context, int x, int y, POINT* previous);

inline constexpr int R2_BLACK = 1;
inline constexpr int R2_NOTMERGEPEN = 2;
inline constexpr int R2_MASKNOTPEN = 3;
inline constexpr int R2_NOTCOPYPEN = 4;
inline constexpr int R2_MASKPENNOT = 5;
inline constexpr int R2_NOT = 6;
inline constexpr int R2_XORPEN = 7;
inline constexpr int R2_NOTMASKPEN = 8;
inline constexpr int R2_MASKPEN = 9;
inline constexpr int R2_NOTXORPEN = 10;
inline constexpr int R2_NOP = 11;
inline constexpr int R2_MERGENOTPEN = 12;
inline constexpr int R2_COPYPEN = 13;
inline constexpr int R2_MERGEPENNOT = 14;
inline constexpr int R2_MERGEPEN = 15;
inline constexpr int R2_WHITE = 16;
int GetROP2(HDC context);
int SetROP2(HDC context, int mode);

inline constexpr int TRANSPARENT = 1;
inline constexpr int OPAQUE = 2;
int GetBkMode(HDC context);
int SetBkMode(HDC context, int mode);

inline constexpr COLORREF CLR_INVALID = 0xFFFFFFFF;
COLORREF GetBkColor(HDC context);
COLORREF SetBkColor(HDC context, COLORREF color);
COLORREF GetTextColor(HDC context);
COLORREF SetTextColor(HDC context, COLORREF color);

// ---- Regions ----

inline constexpr int ERROR = 0;
inline constexpr int NULLREGION = 1;
inline constexpr int SIMPLEREGION = 2;
inline constexpr int COMPLEXREGION = 3;

inline constexpr int RGN_AND = 1;
inline constexpr int RGN_OR = 2;
inline constexpr int RGN_XOR = 3;
inline constexpr int RGN_DIFF = 4;
inline constexpr int RGN_COPY = 5;

inline constexpr int ALTERNATE = 1;
inline constexpr int WINDING = 2;

HRGN CreateRectRgn(int left, int top, int right, int bottom);
// Left and top edges belong to the polygon, right and bottom edges do not.
HRGN CreatePolygonRgn(const POINT* points, int count, int mode);
BOOL SetRectRgn(HRGN region, int left, int top, int right, int bottom);
int CombineRgn(HRGN result, HRGN a, HRGN b, int mode);  // the result may be a or b
int OffsetRgn(HRGN region, int dx, int dy);
int GetRgnBox(HRGN region, RECT* box);
BOOL PtInRegion(HRGN region, int x, int y);

int SelectClipRgn(HDC context, HRGN region);  // null: no clip
int GetClipRgn(HDC context, HRGN region);     // 1, 0 when there is no clip, -1 for an error
int IntersectClipRect(HDC context, int left, int top, int right, int bottom);  // logical
int GetClipBox(HDC context, RECT* box);  // logical; of what can be drawn on

// ---- Pens, brushes, palettes ----

inline constexpr DWORD PS_SOLID = 0;
inline constexpr DWORD PS_NULL = 5;
inline constexpr DWORD PS_INSIDEFRAME = 6;
inline constexpr DWORD PS_ENDCAP_SQUARE = 0x100;
inline constexpr DWORD PS_JOIN_MITER = 0x2000;
inline constexpr DWORD PS_GEOMETRIC = 0x10000;

inline constexpr UINT BS_SOLID = 0;
inline constexpr UINT BS_NULL = 1;
inline constexpr UINT BS_PATTERN = 3;

struct LOGBRUSH {
  UINT lbStyle;
  COLORREF lbColor;
  ULONG_PTR lbHatch;  // BS_PATTERN: the bitmap; it is copied
};

struct LOGPEN {
  UINT lopnStyle;
  POINT lopnWidth;
  COLORREF lopnColor;
};

HPEN CreatePen(int style, int width, COLORREF color);
// Geometric pens: square ends, mitred corners, frames drawn inside their rectangle.
HPEN ExtCreatePen(DWORD style, DWORD width, const LOGBRUSH* brush, DWORD count,
                  const DWORD* lengths);

HBRUSH CreateSolidBrush(COLORREF color);
HBRUSH CreatePatternBrush(HBITMAP bitmap);
// A monochrome pattern shows clear bits in the context's text colour, set ones in its background
// colour, both as they are when it draws.
HBRUSH CreateBrushIndirect(const LOGBRUSH* brush);

struct PALETTEENTRY {
  BYTE peRed;
  BYTE peGreen;
  BYTE peBlue;
  BYTE peFlags;
};

struct LOGPALETTE {
  WORD palVersion;  // 0x300
  WORD palNumEntries;
  PALETTEENTRY palPalEntry[1];
};

HPALETTE CreatePalette(const LOGPALETTE* palette);
HPALETTE SelectPalette(HDC context, HPALETTE palette, BOOL background);
UINT RealizePalette(HDC context);

// ---- Shapes ----

int FillRect(HDC context, const RECT* rect, HBRUSH brush);  // whatever the mix mode
int FrameRect(HDC context, const RECT* rect, HBRUSH brush);
BOOL Rectangle(HDC context, int left, int top, int right, int bottom);
BOOL Ellipse(HDC context, int left, int top, int right, int bottom);
BOOL RoundRect(HDC context, int left, int top, int right, int bottom, int width, int height);
BOOL PaintRgn(HDC context, HRGN region);
BOOL FrameRgn(HDC context, HRGN region, HBRUSH brush, int width, int height);

BOOL MoveToEx(HDC context, int x, int y, POINT* previous);
BOOL LineTo(HDC context, int x, int y);  // thin pens leave out the last pixel
BOOL BeginPath(HDC context);
BOOL EndPath(HDC context);
BOOL StrokePath(HDC context);

COLORREF GetPixel(HDC context, int x, int y);

// ---- Bitmaps and images ----

struct BITMAP {
  LONG bmType;
  LONG bmWidth;
  LONG bmHeight;
  LONG bmWidthBytes;
  WORD bmPlanes;
  WORD bmBitsPixel;
  void* bmBits;  // only a DIB section's
};

struct BITMAPINFOHEADER {
  DWORD biSize;
  LONG biWidth;
  LONG biHeight;  // negative: the top row comes first
  WORD biPlanes;
  WORD biBitCount;
  DWORD biCompression;
  DWORD biSizeImage;
  LONG biXPelsPerMeter;
  LONG biYPelsPerMeter;
  DWORD biClrUsed;
  DWORD biClrImportant;
};

struct RGBQUAD {
  BYTE rgbBlue;
  BYTE rgbGreen;
  BYTE rgbRed;
  BYTE rgbReserved;
};

struct BITMAPINFO {
  BITMAPINFOHEADER bmiHeader;
  RGBQUAD bmiColors[1];  // with DIB_PAL_COLORS: 16-bit indexes of the context's palette
};

inline constexpr DWORD BI_RGB = 0;
inline constexpr UINT DIB_RGB_COLORS = 0;
inline constexpr UINT DIB_PAL_COLORS = 1;

// Rows of the given bits start on even addresses; the top row comes first.
HBITMAP CreateBitmap(int width, int height, UINT planes, UINT bitCount, const void* bits);
HBITMAP CreateDIBSection(HDC context, const BITMAPINFO* info, UINT usage, void** bits,
                         HANDLE section, DWORD offset);

// Describes a bitmap (BITMAP), font (LOGFONTW), brush (LOGBRUSH) or pen (LOGPEN). Answers the
// number of bytes written, or needed when `buffer` is null.
int GetObjectW(HGDIOBJ object, int size, void* buffer);

inline constexpr int BLACKONWHITE = 1;
inline constexpr int COLORONCOLOR = 3;
inline constexpr int HALFTONE = 4;  // averages; every other mode takes the nearest pixel
int SetStretchBltMode(HDC context, int mode);

inline constexpr DWORD SRCCOPY = 0x00CC0020;
inline constexpr DWORD SRCPAINT = 0x00EE0086;
inline constexpr DWORD SRCAND = 0x008800C6;
inline constexpr DWORD SRCINVERT = 0x00660046;
inline constexpr DWORD NOTSRCCOPY = 0x00330008;
// Operations that need no brush. A monochrome source shows clear bits in the destination's text
// colour and set ones in its background colour.
BOOL BitBlt(HDC context, int x, int y, int width, int height, HDC source, int sourceX, int sourceY,
            DWORD operation);
BOOL StretchBlt(HDC context, int x, int y, int width, int height, HDC source, int sourceX,
                int sourceY, int sourceWidth, int sourceHeight, DWORD operation);

inline constexpr BYTE AC_SRC_OVER = 0;
inline constexpr BYTE AC_SRC_ALPHA = 1;
struct BLENDFUNCTION {
  BYTE BlendOp;
  BYTE BlendFlags;
  BYTE SourceConstantAlpha;
  BYTE AlphaFormat;  // AC_SRC_ALPHA: the source is premultiplied with its own alpha
};
BOOL AlphaBlend(HDC context, int x, int y, int width, int height, HDC source, int sourceX,
                int sourceY, int sourceWidth, int sourceHeight, BLENDFUNCTION blend);

// ---- Text ----

inline constexpr LONG FW_NORMAL = 400;
inline constexpr LONG FW_BOLD = 700;
inline constexpr BYTE ANSI_CHARSET = 0;
inline constexpr BYTE DEFAULT_CHARSET = 1;
inline constexpr int LF_FACESIZE = 32;

struct LOGFONTW {
  LONG lfHeight;  // negative: the size of the characters; positive: of the whole line
  LONG lfWidth;
  LONG lfEscapement;
  LONG lfOrientation;
  LONG lfWeight;
  BYTE lfItalic;
  BYTE lfUnderline;
  BYTE lfStrikeOut;
  BYTE lfCharSet;
  BYTE lfOutPrecision;
  BYTE lfClipPrecision;
  BYTE lfQuality;
  BYTE lfPitchAndFamily;
  WCHAR lfFaceName[LF_FACESIZE];
};

struct TEXTMETRICW {
  LONG tmHeight;
  LONG tmAscent;
  LONG tmDescent;
  LONG tmInternalLeading;
  LONG tmExternalLeading;
  LONG tmAveCharWidth;
  LONG tmMaxCharWidth;
  LONG tmWeight;
  LONG tmOverhang;
  LONG tmDigitizedAspectX;
  LONG tmDigitizedAspectY;
  WCHAR tmFirstChar;
  WCHAR tmLastChar;
  WCHAR tmDefaultChar;
  WCHAR tmBreakChar;
  BYTE tmItalic;
  BYTE tmUnderlined;
  BYTE tmStruckOut;
  BYTE tmPitchAndFamily;
  BYTE tmCharSet;
};

HFONT CreateFontIndirectW(const LOGFONTW* font);
BOOL GetTextMetricsW(HDC context, TEXTMETRICW* metrics);
BOOL GetTextExtentPoint32W(HDC context, LPCWSTR text, int length, SIZE* size);

inline constexpr UINT TA_LEFT = 0;
inline constexpr UINT TA_TOP = 0;
inline constexpr UINT TA_RIGHT = 2;
inline constexpr UINT TA_CENTER = 6;
inline constexpr UINT TA_BOTTOM = 8;
inline constexpr UINT TA_BASELINE = 24;
UINT SetTextAlign(HDC context, UINT align);
BOOL TextOutW(HDC context, int x, int y, LPCWSTR text, int length);

inline constexpr UINT DT_TOP = 0;
inline constexpr UINT DT_LEFT = 0;
inline constexpr UINT DT_CENTER = 0x1;
inline constexpr UINT DT_RIGHT = 0x2;
inline constexpr UINT DT_VCENTER = 0x4;
inline constexpr UINT DT_BOTTOM = 0x8;
inline constexpr UINT DT_WORDBREAK = 0x10;
inline constexpr UINT DT_SINGLELINE = 0x20;
inline constexpr UINT DT_NOCLIP = 0x100;
inline constexpr UINT DT_CALCRECT = 0x400;
inline constexpr UINT DT_NOPREFIX = 0x800;
inline constexpr UINT DT_END_ELLIPSIS = 0x8000;
inline constexpr UINT DT_HIDEPREFIX = 0x100000;
// Answers the text's height. A length of -1 means up to the closing zero.
int DrawTextW(HDC context, LPCWSTR text, int length, RECT* rect, UINT format);

// ---- Icons and cursors ----

struct ICONINFO {
  BOOL fIcon;
  DWORD xHotspot;
  DWORD yHotspot;
  HBITMAP hbmMask;   // without a colour bitmap: the AND half above the XOR half
  HBITMAP hbmColor;  // null for a black and white icon
};

HICON CreateIconIndirect(const ICONINFO* info);
BOOL GetIconInfo(HICON icon, ICONINFO* info);  // the caller deletes both bitmaps
BOOL DestroyIcon(HICON icon);                  // shared ones stay
BOOL DestroyCursor(HCURSOR cursor);

inline constexpr UINT DI_MASK = 1;
inline constexpr UINT DI_IMAGE = 2;
inline constexpr UINT DI_NORMAL = 3;
inline constexpr UINT DI_DEFAULTSIZE = 8;
BOOL DrawIconEx(HDC context, int x, int y, HICON icon, int width, int height, UINT step,
                HBRUSH background, UINT flags);

inline const LPCWSTR IDI_APPLICATION = MAKEINTRESOURCEW(32512);
inline const LPCWSTR IDI_HAND = MAKEINTRESOURCEW(32513);
inline const LPCWSTR IDI_QUESTION = MAKEINTRESOURCEW(32514);
inline const LPCWSTR IDI_EXCLAMATION = MAKEINTRESOURCEW(32515);
inline const LPCWSTR IDI_ASTERISK = MAKEINTRESOURCEW(32516);

inline const LPCWSTR IDC_ARROW = MAKEINTRESOURCEW(32512);
inline const LPCWSTR IDC_IBEAM = MAKEINTRESOURCEW(32513);
inline const LPCWSTR IDC_WAIT = MAKEINTRESOURCEW(32514);
inline const LPCWSTR IDC_CROSS = MAKEINTRESOURCEW(32515);
inline const LPCWSTR IDC_UPARROW = MAKEINTRESOURCEW(32516);
inline const LPCWSTR IDC_SIZENWSE = MAKEINTRESOURCEW(32642);
inline const LPCWSTR IDC_SIZENESW = MAKEINTRESOURCEW(32643);
inline const LPCWSTR IDC_SIZEWE = MAKEINTRESOURCEW(32644);
inline const LPCWSTR IDC_SIZENS = MAKEINTRESOURCEW(32645);
inline const LPCWSTR IDC_SIZEALL = MAKEINTRESOURCEW(32646);
inline const LPCWSTR IDC_NO = MAKEINTRESOURCEW(32648);
inline const LPCWSTR IDC_HAND = MAKEINTRESOURCEW(32649);
inline const LPCWSTR IDC_APPSTARTING = MAKEINTRESOURCEW(32650);

inline constexpr UINT IMAGE_BITMAP = 0;
inline constexpr UINT IMAGE_ICON = 1;
inline constexpr UINT IMAGE_CURSOR = 2;
inline constexpr UINT LR_DEFAULTCOLOR = 0;
inline constexpr UINT LR_COPYRETURNORG = 0x4;
inline constexpr UINT LR_COPYDELETEORG = 0x8;
inline constexpr UINT LR_DEFAULTSIZE = 0x40;
inline constexpr UINT LR_SHARED = 0x8000;

// Without a module: the system's own pictures. Loaded cursors and icons are shared. Resources are
// the contents of .cur, .ico and .bmp files, in the types of cursor groups, icon groups and
// bitmaps.
HCURSOR LoadCursorW(HINSTANCE module, LPCWSTR name);
HICON LoadIconW(HINSTANCE module, LPCWSTR name);
HANDLE LoadImageW(HINSTANCE module, LPCWSTR name, UINT type, int width, int height, UINT flags);
HANDLE CopyImage(HANDLE image, UINT type, int width, int height, UINT flags);  // always a new one

// ---- The system's look ----

inline constexpr int COLOR_SCROLLBAR = 0;
inline constexpr int COLOR_BACKGROUND = 1;
inline constexpr int COLOR_ACTIVECAPTION = 2;
inline constexpr int COLOR_INACTIVECAPTION = 3;
inline constexpr int COLOR_MENU = 4;
inline constexpr int COLOR_WINDOW = 5;
inline constexpr int COLOR_WINDOWFRAME = 6;
inline constexpr int COLOR_MENUTEXT = 7;
inline constexpr int COLOR_WINDOWTEXT = 8;
inline constexpr int COLOR_CAPTIONTEXT = 9;
inline constexpr int COLOR_ACTIVEBORDER = 10;
inline constexpr int COLOR_INACTIVEBORDER = 11;
inline constexpr int COLOR_APPWORKSPACE = 12;
inline constexpr int COLOR_HIGHLIGHT = 13;
inline constexpr int COLOR_HIGHLIGHTTEXT = 14;
inline constexpr int COLOR_BTNFACE = 15;
inline constexpr int COLOR_BTNSHADOW = 16;
inline constexpr int COLOR_GRAYTEXT = 17;
inline constexpr int COLOR_BTNTEXT = 18;
inline constexpr int COLOR_INACTIVECAPTIONTEXT = 19;
inline constexpr int COLOR_BTNHIGHLIGHT = 20;
inline constexpr int COLOR_3DDKSHADOW = 21;
inline constexpr int COLOR_3DLIGHT = 22;
inline constexpr int COLOR_INFOTEXT = 23;
inline constexpr int COLOR_INFOBK = 24;
COLORREF GetSysColor(int index);
HBRUSH GetSysColorBrush(int index);

BOOL DrawFocusRect(HDC context, const RECT* rect);  // dotted; a second time removes it

inline constexpr UINT BDR_RAISEDOUTER = 0x1;
inline constexpr UINT BDR_SUNKENOUTER = 0x2;
inline constexpr UINT BDR_RAISEDINNER = 0x4;
inline constexpr UINT BDR_SUNKENINNER = 0x8;
inline constexpr UINT EDGE_RAISED = BDR_RAISEDOUTER | BDR_RAISEDINNER;
inline constexpr UINT EDGE_SUNKEN = BDR_SUNKENOUTER | BDR_SUNKENINNER;
inline constexpr UINT EDGE_ETCHED = BDR_SUNKENOUTER | BDR_RAISEDINNER;
inline constexpr UINT BF_LEFT = 0x1;
inline constexpr UINT BF_TOP = 0x2;
inline constexpr UINT BF_RIGHT = 0x4;
inline constexpr UINT BF_BOTTOM = 0x8;
inline constexpr UINT BF_RECT = 0xF;
inline constexpr UINT BF_MIDDLE = 0x800;
inline constexpr UINT BF_ADJUST = 0x2000;  // shrinks the rectangle to what lies inside the edge
BOOL DrawEdge(HDC context, RECT* rect, UINT edge, UINT flags);

inline constexpr UINT DFC_CAPTION = 1;
inline constexpr UINT DFC_MENU = 2;
inline constexpr UINT DFC_SCROLL = 3;
inline constexpr UINT DFC_BUTTON = 4;
inline constexpr UINT DFC_FIELD = 64;  // the place and frame of a text
inline constexpr UINT DFCS_CAPTIONCLOSE = 0;
inline constexpr UINT DFCS_CAPTIONMIN = 1;
inline constexpr UINT DFCS_CAPTIONMAX = 2;
inline constexpr UINT DFCS_CAPTIONRESTORE = 3;
inline constexpr UINT DFCS_MENUARROW = 0;
inline constexpr UINT DFCS_MENUCHECK = 1;
inline constexpr UINT DFCS_MENUBULLET = 2;
inline constexpr UINT DFCS_SCROLLUP = 0;
inline constexpr UINT DFCS_SCROLLDOWN = 1;
inline constexpr UINT DFCS_SCROLLLEFT = 2;
inline constexpr UINT DFCS_SCROLLRIGHT = 3;
inline constexpr UINT DFCS_SCROLLCOMBOBOX = 5;
inline constexpr UINT DFCS_SCROLLSIZEGRIP = 8;
inline constexpr UINT DFCS_BUTTONCHECK = 0;
inline constexpr UINT DFCS_BUTTONRADIO = 4;
inline constexpr UINT DFCS_BUTTON3STATE = 8;
inline constexpr UINT DFCS_BUTTONPUSH = 0x10;
inline constexpr UINT DFCS_INACTIVE = 0x100;
inline constexpr UINT DFCS_PUSHED = 0x200;
inline constexpr UINT DFCS_CHECKED = 0x400;
inline constexpr UINT DFCS_HOT = 0x1000;  // the mouse is over it
inline constexpr UINT DFCS_FLAT = 0x4000;
BOOL DrawFrameControl(HDC context, RECT* rect, UINT type, UINT state);

// ---- For the windows above ----

namespace Platform {

// Moves the pixels of `scroll` by (dx, dy), changing only those inside `clip`; both are logical,
// and null means everything. Answers what now needs drawing, in device coordinates: the pixels laid
// bare, and those whose source could not be seen.
Region ScrollPixels(HDC context, int dx, int dy, const RECT* scroll, const RECT* clip);

// A rectangle around all that the context has drawn since the last call, in the pixels of its
// surface.
RECT TakeDrawnBounds(HDC context);

// The module's resource number or the system's number of a cursor or icon; 0 for one made by hand.
WORD IconNumber(HICON icon);

}  // namespace Platform
