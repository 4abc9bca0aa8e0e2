// A menu bar in a pane: the titles of a menu's sub-menus, each of which opens below its title.
#pragma once

#include <optional>
#include <vector>

#include "framework/panes/CPane.h"

namespace Vantor {

class CMenu;

class CMenuBarPane : public CPane {
 public:
  static constexpr std::int32_t kNone = -1;

  CMenuBarPane(CView* parent, CViewParams& params);

  void SetBarMenu(CMenu* menu);  // whose owner takes it back before it goes; null: an empty bar
  void InvalidateLayout();       // after a change of titles
  virtual CMessenger* GetCommandTarget() { return nullptr; }  // null: the one with the keyboard

  CRect GetTitleRect(std::int32_t index);   // of the text
  CRect GetTitleFrame(std::int32_t index);  // with the room beside it, as high as the pane
  std::int32_t TitleAt(const CPoint& p);    // kNone: beside them all

  // The title under the mouse, and the one whose menu is open; kNone: none.
  virtual void GetHighlight(std::int32_t& hot, std::int32_t& open) const;
  virtual void SetHighlight(std::int32_t hot, std::int32_t open, bool redrawNow);

  const CBrush* GetBackgroundBrush(CPoint& patternOrigin) const override;
  void Draw(const CDrawRequest& request) override;
  void MouseEnter(const CEventInfo& event) override;
  void MouseWithin(const CEventInfo& event) override { MouseEnter(event); }
  void MouseLeave() override { SetHighlight(kNone, open_, true); }
  void HandlePrimaryDown(const CMouseButtonEvent& event) override;
  void HandleContextDown(const CMouseButtonEvent& event) override { HandlePrimaryDown(event); }

 private:
  struct Title {
    CString text;
    std::int32_t offset;  // of the text, from the pane's left edge
    std::int32_t width;
  };
  struct Layout {
    std::vector<Title> titles;
    std::int32_t pad = 0;
    std::int32_t textHeight = 0;
  };
  const Layout& GetLayout();
  std::vector<CMenu*> GetMenus() const;  // one for each title

  CMenu* menu_ = nullptr;
  CFont font_;
  std::optional<Layout> layout_;  // nothing: to be made
  std::int32_t hot_ = kNone;
  std::int32_t open_ = kNone;
};

template <>
class CPaneBuilder<CMenuBarPane> : public CPaneBuilder<CPane> {
 public:
  using CPaneBuilder<CPane>::CPaneBuilder;
  void ResolveSize(CWindow* context, CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
