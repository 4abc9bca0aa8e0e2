// The zoom of a view: minus and plus buttons, and the percentage in a field that opens a menu.
//
// The panel zooms nothing itself. The buttons send their identifiers as commands, the menu its own;
// whoever answers them tells the panel what to show.
#pragma once

#include "framework/controls/CIconButton.h"

namespace Vantor {

class CZoomPanel : public CPane {
 public:
  enum Flag : std::uint32_t { kPressed = 2, kRollover = 4 };

  CZoomPanel(CView* parent, CViewParams& params);
  CZoomPanel(CView* parent, const CRect& frame, std::uint32_t options, std::uint32_t binding,
             CObjID id, bool inScrollGap);

  CIconButton* GetIncButton() const;  // null when it has been taken out
  CIconButton* GetDecButton() const;

  double GetZoom() const { return zoom_; }
  void SetZoom(double zoom);  // 1 is 100 %
  CMenu* GetZoomMenu() const { return menu_; }
  void SetZoomMenu(CMenu* menu);  // whose owner takes it back before it goes

  std::uint32_t GetState() const { return flags_; }
  void SetState(std::uint32_t flags, bool redrawNow);

  CRect GetFieldRect() const;
  CRect GetHotRect() const;    // the arrow of the field
  CRect GetStripRect() const;  // behind the two buttons

  // A panel in the gap beside a scroll bar is as high as that.
  static constexpr CPoint GetSize(bool inScrollGap) {
    return inScrollGap ? CPoint{112, GetScrollbarThickness()} : CPoint{113, 18};
  }
  CPoint GetNaturalSize() const override { return GetSize(inScrollGap_); }
  CPoint GetMinSize() const override { return GetNaturalSize(); }

  void Draw(const CDrawRequest& request) override;
  void MouseEnter(const CEventInfo& event) override;
  void MouseWithin(const CEventInfo& event) override { MouseEnter(event); }
  void MouseLeave() override { SetState(flags_ & ~kRollover, true); }
  void HandlePrimaryDown(const CMouseButtonEvent& event) override;

 private:
  void AddParts();

  double zoom_ = 1;
  CString text_;  // "^0" stands for the number
  CMenu* menu_ = nullptr;
  CIcon strip_;
  std::uint32_t flags_ = 0;
  bool inScrollGap_;
};

template <>
class CPaneBuilder<CZoomPanel> : public CPaneBuilder<CPane> {
 public:
  using CPaneBuilder<CPane>::CPaneBuilder;
  void RegisterConstants(CViewParams& params) override;
  void ResolveSize(CWindow* context, CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
