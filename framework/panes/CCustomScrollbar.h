// The scroll bar that the framework draws itself, in one of four styles. It sends the same messages
// as CScrollBar.
#pragma once

#include "framework/panes/CPane.h"
#include "framework/panes/CSliderControl.h"

namespace Vantor {

enum EScrollbarStyle : std::uint32_t {
  kScrollbarStyle_Default = 0,
  kScrollbarStyle_Outline = 1,
  kScrollbarStyle_Trestle = 2,
  kScrollbarStyle_TrestleMini = 3,
};

enum EScrollbarPart : std::uint32_t {
  kScrollbarPart_None = 0,
  kScrollbarPart_Track = 1,
  kScrollbarPart_Thumb = 2,
  kScrollbarPart_Decrement = 3,  // the arrows
  kScrollbarPart_Increment = 4,
  kScrollbarPart_PageDecrement = 5,  // the track before the thumb and behind it
  kScrollbarPart_PageIncrement = 6,
};

class CCustomScrollbar : public CPane, public CScrollbarControl {
 public:
  CCustomScrollbar(CView* parent, CViewParams& params);
  // An integral bar stops at whole numbers only.
  CCustomScrollbar(CView* parent, const CRect& frame, std::uint32_t options, std::uint32_t binding,
                   CObjID id, std::uint32_t style, std::int32_t orientation, const CNumber& value,
                   const CNumber& minimum, const CNumber& maximum, const CNumber& pageSize,
                   bool integral);
  ~CCustomScrollbar() override { Dispose(); }

  static std::int32_t GetThickness(std::uint32_t style);
  static std::int32_t GetMinLength(std::uint32_t) { return GetScrollbarMinLength(); }
  static std::int32_t GetOverlap(std::uint32_t) { return 0; }  // with the content beside it

  void SetID(CObjID id) override { CPane::SetID(id); }
  CObjID GetID() const override { return CPane::GetID(); }
  void SetValues4(const CNumber& value, const CNumber& minimum, const CNumber& maximum,
                  const CNumber& pageSize) override;

  virtual bool IsHorizontal() const { return !vertical_; }
  virtual bool IsVertical() const { return vertical_; }
  virtual bool HasRange() const { return GetMaximum() > GetMinimum(); }

  // Where the parts lie. Without a range there is only the track.
  struct Parts {
    CRect track;
    CRect thumb;
    CRect decrement;
    CRect increment;
  };
  virtual Parts CalcParts(const CNumber& value, const CNumber& minimum, const CNumber& maximum,
                          const CNumber& pageSize) const;
  virtual Parts GetParts() const {
    return CalcParts(GetValue(), GetMinimum(), GetMaximum(), GetPageSize());
  }
  // A page area ends at the thumb, or runs on to the thumb's middle.
  virtual CRect GetPartRect(std::uint32_t part, bool toThumbMiddle) const;
  virtual std::uint32_t HitTest(const CPoint& point) const;

  // Pixels from the beginning of the track to that of the thumb.
  virtual std::int32_t GetThumbOffset(const CNumber& value) const;
  virtual CNumber GetValueAtOffset(std::int32_t offset) const;

  // Each draws what has changed, at once or with the next paint, and tells nobody.
  virtual void SetHotPart(std::uint32_t part, bool redraw) { SetParts(part, pressedPart_, redraw); }
  virtual void SetPressedPart(std::uint32_t part, bool redraw) { SetParts(hotPart_, part, redraw); }
  virtual void SetParts(std::uint32_t hot, std::uint32_t pressed, bool redraw) {
    SetState(GetValue(), hot, pressed, redraw);
  }
  virtual void SetState(const CNumber& value, std::uint32_t hot, std::uint32_t pressed,
                        bool redraw);

  CPoint GetNaturalSize() const override;
  void Draw(const CDrawRequest& request) override;
  void MouseEnter(const CEventInfo& event) override;
  void MouseWithin(const CEventInfo& event) override { MouseEnter(event); }
  void MouseLeave() override { SetHotPart(kScrollbarPart_None, true); }
  void AdjustContextCursor(const CEventInfo& event) override { AdjustCursor(event); }
  void HandlePrimaryDown(const CMouseButtonEvent& event) override;
  void HandleContextDown(const CMouseButtonEvent& event) override { HandlePrimaryDown(event); }

 private:
  void DrawSkin(const CDrawRequest& request, const Parts& parts) const;
  void DrawFlat(const Parts& parts) const;

  std::uint32_t style_;
  std::uint32_t hotPart_ = kScrollbarPart_None;  // under the mouse
  std::uint32_t pressedPart_ = kScrollbarPart_None;
  bool integral_;
  bool vertical_;
};

template <>
class CPaneBuilder<CCustomScrollbar> : public CPaneBuilder<CPane> {
 public:
  using CPaneBuilder<CPane>::CPaneBuilder;
  void RegisterConstants(CViewParams& params) override;
  void ResolveSize(CWindow* context, CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
