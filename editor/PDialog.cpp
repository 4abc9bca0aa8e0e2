#include "editor/PDialog.h"

#include <cmath>
#include <stdexcept>
#include <utility>
#include <vector>

#include "editor/CanvasKeys.h"
#include "editor/CanvasViewPane.h"
#include "editor/EditorIDs.h"
#include "editor/StoredPlanes.h"
#include "engine/measure/MeasurementManager.h"
#include "engine/selection/CloneBrushModeManager.h"
#include "engine/selection/MarqueeModeManager.h"
#include "engine/tools/SurfacesModeManager.h"
#include "framework/controls/CEditNumber.h"
#include "framework/controls/CZoomProgressCombo.h"
#include "framework/foundation/CProcessEvent.h"
#include "framework/foundation/CReporter.h"
#include "framework/foundation/Clock.h"
#include "framework/foundation/StandardIDs.h"
#include "framework/menus/CKeyboardMessage.h"
#include "framework/panes/CPushButton.h"
#include "framework/panes/CRadioPopup.h"
#include "framework/panes/CSystemProgress.h"
#include "framework/window/CProcess.h"
#include "platform/Messages.h"
#include "platform/Windows.h"

namespace Project {

using namespace Vantor;

namespace {

constexpr std::uint32_t kFeatures = kWin_CanMove | kWin_CanSize | kWin_HasSizeBox |
                                    kWin_LiveResize | kWin_CanTarget | kWin_CanBullseye;

const CWindowBuilder<PDialog> builder("PDialog");

// Forgets what the user has done at the mouse and the keyboard while the program was busy. Only
// what has been let go of meanwhile stays so.
class DropInputEvent final : public CProcessEvent {
 public:
  DropInputEvent() : CProcessEvent(1) {}  // before any of it is handled

  void Run() override {
    UpdateWindow(nullptr);  // input comes after what is to be painted
    MSG message;
    std::vector<MSG> releases;
    while (Take(message, WM_MOUSEFIRST, WM_MOUSELAST) || Take(message, WM_KEYFIRST, WM_KEYLAST)) {
      if (IsRelease(message.message)) releases.push_back(message);
    }
    for (const MSG& release : releases) {
      PostMessageW(release.hwnd, release.message, release.wParam, release.lParam);
    }
  }

 private:
  static bool Take(MSG& message, UINT first, UINT last) {
    return PeekMessageW(&message, nullptr, first, last, PM_REMOVE) > 0;
  }
  static bool IsRelease(UINT message) {
    return message == WM_LBUTTONUP || message == WM_RBUTTONUP || message == WM_MBUTTONUP ||
           message == WM_KEYUP || message == WM_SYSKEYUP;
  }
};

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

EditorHost& PDialog::GetHostOf(CView& view) {
  auto* dialog = dynamic_cast<PDialog*>(view.GetWindow());
  if (!dialog) throw std::logic_error("a view of the editor lies outside its dialog");
  return dialog->host_;
}

void PDialog::CreateContent() { CViewParams().BuildWindowFromResource("PDialog.ixa", *this); }

void PDialog::FinishCreate() {
  if (CZoomPanel* panel = GetZoomPanel()) panel->SetZoomMenu(&zoomMenu_);
  UpdateZoomField();
  for (const CObjID button : {kOKButton.Get(), kCancelButton.Get()}) {
    if (CView* view = FindSubview(button, true)) view->SetNoFocusOnClick(true);
  }
  labelTimer_.Start();
}

// A window may take another size when it appears, such as that of the screen, or of a smaller one
// than the last run had.
void PDialog::Show() {
  CDialog::Show();
  CDialog::FitOnScreen(true);
  if (VantorFrameworkView* canvas = GetCanvasView()) canvas->ZoomToFitOrActual();
}

VantorFrameworkView* PDialog::GetCanvasView() {
  return dynamic_cast<VantorFrameworkView*>(FindSubview(kCanvasView, true));
}

// Accepting and dropping the edit

bool PDialog::HasSomethingToApply() const {
  const Calvora::DocumentData& data = host_.GetDocument().GetData();
  return data.GetUndoer().HasChanges() || data.GetSurfacesModeManager()->HasOpenGesture() ||
         data.GetMeasurementManager()->HasOpenGesture() || data.GetRenderGrids() ||
         data.GetRenderMeasurements() || data.GetReturn3DLayer();
}

bool PDialog::OnOK() {
  host_.GetDocument().GetData().FinishPendingWork();
  if (!HasSomethingToApply()) return false;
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

  data.FinishPendingWork();
  data.GetUndoer().Clear();
  host_.ResetSettings();
  data.GetCloneBrushModeManager()->CommitBrush(true, true);  // the clone source too
  data.GetMarqueeModeManager()->ClearSelection();
  data.GetMarqueeModeManager()->SetMatteWanted(false);
  data.SetSourceImage(std::move(content.picture));
  data.SetSavedPlanes(std::move(content.savedPlanes).value_or(""));
  ReadStoredPlanes(document, this);
  data.GetUndoer().Clear();  // now the tools learn whether there are planes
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
  } else if (id == kWindowCloseBox) {
    OnCancel();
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

CZoomPanel* PDialog::GetZoomPanel() {
  auto* combo = dynamic_cast<CZoomProgressCombo*>(FindSubview(kZoomCombo, true));
  return combo ? combo->GetZoomPanel() : nullptr;
}

void PDialog::UpdateZoomField() {
  CZoomPanel* panel = GetZoomPanel();
  const VantorFrameworkView* canvas = GetCanvasView();
  if (!panel || !canvas) return;
  const double zoom = canvas->GetZoom();
  if (CView* button = panel->GetIncButton()) button->SetEnabled(zoom < canvas->GetMaxZoom());
  if (CView* button = panel->GetDecButton()) button->SetEnabled(zoom > canvas->GetMinZoom());
  panel->SetZoom(zoom);
}

void PDialog::ShowProgress(double fraction) noexcept {
  try {
    auto* combo = dynamic_cast<CZoomProgressCombo*>(FindSubview(kZoomCombo, true));
    if (CProgressBar* bar = combo ? combo->GetProgressBar() : nullptr) {
      bar->SetProgress(fraction < 1 ? fraction : 0, true);  // empty when nothing runs
      GdiFlush();
    }
  } catch (...) {
    ReportCurrentException();
  }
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
    // Or a click on Cancel that was in vain would now take effect.
    if (!busy) CProcess::GetProcess()->PostProcessEvent(std::make_unique<DropInputEvent>());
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
  if (EndFieldEdit(message) || CDialog::HandleKey(message)) return true;
  // A closed pop-up keeps the keys and leaves the letters, which choose tools.
  if (message.GetID() == kMessageKeyChar && dynamic_cast<CRadioPopup*>(GetTarget())) {
    return SwitchTarget(false) && canvas->HandleTyped(message);
  }
  if (hadIt) return false;
  // A command may be about something else than the number that is being typed.
  if (message.GetID() == kMessageKeyDown && message.GetModifiers().HasControl() &&
      GetCanvasKey(message.GetStroke()) && dynamic_cast<CEditNumber*>(GetTarget())) {
    host_.GetDocument().GetData().FinishPendingWork();
  }
  for (CView* view = canvas; view && view != this; view = view->GetParentView()) {
    if (view->HandleKey(message)) return true;  // the canvas, or what scrolls it
  }
  return false;
}

// Enter in a field ends its edit and does not accept all of them. Escape takes back this one.
bool PDialog::EndFieldEdit(const CKeyboardMessage& message) {
  CMessenger* target = GetTarget();
  if (auto* number = dynamic_cast<CEditNumber*>(target); number && message.IsEscape()) {
    number->Revert();
  } else if (!message.IsEnter() ||
             (!dynamic_cast<CEditString*>(target) && !dynamic_cast<CRadioPopup*>(target))) {
    return false;
  }
  if (IsReady()) SwitchTarget(false);
  return true;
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

// In the middle of a drag: the release of the button will go to another window.
LRESULT PDialog::HandleCaptureChanged(const NativeMessage& message) {
  if (VantorFrameworkView* canvas = GetCanvasView()) canvas->AbortDrag();
  return CDialog::HandleCaptureChanged(message);
}

}  // namespace Project

namespace Vantor {

void CWindowBuilder<Project::PDialog>::InitWindow(CWindow* window, CViewParams& params) {
  CWindowBuilder<CWindow>::InitWindow(window, params);
  static_cast<Project::PDialog*>(window)->SetMinimumSize(params.GetField(LayoutField::kWidth),
                                                         params.GetField(LayoutField::kHeight));
}

}  // namespace Vantor
