/*
 * Keeps the palette's buttons and the document's tool in step, with one table to translate between
 * them. A click arrives in ToolChanged and sets the document's tool; a tool message from the
 * document selects the matching button. Messages from the undoer lead to UpdateTools, which
 * decides anew what can be used, as planes or a floating selection may have come or gone.
 */
#include "editor/ToolSet.h"

#include <algorithm>

#include "editor/EditorIDs.h"
#include "engine/selection/MarqueeModeManager.h"
#include "engine/tools/SurfacesModeManager.h"

namespace Project {

using namespace Vantor;
using Calvora::ToolID;

namespace {

struct ToolEntry {
  ToolID tool;
  CNamedObjID view;
  const char* icon;
};

// In the order of the palette.
constinit const ToolEntry kTools[] = {
    {ToolID::kEditPlane, CNamedObjID{"calvora/tool/arrow"}, "TB_editPlane.png"},
    {ToolID::kCreatePlane, CNamedObjID{"calvora/tool/create"}, "TB_createPlane.png"},
    {ToolID::kMarquee, CNamedObjID{"calvora/tool/marquee"}, "TB_planeSelect.png"},
    {ToolID::kCloneStamp, CNamedObjID{"calvora/tool/stamp"}, "TB_clonebrush.png"},
    {ToolID::kPaintBrush, CNamedObjID{"calvora/tool/brush"}, "TB_paintbrush.png"},
    {ToolID::kTransform, CNamedObjID{"calvora/tool/transform"}, "TB_transform.png"},
    {ToolID::kEyedropper, CNamedObjID{"calvora/tool/eyedropper"}, "TB_eyedropper.png"},
    {ToolID::kMeasure, CNamedObjID{"calvora/tool/measure"}, "TB_measure.png"},
    {ToolID::kHand, CNamedObjID{"calvora/tool/hand"}, "TB_hand.png"},
    {ToolID::kZoom, CNamedObjID{"calvora/tool/zoom"}, "TB_zoom.png"},
};

// A view that isn't in the table counts as the tool for editing planes, so the caller always gets
// a valid tool.
ToolID FindToolID(CObjID view) {
  const auto* entry =
      std::ranges::find_if(kTools, [view](const ToolEntry& one) { return one.view == view; });
  return entry == std::end(kTools) ? ToolID::kEditPlane : entry->tool;
}

// Its button does something more when it is clicked twice.
class DblClickTool final : public CTool {
 public:
  DblClickTool(CToolGroup* group, const ToolEntry& entry, Calvora::DocumentData& data)
      : CTool(group, entry.icon, entry.view), tool_(entry.tool), data_(data) {}

  bool MultiClicked(CView*, std::uint32_t count) override {
    // Exactly the second click counts. A third in a row is reported as unhandled and doesn't
    // notify the document again.
    if (count != 2) return false;
    data_.NotifyToolDoubleClick(tool_);
    return true;
  }

 private:
  ToolID tool_;
  Calvora::DocumentData& data_;
};

}  // namespace

CObjID GetToolViewID(ToolID tool) {
  // A tool without a row gets the first row's view, which matches the fallback of FindToolID.
  const auto* entry = std::ranges::find(kTools, tool, &ToolEntry::tool);
  return entry == std::end(kTools) ? kTools[0].view : entry->view;
}

ToolSet::ToolSet(Calvora::Document& document)
    : CToolSet(kToolSet), data_(document.GetData()), group_(this, kToolSet) {
  for (const ToolEntry& entry : kTools) {
    // Each tool is given the address of group_, which is declared before tools_. The group
    // therefore exists before the tools and is destroyed after them; swapping the two members
    // would break that.
    tools_.push_back(std::make_unique<DblClickTool>(&group_, entry, data_));
  }
  data_.AddToolListener(this);
  data_.GetUndoer().AddListener(this);
}

ToolSet::~ToolSet() = default;

void ToolSet::ToolChanged(CToolGroup*, CTool* tool, CToolGroup*, CTool*) {
  // The tool can be null, and then the document keeps the one it has.
  if (tool) data_.SetTool(FindToolID(tool->GetID()));
}

void ToolSet::HandleMessage(ToolID const tool) { SelectToolByID(GetToolViewID(tool)); }

void ToolSet::UpdateTools() {
  const bool hasPlanes = !data_.GetSurfacesModeManager()->IsEmpty();
  const Calvora::MarqueeModeManager* marquee = data_.GetMarqueeModeManager();
  // Without a marquee manager nothing floats.
  const bool floats = marquee && marquee->IsFloating();
  const auto isUsable = [&](const ToolEntry& entry) {
    // Tools that need no planes are usable at all times. The others need at least one plane, and
    // of them the transform tool also needs a floating selection: with planes but nothing afloat,
    // the marquee is enabled and transform isn't.
    return !NeedsPlanes(entry.tool) || (hasPlanes && (entry.tool != ToolID::kTransform || floats));
  };
  const auto* current = std::ranges::find(kTools, data_.GetTool(), &ToolEntry::tool);
  // The tool is changed before the buttons are, so that the current tool isn't one whose button is
  // about to be disabled. If a floating selection ends during a transform, the marquee takes over;
  // if the last plane goes too, it is the tool that creates planes. A current tool without a row
  // is left alone.
  if (current != std::end(kTools) && !isUsable(*current)) {
    data_.SetTool(hasPlanes ? ToolID::kMarquee : ToolID::kCreatePlane);
  }
  for (const ToolEntry& entry : kTools) SetButtonsEnabled(entry.view, isUsable(entry));
}

}  // namespace Project
