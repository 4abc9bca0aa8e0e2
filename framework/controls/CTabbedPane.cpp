/*
 * Holds one case of a tabbed frame with its icon and tips, and hides the case when its tab is
 * taken away.
 */
#include "framework/controls/CTabbedPane.h"

namespace Vantor {
namespace {

const CPaneBuilder<CTabbedPane> builder("CTabbedPane");

}  // namespace

// Tips from the layout win; without one that applies, the title serves.
CTabbedPane::CTabbedPane(CView* parent, CViewParams& params)
    : CCasePane(parent, params), icon_(params.GetIcon()) {
  const bool hasTip = FindTip(kTip_Always, kTip_Enabled) || FindTip(kTip_Disabled, kTip_Disabled);
  if (!hasTip) SetTitleTip();
}

void CTabbedPane::SetTitleTip() {
  DeleteTips();
  AddTip(GetTitle(), kTip_Always);
}

// Showing the tab leaves the case hidden until the frame selects it.
void CTabbedPane::SetTabShown(bool shown) {
  shown_ = shown;
  if (!shown) Hide();
}

void CTabbedPane::ShowTip(const CEventInfo&) { CTip::HideCurrent(); }

CView* CPaneBuilder<CTabbedPane>::Build(CView* parent, CViewParams& params) {
  return new CTabbedPane(parent, params);
}

}  // namespace Vantor
