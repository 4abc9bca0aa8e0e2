/*
 * Keeps the table of help texts and decides when the display has to show another one. A display
 * object registers itself on construction; Get returns it, or a silent one when there is none. Two
 * ids carry the state: current_ is what SetText chose last, shown_ is what was last handed to
 * Show. ShowTemporary changes only shown_, and Restore brings it back to current_.
 */
#include "engine/tools/HelperText.h"

#include <array>

namespace Calvora {

namespace {

// Indexed by HelperTextID, so a text and its enumerator must go in at the same place in both. One
// entry too many does not compile, but one too few does and leaves a null pointer at the end. A
// comma forgotten between two entries joins them into one string and shifts all that follow.
constexpr std::array<const char*, HelperText::kTextCount> kTexts{
    "",
    "$$$/Quadrane/Tool/HelperText/arrow=Select, edit, move and resize planes.",
    "$$$/Quadrane/Tool/HelperText/create=Click the four corners of a perspective plane or object "
    "in the image to create an editing plane. Tear off perpendicular planes from the stretch "
    "nodes of existing planes.",
    "$$$/Quadrane/Tool/HelperText/marquee/win=Click+drag in a plane to select an area on that "
    "plane. Alt+drag a selection to copy an area to a new destination. Ctrl+drag a selection to "
    "fill the area with the source image.",
    "$$$/Quadrane/Tool/HelperText/stamp/win=Alt+click in a plane, to set a source point for the "
    "clone. Once source point is set, click+drag to paint or clone. Shift+click to extend the "
    "stroke to last click.",
    "$$$/Quadrane/Tool/HelperText/brush=Click+drag in a plane to paint. Shift+click to extend "
    "the stroke to last click. Select Heal Luminance to adapt paint to shadows or texture.",
    "$$$/Quadrane/Tool/HelperText/transform=Scale, rotate and flip the current floating "
    "selection.",
    "$$$/Quadrane/Tool/HelperText/eyedropper=Click to select a color for painting. Click on the "
    "color swatch to open the color picker.",
    "$$$/Quadrane/Tool/HelperText/measure=Click two points to measure a distance. Edit the "
    "distance to set the scale for measurement.",
    "$$$/Quadrane/Tool/HelperText/hand=Click+drag, to scroll the image in the preview window.",
    "$$$/Quadrane/Tool/HelperText/Zoom/win=Click to zoom-in on the image in the preview window. "
    "Alt+click to zoom-out. Click+drag to zoom-in on an area.",
    "$$$/Quadrane/Tool/HelperText/actions/select_surface=Click to select the plane.",
    "$$$/Quadrane/Tool/HelperText/actions/move_surface=Click+drag to reposition the plane.",
    "$$$/Quadrane/Tool/HelperText/actions/stretch_surface/win=Click+drag to resize the plane. "
    "Ctrl+drag to create a perpendicular plane. Alt+drag to rotate the connection between this "
    "plane and its parent.",
    "$$$/Quadrane/Tool/HelperText/actions/rotate_surface/win=Click+drag to change the angle "
    "between this plane and its parent. Ctrl+drag to create a perpendicular plane.",
    "$$$/Quadrane/Tool/HelperText/actions/reform_surface=Click+drag to adjust the plane. Line up "
    "the grid with perspective content in the image.",
    "$$$/Quadrane/Tool/HelperText/actions/tearoff_surface=Click+drag to create a new plane "
    "perpendicular to the current plane. Contents and selections may be moved across planes.",
    "$$$/Quadrane/Tool/HelperText/actions/move_selection/win=Click+drag to reposition the "
    "selection. Alt+drag to create a floating selection. Ctrl+drag the selection to fill the "
    "area with the source image.",
    "$$$/Quadrane/Tool/HelperText/actions/create_floating=Click+drag create floating selection "
    "of the selected area.",
    "$$$/Quadrane/Tool/HelperText/actions/move_floating_transform=Click+drag to move the "
    "floating selection to a new location. Press (M) to select the Marquee tool.",
    "$$$/Quadrane/Tool/HelperText/actions/move_floating=Click+drag to move the floating "
    "selection to a new location. Adjust Feather, Opacity and Heal while a floating selection is "
    "active. Press (T) to transform.",
    "$$$/Quadrane/Tool/HelperText/actions/srcedup_selection=Click+drag to fill the selection "
    "with the source image.",
    "$$$/Quadrane/Tool/HelperText/actions/rotate_floating=Click+drag to rotate the floating "
    "selection.",
    "$$$/Quadrane/Tool/HelperText/actions/scale_floating/win=Click+drag to scale the floating "
    "selection. Shift+drag to constrain the aspect ratio of the selection. Alt+drag to resize "
    "from center.",
    "$$$/Quadrane/Tool/HelperText/actions/creating_surface=Nodes may be repositioned by clicking "
    "on them.  Press Backspace or Delete to delete the last node.",
    "$$$/Quadrane/Tool/HelperText/actions/over_during_create=Click+drag a node to reposition it. "
    "Press Backspace or Delete to delete the last node.",
    "$$$/Quadrane/Tool/HelperText/SelectionMeasurement=Selection is ^0 by ^1.",
    "$$$/Quadrane/Tool/HelperText/SurfaceMeasurement=Plane is ^0 by ^1.",
    "$$$/Quadrane/Tool/HelperText/SurfaceAngle=Plane angle to parent ^0.",
    "$$$/Quadrane/Tool/HelperText/SelectMeasurement/win=Click to select the measurement. "
    "Ctrl+arrow keys resize and rotate a selected measurement.",
    "$$$/Quadrane/Tool/HelperText/actions/OffsetMeasurement/win=Click+drag to reposition the "
    "measurement. Alt+drag to reposition a copy.",
    "$$$/Quadrane/Tool/HelperText/actions/CreateMeasurement=Click+drag to create a measurement.",
    "$$$/Quadrane/Tool/HelperText/actions/EditMeasurement/win=Click+drag to reposition this end "
    "of the measurement. Ctrl+arrow keys resize and rotate a selected measurement.",
    "$$$/Quadrane/Tool/HelperText/actions/MoveEndPointMeasurement/win=Shift+drag to constrain "
    "length. Ctrl+drag to constrain angle. Alt+drag to constrain to current direction.",
};

// The base class still keeps the two ids, so callers need not ask whether there is a display.
class SilentHelperText final : public HelperText {
  void Show(std::uint32_t, const Parameters&) override {}
};

// Not owned. The object constructed last, or null before the first one and after that one is
// destroyed.
HelperText* helperText = nullptr;

}  // namespace

// Throws std::out_of_range for an id of kTextCount or more instead of reading past the table.
const char* HelperText::GetLocalizable(std::uint32_t id) { return kTexts.at(id); }

HelperText& HelperText::Get() {
  if (!helperText) {
    // Made by the first call that finds no object. Its base constructor registers it as well, so
    // later calls return it through helperText until another object is constructed. When that one
    // is gone, this branch returns the same silent object again.
    static SilentHelperText silent;
    return silent;
  }
  return *helperText;
}

// Replaces whatever was registered. Both ids start at 0, so a text set on an earlier object does
// not carry over.
HelperText::HelperText() { helperText = this; }

HelperText::~HelperText() {
  // An object that was replaced meanwhile must leave its successor registered.
  if (helperText == this) helperText = nullptr;
}

void HelperText::SetText(std::uint32_t id) {
  // Compared with the tool's text, not the shown one: setting the same id again leaves a temporary
  // text up until Restore.
  if (id == current_) return;
  current_ = shown_ = id;
  Show(id, {});
}

void HelperText::ShowTemporary(std::uint32_t id, const Parameters& parameters) {
  // With parameters the text is shown again even for the same id, since the values may differ: a
  // size of 120 by 80 that becomes 121 by 80 during a drag keeps its id.
  if (id == shown_ && parameters.empty()) return;
  shown_ = id;
  Show(id, parameters);
}

void HelperText::Restore() {
  // After SetText(3) and ShowTemporary(11), shown_ is 11 and current_ is 3, so text 3 is shown
  // again. A second call finds them equal and does nothing.
  if (shown_ == current_) return;
  shown_ = current_;
  Show(current_, {});
}

}  // namespace Calvora
