// Makes the radio buttons among its children a group: one of them is on, and its identifier is the
// value of the group. The arrow keys go from button to button.
//
// Another choice by the user goes up the messenger chain as a CValMsg<CObjID>.
#pragma once

#include "framework/panes/CFramePane.h"

namespace Vantor {

class CButtonControl;

class CGroupPane : public CFramePane {
 public:
  using CFramePane::CFramePane;

  CObjID GetValue() const;  // null: none is on
  bool HasChoice() const { return GetChoice(); }
  void SetValue(CObjID id);  // tells nobody
  void Select(CButtonControl& button);

  // Among the buttons that can have the keyboard, in a circle. Null: there is none.
  CView* GetFirstSelectable() const { return GetAdjacentSelectable(nullptr, true); }
  CView* GetLastSelectable() const { return GetAdjacentSelectable(nullptr, false); }
  CView* GetAdjacentSelectable(const CView* current, bool forward) const;

  bool HandleCommand(const CCommandMessage& message) override;
  bool HandleKey(const CKeyboardMessage& message) override;

 private:
  CButtonControl* GetRadioButton(std::uint32_t index) const;  // null: another view
  const CButtonControl* GetChoice() const;                    // null: none is on
};

template <>
class CPaneBuilder<CGroupPane> : public CPaneBuilder<CFramePane> {
 public:
  using CPaneBuilder<CFramePane>::CPaneBuilder;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
