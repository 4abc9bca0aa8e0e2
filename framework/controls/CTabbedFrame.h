// A framed box that shows one of several cases, with a tab for each along its top. The current tab
// may have a menu of options, which a small button at the right end opens.
//
// Every case is a CTabbedPane; tabs are numbered from 1 on, 0 is none. When another one becomes
// current, the frame passes up a CValueMessage with the code kValueCommitted.
#pragma once

#include <vector>

#include "framework/controls/CTabbedPane.h"
#include "framework/panes/CSwitchPane.h"

namespace Vantor {

enum ETabStyle : std::uint32_t {
  kTabStyle_Default = 0,  // the titles on tabs like those of file folders
  kTabStyle_IconBar = 1,  // a bar of icons, with the current title below
};

class CTabbedFrame : public CSwitchPane {
 public:
  CTabbedFrame(CView* parent, CViewParams& params);

  CTabbedPane* GetTab(std::uint32_t index) const;
  CTabbedPane* GetCurrentTab() const;
  std::uint32_t CountShownTabs() const { return static_cast<std::uint32_t>(GetShownTabs().size()); }

  void SelectTabByID(CObjID id);  // of none: no case shows
  void SelectTab(std::uint32_t index) { SelectTabByID(GetCaseIDAt(index)); }
  void SetTabShown(CTabbedPane* tab, bool shown);  // in place of a current one the next comes
  void ShowTabByID(CObjID id, bool shown);

  CTabbedPane* FindTabAt(const CPoint& p);
  CRect GetInnerRect() const;  // inside the line around it all
  CRect GetOptionRect() const;
  CRect GetInterior(std::uint32_t interior) const override;
  const CBrush* GetBackgroundBrush(CPoint& patternOrigin) const override;

  void Draw(const CDrawRequest& request) override;
  void MouseEnter(const CEventInfo& event) override;
  void MouseWithin(const CEventInfo& event) override { MouseEnter(event); }
  void MouseLeave() override;
  void HandlePrimaryDown(const CMouseButtonEvent& event) override;
  void ShowTip(const CEventInfo& event) override;

  static std::int32_t GetStripHeight(std::int32_t style, CSystemPort* port, const CFont& boldFont);

 protected:
  // A look of its own: where the tabs lie (CTabbedPane::SetTabRect), where a press means them, and
  // how they are drawn. The option button is part of the strip.
  virtual void LayoutTabs();
  virtual CRect GetHitRect(const CTabbedPane& tab) const;
  virtual void DrawStrip(const CRegion& region);
  virtual void DrawTab(const CTabbedPane& tab, bool selected, bool withOption);
  virtual void DrawBody(const CRegion& region);
  void DrawTabs();  // each by DrawTab, as they overlap

  CRect GetStripRect() const;
  CMenu* GetOptionMenu() const;  // of the current tab; null: there is no option button
  bool IsPressedTab(const CTabbedPane& tab) const { return &tab == pressedTab_; }
  bool IsHotTab(const CTabbedPane& tab) const { return &tab == hotTab_; }
  bool IsOptionPressed() const { return optionPressed_; }
  bool IsOptionRollover() const { return optionRollover_; }

 private:
  static constexpr std::int32_t kIconRowHeight = 25;  // of a bar of icons, above the title
  struct Metrics;
  const Metrics& GetMetrics() const;
  bool IsIconBar() const { return style_ == kTabStyle_IconBar; }

  const CTabbedPane* GetFrontTab() const;  // the current one, if it is shown
  std::vector<CTabbedPane*> GetShownTabs() const;
  std::vector<CTabbedPane*> GetTabsFromBack() const;  // as they overlap

  void SetHotTab(CTabbedPane* tab);
  void SetOptionState(bool pressed, bool rollover);
  void PressTab(const CMouseButtonEvent& event, CTabbedPane* tab);

  void DrawFolderStrip(const CRegion& region);
  void DrawFolderTab(const CTabbedPane& tab, bool selected, bool withOption);
  void DrawOptionFolder();
  void DrawIconStrip();
  void DrawIconTab(const CTabbedPane& tab, bool selected);

  std::uint32_t style_;
  CFont font_;
  CFont boldFont_;
  std::int32_t stripHeight_;
  // Only to be compared: they may have gone.
  const CTabbedPane* pressedTab_ = nullptr;
  const CTabbedPane* hotTab_ = nullptr;
  bool optionPressed_ = false;
  bool optionRollover_ = false;
};

template <>
class CPaneBuilder<CTabbedFrame> : public CPaneBuilder<CSwitchPane> {
 public:
  using CPaneBuilder<CSwitchPane>::CPaneBuilder;
  void RegisterConstants(CViewParams& params) override;
  void ResolveSize(CWindow* context, CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
