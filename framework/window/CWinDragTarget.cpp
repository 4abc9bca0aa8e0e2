#include "framework/window/CWinDragTarget.h"

#include <utility>

#include "framework/foundation/CReporter.h"
#include "framework/window/CDesktop.h"
#include "framework/window/CDrop.h"
#include "framework/window/CWindow.h"

namespace Vantor {

CWinDragTarget::CWinDragTarget(CWindow* window) : window_(window) {
  CoCreateInstance(CLSID_DragDropHelper, nullptr, CLSCTX_INPROC_SERVER, IID_IDropTargetHelper,
                   reinterpret_cast<void**>(&pictures_));
  RegisterDragDrop(window->GetHandle(), this);
}

CWinDragTarget::~CWinDragTarget() {
  if (pictures_) pictures_->Release();
}

void CWinDragTarget::Detach() {
  End();
  RevokeDragDrop(window_->GetHandle());
  window_ = nullptr;
  Release();
}

HRESULT CWinDragTarget::QueryInterface(REFIID id, void** object) {
  const bool known = id == IID_IUnknown || id == IID_IDropTarget;
  *object = known ? static_cast<IDropTarget*>(this) : nullptr;
  if (!known) return E_NOINTERFACE;
  AddRef();
  return S_OK;
}

ULONG CWinDragTarget::Release() {
  const ULONG left = --references_;
  if (left == 0) delete this;
  return left;
}

// The drag

// No exception crosses the system. Whoever drags learns that nothing would be taken.
template <typename Action>
void CWinDragTarget::Guard(DWORD* effect, Action act) {
  DWORD result = DROPEFFECT_NONE;
  AddRef();  // a handler may close the window
  try {
    if (window_) result = act();
  } catch (...) {
    ReportCurrentException();
  }
  if (effect) *effect = result;
  Release();
}

void CWinDragTarget::Begin(IDataObject* data) {
  if (data) data->AddRef();
  if (data_) data_->Release();
  data_ = data;
}

void CWinDragTarget::End() {
  CDesktop* desktop = CServiceT<CDesktop>::Get(false);
  if (desktop && desktop->GetDragWindow() == window_) desktop->SetDragWindow(nullptr);
  if (IsInWindow(CView::GetDropView())) CView::SetDropView(nullptr);
  Begin(nullptr);
  last_ = {};
}

bool CWinDragTarget::IsInWindow(CView* view) const { return view && view->GetWindow() == window_; }

CView* CWinDragTarget::FindTarget(CDrop& drop) const {
  drop.NegotiateEffect(EDropEffect::kNone);
  const CPoint p = window_->ScreenToLocal(drop.GetEvent().location);
  return window_->FindViewAt(p)->FindDropTarget(drop);
}

DWORD CWinDragTarget::MoveTo(bool entering) {
  CDrop drop(data_, last_.keys, last_.point, last_.allowed);
  CView* former = CView::GetDropView();
  CView* target = FindTarget(drop);
  if (!target && !entering && IsInWindow(former) && !former->ReleasesDrag(drop)) {
    drop.NegotiateEffect(EDropEffect::kNone);
    target = former->FindDropTarget(drop);
  }
  CView::SetDropView(target);
  if (target != former) {
    if (former) former->DragLeave(drop);
    if (CView* entered = CView::GetDropView()) entered->DragEnter(drop);
  }
  // Views that have died meanwhile are no drop view any more.
  CView* over = CView::GetDropView();
  over ? over->DragOver(drop) : drop.SetEffect(EDropEffect::kNone);
  return drop.GetDropEffect();
}

HRESULT CWinDragTarget::DragEnter(IDataObject* data, DWORD keys, POINTL point, DWORD* effect) {
  last_ = {keys, {point.x, point.y}, *effect};
  Begin(data);
  Guard(effect, [&] {
    POINT p{point.x, point.y};
    if (pictures_) pictures_->DragEnter(window_->GetHandle(), data, &p, last_.allowed);
    CServiceT<CDesktop>::Get(true)->SetDragWindow(window_);
    return MoveTo(true);
  });
  return S_OK;
}

HRESULT CWinDragTarget::DragOver(DWORD keys, POINTL point, DWORD* effect) {
  last_ = {keys, {point.x, point.y}, *effect};
  Guard(effect, [&] {
    POINT p{point.x, point.y};
    if (pictures_) pictures_->DragOver(&p, last_.allowed);
    return MoveTo(false);
  });
  return S_OK;
}

HRESULT CWinDragTarget::DragLeave() {
  AddRef();
  Guard(nullptr, [this] {
    if (pictures_) pictures_->DragLeave();
    CView* view = CView::GetDropView();
    if (!IsInWindow(view)) return DROPEFFECT_NONE;
    CDrop drop(data_, last_.keys, last_.point, last_.allowed);
    CView::SetDropView(nullptr);
    view->DragLeave(drop);
    return DROPEFFECT_NONE;
  });
  End();
  Release();
  return S_OK;
}

HRESULT CWinDragTarget::Drop(IDataObject* data, DWORD keys, POINTL point, DWORD* effect) {
  last_ = {keys, {point.x, point.y}, *effect};
  AddRef();
  Guard(effect, [&] {
    POINT p{point.x, point.y};
    if (pictures_) pictures_->Drop(data, &p, last_.allowed);
    CDrop drop(data, keys, last_.point, last_.allowed);
    CView* target = FindTarget(drop);
    target ? target->Drop(drop) : drop.SetEffect(EDropEffect::kNone);
    return drop.GetDropEffect();
  });
  End();
  Release();
  return S_OK;
}

}  // namespace Vantor
