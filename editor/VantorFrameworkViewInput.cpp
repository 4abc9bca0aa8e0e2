// The mouse and the keyboard on the canvas. A drag isn't one of the framework's: it lasts from the
// press to EndTracking, while the dialog's own event loop runs.
#include <utility>

#include "editor/CanvasKeys.h"
#include "editor/PortFocus.h"
#include "framework/foundation/Events.h"
#include "framework/window/CContext.h"

namespace Project {

using namespace Vantor;
using Calvora::Point;
using Calvora::ToolID;

namespace {

// Gives the mouse back at the end of the scope, unless it is kept.
class Capture {
 public:
  explicit Capture(CContext& window) : window_(&window) {}
  Capture(const Capture&) = delete;
  Capture& operator=(const Capture&) = delete;
  ~Capture() {
    if (window_) window_->ReleaseMouse();
  }
  void Keep() { window_ = nullptr; }

 private:
  CContext* window_;
};

}  // namespace

// The button

void VantorFrameworkView::HandlePrimaryDown(const CMouseButtonEvent& event) {
  if (!HasPicture()) return;
  const Point<double> point = ToImage(event.location);
  const std::int32_t modifiers = ToEngineModifiers(event.modifiers);
  tracker_.reset();
  std::unique_ptr<Calvora::Tracker> tracker = view_->MakeTool(point, false);
  if (!tracker) return;
  GetContext()->CaptureMouse();
  Capture capture(*GetContext());
  tracker->Start(modifiers, point, false);
  tracker->Track(modifiers, point);
  tracker_ = std::move(tracker);
  capture.Keep();
}

bool VantorFrameworkView::HandleMultiPrimary(const CMouseButtonEvent& event, std::uint32_t) {
  return HasPicture() &&
         view_->DispatchMouse(ToEngineModifiers(event.modifiers), ToImage(event.location));
}

bool VantorFrameworkView::EndTracking() {
  if (!tracker_) return false;
  const Capture capture(*GetContext());
  const std::unique_ptr<Calvora::Tracker> tracker = std::move(tracker_);
  tracker->Finish(ToEngineModifiers(hoverModifiers_), GetMouseImagePoint());
  return true;
}

// Moves

void VantorFrameworkView::AdjustCursor(const CEventInfo& event) { FollowMouse(event.modifiers); }

void VantorFrameworkView::FollowMouse(CKeyModifiers modifiers) {
  if (!HasPicture() || !GetPort()) return;
  const CPoint position = ScreenToLocal(GetMouseLocation());
  if (hoverPosition_ == position && hoverModifiers_ == modifiers) return;
  hoverPosition_ = position;
  hoverModifiers_ = modifiers;

  const PortFocus focus(*this);
  const Point<double> point = ToImage(position);
  if (!tracker_) return Hover(point, ToEngineModifiers(modifiers));
  if (IsPrimaryButtonDownNow()) tracker_->Track(ToEngineModifiers(modifiers), point);
}

void VantorFrameworkView::Hover(const Point<double>& point, std::int32_t modifiers) {
  ChooseTemporaryTool();
  const std::unique_ptr<Calvora::Tracker> tracker = view_->MakeTool(point, false);
  if (tracker) tracker->Start(modifiers, point, true);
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
  if (!HasPicture() || !IsShown() || !IsActive() || !IsEnabledNow()) return false;
  hoverPosition_.reset();  // the key may have changed what the mouse does here
  Calvora::KeyEvent event{};
  if (!ReadCanvasKey(message, event)) return false;
  const PortFocus focus(*this);
  return view_->DispatchKey(event);
}

}  // namespace Project
