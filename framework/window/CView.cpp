#include "framework/window/CView.h"

#include <algorithm>
#include <utility>

#include "framework/window/CContext.h"
#include "framework/window/CPopup.h"
#include "framework/window/CTracker.h"
#include "platform/Windows.h"

namespace Vantor {
namespace {

constinit CView* hoverView = nullptr;
constinit CView* dropView = nullptr;
void RestoreFocus(HWND window) {
  if (window && window != GetFocus()) SetFocus(window);
}

}  // namespace

// Construction and destruction

struct CView::OptionState {
  std::uint32_t option;
  std::uint32_t state;
};

const CView::OptionState CView::kOptionStates[] = {
    {kView_Target, kTargetLevel},
    {kView_Bullseye, kTargetLevel | kBullseyeLevel},
    {kView_TabStop, kTargetLevel | kBullseyeLevel | kTabStopLevel},
    {kView_TargetRing, kTargetRing},
    {kView_ContextClick, kContextClick},
    {kView_InvalidOnActivate, kInvalidOnActivate},
    {kView_DrawBuffer, kDrawBuffer},
    {kView_DrawParts, kDrawParts},
    {kView_ChunkyScroll, kChunkyScroll},
    {kView_EntireScroll, kEntireScroll},
    {kView_BigCoordinates, kBigCoordinates},
    {kView_IgnoreMouseEvents, kIgnoreMouseEvents},
    {kView_MultiOnMouseUp, kMultiOnMouseUp},
    {kView_NoFocusOnClick, kNoFocusOnClick},
    {kView_NoTabNavigate, kNoTabNavigate},
    {kView_SupressSurrenders, kSupressSurrenders},
};

CView::CView(CMessenger* supervisor, CContext* context, const CRect& frame, std::uint32_t options,
             std::uint32_t binding, std::int32_t imageWidth, std::int32_t imageHeight, CObjID id)
    : context_(context),
      port_(context),
      frameLocation_(frame.GetTopLeft()),
      bounds_{0, 0, frame.GetWidth(), frame.GetHeight()},
      image_{0, 0, imageWidth, imageHeight},
      content_(image_),
      binding_(binding) {
  SetSupervisor(supervisor);
  SetID(id);
  if (!(options & kView_Invisible)) state_ |= kVisible;
  if (!(options & kView_Disabled)) state_ |= kEnabled;
  for (const OptionState& entry : kOptionStates) {
    if (options & entry.option) state_ |= entry.state;
  }
  AdjustImage();
}

CView::~CView() {
  if (hoverView == this) hoverView = nullptr;
  if (dropView == this) dropView = nullptr;
  ForgetClicks(this);
  CTracker::ForgetView(this);
  CPopup::ForgetOpener(this);
  DeleteTips();

  // What is left of a subclass by now answers no more questions: subviews let go before they die.
  state_ = 0;
  while (!subviews_.empty()) {
    CView* last = subviews_.back();
    subviews_.pop_back();
    last->ParentGone(this);
    delete last;
  }
}

void CView::FinishCreateTree() {
  for (std::size_t i = subviews_.size(); i-- > 0;) {
    if (i < subviews_.size()) subviews_[i]->FinishCreateTree();
  }
  if (IsCreated()) return;
  FinishCreate();
  Set(kCreated, true);
}

void CView::BecomeContext(CContext* context) {
  context_ = context;
  port_ = context;
}

void CView::Reset() {
  if (GetSupervisor()) GetSupervisor()->RemoveSubTarget(this);
  RemoveSubTarget(GetSubTarget());
  state_ = 0;
  frameLocation_ = {};
  bounds_ = image_ = content_ = {};
}

// The tree

CWindow* CView::GetWindow() {
  CView* root = context_;
  return root && root != this ? root->GetWindow() : nullptr;
}

std::uint32_t CView::IndexOfSubview(const CView* view) const {
  return static_cast<std::uint32_t>(std::ranges::find(subviews_, view) - subviews_.begin());
}

void CView::InsertSubview(std::uint32_t index, CView* view) {
  if (!view) return;
  subviews_.insert(subviews_.begin() + std::min(index, CountSubviews()), view);
  view->SetParent(this);
}

void CView::RemoveSubview(CView* view) {
  if (!view) return;
  view->CMessenger::SetActive(false);
  view->CMessenger::SetEnabled(false);
  if (view->IsShown()) view->InvalidateAll();
  view->ParentGone(this);
  const auto place = std::ranges::find(subviews_, view);
  if (place != subviews_.end()) subviews_.erase(place);
}

void CView::DeleteSubviews() {
  while (!subviews_.empty()) {
    const std::size_t count = subviews_.size();
    delete subviews_.back();  // panes take themselves out of the list
    if (subviews_.size() == count) subviews_.pop_back();
  }
}

CView* CView::FindAncestorByID(CObjID id, bool up) const {
  CView* parent = GetParentView();
  if (!parent || parent->GetID() == id) return parent;
  return up ? parent->FindAncestorByID(id, true) : nullptr;
}

CView* CView::FindSubview(CObjID id, bool deep) const {
  for (CView* view : subviews_) {
    if (view->GetID() == id) return view;
  }
  if (!deep) return nullptr;
  for (const CView* view : subviews_) {
    if (CView* found = view->FindSubview(id, true)) return found;
  }
  return nullptr;
}

CMessenger* CView::FindSubviewByID(CObjID id) {
  for (CView* view : subviews_) {
    if (CMessenger* found = view->FindByID(id)) return found;
  }
  return nullptr;
}

void CView::InheritFrom(const CView* parent) {
  constexpr std::uint32_t kInherited = kActive | kMinimized | kMaximized;
  context_ = parent ? parent->context_ : nullptr;
  port_ = context_;
  state_ &= ~(kParentShown | kParentEnabled | kInherited);
  if (!parent) return;
  state_ |= parent->state_ & kInherited;
  Set(kParentShown, parent->IsShown());
  Set(kParentEnabled, parent->IsEnabledNow());
}

// Tips

CTip* CView::FindTip(std::uint32_t kind, std::uint32_t fallbackKind) const {
  CTip* fallback = nullptr;
  for (auto tip = tips_.rbegin(); tip != tips_.rend(); ++tip) {
    if ((*tip)->GetKind() == kind) return tip->get();
    if ((*tip)->GetKind() == fallbackKind) fallback = tip->get();
  }
  return fallback;
}

void CView::AttachTip(std::unique_ptr<CTip> tip) {
  if (tip) tips_.push_back(std::move(tip));
}

void CView::AddTip(const CString& text, std::uint32_t kind) {
  AddTipAt(text, kTip_PlaceDefault, kind);
}

void CView::AddTipInRect(const CString& text, const CRect& rect, std::uint32_t kind) {
  AttachTip(std::make_unique<CTip>(this, text, kind, rect));
}

void CView::AddTipAt(const CString& text, std::int32_t placement, std::uint32_t kind) {
  AttachTip(std::make_unique<CTip>(this, text, kind, CRect{}, placement));
}

// Visible and enabled

void CView::Show() {
  if (IsVisible()) return;
  Set(kVisible, true);
  if (!IsParentShown()) return;
  UpdateMessengerState();
  OnShow();
  InvalidateAll();
  for (std::size_t i = 0; i < subviews_.size(); ++i) subviews_[i]->SetParentShown(true);
}

void CView::Hide() {
  if (!IsVisible()) return;
  Set(kVisible, false);
  if (!IsParentShown()) return;
  for (std::size_t i = 0; i < subviews_.size(); ++i) subviews_[i]->SetParentShown(false);
  EndHover();
  InvalidateAll();
  OnHide();
  UpdateMessengerState();
}

void CView::SetParentShown(bool shown) {
  const bool before = IsShown();
  Set(kParentShown, shown);
  const bool now = IsShown();
  if (now && !before) {
    UpdateMessengerState();
    OnShow();
  }
  for (std::size_t i = 0; i < subviews_.size(); ++i) subviews_[i]->SetParentShown(now);
  if (before && !now) {
    EndHover();
    OnHide();
    UpdateMessengerState();
  }
}

void CView::Enable() {
  if (IsEnabled()) return;
  Set(kEnabled, true);
  if (!IsParentEnabled()) return;
  UpdateMessengerState();
  OnEnable();
  if (IsShown()) InvalidateAll();
  for (std::size_t i = 0; i < subviews_.size(); ++i) subviews_[i]->SetParentEnabled(true);
}

void CView::Disable() {
  if (!IsEnabled()) return;
  Set(kEnabled, false);
  if (!IsParentEnabled()) return;
  for (std::size_t i = 0; i < subviews_.size(); ++i) subviews_[i]->SetParentEnabled(false);
  EndHover();
  if (IsShown()) InvalidateAll();
  OnDisable();
  UpdateMessengerState();
}

void CView::SetParentEnabled(bool enabled) {
  const bool before = IsEnabledNow();
  Set(kParentEnabled, enabled);
  const bool now = IsEnabledNow();
  if (now && !before) {
    UpdateMessengerState();
    OnEnable();
  }
  for (std::size_t i = 0; i < subviews_.size(); ++i) subviews_[i]->SetParentEnabled(now);
  if (before && !now) {
    EndHover();
    OnDisable();
    UpdateMessengerState();
  }
}

// The state of the window

void CView::Activate() {
  if (IsActive()) return;
  Set(kActive, true);
  if (Has(kInvalidOnActivate) && IsShown()) InvalidateAll();
  OnActivate();
  if (IsTarget()) RestoreFocus(GetTargetFocusWindow());
  for (std::size_t i = 0; i < subviews_.size(); ++i) subviews_[i]->Activate();
}

void CView::Deactivate() {
  if (!IsActive()) return;
  Set(kActive, false);
  if (Has(kInvalidOnActivate) && IsShown()) InvalidateAll();
  for (std::size_t i = 0; i < subviews_.size(); ++i) subviews_[i]->Deactivate();
  EndHover();
  OnDeactivate();
}

void CView::SetMinimized() {
  if (IsMinimized()) return;
  Set(kMinimized, true);
  Set(kMaximized, false);
  for (std::size_t i = 0; i < subviews_.size(); ++i) subviews_[i]->SetMinimized();
  OnMinimized();
}

void CView::SetMaximized() {
  if (IsMaximized()) return;
  Set(kMaximized, true);
  Set(kMinimized, false);
  OnMaximized();
  for (std::size_t i = 0; i < subviews_.size(); ++i) subviews_[i]->SetMaximized();
}

void CView::SetRestored() {
  if (IsRestored()) return;
  Set(kMinimized | kMaximized, false);
  OnRestored();
  for (std::size_t i = 0; i < subviews_.size(); ++i) subviews_[i]->SetRestored();
}

// The views that the process knows

CView* CView::GetHoverView() { return hoverView; }

void CView::SetHoverView(CView* view, const CEventInfo& event) {
  if (view == hoverView) return;
  CViewWatch watch(view);
  ClearHoverView();
  if (!view || !watch.IsAlive()) return;
  hoverView = view;
  view->MouseEnter(event);
}

void CView::ClearHoverView() {
  if (!hoverView) return;
  CTip::HideCurrent();
  CTip::ClearHelp();
  std::exchange(hoverView, nullptr)->MouseLeave();
}

void CView::EndHover() {
  if (hoverView == this) ClearHoverView();
}

CView* CView::GetDropView() { return dropView; }
void CView::SetDropView(CView* view) { dropView = view; }

}  // namespace Vantor
