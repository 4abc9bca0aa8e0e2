// The window as a whole: its native window, its views, opening and closing.
#include "framework/window/CWindow.h"

#include <algorithm>
#include <utility>

#include "framework/draw/CDrawTools.h"
#include "framework/foundation/CActivationContext.h"
#include "framework/foundation/CException.h"
#include "framework/foundation/CMessage.h"
#include "framework/foundation/CReporter.h"
#include "framework/foundation/Module.h"
#include "framework/foundation/StandardIDs.h"
#include "framework/window/CDesktop.h"
#include "framework/window/CMenuBar.h"
#include "framework/window/CProcess.h"
#include "framework/window/CWinDragTarget.h"
#include "framework/window/WindowClasses.h"
#include "framework/window/WindowStyle.h"
#include "platform/DragDrop.h"
#include "platform/Kernel.h"
#include "platform/Menus.h"

namespace Vantor {
namespace {

// A native window is made here, out of sight, and placed later.
constexpr CRect kFirstFrame{10000, 10000, 10100, 10100};

std::uint32_t ImplyTargeting(std::uint32_t options) {
  if (options & kWin_CanTabStop) options |= kWin_CanBullseye;
  if (options & kWin_CanBullseye) options |= kWin_CanTarget;
  return options;
}

const CWinClass& FindClass(EWindowKind kind) {
  if (kind == kWin_MDIDocument) return *CServiceT<CMDIDocClass>::Get(true);
  if (kind == kWin_Layered) return *CServiceT<CLayeredWindowClass>::Get(true);
  return *CServiceT<CWindowClass>::Get(true);
}

// The region may be of the window or of one around it.
template <typename Visit>
void VisitVisibleChildren(HWND window, Visit visit) {
  struct Walk {
    HWND window;
    Visit& visit;
  } walk{window, visit};
  EnumChildWindows(
      window,
      [](HWND child, LPARAM parameter) -> BOOL {
        auto& [parent, visit] = *reinterpret_cast<Walk*>(parameter);
        if (!IsWindowVisible(child)) return TRUE;
        POINT corner{};
        MapWindowPoints(child, parent, &corner, 1);
        visit(child, CPoint{corner.x, corner.y});
        return TRUE;
      },
      reinterpret_cast<LPARAM>(&walk));
}

}  // namespace

CString GetNativeText(HWND window) {
  std::u16string wide(static_cast<std::size_t>(GetWindowTextLengthW(window)) + 1, u'\0');
  wide.resize(
      static_cast<std::size_t>(GetWindowTextW(window, wide.data(), static_cast<int>(wide.size()))));
  return CString(std::u16string_view(wide));
}

CWindow::CWindow(CExecutable* parent, EWindowKind kind, std::uint32_t options,
                 const CWindowState& state, CObjID id, bool opensWithParent)
    : CContext(parent, {}, kView_Invisible | kView_Disabled | kView_InvalidOnActivate, id),
      CExecutable(parent, opensWithParent, options & kWin_AutoDelete),
      kind_(kind),
      options_(ImplyTargeting(options)),
      placement_(*this, state) {
  CServiceT<CDesktop>::Get(true);
}

CWindow::~CWindow() { Dispose(); }

void CWindow::Dispose() {
  try {
    Close();
    DestroyNativeWindow();
  } catch (...) {
    ReportCurrentException();
  }
  DetachMenuBar();
}

// All windows

void CWindow::VisitWindows(const std::function<void(CWindow&)>& visit) {
  EnumThreadWindows(
      GetCurrentThreadId(),
      [](HWND handle, LPARAM parameter) -> BOOL {
        CWindow* window = FromHWND(handle);
        if (!window) return TRUE;
        try {
          (*reinterpret_cast<const std::function<void(CWindow&)>*>(parameter))(*window);
        } catch (...) {  // one window's trouble is not that of the others
        }
        return TRUE;
      },
      reinterpret_cast<LPARAM>(&visit));
}

void CWindow::UpdateAllWindows() {
  UpdateWindow(nullptr);
  VisitWindows([](CWindow& window) { window.RedrawAll(); });
}

bool CWindow::IsFloatingOrFrame() const {
  return IsFloating() || kind_ == kWin_TopmostTool || kind_ == kWin_MDIFrame;
}

CWindow* CWindow::FromHWND(HWND window) {
  DWORD process = 0;
  GetWindowThreadProcessId(window, &process);
  if (process != GetCurrentProcessId()) return nullptr;
  const auto mark = static_cast<std::uint32_t>(GetWindowLongPtrW(window, GWLP_USERDATA));
  if (mark != FindWindowSignature(0)) return nullptr;
  return reinterpret_cast<CWindow*>(GetWindowLongPtrW(window, 0));
}

CView* CWindow::FindControlView(HWND control) {
  if (!control) return nullptr;
  const auto mark = static_cast<std::uint32_t>(GetWindowLongPtrW(control, GWLP_ID));
  for (const std::uint32_t kind : {1, 2, 3, 4}) {
    if (mark == FindWindowSignature(kind)) {
      return reinterpret_cast<CView*>(GetWindowLongPtrW(control, GWLP_USERDATA));
    }
  }
  return nullptr;
}

CWindow* CWindow::FindWindowOrAncestor(HWND window) {
  for (; window; window = GetParent(window)) {
    if (CWindow* found = FromHWND(window)) return found;
  }
  return nullptr;
}

CWindow* CWindow::FindWindowAtScreenPoint(CPoint p) {
  return FindWindowOrAncestor(WindowFromPoint({p.x, p.y}));
}

bool CWindow::IsMainWindow() const {
  return !IsPopup() && !IsFloating() && kind_ != kWin_TopmostTool;
}

// The executable

void CWindow::Run() {
  auto* former = dynamic_cast<CView*>(GetTarget());
  CViewWatch watch(former);
  CExecutable::Run();
  if (watch.IsAlive() && former->IsReady()) former->SwitchTarget(true);
}

bool CWindow::CanClose() { return PassTargetUp(false); }

void CWindow::OnOpen() {
  try {
    BuildNativeWindow();
    if (!IsCreated()) FinishCreateTree();
    const CWindow* owner = IsFloating() ? GetOwnerWindow() : nullptr;
    if (owner) SetShowAccelerators(owner->ShowsAccelerators());
    if (!(options_ & kWin_OpenHidden)) ShowAndActivate();
  } catch (...) {
    OnClose();
    throw;
  }
}

void CWindow::OnClose() { DestroyNativeWindow(); }

// The native window

void CWindow::BuildNativeWindow() {
  if (handle_) return;
  const WindowStyle style = ChooseWindowStyle(kind_, options_);
  features_ = style.features;
  modal_ = kind_ == kWin_Dialog || kind_ == kWin_Alert;
  try {
    CreateNativeWindow(style.style, style.exStyle);
    SetTargetLevels(options_ & kWin_CanTarget, options_ & kWin_CanBullseye,
                    options_ & kWin_CanTabStop);
    ApplyWindowState();
    CProcess* process = CProcess::GetProcess();
    if (process && HasFeature(kWin_HasSizeBox)) process->MakeSizeBox(*this);
    CreateContent();
  } catch (...) {
    DestroyNativeWindow();
    throw;
  }
}

HWND CWindow::FindNativeParent() const {
  const HWND parent = GetSupervisor() ? GetSupervisor()->GetNativeWindow() : nullptr;
  if (kind_ != kWin_MDIDocument) return parent;
  const CWindow* frame = FromHWND(parent);
  return frame ? frame->GetMDIClient() : nullptr;
}

void CWindow::CreateNativeWindow(DWORD style, DWORD exStyle) {
  SetParentShown(true);
  SetParentEnabled(true);
  SetInvalidOnActivate(true);
  buttons_.Clear();
  nativeControls_.clear();

  const CActivationContext context;
  const HWND parent = FindNativeParent();
  handle_ = CreateWindowExW(exStyle, FindClass(kind_).GetName(), u"", style, kFirstFrame.left,
                            kFirstFrame.top, kFirstFrame.GetWidth(), kFirstFrame.GetHeight(),
                            parent, nullptr, GetApplicationModule(), nullptr);
  CSystemError::ThrowIfNull(handle_);
  parentHandle_ = parent;
  if (menuBar_) SetMenu(handle_, menuBar_->GetHandle());
  deviceContext_ = ::GetDC(handle_);
  placement_.UpdateFrameInsets();
  ShowWindow(handle_, SW_HIDE);
  SetWindowLongPtrW(handle_, 0, reinterpret_cast<LONG_PTR>(this));
  SetWindowLongPtrW(handle_, GWLP_USERDATA, FindWindowSignature(0));
  dropTarget_ = new CWinDragTarget(this);  // released in ReleaseNativeWindow
  if (AcceptsDroppedFiles()) DragAcceptFiles(handle_, TRUE);
}

void CWindow::DestroyNativeWindow() {
  if (!handle_) return;
  Hide();
  SetTargetLevels(false, false, false);
  DestroyContent();
  DeleteSubviews();
  Reset();
  ReleaseNativeWindow();
}

void CWindow::ReleaseNativeWindow() {
  buttons_.Clear();
  nativeControls_.clear();
  std::exchange(dropTarget_, nullptr)->Detach();

  // From here on messages find no window.
  SetWindowLongPtrW(handle_, GWLP_USERDATA, 0);
  SetWindowLongPtrW(handle_, 0, 0);
  const HWND handle = std::exchange(handle_, nullptr);
  SetMenu(handle, nullptr);  // it would go with the native window
  ReleaseDC(handle, std::exchange(deviceContext_, nullptr));
  if (IsMDIDocument()) {
    SendMessageW(parentHandle_, WM_MDIDESTROY, reinterpret_cast<WPARAM>(handle), 0);
  } else {
    DestroyWindow(handle);
  }
  parentHandle_ = nullptr;
  features_ = 0;
  placement_.Forget();
  modal_ = disabledOwner_ = false;
  hiddenBySuspend_ = deactivatedBySuspend_ = false;
}

void CWindow::SetModal(bool modal) {
  modal_ = modal;
  features_ = modal ? features_ | kWin_DisableOwner : features_ & ~kWin_DisableOwner;
}

CString CWindow::GetTitle() const { return GetNativeText(handle_); }

void CWindow::SetTitle(CString title) {
  if (!handle_) return;
  std::u16string text;
  title.Localize().GetWide(text);
  SetWindowTextW(handle_, text.c_str());
}

void CWindow::SetLargeIcon(HICON icon) {
  SendMessageW(handle_, WM_SETICON, ICON_BIG, reinterpret_cast<LPARAM>(icon));
}

void CWindow::SetSmallIcon(HICON icon) {
  SendMessageW(handle_, WM_SETICON, ICON_SMALL, reinterpret_cast<LPARAM>(icon));
}

void CWindow::SetAcceptsDroppedFiles(bool accepts) {
  for (std::uint32_t* set : {&options_, &features_}) {
    *set = accepts ? *set | kWin_DropFiles : *set & ~kWin_DropFiles;
  }
  if (handle_) DragAcceptFiles(handle_, accepts);
}

// The size

CPoint CWindow::GetFrameSize() const {
  const CRect frame = GetFrameRect();
  return {frame.GetWidth(), frame.GetHeight()};
}

CPoint CWindow::GetClientSize() const {
  const CRect client = GetPortRect();
  return {client.GetWidth(), client.GetHeight()};
}

void CWindow::SetClientSize(std::int32_t width, std::int32_t height) {
  if (width <= 0 || height <= 0) return;
  const CPoint origin = GetClientOrigin();
  SetClientRect({origin.x, origin.y, origin.x + width, origin.y + height});
}

void CWindow::CenterWindow(ECenter where) {
  const CWindow* owner = where == kCenter_Owner ? GetOwnerWindow() : nullptr;
  CRect area = owner ? owner->GetPlacedFrame()
                     : CServiceT<CDesktop>::Get(true)->GetMainMonitor().GetWorkArea();
  if (where == kCenter_Screen) area.Offset(-area.left, -area.top);
  placement_.CenterIn(area);
}

// The menu bar

void CWindow::SetMenuBar(CMenuBar* bar) {
  if (bar == menuBar_) return;
  DetachMenuBar();
  if (!bar) return;
  if (CWindow* former = bar->GetWindow()) former->DetachMenuBar();
  menuBar_ = bar;
  bar->SetWindow(this);
  if (!handle_) return;
  SetMenu(handle_, bar->GetHandle());
  RedrawMenuBar();
  placement_.UpdateFrameInsets();
}

void CWindow::DetachMenuBar() {
  if (!menuBar_) return;
  std::exchange(menuBar_, nullptr)->SetWindow(nullptr);
  if (!handle_) return;
  SetMenu(handle_, nullptr);
  placement_.UpdateFrameInsets();
}

void CWindow::RedrawMenuBar() {
  if (menuBar_ && handle_ && IsShown()) DrawMenuBar(handle_);
}

void CWindow::UpdateMenuBar() {
  if (menuBar_) menuBar_->UpdateStatus();
}

// The buttons

void CWindow::AddButton(CWindowButton* button) {
  buttons_.Add(button);
  if (IsShown()) UpdateDefaultHighlight();
}

void CWindow::RemoveButton(CWindowButton* button) {
  buttons_.Remove(button);
  if (IsShown()) UpdateDefaultHighlight();
}

// As a messenger

void CWindow::OnTargetChanged() {
  UpdateDefaultHighlight();
  UpdateMenuBar();
}

CMessenger* CWindow::FindChildByID(CObjID id) {
  CMessenger* found = FindSubviewByID(id);
  return found ? found : CExecutable::FindChildByID(id);
}

// Only this window: those that it belongs to stay open.
bool CWindow::HandleCommand(const CCommandMessage& message) {
  if (message.GetID() != kWindowCloseBox) return false;
  SetCloseRequest(true);
  return true;
}

// As a view and context

const CBrush* CWindow::GetBackgroundBrush(CPoint& patternOrigin) const {
  patternOrigin = {};
  return CDrawTools::Get()->GetButtonBrush();
}

void CWindow::SetRedrawOnResize(bool on) {
  placement_.SetRedrawOnResize(on);
  if (!on || !IsShown()) return;
  InvalidateAll();
  RedrawWindow(handle_, nullptr, nullptr,
               RDW_INVALIDATE | RDW_ALLCHILDREN | RDW_UPDATENOW | RDW_FRAME);
}

void CWindow::DrawTree(const CDrawRequest& request) {
  GetRedrawOnResize() ? DrawBuffered(request) : CContext::DrawTree(request);
}

CRegion CWindow::GetPendingRegion() const {
  CRegion pending = CContext::GetPendingRegion();
  if (!IsShown()) return pending;
  CRegion native;
  GetUpdateRgn(handle_, native.GetHandle(), FALSE);
  pending.Union(native, pending);
  VisitVisibleChildren(handle_, [&](HWND child, const CPoint& place) {
    GetUpdateRgn(child, native.GetHandle(), FALSE);
    native.Offset(place.x, place.y);
    pending.Union(native, pending);
  });
  return pending;
}

void CWindow::ValidatePendingRegion(const CRegion& region) {
  CContext::ValidatePendingRegion(region);
  if (!IsShown()) return;
  CRegion own = region;
  for (const CView* control : nativeControls_) {
    if (control->IsShown()) {
      CRect frame = control->GetBounds();
      const CPoint offset = control->GetContextOffset();
      frame.Offset(offset.x, offset.y);
      own.Subtract(frame, own);
    }
  }
  ValidateRgn(handle_, own.GetHandle());
}

void CWindow::InvalidatePendingRegion(const CRegion& region) {
  CContext::InvalidatePendingRegion(region);
  if (!IsShown()) return;
  InvalidateRgn(handle_, region.GetHandle(), FALSE);
  VisitVisibleChildren(handle_, [&region](HWND child, const CPoint& place) {
    RECT client{};
    GetClientRect(child, &client);
    CRegion part = region;
    part.Offset(-place.x, -place.y);
    if (part.Intersect(CRect{0, 0, client.right, client.bottom}, part)) {
      InvalidateRgn(child, part.GetHandle(), FALSE);
    }
  });
}

}  // namespace Vantor
