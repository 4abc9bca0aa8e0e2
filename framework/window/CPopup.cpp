#include "framework/window/CPopup.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "framework/foundation/CMessage.h"
#include "framework/foundation/Clock.h"
#include "framework/foundation/StandardIDs.h"
#include "framework/menus/CKeyboardMessage.h"
#include "framework/window/CTracker.h"

namespace Vantor {
namespace {

constexpr std::int32_t kDragBegins = 3;  // pixels from the press

// They outlive every static object: pop-ups may still end while the library unloads.
struct PopupLists {
  std::vector<CPopup*> all;
  std::vector<CPopup*> open;  // the newest first
};
constinit PopupLists* lists = nullptr;

PopupLists& GetLists() {
  if (!lists) lists = new PopupLists;
  return *lists;
}
[[gnu::destructor(101)]] void FreeLists() { delete std::exchange(lists, nullptr); }

std::vector<CPopup*>& GetPopups() { return GetLists().all; }
std::vector<CPopup*>& GetOpenPopups() { return GetLists().open; }

bool IsAmongOpen(const CPopup* popup) {
  return std::ranges::find(GetOpenPopups(), popup) != GetOpenPopups().end();
}

// Whether the messengers above pass the keyboard on; a plain pane around the opener doesn't.
bool CanHoldKeyboard(const CView& view) {
  for (const CMessenger* above = view.GetSupervisor(); above; above = above->GetSupervisor()) {
    if (!above->IsActive()) return false;
  }
  return view.IsReady();
}

// Handlers of a closing may close, open and delete other pop-ups.
template <typename Condition>
bool CloseIf(bool repaint, Condition condition) {
  bool closed = false;
  for (CPopup* popup : std::vector(GetOpenPopups())) {
    if (!IsAmongOpen(popup) || !condition(popup)) continue;
    popup->Close();
    closed = true;
  }
  if (repaint && closed) CWindow::UpdateAllWindows();
  return closed;
}

}  // namespace

CPopup::CPopup(CView* opener, std::uint32_t options, const CWindowState& state, CObjID id)
    : CPopup(opener ? opener->GetWindow() : nullptr, opener, options, state, id) {}

CPopup::CPopup(CExecutable* parent, CView* opener, std::uint32_t options, const CWindowState& state,
               CObjID id)
    : CWindow(parent, kWin_Popup, options, state, id), opener_(opener) {
  if (opener) SetSupervisor(opener);
  GetPopups().push_back(this);
}

CPopup::~CPopup() {
  Dispose();
  std::erase(GetPopups(), this);
}

void CPopup::ForgetOpener(const CView* view) {
  for (CPopup* popup : GetPopups()) {
    if (popup->opener_ != view) continue;
    popup->opener_ = nullptr;
    popup->SetSupervisor(popup->GetParentExecutable());
    popup->SetCloseRequest(true);
  }
}

// Opening and closing

void CPopup::Open() {
  CWindow::Open();
  if (IsOpen() && !IsAmongOpen(this)) GetOpenPopups().insert(GetOpenPopups().begin(), this);
}

void CPopup::Close() {
  const bool wasOpen = std::erase(GetOpenPopups(), this) > 0;
  CWindow::Close();
  // The answer may be to delete this pop-up.
  if (wasOpen) PassUpCommand(CCommandMessage(this, kMessagePopupClosed));
}

void CPopup::ShowAndActivate() {
  FitOnScreen(false);
  CWindow::ShowAndActivate();
}

void CPopup::ShowAt(const CPoint& anchor, double fractionX, double fractionY, Rounding round) {
  if (IsOpen()) return;
  const CPoint size = GetPopupSize();
  const CPoint corner = anchor - CPoint{static_cast<std::int32_t>(round(size.x * fractionX)),
                                        static_cast<std::int32_t>(round(size.y * fractionY))};
  SetWindowState({kWinState_Normal, {corner.x, corner.y, corner.x + size.x, corner.y + size.y}});
  if (GetHandle()) ApplyWindowState();  // a layout has made it already
  Open();
  RedrawAll();
}

bool CPopup::TrackClick(const CMouseButtonEvent& event) {
  openingPress_ = event;
  CView* view = FindClickView(event);
  if (!view) return false;
  if (CanHoldKeyboard(*view) && !view->IsTarget() && !view->SwitchTarget(false)) return false;
  CMouseButtonEvent local = event;
  local.location = view->ScreenToLocal(event.location);
  // The pop-up may have opened beneath the mouse, where a mere click means nothing to it.
  const CViewWatch watch(view);
  if (view->WaitForDrag(local, {kDragBegins, kDragBegins}) && watch.IsAlive()) {
    view->FocusPort();
    view->ClipPortToVisible();
    view->HandlePrimaryDown(local);
  }
  return GetSecondsBetween(event.time, GetTickSeconds()) > GetDoubleClickSeconds();
}

bool CPopup::PopUp(const CMouseButtonEvent& event, const CPoint& anchor, double fractionX,
                   double fractionY, Rounding round) {
  ShowAt(anchor, fractionX, fractionY, round);
  return TrackClick(event);
}

// Whoever opens the pop-up by a double click means its button, also with the second press.
void CPopup::DispatchMouseDown(const CMouseButtonEvent& event) {
  CMouseButtonEvent press = event;
  press.location = LocalToScreen(event.location);
  if (!openingPress_.IsContinuedBy(press)) return CWindow::DispatchMouseDown(event);
  TrackClick(press);
}

void CPopup::HandlePrimaryDown(const CMouseButtonEvent& event) { CViewTracker(this).Track(event); }

bool CPopup::HandleKey(const CKeyboardMessage& message) {
  const bool closes = message.IsEnter() || message.IsEscape();
  if (!closes || !IsUsable()) return CWindow::HandleKey(message);
  SetCloseRequest(true);
  return true;
}

// All open ones

bool CPopup::AnyOpen() { return !GetOpenPopups().empty(); }

bool CPopup::CloseAll(bool repaint) {
  return CloseIf(repaint, [](CPopup*) { return true; });
}

bool CPopup::CloseAllExcept(const CPopup* keep, bool repaint) {
  return CloseIf(repaint, [keep](CPopup* popup) { return popup != keep; });
}

bool CPopup::CloseThrough(const CPopup* last, bool repaint) {
  // Which they are is settled before the first one closes: its end may be that of others.
  const std::vector<CPopup*>& open = GetOpenPopups();
  const auto end = std::ranges::find(open, last);
  const std::vector<CPopup*> closing(open.begin(), end == open.end() ? end : end + 1);
  return CloseIf(repaint,
                 [&](CPopup* popup) { return std::ranges::find(closing, popup) != closing.end(); });
}

bool CPopup::HideAll() {
  bool hidden = false;
  for (CPopup* popup : std::vector(GetOpenPopups())) {
    if (!IsAmongOpen(popup) || !popup->IsShown()) continue;
    popup->Hide();
    hidden = true;
  }
  return hidden;
}

bool CPopup::RequestCloseAll() {
  for (CPopup* popup : GetOpenPopups()) popup->SetCloseRequest(true);
  return AnyOpen();
}

bool CPopup::FilterMouseDown(CWindow* window, const CPoint& screenPoint) {
  if (!AnyOpen() || window == GetOpenPopups().front()) return true;
  const auto* pressed = dynamic_cast<const CPopup*>(window);  // a closing may delete it
  CPopup* newest = GetOpenPopups().front();
  const bool goesOn = newest->AcceptsOutsideClick(screenPoint);
  if (!goesOn && IsAmongOpen(newest)) newest->Close();
  if (!window) {
    CloseAll(true);
    return goesOn;
  }
  // A click on the opener is the opener's to answer.
  CWindow* under = FindWindowAtScreenPoint(screenPoint);
  const CView* view = under ? under->FindViewAt(under->ScreenToLocal(screenPoint)) : nullptr;
  const bool isOpener = view && std::ranges::any_of(GetOpenPopups(), [view](const CPopup* popup) {
                          return popup->opener_ == view;
                        });
  if (!isOpener) CloseAllExcept(pressed, true);
  return goesOn;
}

}  // namespace Vantor
