// The button of a tool, or of a group of tools. It looks checked while its tool is the current one
// of its tool set, and makes it that as soon as it is pressed.
//
// The layout names the set; the button's own identifier is that of the tool or the group. When
// there is no such set or tool, the button is empty and does nothing.
#pragma once

#include "framework/controls/CCustomButton.h"
#include "framework/window/CTool.h"

namespace Vantor {

class CToolButton : public CCustomButton, public CToolSetClient {
 public:
  CToolButton(CView* parent, CViewParams& params);
  ~CToolButton() override { Dispose(); }

  CToolSet* GetToolSet() const { return set_; }
  CTool* GetTool() const;  // of a group its current one

  void ShowCurrentTool(CToolGroup* group, CTool* tool, bool redraw) override;
  void ToolSetGone(CToolSet* set) override;
  CView* GetClientView() override { return this; }

  void Draw(const CDrawRequest& request) override;
  void Click(CKeyModifiers modifiers, double time) override;
  void HandlePrimaryDown(const CMouseButtonEvent& event) override;
  bool HandleMultiPrimary(const CMouseButtonEvent& event, std::uint32_t count) override;

 protected:
  void Dispose() override;

  // The three faces, with the tool's icon.
  virtual void DrawNormal(bool rollover);
  virtual void DrawSelected(bool rollover);  // checked or pressed
  virtual void DrawDisabled();

 private:
  void DrawToolIcon(const CPoint& offset, bool rollover);

  CToolSet* set_;
};

template <>
class CPaneBuilder<CToolButton> : public CPaneBuilder<CCustomButton> {
 public:
  using CPaneBuilder<CCustomButton>::CPaneBuilder;
  void ResolveSize(CWindow* context, CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
