// The framework's standard colours, brushes, pens, fonts, small shapes and pictures, each made when
// it is first asked for:
//
//   port.FillRect(rect, *CDrawTools::Get()->GetButtonBrush());
//
// GetNAME answers the object of each ENTRY(type, NAME, ...) in DrawToolsTable.h. It belongs to the
// cache, which is made anew when the desktop's look changes: draw with the object at once, or keep
// a copy of the handle, never the pointer.
#pragma once

#include <cstdint>
#include <memory>

#include "framework/draw/CBitmap.h"
#include "framework/draw/CBrush.h"
#include "framework/draw/CFont.h"
#include "framework/draw/CIcon.h"
#include "framework/draw/CImagePort.h"
#include "framework/draw/CPen.h"
#include "framework/draw/CPicture.h"
#include "framework/draw/CRegion.h"
#include "framework/foundation/CColor.h"
#include "framework/foundation/CService.h"

namespace Vantor {

class CDrawTools {
 public:
  static CDrawTools* Get() { return CServiceT<CDrawTools>::Get(true); }

  CDrawTools();
  CDrawTools(const CDrawTools&) = delete;
  CDrawTools& operator=(const CDrawTools&) = delete;
  virtual ~CDrawTools();

#define ENTRY(Type, Name, ...) \
  const Type* Get##Name() { return Obtain(entry##Name##_, &CDrawTools::Create##Name); }
#include "framework/draw/DrawToolsTable.h"
#undef ENTRY

  // By the layout language's number; the system font for an unknown one.
  const CFont* GetFontByIndex(std::uint32_t index);

  // Pictures off the screen to work in. Each is at least as large as the rectangle, whose top left
  // is its first pixel; the clip is the rectangle. They are lent until the next call for the same
  // one, and hold what they held last: draw all before reading any.
  CImage* GetScratchImage(const CRect& rect);  // DrawPixmap works in this one
  CImage* GetScratchMask(const CRect& rect);   // 8-bit grey
  CImage* GetViewBuffer(const CRect& rect);    // of views that draw buffered
  CImage* GetCopyBuffer(const CRect& rect);    // of CopyBitsBuffered

 protected:
  // What makes each object. A subclass gives the framework another look, once the program has
  // chosen it with CServiceT<CDrawTools>::Use.
#define ENTRY(Type, Name, ...) virtual std::unique_ptr<Type> Create##Name();
#include "framework/draw/DrawToolsTable.h"
#undef ENTRY

 private:
  template <typename Type>
  const Type* Obtain(std::unique_ptr<Type>& entry, std::unique_ptr<Type> (CDrawTools::*create)()) {
    if (!entry) entry = (this->*create)();
    return entry.get();
  }

#define ENTRY(Type, Name, ...) std::unique_ptr<Type> entry##Name##_;
#include "framework/draw/DrawToolsTable.h"
#undef ENTRY

  std::unique_ptr<CImage> scratchImage_;
  std::unique_ptr<CImage> scratchMask_;
  std::unique_ptr<CImage> viewBuffer_;
  std::unique_ptr<CImage> copyBuffer_;
};

inline const CFont* GetFontByCode(std::uint32_t index) {
  return CDrawTools::Get()->GetFontByIndex(index);
}

}  // namespace Vantor
