#include "framework/window/CProcess.h"

#include <algorithm>
#include <mutex>
#include <utility>

#include "framework/foundation/CIdleTask.h"
#include "framework/foundation/CMessage.h"
#include "framework/foundation/CReporter.h"
#include "framework/foundation/Clock.h"
#include "framework/foundation/Language.h"
#include "framework/foundation/Module.h"
#include "framework/foundation/StandardIDs.h"
#include "framework/menus/CKeyboardMessage.h"
#include "framework/menus/MenuMessages.h"
#include "framework/window/CDesktop.h"
#include "framework/window/CMenuBar.h"
#include "framework/window/CPopup.h"
#include "framework/window/CTimer.h"
#include "framework/window/CTipWindow.h"
#include "platform/Accelerators.h"
#include "platform/Drawing.h"
#include "platform/Kernel.h"

namespace Vantor {
namespace {

constinit CProcess* currentProcess = nullptr;

constexpr UINT kWakePeriod = 100;  // milliseconds

struct ClassNameRow {
  std::uint32_t kind;
  LPCWSTR name;
};
constexpr ClassNameRow kClassNames[] = {
    {2, u"Vantor_ModalClass"},   {3, u"Vantor_FloatingClass"}, {4, u"Vantor_PopupClass"},
    {5, u"Vantor_LayeredClass"}, {6, u"Vantor_MDIFrameClass"}, {7, u"Vantor_MDIChildClass"},
};

constexpr std::uint32_t kSignatures[] = {0x5677696E, 0x566D7677, 0x5663746C, 0x56706F70,
                                         0x56636278};  // Vwin, Vmvw, Vctl, Vpop, Vcbx

LPCWSTR GetFrameworkClassName(std::uint32_t kind) {
  const auto* row = std::ranges::find(kClassNames, kind, &ClassNameRow::kind);
  return row == std::end(kClassNames) ? u"Vantor_WindowClass" : row->name;
}

std::uint32_t GetFrameworkSignature(std::uint32_t kind) {
  return kSignatures[kind < std::size(kSignatures) ? kind : 0];
}

// Presses and double clicks of any button, inside a window or on its frame.
bool IsPress(UINT message) {
  constexpr UINT kPresses[] = {WM_LBUTTONDOWN, WM_LBUTTONDBLCLK, WM_RBUTTONDOWN, WM_RBUTTONDBLCLK,
                               WM_MBUTTONDOWN, WM_MBUTTONDBLCLK, WM_XBUTTONDOWN, WM_XBUTTONDBLCLK};
  constexpr UINT kToFrame = WM_LBUTTONDOWN - WM_NCLBUTTONDOWN;
  return std::ranges::any_of(
      kPresses, [message](UINT press) { return message == press || message == press - kToFrame; });
}

bool IsUndoCommand(CCommandID command) {
  return command == kCommandUndo || command == kCommandRedo || command == kCommandUndoRedo ||
         command == kCommandStepBackward || command == kCommandStepForward;
}

// A key that is held down strikes again and again.
bool HasRepeatBit(const MSG& message) { return message.lParam & (1 << 30); }

void TellDesktop(bool appActive) {
  if (CDesktop* desktop = CServiceT<CDesktop>::Get(false)) desktop->SetAppActive(appActive);
}

}  // namespace

LPCWSTR FindWindowClassName(std::uint32_t kind) {
  return currentProcess ? currentProcess->GetWindowClassName(kind) : GetFrameworkClassName(kind);
}

std::uint32_t FindWindowSignature(std::uint32_t kind) {
  return currentProcess ? currentProcess->GetWindowSignature(kind) : GetFrameworkSignature(kind);
}

CProcess::CProcess() : CExecutable(nullptr, CObjID(), true, true, false, false) {
  eventLock_.Init();
  currentProcess = this;
  CProcessAccess::SetCurrent(this);
  wakeTimer_ = SetTimer(nullptr, 0, kWakePeriod, nullptr);
  CMessenger::SetTarget(true);
}

CProcess::~CProcess() {
  while (!events_.empty()) events_.pop_back();
  undoHandler_.reset();
  keyHandler_.reset();
  KillTimer(nullptr, wakeTimer_);
  PassQuitOn();
  currentProcess = nullptr;
  CProcessAccess::SetCurrent(nullptr);
}

CProcess* CProcess::GetProcess() { return currentProcess; }

// Posted events

void CProcess::PostProcessEvent(std::unique_ptr<CProcessEvent> event) {
  if (!event) return;
  const std::lock_guard lock(eventLock_);
  const auto place = std::ranges::find_if(events_, [&event](const auto& waiting) {
    return waiting->GetPriority() >= event->GetPriority();
  });
  events_.insert(place, std::move(event));
}

void CProcess::ForgetMessengerEvents(CMessenger* messenger) {
  std::vector<std::unique_ptr<CProcessEvent>> pointless;  // destroyed outside the lock
  const std::lock_guard lock(eventLock_);
  for (std::size_t i = events_.size(); i-- > 0;) {
    events_[i]->ForgetMessenger(messenger);
    if (events_[i]->IsValid()) continue;
    pointless.push_back(std::move(events_[i]));
    events_.erase(events_.begin() + static_cast<std::ptrdiff_t>(i));
  }
}

const CProcessEvent* CProcess::PeekProcessEvent() const {
  const std::lock_guard lock(eventLock_);
  return events_.empty() ? nullptr : events_.back().get();
}

bool CProcess::HasPendingEvents() const {
  if (PeekProcessEvent()) return true;
  MSG message;
  return PeekMessageW(&message, nullptr, 0, 0, PM_NOREMOVE);
}

bool CProcess::IsEventDue(bool messageWaits) const {
  const CProcessEvent* next = PeekProcessEvent();
  if (!next) return false;
  if (!messageWaits || next->GetPriority() > 0) return true;
  return next->GetPriority() == 0 &&
         GetSecondsBetween(MessageTimeSeconds(message_), next->GetTime()) <= 0;
}

void CProcess::RunProcessEvent() {
  std::unique_ptr<CProcessEvent> event;
  {
    const std::lock_guard lock(eventLock_);
    if (events_.empty()) return;
    event = std::move(events_.back());
    events_.pop_back();
  }
  event->Run();
}

// The event step

bool CProcess::DoEventStep(std::uint32_t flags) {
  try {
    return DoUnguardedStep(flags);
  } catch (...) {
    ReportCurrentException();
    return true;
  }
}

bool CProcess::DoUnguardedStep(std::uint32_t flags) {
  const bool usesIdle = !(flags & kStep_NoIdle);
  const bool adjustsCursor = !(flags & kStep_NoCursor);

  const bool messageWaits = PeekMessageW(&message_, nullptr, 0, 0, PM_NOREMOVE) > 0;
  if (!adjustsCursor) {
    CView::ClearHoverView();
  } else {
    AdjustCursor(messageWaits ? CEventInfo(message_) : GetPresentEvent());
  }
  if (IsEventDue(messageWaits)) {
    RunProcessEvent();
    return true;
  }

  if (TakeMessage(!(flags & kStep_NoWait) && !(usesIdle && HasIdleTask()))) {
    if (adjustsCursor) AdjustCursor(CEventInfo(message_));
    if (HandleMessage(message_)) return true;
  }
  if (usesIdle) RunIdleTask();
  CTimer::FireDueTimers(GetTickSeconds());
  return false;
}

bool CProcess::TakeMessage(bool wait) {
  if (wait) {
    // Below 0 it failed and there is no message; 0 is a request to quit.
    if (GetMessageW(&message_, nullptr, 0, 0) < 0) return false;
  } else if (PeekMessageW(&message_, nullptr, 0, 0, PM_REMOVE) <= 0) {
    return false;
  }
  if (message_.message != WM_QUIT) return true;
  ++quitCount_;
  quitCode_ = static_cast<int>(message_.wParam);
  return false;
}

void CProcess::PassQuitOn() {
  if (quitCode_) PostQuitMessage(*std::exchange(quitCode_, std::nullopt));
}

// By value: a handler may run a loop of its own, and message_ is another one afterwards.
bool CProcess::HandleMessage(MSG message) {
  if (!PreTranslateMessage(message)) return true;

  const HWND client = GetMDIClient();
  if (client && TranslateMDISysAccel(client, &message)) return true;

  HWND window = message.hwnd;
  const HACCEL accelerators = GetAccelerators(window);
  if (accelerators && TranslateAcceleratorW(window, accelerators, &message)) return true;

  if (TranslateKeyMessage(message)) return true;
  TranslateMessage(&message);
  DispatchMessageW(&message);
  return message.message != WM_TIMER && message.message != WM_PAINT;
}

bool CProcess::PreTranslateMessage(const MSG& message) {
  CTipWindow::Get().FilterMessage(message);
  if (!IsPress(message.message) || !CPopup::AnyOpen()) return true;
  if (CWindow* window = CWindow::FindWindowOrAncestor(message.hwnd)) {
    return CPopup::FilterMouseDown(window, {message.pt.x, message.pt.y});
  }
  CPopup::CloseAll(true);
  return true;
}

bool CProcess::TranslateKeyMessage(const MSG& message) {
  if (message.message != WM_KEYDOWN && message.message != WM_SYSKEYDOWN) return false;
  CKeyHandler* handler = GetKeyHandler();
  return handler && handler->HandleKey(CKeyboardMessage(message, HasRepeatBit(message)));
}

double CProcess::GetCurrentMessageTime() const { return MessageTimeSeconds(message_); }

void CProcess::AdjustCursor(const CEventInfo& event) {
  CWindow* window = appActive_ ? CWindow::FindWindowAtScreenPoint(event.location) : nullptr;
  if (!window || !window->IsActiveAt(event.location)) return CView::ClearHoverView();
  if (!window->WantsMouseEvents()) {
    SetCursor(LoadCursorW(nullptr, IDC_ARROW));
    return CView::ClearHoverView();
  }
  const CDesktop* desktop = CServiceT<CDesktop>::Get(false);
  if (!desktop || window != desktop->GetDragWindow()) window->MouseOver(event);
}

// The application

void CProcess::SuspendTree() {
  if (appActive_) {
    CExecutable::SuspendTree();
    appActive_ = false;
    TellDesktop(false);
  }
  CView::ClearHoverView();
}

void CProcess::ResumeTree(bool activate) {
  if (appActive_) return;
  appActive_ = true;
  CExecutable::ResumeTree(activate);
  if (CMessenger* target = GetTarget()) target->TargetGained();
  TellDesktop(true);
  if (keyHandler_) keyHandler_->Activate();
}

void CProcess::BringToFront() {
  const HWND window = GetNativeWindow();
  if (!window) return;
  if (IsIconic(window)) ShowWindow(window, SW_RESTORE);
  if (window != GetForegroundWindow()) SetForegroundWindow(window);
}

double CProcess::GetWaitInterval(bool isUrgent) const {
  if (appActive_) return isUrgent ? 0 : 1;
  return isUrgent ? 0.5 : 2;
}

int CProcess::TakeStartShowCommand() {
  return std::exchange(started_, true) ? 0 : GetStartShowCommand();
}

void CProcess::BeginModal() { CServiceT<CDesktop>::Get(true)->BeginModal(); }

void CProcess::EndModal() {
  if (CDesktop* desktop = CServiceT<CDesktop>::Get(false)) desktop->EndModal();
}

void CProcess::ModalChanged() {
  if (CMenuBar* bar = GetMenuBar()) bar->UpdateStatus();
}

void CProcess::ShowHelpText(const CString& text, CView* view) {
  if (CWindow* window = view ? view->GetWindow() : nullptr) window->ShowHelpText(text, view);
}

CKeyHandler* CProcess::GetKeyHandler() {
  if (!keyHandler_) keyHandler_ = MakeKeyHandler();
  return keyHandler_.get();
}

CUndoHandler* CProcess::GetUndoHandler() {
  if (!undoHandler_) undoHandler_ = MakeUndoHandler();
  return undoHandler_.get();
}

CAuxTable* CProcess::GetAuxTable() {
  if (!auxTable_) auxTable_ = MakeAuxTable();
  return auxTable_.get();
}

CString CProcess::GetUILanguage() { return GetFrameworkLanguage(); }

LPCWSTR CProcess::GetWindowClassName(std::uint32_t kind) const {
  return GetFrameworkClassName(kind);
}

std::uint32_t CProcess::GetWindowSignature(std::uint32_t kind) const {
  return GetFrameworkSignature(kind);
}

// As a messenger

bool CProcess::HandleCommand(const CCommandMessage& message) {
  if (IsUndoCommand(message.GetCommand())) {
    CUndoHandler* handler = GetUndoHandler();
    if (handler) handler->Do(message.GetCommand());
    return handler;
  }
  if (message.GetCommand() != kCommandQuit) return false;
  if (CExecutable* modal = GetModalExecutable()) {
    modal->RequestClose(true);
  } else {
    SetCloseRequest(true);
  }
  return true;
}

bool CProcess::HandleMenu(const CMenuMessage& message) {
  const CDesktop* desktop = CServiceT<CDesktop>::Get(false);
  const bool isFree = appActive_ && !(desktop && desktop->IsModal());
  CUndoHandler* handler =
      isFree && IsUndoCommand(message.GetCommand()) ? GetUndoHandler() : nullptr;
  CString text;
  if (!handler || !handler->CanDo(message.GetCommand(), text)) return false;
  message.Enable(true);
  message.SetText(text);
  return true;
}

bool CProcess::HandleKey(const CKeyboardMessage& message) {
  return CWindow::HandleLeftoverKey(message);
}

}  // namespace Vantor
