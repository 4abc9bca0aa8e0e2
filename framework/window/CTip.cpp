#include "framework/window/CTip.h"

#include <utility>

#include "framework/window/CTipWindow.h"

namespace Vantor {
namespace {

constinit CTip* currentTip = nullptr;
constinit CTip* currentHelp = nullptr;
constinit bool tipsEnabled = true;

}  // namespace

CTip::~CTip() {
  if (currentTip == this) HideCurrent();
  if (currentHelp == this) ClearHelp();
}

void CTip::Dismiss() {
  if (currentTip == this && !CTipWindow::Get().HideTip()) HideCurrent();
}

void CTip::SetCurrent(CTip* tip) {
  if (!tipsEnabled) tip = nullptr;
  if (tip == currentTip) return;
  CTip* former = std::exchange(currentTip, tip);
  CTipWindow::Get().ShowTip(tip, former);
}

void CTip::ShowHelp(CTip* tip) {
  if (tip == currentHelp) return;
  currentHelp = tip;
  CTipWindow::ShowHelp(tip);
}

CTip* CTip::GetCurrent() { return currentTip; }
CTip* CTip::GetHelp() { return currentHelp; }

void CTip::SetEnabled(bool enabled) {
  tipsEnabled = enabled;
  if (!enabled) HideCurrent();
}

bool CTip::AreEnabled() { return tipsEnabled; }

}  // namespace Vantor
