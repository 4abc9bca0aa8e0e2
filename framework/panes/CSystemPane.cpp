#include "framework/panes/CSystemPane.h"

#include <algorithm>
#include <utility>

#include "framework/foundation/StandardIDs.h"
#include "framework/menus/MenuMessages.h"

namespace Vantor {
namespace {

const CPaneBuilder<CSystemPane> builder("CSystemPane");

bool IsEditingCommand(CCommandID command) {
  static constexpr const CNamedCommandID* kCommands[] = {
      &kCommandUndo,  &kCommandRedo,  &kCommandCut,       &kCommandCopy,
      &kCommandPaste, &kCommandClear, &kCommandSelectAll, &kCommandSelectNone};
  return std::any_of(std::begin(kCommands), std::end(kCommands),
                     [command](const CNamedCommandID* id) { return *id == command; });
}

}  // namespace

CSystemPane::CSystemPane(CView* parent, CViewParams& params)
    : CSystemControl(parent, params, {}, *parent->GetFont(), kView_Bullseye | kView_Target) {
  CreateNative(u"STATIC", WS_CLIPCHILDREN, 0, 1);
  ShowNative();
}

void CSystemPane::SetActivateCallback(std::function<void(bool)> callback) {
  activated_ = std::move(callback);
}

void CSystemPane::SetTabStopCallback(std::function<bool()> callback) {
  hasTabStop_ = std::move(callback);
}

void CSystemPane::SetFocusCallback(std::function<bool(bool)> callback) {
  focused_ = std::move(callback);
}

void CSystemPane::SetTargetLostCallback(std::function<void()> callback) {
  targetLost_ = std::move(callback);
}

// With the windows inside, which may not notice that they lie elsewhere now.
void CSystemPane::Draw(const CDrawRequest&) {
  if (!GetNativeControl()) return;
  RedrawWindow(GetNativeControl(), nullptr, nullptr,
               RDW_INVALIDATE | RDW_ALLCHILDREN | RDW_UPDATENOW | RDW_FRAME);
}

void CSystemPane::Activate() {
  CSystemControl::Activate();
  if (GetNativeControl() && activated_) activated_(true);
}

void CSystemPane::Deactivate() {
  if (GetNativeControl() && activated_) activated_(false);
  CSystemControl::Deactivate();
}

// The keyboard

bool CSystemPane::HasTabStop() const {
  return CSystemControl::HasTabStop() || (hasTabStop_ && hasTabStop_());
}

bool CSystemPane::BecomeTarget(bool forward) {
  if (!SwitchTarget(false)) return false;
  return focused_ && focused_(forward);
}

bool CSystemPane::TargetNext(bool backward) {
  CView* next = FindNextTabStop(nullptr, !backward);
  if (!next) return false;
  const CViewWatch watch(this);
  passesOn_ = true;
  bool done = true;
  if (next->IsTarget()) {
    TargetGained();
  } else {
    done = next->BecomeTarget(!backward);
  }
  if (watch.IsAlive()) passesOn_ = false;
  return done;
}

void CSystemPane::OnTargetLost() {
  CSystemControl::OnTargetLost();
  if (!passesOn_ && targetLost_) targetLost_();
}

bool CSystemPane::HandleCommand(const CCommandMessage& message) {
  return IsTarget() && IsEditingCommand(message.GetCommand());
}

bool CSystemPane::HandleMenu(const CMenuMessage& message) {
  if (!IsTarget() || !IsEditingCommand(message.GetCommand())) return false;
  message.Enable(false);
  return true;
}

CView* CPaneBuilder<CSystemPane>::Build(CView* parent, CViewParams& params) {
  return new CSystemPane(parent, params);  // the parent owns it
}

}  // namespace Vantor
