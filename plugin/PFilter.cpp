/*
 * Answers the host's calls for this filter and owns the document and the tools that work on it.
 * DoParameters makes sure that the host's data word holds a handle, which the clipboard code reads
 * and fills later, and DoFinish unlocks it. The rest serves the editor: colour picking through the
 * host, the about box, and the window and executable to use, which come from the dialog while
 * there is one.
 */
#include "plugin/PFilter.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>
#include <utility>

#include "editor/EditorManagers.h"
#include "editor/PAboutBox.h"
#include "framework/foundation/CException.h"
#include "framework/foundation/Numeric.h"
#include "plugin/CCanvaraError.h"

namespace Project {
namespace {

constinit PFilter* instance = nullptr;

}  // namespace

std::unique_ptr<Vantor::CCanvaraFilter> PFilter::Create() { return std::make_unique<PFilter>(); }

// The instance is set after the members are built, so GetInstance doesn't yet answer this filter
// while they are being constructed.
PFilter::PFilter() : document_(&MakeEditorManagers), tools_(document_) { instance = this; }

PFilter::~PFilter() { instance = nullptr; }

PFilter* PFilter::GetInstance() { return instance; }

// The host keeps a handle for the plug-in from run to run. A new one says that nothing has been
// copied yet: a stamp and a flag, both 0.
bool PFilter::DoParameters() {
  constexpr std::int32_t kSize = 40;
  constexpr char kNothingCopied[] = "0\n0";
  std::intptr_t& data = *GetHostData();
  if (!HasHandleProcs()) throw Vantor::CCanvaraError(Canvara::kBadParameter);
  // A handle from an earlier run is kept with its record; only a data word of 0 gets a new one.
  if (!data) {
    const Canvara::HandleProcs& procs = *GetHandleProcs();
    Vantor::OwnedHandle handle(procs, procs.make(kSize));
    if (!handle) throw std::runtime_error("No handle created in PFilter::DoParameters");
    {
      const Vantor::HandleLock lock(procs, handle.Get(), true);
      // GetBytes is empty when the lock failed, so this one test covers that and a handle that is
      // too small. The text takes 4 bytes with its closing zero.
      if (lock.GetBytes().size() < sizeof kNothingCopied) {
        throw std::runtime_error("Can't lock new handle in PFilter::DoParameters");
      }
      std::memcpy(lock.GetData(), kNothingCopied, sizeof kNothingCopied);
    }
    // Handed over last, after the lock's scope has ended. Until then OwnedHandle disposes of the
    // handle if anything throws, and the host's word stays 0.
    data = reinterpret_cast<std::intptr_t>(handle.Release());
  }
  SetBigCoordinates(true);
  return true;
}

bool PFilter::DoPrepare() {
  SetBigCoordinates(true);
  return true;
}

void PFilter::DoFinish() {
  const std::intptr_t* data = GetHostData();
  if (data && *data) UnlockHandle(reinterpret_cast<Canvara::Handle>(*data));
}

bool PFilter::SplitBufferSpace(std::uint32_t total, std::uint32_t& first, std::uint32_t& second) {
  // Half of the total goes to the first part, while the second is a fixed 1,048,576 whatever the
  // total: 8,000,000 gives 4,000,000 and 1,048,576.
  first = static_cast<std::uint32_t>(Vantor::RoundNearest(total * 0.5));
  second = 1 << 20;
  return true;
}

bool PFilter::CanPickColor() const { return GetFilterRecord()->colorServices != nullptr; }

std::optional<Vantor::CColor> PFilter::PickColor(Vantor::CColor color) {
  const auto space = static_cast<std::int16_t>(GetColorSpace());
  const bool gray = space == kGraySpace;
  Canvara::ColorServicesRecord choice{};
  choice.size = sizeof choice;
  choice.sourceSpace = choice.resultSpace = space;
  const int red = color.GetRed(), green = color.GetGreen(), blue = color.GetBlue();
  // Grey is the mean of the three, rounded up: 10, 20 and 31 sum to 61 and give 21.
  choice.components[0] = static_cast<std::int16_t>(gray ? (red + green + blue + 2) / 3 : red);
  if (!gray) {
    choice.components[1] = static_cast<std::int16_t>(green);
    choice.components[2] = static_cast<std::int16_t>(blue);
  }
  // Any result but 0, a cancelled choice included, gives no colour.
  if (!CanPickColor() || GetFilterRecord()->colorServices(&choice) != 0) return {};
  const auto component = [&](int index) {
    // In grey the first component serves for all three. The host's 16-bit values are clamped
    // before narrowing, so 300 becomes 255 instead of wrapping to 44.
    return static_cast<std::uint8_t>(std::clamp<int>(choice.components[gray ? 0 : index], 0, 255));
  };
  return Vantor::CColor(component(0), component(1), component(2));
}

void PFilter::ShowAbout() { PAboutBox(this).Run(); }

Vantor::CString PFilter::GetProcessName() const {
  return "$$$/Project/Quadrane/Process/Name=Quadrane";
}

HWND PFilter::GetNativeWindow() {
  // The dialog may exist without a window yet; the host's window serves then too.
  const HWND window = dialog_ ? dialog_->GetHandle() : nullptr;
  return window ? window : CCanvaraFilter::GetNativeWindow();
}

Vantor::CExecutable* PFilter::GetExecutable() { return dialog_ ? dialog_->GetExecutable() : this; }

}  // namespace Project
