#include "editor/PDialog.h"

#include <cmath>
#include <utility>

#include "editor/CanvasViewPane.h"
#include "editor/EditorIDs.h"
#include "editor/StoredPlanes.h"
#include "framework/foundation/CReporter.h"
#include "framework/foundation/Clock.h"
#include "framework/foundation/StandardIDs.h"
#include "framework/menus/CKeyboardMessage.h"
#include "framework/panes/CPushButton.h"

namespace Project {

using namespace Vantor;

namespace {

constexpr std::uint32_t kFeatures = kWin_CanMove | kWin_CanSize | kWin_HasSizeBox |
                                    kWin_LiveResize | kWin_CanTarget | kWin_CanBullseye;
constexpr std::uint32_t kCanvasOptions =
    kView_Target | kView_Bullseye | kView_ChunkyScroll | kView_DrawBuffer;

}  // namespace

PDialog::PDialog(CExecutable* parent, EditorHost& host)
    : CDialog(parent, kFeatures, CWindowState(kMonitor_Main, {-100, -100}, {-50, -33}), kDialog),
      host_(host),
      labelTimer_(1.0 / 15, nullptr) {
  labelTimer_.SetCallback([](CTimer*, double, double,
                             void* dialog) { static_cast<PDialog*>(dialog)->UpdateCancelLabel(); },
                          this);
  Calvora::Progress::SetDisplay(this);
}

PDialog::~PDialog() {
  Calvora::Progress::SetDisplay(nullptr);
  labelTimer_.Stop();
  Dispose();
}

void PDialog::CreateContent() {
  SetTitle("$$$/Quadrane/Title/Default=Quadrane");
  new CanvasViewPane(this, GetBounds(), kCanvasOptions, kBind_Sizeable | kBind_Scrollable,
                     kCanvasView, host_);  // the window owns it
}

void PDialog::FinishCreate() { labelTimer_.Start(); }

VantorFrameworkView* PDialog::GetCanvasView() {
  return dynamic_cast<VantorFrameworkView*>(FindSubview(kCanvasView, true));
}

// Accepting and dropping the edit

bool PDialog::OnOK() {
  Calvora::DocumentData& data = host_.GetDocument().GetData();
  if (!data.GetUndoer().HasChanges() && !data.GetRenderGrids() && !data.GetRenderMeasurements() &&
      !data.GetReturn3DLayer()) {
    return false;
  }
  data.CommitBrushWork();
  host_.StoreDocument();
  SetCloseRequest(true);
  return true;
}

void PDialog::OnCancel() {
  CanSwitchTarget(true);  // a field that is being edited ends that
  SetCloseRequest(true);
}

void PDialog::StartOver() {
  Calvora::Document& document = host_.GetDocument();
  Calvora::DocumentData& data = document.GetData();
  // First, because it can fail: until then nothing is lost.
  HostContent content = host_.ReadHostContent();

  data.CommitBrushWork();
  data.GetUndoer().Clear();
  host_.ResetSettings();
  if (Calvora::MarqueeService* marquee = data.GetMarquee()) marquee->ClearSelection();
  data.SetSourceImage(std::move(content.picture));
  data.SetSavedPlanes(std::move(content.savedPlanes).value_or(""));
  ReadStoredPlanes(document, this);
  FitOnScreen();
  InvalidateAll();
}

// The commands

bool PDialog::HandleCommand(const CCommandMessage& message) {
  if (const auto choice = PZoomMenu::GetChoice(message.GetCommand())) {
    Zoom(*choice);
    return true;
  }
  VantorFrameworkView* canvas = GetCanvasView();
  const CObjID id = message.GetID();
  if (canvas && id == kZoomPanelIncButton) {
    canvas->ZoomIn();
  } else if (canvas && id == kZoomPanelDecButton) {
    canvas->ZoomOut();
  } else if (id == kOKButton) {
    OnOK();
  } else if (id == kCancelButton) {
    if (cancelMode_ == CancelMode::kReset) StartOver();
    if (cancelMode_ == CancelMode::kCancel) OnCancel();
  } else {
    return CDialog::HandleCommand(message);
  }
  return true;
}

bool PDialog::HandleMenu(const CMenuMessage& message) {
  if (!PZoomMenu::GetChoice(message.GetCommand())) return CDialog::HandleMenu(message);
  message.Enable(true);
  return true;
}

void PDialog::Zoom(std::uint32_t choice) {
  if (choice == PZoomMenu::kFitOnScreen) return FitOnScreen();
  VantorFrameworkView* canvas = GetCanvasView();
  if (!canvas) return;
  choice == PZoomMenu::kFitInView ? canvas->ZoomToFitOrActual()
                                  : canvas->SetZoom(PZoomMenu::GetFactor(choice));
}

void PDialog::FitOnScreen() {
  constexpr std::int32_t kMargin = 2;
  const CRect area = GetNearestWorkArea();
  SetFrameRect(
      {area.left + kMargin, area.top + kMargin, area.right - kMargin, area.bottom - kMargin});
  if (VantorFrameworkView* canvas = GetCanvasView()) canvas->ZoomToFitOrActual();
}

// The Cancel button

void PDialog::UpdateCancelLabel() {
  const CKeyModifiers now(false);
  const CancelMode mode = now.HasAlt()       ? CancelMode::kReset
                          : now.HasControl() ? CancelMode::kDefault
                                             : CancelMode::kCancel;
  if (mode == cancelMode_) return;
  auto* button = dynamic_cast<CPushButton*>(FindSubview(kCancelButton, true));
  if (!button) return;
  cancelMode_ = mode;
  button->SetText(mode == CancelMode::kReset     ? "$$$/Quadrane/ResetButton=Reset"
                  : mode == CancelMode::kDefault ? "$$$/Quadrane/DefaultButton=Default"
                                                 : "$$$/Quadrane/CancelButton=Cancel");
  button->RedrawAll();
}

// The column with both buttons.
void PDialog::SetBusy(bool busy) noexcept {
  try {
    CView* button = FindSubview(kCancelButton, true);
    CView* column = button ? button->GetParentView() : nullptr;
    if (!column) return;
    column->SetActive(!busy);
    if (busy) column->RedrawAll();
  } catch (...) {
    ReportCurrentException();
  }
}

std::uint32_t PDialog::GetMilliseconds() noexcept {
  return static_cast<std::uint32_t>(std::llround(GetTickSeconds() * 1000));
}

// Keys and the mouse

bool PDialog::HandleKey(const CKeyboardMessage& message) {
  VantorFrameworkView* canvas = GetCanvasView();
  const bool isUsable = IsShown() && IsEnabledNow() && IsActive();
  if (!isUsable || !canvas) return CDialog::HandleKey(message);
  const bool hadIt = canvas->IsTarget();
  if (canvas->IsTracking()) {  // nothing else happens in the middle of a drag
    if (!hadIt) canvas->HandleKey(message);
    return true;
  }
  return CDialog::HandleKey(message) || PressMissingButton(message) ||
         (!hadIt && canvas->HandleKey(message));
}

// Enter and Escape without the buttons that they press.
bool PDialog::PressMissingButton(const CKeyboardMessage& message) {
  const CObjID id = message.IsEnter()    ? kOKButton.Get()
                    : message.IsEscape() ? kCancelButton.Get()
                                         : CObjID();
  return !id.IsNull() && !FindSubview(id, true) &&
         DispatchCommand(CCommandMessage(this, message.GetModifiers(), message.GetTime(), id));
}

// A drag goes on outside the canvas.
LRESULT PDialog::HandleMouseMoved(const NativeMessage& message) {
  VantorFrameworkView* canvas = GetCanvasView();
  if (!canvas || !canvas->IsTracking()) return CDialog::HandleMouseMoved(message);
  canvas->FollowMouse(CKeyModifiers(false));
  return 0;
}

LRESULT PDialog::HandleLButtonUp(const NativeMessage& message) {
  VantorFrameworkView* canvas = GetCanvasView();
  return canvas && canvas->EndTracking() ? 0 : CDialog::HandleLButtonUp(message);
}

// The release of the button will go to another window.
LRESULT PDialog::HandleCancelMode(const NativeMessage& message) {
  if (VantorFrameworkView* canvas = GetCanvasView()) canvas->EndTracking();
  return CDialog::HandleCancelMode(message);
}

}  // namespace Project
