// One case of a CTabbedFrame, with what its tab shows and can do.
#pragma once

#include "framework/draw/CIcon.h"
#include "framework/panes/CCasePane.h"

namespace Vantor {

class CMenu;

class CTabbedPane : public CCasePane {
 public:
  CTabbedPane(CView* parent, CViewParams& params);

  const CIcon& GetIcon() const { return icon_; }
  void SetIcon(const CIcon& icon) { icon_ = icon; }
  CMenu* GetOptionMenu() const { return optionMenu_; }
  void SetOptionMenu(CMenu* menu) { optionMenu_ = menu; }  // whose owner takes it back
  void SetTitleTip();                                      // in place of all other tips

  bool IsTabShown() const { return shown_; }  // of one that isn't, the frame has no tab
  void SetTabShown(bool shown);

  // Where the tab lies in the frame, as the frame has placed it.
  const CRect& GetTabRect() const { return tabRect_; }
  void SetTabRect(const CRect& rect) { tabRect_ = rect; }

  // The tips are those of the tab.
  void ShowTip(const CEventInfo& event) override;
  CRect GetTipArea(const CPoint&) const override { return ParentToLocal(tabRect_); }

 private:
  CMenu* optionMenu_ = nullptr;
  CIcon icon_;
  CRect tabRect_;
  bool shown_ = true;
};

template <>
class CPaneBuilder<CTabbedPane> : public CPaneBuilder<CCasePane> {
 public:
  using CPaneBuilder<CCasePane>::CPaneBuilder;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
