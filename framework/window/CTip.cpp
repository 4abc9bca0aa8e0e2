#include "framework/window/CTip.h"

#include <utility>

namespace Vantor {
namespace {

constinit CTip* currentTip = nullptr;
constinit CTip* currentHelp = nullptr;
constinit CTipDisplay* tipDisplay = nullptr;
constinit bool tipsEnabled = true;

}  // namespace

CTip::~CTip() {
  if (currentTip == this) HideCurrent();
  if (currentHelp == this) ClearHelp();
}

void CTip::Dismiss() {
  if (currentTip == this && !(tipDisplay && tipDisplay->HideTip())) HideCurrent();
}

void CTip::SetCurrent(CTip* tip) {
  if (!tipsEnabled) tip = nullptr;
  if (tip == currentTip) return;
  CTip* former = std::exchange(currentTip, tip);
  if (tipDisplay) tipDisplay->ShowTip(tip, former);
}

void CTip::ShowHelp(CTip* tip) {
  if (tip == currentHelp) return;
  currentHelp = tip;
  if (tipDisplay) tipDisplay->ShowHelp(tip);
}

void CTip::RelayMessage(const MSG& message) {
  if (tipDisplay) tipDisplay->FilterMessage(message);
}

CTip* CTip::GetCurrent() { return currentTip; }
CTip* CTip::GetHelp() { return currentHelp; }

void CTip::SetEnabled(bool enabled) {
  tipsEnabled = enabled;
  if (!enabled) HideCurrent();
}

bool CTip::AreEnabled() { return tipsEnabled; }

void CTipDisplay::Install(CTipDisplay* display) { tipDisplay = display; }

}  // namespace Vantor
