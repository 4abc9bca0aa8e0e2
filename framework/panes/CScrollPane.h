// A pane whose content can be larger than its bounds. The user scrolls it by the wheel, and by the
// bars of the scroller that it stands in, if any.
//
// After every scroll that is to be told, a CScrollMessage goes up the messenger chain.
#pragma once

#include "framework/panes/CPane.h"

namespace Vantor {

// The pane around a scrolling pane that shows its bars.
class CScrollerAccess {
 public:
  virtual void SetScrollPane(CObjID id) = 0;
  virtual void UpdateScrollBars() = 0;  // the content has another size

 protected:
  ~CScrollerAccess() = default;
};

class CScrollPane : public CPane {
 public:
  CScrollPane(CView* parent, CViewParams& params);
  CScrollPane(CView* parent, CViewParams& params, const CRect& frame, std::uint32_t options,
              std::uint32_t binding, std::int32_t imageWidth, std::int32_t imageHeight, CObjID id);
  CScrollPane(CView* parent, const CRect& frame, std::uint32_t options, std::uint32_t binding,
              std::int32_t imageWidth, std::int32_t imageHeight, CObjID id);

  CScrollerAccess* FindScroller(bool climb) const;  // the parent, or also one further up
  void AttachToScroller();                          // again after a move into another one

  virtual void GetScrollUnits(CPoint& line, CPoint& page) const;
  virtual CPoint GetScrollMinimum() const { return {}; }
  virtual CPoint GetScrollMaximum() const { return GetScrollRange(); }

  void PlaceImage(const CRect& content, const CPoint& anchor, double fractionX, double fractionY,
                  Rounding round, bool invalidate) override;
  const CBrush* GetBackgroundBrush(CPoint& patternOrigin) const override;
  void Draw(const CDrawRequest& request) override { CView::Draw(request); }
  bool DoWheel(const CEventInfo& event, std::int32_t axis, std::int32_t lines) override;
  bool DoScrollDelta(const CEventInfo& event, const CPoint& delta) override;

 protected:
  // A last word on a scroll by the wheel. Axis 1 is horizontal, 3 both, any other vertical.
  virtual void AdjustWheelScroll(CPoint& /*delta*/, std::int32_t& /*axis*/, std::int32_t /*count*/,
                                 CKeyModifiers) {}

  void ScrollChanged(const CPoint& position, const CPoint& delta, const CPoint& visibleSize,
                     const CPoint& range) override;
};

template <>
class CPaneBuilder<CScrollPane> : public CPaneBuilder<CPane> {
 public:
  using CPaneBuilder<CPane>::CPaneBuilder;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
