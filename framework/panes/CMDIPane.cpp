/*
 * Hosts the native MDICLIENT window as a pane and decides which messages go straight to its own
 * procedure and which pass through the framework first.
 */
#include "framework/panes/CMDIPane.h"

namespace Vantor {
namespace {

const CPaneBuilder<CMDIPane> builder("CMDIPane");

}  // namespace

CMDIPane::CMDIPane(CView* parent, CViewParams& params)
    : CSystemControl(parent, params, {}, *parent->GetFont()) {
  // MDICLIENT expects this structure as its creation parameter; zeroed, it names no menu for the
  // list of documents.
  CLIENTCREATESTRUCT details{};
  CreateNative(u"MDICLIENT", WS_CLIPCHILDREN, 0, 1, &details);
  ShowNative();
}

LRESULT CMDIPane::HandleMessage(const NativeMessage& message) {
  const bool isMouse = message.message >= WM_MOUSEFIRST && message.message <= WM_MOUSELAST;
  return isMouse || message.message == WM_SETCURSOR ? CallNativeProc(message)
                                                    : CSystemControl::HandleMessage(message);
}

LRESULT CMDIPane::HandleSetFocus(const NativeMessage& message) {
  const CViewWatch watch(this);
  const LRESULT result = CallNativeProc(message);
  // The native procedure may have moved the focus on or ended this pane, so both are checked
  // first.
  if (watch.IsAlive() && ::GetFocus() == GetNativeControl()) SwitchTarget(true);
  return result;
}

CView* CPaneBuilder<CMDIPane>::Build(CView* parent, CViewParams& params) {
  return new CMDIPane(parent, params);  // the parent owns it
}

}  // namespace Vantor
