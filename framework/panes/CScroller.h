// The frame around a scrolling pane that shows its scroll bars, and the grip of the window between
// them. It keeps the bars and the pane in step, and scrolls the pane by Page Up, Page Down, Home
// and End.
//
// The pane that is built inside, however deep, announces itself. Small panes may lie in the gaps at
// the ends of the bars.
#pragma once

#include "framework/panes/CCustomScrollbar.h"
#include "framework/panes/CFramePane.h"
#include "framework/panes/CScrollPane.h"

namespace Vantor {

class CSizeBox;

enum EScrollerAttribute : std::uint32_t {
  kScroller_NoControls = 0,
  kScroller_XBar = 0x1,
  kScroller_YBar = 0x2,
  kScroller_SizeBox = 0x4,
  kScroller_AllControls = 0x7,
  kScroller_WellFrame = 0x8,            // unless the layout names another frame
  kScroller_AutoHideScrollBars = 0x10,  // a bar without anything to scroll leaves its place
};

// Beside those of CFramePane.
enum EScrollerInterior : std::uint32_t {
  kInterior_ScrollerPane = 0,
  kInterior_ScrollerGapLeft = 5,
  kInterior_ScrollerGapTop = 6,
  kInterior_ScrollerGapRight = 7,
  kInterior_ScrollerGapBottom = 8,
};

class CScroller : public CFramePane, public CScrollerAccess {
 public:
  CScroller(CView* parent, CViewParams& params);
  ~CScroller() override { Dispose(); }

  void SetScrollPane(CObjID id) override;
  void UpdateScrollBars() override;

  // Null without one.
  virtual CScrollPane* GetScrollPane() const;
  virtual CScrollbarControl* GetHorizontalBar() const;
  virtual CScrollbarControl* GetVerticalBar() const;
  virtual CSizeBox* GetSizeBox() const;

  virtual void ScrollLineUp();
  virtual void ScrollLineDown();
  virtual void ScrollPageUp();
  virtual void ScrollPageDown();
  virtual void ScrollHome();
  virtual void ScrollEnd();

  CRect GetInterior(std::uint32_t interior) const override;
  void ResizeWithParent(const CRect& delta) override;
  bool DoWheel(const CEventInfo& event, std::int32_t axis, std::int32_t lines) override;
  bool DoScrollDelta(const CEventInfo& event, const CPoint& delta) override;

  bool HandleKey(const CKeyboardMessage& message) override;
  bool HandleValue(const CValueMessage& message) override;  // the user moves a bar
  bool HandleOther(const CMessage& message) override;       // the pane has scrolled

 private:
  bool Has(std::uint32_t attribute) const { return attributes_ & attribute; }
  std::int32_t GetThickness() const { return CCustomScrollbar::GetThickness(style_); }
  CRect GetFrameContent() const;
  void MakeControls();
  void MakeBar(CObjID id, const CRect& frame, std::uint32_t binding, std::int32_t orientation);
  void HideUselessBars();
  void ShowAxis(CScrollbarControl* bar, std::int32_t CPoint::*axis);
  void ScrollUnits(std::int32_t lines, std::int32_t pages);
  CEventInfo ForPane(const CEventInfo& event, const CScrollPane& pane) const;

  std::uint32_t attributes_;
  std::uint32_t style_;  // of the bars: the system's own for kScrollbarStyle_Default
  CRect gaps_;
  CObjID scrollPane_;
  bool updating_ = false;
  bool outdated_ = false;  // something has changed meanwhile
};

template <>
class CPaneBuilder<CScroller> : public CPaneBuilder<CFramePane> {
 public:
  using CPaneBuilder<CFramePane>::CPaneBuilder;
  void RegisterConstants(CViewParams& params) override;
  void ResolveSize(CWindow* context, CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
