/*
 * Keeps account of what the view tree still has to draw. Invalidating adds to pending_, validating
 * takes away, and RedrawPendingIn draws the part that is both pending and asked for. While the
 * context is hidden, each of these empties the account instead.
 */
#include "framework/window/CContext.h"

#include "platform/Windows.h"

namespace Vantor {

CContext::CContext(CMessenger* supervisor, const CRect& frame, std::uint32_t options, CObjID id)
    : CView(supervisor, nullptr, frame, options, kBind_Sizeable | kBind_PinLeft | kBind_PinTop, 0,
            0, id) {
  BecomeContext(this);
}

// The subviews still draw on this port and report to this context.
CContext::~CContext() { DeleteSubviews(); }

void CContext::FocusPortOnContent() {
  FocusPort();
  ClipPortToContent();
}

CRegion CContext::GetPendingRegion() const { return IsShown() ? pending_ : CRegion(); }

void CContext::ValidatePendingRegion(const CRegion& region) {
  if (!IsShown()) return pending_.Clear();
  pending_.Subtract(region, pending_);
}

void CContext::InvalidatePendingRegion(const CRegion& region) {
  if (!IsShown()) return pending_.Clear();
  pending_.Union(region, pending_);
}

void CContext::RedrawPendingIn(const CRegion& region) {
  if (!IsShown()) return pending_.Clear();
  CRegion part = GetPendingRegion();
  if (!part.Intersect(region, part)) return;
  // Taken off the account before drawing, so that whatever is invalidated meanwhile stays pending.
  // It also has to precede the conversion, as pending_ is in context coordinates.
  ValidatePendingRegion(part);
  ContextToLocal(part);
  FocusPort();
  SetClip(part);
  DrawRequest(CDrawRequest(GetPort(), part));
  CSystemPort::Reset();
}

void CContext::CaptureMouse() { SetCapture(GetWindowHandle()); }
void CContext::ReleaseMouse() { ReleaseCapture(); }

CRegion CContext::GetContentRegion() const {
  CRegion region = GetWindowRegion();
  ContextToLocal(region);
  region.Intersect(GetBounds(), region);
  return region;
}

void CContext::RedrawContent() {
  CRegion content = GetContentRegion();
  LocalToContext(content);
  RedrawPendingIn(content);
  // What is left lies outside the content region, where nothing would ever draw it.
  pending_.Clear();
}

void CContext::Reset() {
  CView::Reset();
  pending_.Clear();
}

}  // namespace Vantor
