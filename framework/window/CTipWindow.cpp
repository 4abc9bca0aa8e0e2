#include "framework/window/CTipWindow.h"

#include <utility>

#include "framework/foundation/CActivationContext.h"
#include "framework/foundation/Clock.h"
#include "framework/foundation/Module.h"
#include "framework/foundation/Rects.h"
#include "framework/window/CProcess.h"
#include "framework/window/CTip.h"
#include "framework/window/CWindow.h"
#include "platform/Controls.h"
#include "platform/Kernel.h"
#include "platform/Windows.h"

namespace Vantor {
namespace {

constexpr LPARAM kMostWidth = 300;   // of a text, which then breaks
constexpr double kFollowTime = 1.0;  // seconds

CString Localized(CString text) { return text.Localize(); }

}  // namespace

CTipWindow& CTipWindow::Get() {
  static CTipWindow window;
  return window;
}

bool CTipWindow::IsVisible() const { return window_ && IsWindowVisible(window_); }

void CTipWindow::NoteHidden() {
  recentlyHidden_ = true;
  lastHiddenTime_ = GetTickSeconds();
}

void CTipWindow::ShowTip(CTip* tip, CTip* former) {
  if (former) {
    if (IsVisible()) NoteHidden();
    Close();
  }
  if (!tip) return;
  const bool follows = std::exchange(recentlyHidden_, false);
  Open(*tip, follows && GetSecondsBetween(lastHiddenTime_, GetTickSeconds()) <= kFollowTime);
}

// The tool is the native control of the owner, if it has one: only that gets to see the mouse. Of a
// disabled one the window around it does.
void CTipWindow::Open(const CTip& tip, bool immediately) {
  Close();
  CView* owner = tip.GetOwner();
  CWindow* window = owner ? owner->GetWindow() : nullptr;
  if (!window || !window->GetHandle()) return;
  CRect area = tip.GetRect();
  if (area.IsEmpty()) area = owner->GetTipArea(owner->ScreenToLocal(GetMouseLocation()));
  if (area.IsEmpty()) return;

  const CActivationContext context;
  window_ = CreateWindowExW(0, TOOLTIPS_CLASSW, nullptr, TTS_ALWAYSTIP, CW_USEDEFAULT,
                            CW_USEDEFAULT, CW_USEDEFAULT, CW_USEDEFAULT, nullptr, nullptr,
                            GetApplicationModule(), nullptr);
  if (!window_) return;
  SendMessageW(window_, TTM_SETMAXTIPWIDTH, 0, kMostWidth);

  text_ = Localized(tip.GetText()).ToWide();
  TOOLINFOW tool{};
  tool.cbSize = sizeof(tool);
  tool.uFlags = TTF_TRANSPARENT;
  tool.hwnd = window->GetHandle();
  tool.rect = ToRECT(owner->LocalToContext(area));
  tool.lpszText = text_.empty() ? LPSTR_TEXTCALLBACKW : text_.data();
  const HWND control = owner->GetFocusWindow();
  if (control && control != tool.hwnd && IsWindowEnabled(control)) {
    tool.uFlags |= TTF_IDISHWND;
    tool.uId = reinterpret_cast<UINT_PTR>(control);
  } else {
    tool.uId = tip.GetKind();
  }
  SendMessageW(window_, TTM_ADDTOOLW, 0, reinterpret_cast<LPARAM>(&tool));
  if (immediately) SendMessageW(window_, TTM_SETDELAYTIME, TTDT_INITIAL, 0);
}

void CTipWindow::Close() {
  if (const HWND window = std::exchange(window_, nullptr)) {
    SendMessageW(window, TTM_POP, 0, 0);
    DestroyWindow(window);
  }
}

void CTipWindow::AnswerTextRequest(NMTTDISPINFOW& request) {
  const CTip* tip = CTip::GetCurrent();
  if (!tip || !tip->GetOwner()) return;
  const CString text = tip->GetOwner()->GetTipText();
  if (text.IsEmpty()) return;
  SendMessageW(window_, TTM_SETMAXTIPWIDTH, 0, kMostWidth);
  text_ = text.ToWide();
  request.lpszText = text_.data();
  request.uFlags |= TTF_DI_SETITEM;
}

bool CTipWindow::HideTip() {
  if (!IsVisible()) return false;
  recentlyHidden_ = false;
  Close();
  return true;
}

// The tip window goes by itself when the mouse leaves its tool.
void CTipWindow::FilterMessage(const MSG& message) {
  if (!CTip::GetCurrent()) return;
  DWORD process = 0;
  if (window_ && message.message == WM_MOUSEMOVE) {
    GetWindowThreadProcessId(message.hwnd, &process);
    if (process != GetCurrentProcessId()) return;
    const bool wasVisible = IsVisible();
    SendMessageW(window_, TTM_RELAYEVENT, 0, reinterpret_cast<LPARAM>(&message));
    if (wasVisible && !IsVisible()) NoteHidden();
  }
  const bool isKey = message.message >= WM_KEYFIRST && message.message <= WM_KEYLAST;
  const bool isPress = message.message > WM_MOUSEMOVE && message.message <= WM_MOUSELAST;
  if (isKey || isPress) CTip::GetCurrent()->Dismiss();
}

void CTipWindow::ShowHelp(CTip* tip) {
  CProcess* process = CProcess::GetProcess();
  if (!process) return;
  if (!tip) return process->ShowHelpText({}, nullptr);
  CView* owner = tip->GetOwner();
  const CString text = Localized(tip->GetText());
  process->ShowHelpText(text.IsEmpty() && owner ? owner->GetHelpText() : text, owner);
}

}  // namespace Vantor
