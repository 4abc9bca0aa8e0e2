// A pane that opens a menu when it is pressed. It looks pressed while the menu is open.
#pragma once

#include "framework/controls/PopUpMenu.h"
#include "framework/panes/CPane.h"

namespace Vantor {

class CMenuPopup : public CPane {
 public:
  enum Flag : std::uint32_t { kPressed = 2, kRollover = 4 };

  CMenuPopup(CView* parent, CViewParams& params);

  CMenu* GetMenu() const { return menu_; }
  void SetMenu(CMenu* menu);  // whose owner takes it back before it goes; null: nothing opens
  void SetPlacement(const CMenuPlacement& placement) { placement_ = placement; }

  std::uint32_t GetState() const { return flags_; }
  void SetState(std::uint32_t flags, bool redrawNow);

  void MouseEnter(const CEventInfo&) override { SetState(flags_ | kRollover, true); }
  void MouseWithin(const CEventInfo& event) override { MouseEnter(event); }
  void MouseLeave() override { SetState(flags_ & ~kRollover, true); }
  void HandlePrimaryDown(const CMouseButtonEvent& event) override { OpenMenu(event); }
  void HandleContextDown(const CMouseButtonEvent& event) override { HandlePrimaryDown(event); }

 protected:
  void OpenMenu(const CMouseButtonEvent& press);

 private:
  CMenu* menu_ = nullptr;
  std::uint32_t flags_ = 0;
  CMenuPlacement placement_;
};

template <>
class CPaneBuilder<CMenuPopup> : public CPaneBuilder<CPane> {
 public:
  using CPaneBuilder<CPane>::CPaneBuilder;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
