// A port on the device context that the system lends for drawing one item of a list.
#pragma once

#include "framework/draw/CDrawTools.h"
#include "framework/draw/CSystemPort.h"
#include "framework/foundation/Rects.h"
#include "platform/Controls.h"
#include "platform/Drawing.h"

namespace Vantor {

class CRadioPort : public CSystemPort {
 public:
  explicit CRadioPort(HDC context) : context_(context) {}

  HDC GetDC() const override { return context_; }
  // Where the item is.
  CRect GetPortRect() const override {
    RECT box{};
    GetClipBox(context_, &box);
    CRect rect = ToCRect(box);
    const CPoint origin = GetOrigin();
    rect.Offset(-origin.x, -origin.y);
    return rect;
  }

  // What is behind the item: the same as in the rest of its list.
  void FillItem(const DRAWITEMSTRUCT& item, bool selected) {
    CDrawTools& tools = *CDrawTools::Get();
    const bool disabled = item.itemState & ODS_DISABLED;
    FillRect(ToCRect(item.rcItem), selected   ? *tools.GetSelectionBrush()
                                   : disabled ? *tools.GetFaceColorBrush()
                                              : *tools.GetWindowBrush());
  }

 private:
  HDC context_;
};

}  // namespace Vantor
