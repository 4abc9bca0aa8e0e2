// The mouse and the keyboard on the canvas. A drag isn't one of the framework's: it lasts from the
// press to EndTracking, while the dialog's own event loop runs.
#include "editor/CanvasKeys.h"
#include "editor/VantorFrameworkView.h"
#include "engine/tools/PlatformCursors.h"
#include "framework/foundation/Events.h"
#include "framework/foundation/ScopeExit.h"
#include "framework/menus/CMenu.h"
#include "framework/window/CContext.h"

namespace Project {

using namespace Vantor;
using Calvora::Point;
using Calvora::ToolID;

// The button

void VantorFrameworkView::HandlePrimaryDown(const CMouseButtonEvent& event) {
  // A press beside an open menu is to close it, and no more.
  if (!HasPicture() || CMenu::AnyClosedSince(event.time)) return;
  const Point<double> point = ToImage(event.location);
  const std::int32_t modifiers = ToEngineModifiers(event.modifiers);
  CContext* const window = GetContext();
  window->CaptureMouse();
  bool isDrag = false;  // which keeps the mouse
  const ScopeExit release([&] {
    if (!isDrag) window->ReleaseMouse();
  });
  isDrag = Press(modifiers, point);
}

bool VantorFrameworkView::HandleMultiPrimary(const CMouseButtonEvent& event, std::uint32_t) {
  return HasPicture() &&
         view_->DispatchMouse(ToEngineModifiers(event.modifiers), ToImage(event.location));
}

// Afterwards the mouse hovers again, though it hasn't moved.
bool VantorFrameworkView::EndTracking() {
  if (!IsTracking()) return false;
  {
    const ScopeExit release([window = GetContext()] { window->ReleaseMouse(); });
    Release(ToEngineModifiers(hoverModifiers_), GetMouseImagePoint());
  }
  hoverPosition_.reset();
  if (GetBounds().Contains(ScreenToLocal(GetMouseLocation()))) {
    FollowMouse(CKeyModifiers(false));
  } else {
    MouseLeave();
  }
  return true;
}

// Moves

void VantorFrameworkView::AdjustCursor(const CEventInfo& event) { FollowMouse(event.modifiers); }

// What shows under the mouse goes with it, and the help is the tool's again.
void VantorFrameworkView::MouseLeave() {
  if (IsTracking()) return;
  hoverPosition_.reset();
  if (HasPicture()) view_->LeaveLayers();
  Calvora::PlatformCursors::SetCursor(Calvora::CursorID::kArrow);
}

void VantorFrameworkView::FollowMouse(CKeyModifiers modifiers) {
  if (!HasPicture() || !GetPort()) return;
  const CPoint position = ScreenToLocal(GetMouseLocation());
  if (hoverPosition_ == position && hoverModifiers_ == modifiers) return;
  hoverPosition_ = position;
  hoverModifiers_ = modifiers;

  const CPortFocusScope focus(*this);
  const Point<double> point = ToImage(position);
  if (!IsTracking()) {
    ChooseTemporaryTool();
    Hover(ToEngineModifiers(modifiers), point);
  } else if (IsPrimaryButtonDownNow()) {
    FrameworkView::Move(ToEngineModifiers(modifiers), point);
  }
}

// While the space bar is held, other keys tell whether it stands for the hand or for the zoom tool.
void VantorFrameworkView::ChooseTemporaryTool() {
  Calvora::DocumentData& data = GetDocument().GetData();
  const ToolID tool = data.GetTool();
  if (!data.IsTemporaryTool() || (tool != ToolID::kHand && tool != ToolID::kZoom)) return;
  const CKeyModifiers now(false);
  data.SetTool(now.HasCommand() || now.HasAlt() ? ToolID::kZoom : ToolID::kHand);
}

// Keys

bool VantorFrameworkView::HandleKey(const CKeyboardMessage& message) {
  return OfferKey(message, false);
}

// The release of a key that lends something for as long as it is held will go to another window.
void VantorFrameworkView::OnDeactivate() {
  if (!HasPicture()) return;
  for (const std::int32_t key : {std::int32_t{Calvora::kKeySpaceBar}, std::int32_t{'X'}}) {
    view_->DispatchKey({key, 0, Calvora::KeyEvent::kReleased});
  }
}

bool VantorFrameworkView::OfferKey(const CKeyboardMessage& message, bool typed) {
  if (!HasPicture() || !IsShown() || !IsActive() || !IsEnabledNow()) return false;
  hoverPosition_.reset();  // the key may have changed what the mouse does here
  Calvora::KeyEvent event{};
  if (!ReadCanvasKey(message, typed, event)) return false;
  const CPortFocusScope focus(*this);
  return view_->DispatchKey(event);
}

}  // namespace Project
