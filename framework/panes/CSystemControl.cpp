#include "framework/panes/CSystemControl.h"

#include <algorithm>
#include <utility>

#include "framework/foundation/CActivationContext.h"
#include "framework/foundation/CException.h"
#include "framework/foundation/CReporter.h"
#include "framework/foundation/Module.h"
#include "framework/foundation/Rects.h"
#include "framework/window/CProcess.h"
#include "framework/window/CWindow.h"
#include "platform/Drawing.h"
#include "platform/Windows.h"

namespace Vantor {
namespace {

CRect Shrink(const CRect& frame, const CRect& by) {
  const CRect inner = ShrinkBy(frame, by);
  return {inner.left, inner.top, std::max(inner.left, inner.right),
          std::max(inner.top, inner.bottom)};
}

const CPaneBuilder<CSystemControl> builder("CSystemControl");

}  // namespace

CSystemControl::CSystemControl(CView* parent, CViewParams& params, const CRect& insets,
                               const CFont& font, std::uint32_t forcedOptions)
    : CSystemControl(parent, params, params.GetFrameInterior(parent), insets,
                     params.GetViewOptions(0, 0, forcedOptions), params.GetViewBinding(0),
                     params.GetViewID(CObjID()), font) {}

CSystemControl::CSystemControl(CView* parent, CViewParams& params, const CRect& frame,
                               const CRect& insets, std::uint32_t options, std::uint32_t binding,
                               CObjID id, const CFont& font)
    : CSystemControl(parent, frame, insets, options, binding, id, font) {
  params.ApplyTips(*this);
}

CSystemControl::CSystemControl(CView* parent, const CRect& frame, const CRect& insets,
                               std::uint32_t options, std::uint32_t binding, CObjID id,
                               const CFont& font)
    : CPane(parent, GrowBy(frame, insets), options | kView_InvalidOnActivate,
            binding | kBind_PortCoordinates, id),
      insets_(insets),
      font_(font) {}

void CSystemControl::Dispose() {
  if (handle_) {
    if (CWindow* window = GetWindow()) window->RemoveNativeControl(this);
    const HWND handle = std::exchange(handle_, nullptr);
    SetWindowLongPtrW(handle, GWLP_USERDATA, 0);
    SetWindowLongPtrW(handle, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(nativeProc_));
    DestroyWindow(handle);
  }
  CPane::Dispose();
}

// The native window

void CSystemControl::CreateNative(LPCWSTR className, DWORD style, DWORD exStyle,
                                  std::uint32_t signature, void* details) {
  CWindow* window = GetWindow();
  if (!window || !window->GetHandle()) return;
  const CRect rect = LocalToContext(GetNativeRect());
  const CActivationContext context;
  const HWND handle =
      CreateWindowExW(exStyle, className, u"", WS_CHILD | WS_CLIPSIBLINGS | style, rect.left,
                      rect.top, rect.GetWidth(), rect.GetHeight(), window->GetHandle(),
                      reinterpret_cast<HMENU>(std::uintptr_t{FindWindowSignature(signature)}),
                      GetApplicationModule(), details);
  CSystemError::ThrowIfNull(handle);
  handle_ = handle;
  SetWindowLongPtrW(handle_, GWLP_USERDATA, reinterpret_cast<LONG_PTR>(static_cast<CView*>(this)));
  nativeProc_ = reinterpret_cast<WNDPROC>(
      SetWindowLongPtrW(handle_, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(WindowProc)));
  SendMessageW(handle_, WM_SETFONT, reinterpret_cast<WPARAM>(font_.GetHandle()), FALSE);
  window->AddNativeControl(this);
}

void CSystemControl::ShowNative() {
  if (!handle_) return;
  PlaceNativeWindow();
  ShowWindow(handle_, IsShown() ? SW_SHOW : SW_HIDE);
  EnableWindow(handle_, IsEnabledNow() && IsNativeActive() && CanBeEnabled());
}

// Outside of every window the native one is hidden in the last.
void CSystemControl::SetParent(CView* parent) {
  CWindow* former = GetWindow();
  CPane::SetParent(parent);
  if (!handle_) return;
  CWindow* present = GetWindow();
  if (present != former) {
    if (former) former->RemoveNativeControl(this);
    if (present) {
      ::SetParent(handle_, present->GetHandle());
      // Where new ones go too: views in front come first.
      SetWindowPos(handle_, HWND_BOTTOM, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
      present->AddNativeControl(this);
    }
  }
  ShowNative();
}

CRect CSystemControl::GetNativeRect() const { return Shrink(GetLayoutContent(), insets_); }

CRect CSystemControl::GetFrame() const { return Shrink(CPane::GetFrame(), insets_); }

// The system knows only the window around the control, not the views between them: it is told what
// they show of it. A control that they show nothing of is put where nobody sees it.
void CSystemControl::PlaceNativeWindow() {
  if (!handle_) return;
  const CRect rect = LocalToContext(GetNativeRect());
  CRect shown = GetParentView() ? rect : CRect{};
  for (const CView* view = GetParentView(); view; view = view->GetParentView()) {
    shown = shown.Intersect(view->LocalToContext(view->GetBounds()));
  }
  const CPoint place = shown.IsEmpty() ? CPoint{4096, 4096} : rect.GetTopLeft();
  const BOOL redraw = IsWindowVisible(handle_);
  MoveWindow(handle_, place.x, place.y, rect.GetWidth(), rect.GetHeight(), redraw);
  shown.Offset(-place.x, -place.y);
  const bool isWhole = shown == CRect{0, 0, rect.GetWidth(), rect.GetHeight()};
  SetWindowRgn(handle_,
               isWhole ? nullptr : CreateRectRgn(shown.left, shown.top, shown.right, shown.bottom),
               redraw);
}

void CSystemControl::ResizeWithParent(const CRect& delta) {
  CPane::ResizeWithParent(delta);
  PlaceNativeWindow();
}

void CSystemControl::Draw(const CDrawRequest&) {
  if (!handle_) return;
  InvalidateRect(handle_, nullptr, FALSE);
  UpdateWindow(handle_);
}

bool CSystemControl::DidScrollHook(std::int32_t, std::int32_t) {
  if (!IsShown()) return false;
  InvalidateAll();
  return true;
}

// Text and font

CString CSystemControl::GetText() const { return GetNativeText(handle_); }

void CSystemControl::SetText(const CString& text) {
  if (!handle_) return;
  CString shown = text;
  SetWindowTextW(handle_, shown.Localize().ToWide().c_str());
  if (IsShown()) InvalidateAll();
}

void CSystemControl::SetFont(const CFont& font) {
  const CFont former = std::exchange(font_, font);  // the control lets go of it first
  if (!handle_) return;
  SendMessageW(handle_, WM_SETFONT, reinterpret_cast<WPARAM>(font_.GetHandle()), FALSE);
  if (IsShown()) InvalidateAll();
}

// State

void CSystemControl::OnShow() {
  if (handle_) ShowWindow(handle_, SW_SHOW);
}

void CSystemControl::OnHide() {
  if (handle_) ShowWindow(handle_, SW_HIDE);
}

void CSystemControl::OnEnable() {
  if (handle_ && IsNativeActive() && CanBeEnabled()) EnableWindow(handle_, TRUE);
}

void CSystemControl::OnDisable() {
  if (handle_) EnableWindow(handle_, FALSE);
}

void CSystemControl::Activate() {
  CPane::Activate();
  if (IsEnabledNow()) OnEnable();
}

void CSystemControl::Deactivate() {
  if (handle_) EnableWindow(handle_, FALSE);
  CPane::Deactivate();
}

// Messages

bool CSystemControl::AnswerNotice(const NativeMessage& message) {
  switch (message.message) {
    case WM_COMMAND:
      return HandleNotification(HIWORD(message.wParam));
    case WM_HSCROLL:
    case WM_VSCROLL:
      return HandleScroll(LOWORD(message.wParam),
                          static_cast<std::int16_t>(HIWORD(message.wParam)));
    case WM_DRAWITEM:
      return HandleDrawItem(*reinterpret_cast<const DRAWITEMSTRUCT*>(message.lParam));
    default:
      return false;
  }
}

// No exception crosses the system.
LRESULT CALLBACK CSystemControl::WindowProc(HWND window, UINT message, WPARAM wParam,
                                            LPARAM lParam) {
  auto* pane = static_cast<CSystemControl*>(CWindow::FindControlView(window));
  if (!pane) return 0;
  try {
    return pane->HandleMessage({message, wParam, lParam});
  } catch (...) {
    ReportCurrentException();
    return 0;
  }
}

LRESULT CSystemControl::CallNativeProc(const NativeMessage& message) {
  return CallWindowProcW(nativeProc_, handle_, message.message, message.wParam, message.lParam);
}

LRESULT CSystemControl::HandleMessage(const NativeMessage& message) {
  switch (message.message) {
    case WM_SETFOCUS:
      return HandleSetFocus(message);
    case WM_SETCURSOR:
      return TRUE;  // the framework sets it, over controls too
    case WM_KEYDOWN:
    case WM_KEYUP:
    case WM_CHAR:
    case WM_DEADCHAR:
      return HandleKeyMessage(message);
    case WM_SYSKEYDOWN:
    case WM_SYSKEYUP:
    case WM_SYSCHAR:
    case WM_SYSDEADCHAR:
      return HandleSysKeyMessage(message);
    case WM_LBUTTONDBLCLK:
      return HandleLeftDoubleClick(message);
    case WM_LBUTTONDOWN:
    case WM_LBUTTONUP:
    case WM_RBUTTONDOWN:
    case WM_RBUTTONUP:
    case WM_RBUTTONDBLCLK:
      return HandleButton(message);
    default:
      return CallNativeProc(message);
  }
}

// A click takes the keyboard from nobody who refuses to give it up.
LRESULT CSystemControl::HandleButton(const NativeMessage& message) {
  const bool hadKeys = IsTarget();
  if (!hadKeys && !CanSwitchTarget(SupressesSurrenders())) return 0;
  const CViewWatch watch(this);
  const LRESULT result = CallNativeProc(message);
  if (!watch.IsAlive()) return result;
  if (!hadKeys) hasKeysByClick_ = IsTarget();
  if (message.message == WM_LBUTTONUP) EndClick();
  return result;
}

void CSystemControl::EndClick() {
  if (!HasNoFocusOnClick() || NeedsKeys() || !std::exchange(hasKeysByClick_, false)) return;
  if (IsTarget()) PassTargetUp(false);
}

LRESULT CSystemControl::HandleKeyMessage(const NativeMessage& message) {
  if (CWindow* window = GetWindow()) window->TranslateKey(message, true);
  return 0;
}

LRESULT CSystemControl::HandleSysKeyMessage(const NativeMessage& message) {
  const CViewWatch watch(this);
  CWindow* window = GetWindow();
  if (window && message.message == WM_SYSKEYDOWN) window->SetShowAccelerators(true);
  if (window && window->TranslateKey(message, false)) return 0;
  return watch.IsAlive() ? CallNativeProc(message) : 0;
}

LRESULT CSystemControl::HandleSetFocus(const NativeMessage& message) {
  const CViewWatch watch(this);
  const LRESULT result = CallNativeProc(message);
  if (watch.IsAlive() && handle_ && ::GetFocus() == handle_) SwitchTarget(true);
  CWindow* window = watch.IsAlive() ? GetWindow() : nullptr;
  if (window) window->SetShowFocusRects(true);
  return result;
}

// A bare one shows nothing.
CView* CPaneBuilder<CSystemControl>::Build(CView* parent, CViewParams& params) {
  return new CSystemControl(parent, params, {}, params.GetControlFont());  // the parent owns it
}

}  // namespace Vantor
