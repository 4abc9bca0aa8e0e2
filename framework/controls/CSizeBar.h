// A bar between two sibling views that the user drags to make the one larger and the other smaller.
//
// The neighbours are found by their identifiers. With a least size a neighbour stops there (a hard
// limit), or is drawn to it and may also collapse to nothing (a soft one). With a snap direction a
// double click collapses the neighbour on that side, and another one brings it back.
#pragma once

#include <cstdint>
#include <memory>

#include "framework/panes/CPane.h"

namespace Vantor {

enum ESizeBarOption : std::uint32_t {
  kSizeBar_Vertical = 0,  // neighbours on the left and on the right
  kSizeBar_Horizontal = 1,
  kSizeBar_SnapNone = 0,
  kSizeBar_SnapLeft = 1,  // or up
  kSizeBar_SnapRight = 2,
  kSizeBar_LimitNone = 0,
  kSizeBar_LimitHard = 1,
  kSizeBar_LimitSoft = 2,
};

class CSizeBarTracker;

// Of horizontal bars the left side is the upper one, the right side the lower one.
class CSizeBar : public CPane {
 public:
  CSizeBar(CView* parent, CViewParams& params);

  bool IsVertical() const { return orientation_ != kSizeBar_Horizontal; }
  bool IsSnapped() const { return snap_ != kSizeBar_SnapNone && snapped_; }
  void ToggleSnap();
  bool IsAnimated() const { return animated_; }
  void SetAnimated(bool animated) { animated_ = animated; }

  // Of the bar's near edge in the parent. The neighbours follow.
  std::int32_t GetPosition() const { return GetNear(GetFrame()); }
  void SetPosition(std::int32_t position) { MoveBy(GetArrangement(), position - GetPosition()); }

  static CPoint GetSize(bool isVertical) { return isVertical ? CPoint{7, 11} : CPoint{11, 7}; }
  CPoint GetNaturalSize() const override { return GetSize(IsVertical()); }
  void Draw(const CDrawRequest& request) override;
  void AdjustCursor(const CEventInfo& event) override;
  void HandlePrimaryDown(const CMouseButtonEvent& event) override;
  bool HandleMultiPrimary(const CMouseButtonEvent& event, std::uint32_t count) override;

 protected:
  struct Keys {
    const char* leftID;
    const char* rightID;
    const char* leftMinimum;
    const char* rightMinimum;
  };
  CSizeBar(CView* parent, CViewParams& params, std::uint32_t orientation, const Keys& keys,
           std::uint32_t moreOptions);

  virtual std::unique_ptr<CSizeBarTracker> MakeTracker(const CMouseButtonEvent& press);
  virtual void ApplyNeighbourFrame(CView* view, const CRect& frame);  // without an area: hides it

 private:
  friend class CSizeBarTracker;

  // Where the three are before a movement. A missing neighbour's frame is what the parent has
  // there.
  struct Arrangement {
    CView* left;
    CView* right;
    CRect bar;
    CRect leftFrame;
    CRect rightFrame;
  };
  Arrangement GetArrangement() const;
  std::int32_t GetNear(const CRect& rect) const { return IsVertical() ? rect.left : rect.top; }
  std::int32_t GetFar(const CRect& rect) const { return IsVertical() ? rect.right : rect.bottom; }
  // The neighbour on the snap side, up to the bar.
  std::int32_t GetSnapSize(const Arrangement& now) const;
  // How far the bar goes when it is asked to go so far: to where the limits allow it.
  std::int32_t LimitToRoom(const Arrangement& start, std::int32_t delta) const;
  std::int32_t LimitToSizes(const Arrangement& start, std::int32_t delta) const;
  std::int32_t LeaveForbiddenSize(const Arrangement& start, std::int32_t delta) const;
  Arrangement GetMoved(const Arrangement& start, std::int32_t delta) const;
  void MoveBy(const Arrangement& start, std::int32_t delta);
  void Animate(const Arrangement& start, std::int32_t delta);

  std::uint32_t orientation_;
  std::uint32_t snap_;
  std::uint32_t limit_;
  CObjID leftID_;
  CObjID rightID_;
  std::int32_t leftMinimum_;
  std::int32_t rightMinimum_;
  bool animated_;
  bool snapped_ = false;
  std::int32_t savedSize_ = 0;  // of the neighbour that has snapped away
};

class CVerticalSizeBar : public CSizeBar {
 public:
  CVerticalSizeBar(CView* parent, CViewParams& params);
};

class CHorizontalSizeBar : public CSizeBar {
 public:
  CHorizontalSizeBar(CView* parent, CViewParams& params);
};

template <>
class CPaneBuilder<CSizeBar> : public CPaneBuilder<CPane> {
 public:
  using CPaneBuilder<CPane>::CPaneBuilder;
  void RegisterConstants(CViewParams& params) override;
  void ResolveSize(CWindow* context, CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;

 protected:
  static void CompleteSize(CViewParams& params, bool isVertical);
};

template <>
class CPaneBuilder<CVerticalSizeBar> : public CPaneBuilder<CSizeBar> {
 public:
  using CPaneBuilder<CSizeBar>::CPaneBuilder;
  void RegisterConstants(CViewParams& params) override;
  void ResolveSize(CWindow* context, CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;
};

template <>
class CPaneBuilder<CHorizontalSizeBar> : public CPaneBuilder<CSizeBar> {
 public:
  using CPaneBuilder<CSizeBar>::CPaneBuilder;
  void RegisterConstants(CViewParams& params) override;
  void ResolveSize(CWindow* context, CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
