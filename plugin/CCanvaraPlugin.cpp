/*
 * Connects the framework's process to the host it runs in. It works out which program the host is
 * and which version, and keeps both answers, the version building on the signature. While the
 * process is open it can hide the host's palettes, and it remembers which ones it hid so that
 * closing brings back just those. It also looks texts up through the host's suites, names window
 * classes and sets the virtual heap's budget from the machine's memory. Suites come through
 * Obtain, which tries again at each call until it has one.
 */
#include "plugin/CCanvaraPlugin.h"

#include <algorithm>
#include <iterator>

#include "framework/draw/CVirtualPixmap.h"
#include "framework/foundation/CService.h"
#include "framework/foundation/CVirtualHeap.h"
#include "framework/foundation/Numeric.h"
#include "framework/foundation/ScopeExit.h"
#include "framework/panes/CSizeBox.h"
#include "framework/window/CTip.h"
#include "platform/Kernel.h"

namespace Vantor {

using Canvara::CodeOf;

namespace {

constexpr Canvara::Code kMain = Canvara::kHostSignature;
constexpr Canvara::Code kConsumerEdition = CodeOf("4QCE");
constexpr Canvara::Code kConsumerEditionHosts[] = {kConsumerEdition, CodeOf("4QC2"), CodeOf("4QC3"),
                                                   CodeOf("4QC4"), CodeOf("4QC5")};
constexpr Canvara::Code kSiblingA = CodeOf("4QSA");
constexpr Canvara::Code kSiblingB = CodeOf("4QSB");
constexpr Canvara::Code kSiblingC = CodeOf("4QSC");
constexpr Canvara::Code kBrowser = CodeOf("4QFB");
constexpr Canvara::Code kAutomation = CodeOf("4QAU");
constexpr Canvara::Code kUnknown = CodeOf("????");

constexpr Canvara::Code kVersion = CodeOf("vers");
constexpr Canvara::Code kIdentity = CodeOf("iden");
constexpr Canvara::Code kToolTips = CodeOf("tltp");

constinit CCanvaraPlugin* currentPlugin = nullptr;

// Moves the upper 16 bits down by 8 and packs the two lower numbers into 4 bits each. 0x000B0102
// becomes 0xB00 + 0x10 + 0x2 = 0x0B12. Of each lower number only the last 4 bits survive.
std::uint32_t PackVersion(std::intptr_t property) {
  const auto v = static_cast<std::uint32_t>(property);
  return ((v >> 8) & 0xFFFF00) | ((v >> 4) & 0xF0) | (v & 0xF);
}

struct KindName {
  std::uint32_t kind;
  LPCWSTR name;
};
constexpr KindName kClassNames[] = {
    {2, u"QVPlugin_ModalClass"},   {3, u"QVPlugin_FloatingClass"}, {4, u"QVPlugin_PopupClass"},
    {5, u"QVPlugin_LayeredClass"}, {6, u"QVPlugin_MDIFrameClass"}, {7, u"QVPlugin_MDIChildClass"},
};

// Hides or shows the host's windows of a class, and keeps in `hidden` which ones were hidden.
struct PaletteWalk {
  // In capitals, since the window's own class name is raised to capitals before the comparison.
  const char* className;
  bool ownProcessOnly;
  bool show;
  // The caller's mask, which has to last from the hiding walk to the showing one.
  std::uint32_t& hidden;
  // Counts the matching windows, visible or not. A window is known again by this number alone, so
  // both walks must meet the windows in the same order.
  int index = 0;

  static BOOL Visit(HWND window, LPARAM parameter) {
    reinterpret_cast<PaletteWalk*>(parameter)->Handle(window);
    // TRUE keeps the enumeration going; FALSE would end it at the first window.
    return TRUE;
  }

  void Handle(HWND window) {
    DWORD process = 0;
    GetWindowThreadProcessId(window, &process);
    if (ownProcessOnly && process != GetCurrentProcessId()) return;
    // Starts empty, so that a window whose class name can't be read matches nothing.
    char name[256] = "";
    GetClassNameA(window, name, std::size(name));
    if (std::string_view(CharUpperA(name)) != className) return;

    // The 33rd match shares its bit with the first.
    const std::uint32_t bit = 1u << (index++ % 32);
    const bool visible = IsWindowVisible(window);
    if (!show && visible) {
      ShowWindow(window, SW_HIDE);
      // Noted only for windows that were visible, so that those already hidden before stay hidden
      // afterwards.
      hidden |= bit;
    } else if (show && !visible && (hidden & bit)) {
      ShowWindow(window, SW_SHOW);
    }
  }
};

}  // namespace

CCanvaraPlugin::CCanvaraPlugin(std::uint32_t options) : options_(options) { currentPlugin = this; }

CCanvaraPlugin::~CCanvaraPlugin() { currentPlugin = nullptr; }

CCanvaraPlugin* CCanvaraPlugin::GetCurrent() { return currentPlugin; }

// The host

bool CCanvaraPlugin::IsConsumerEdition() {
  const Canvara::HelpSuite* help = Obtain(help_);
  return help && help->isConsumerEdition && help->isConsumerEdition() != 0;
}

Canvara::Code CCanvaraPlugin::GetHostSignature() {
  // The first answer other than 0 is kept for good, even kUnknown from a time without a record.
  if (hostSignature_) return hostSignature_;
  const Canvara::FilterRecord* record = GetFilterRecord();
  Canvara::Code signature = record ? record->hostSignature : kUnknown;
  if (signature == kAutomation) {
    // Under this signature the property names the program to go by; without it the signature stays
    // as it is.
    const auto identity = GetSimpleProperty(kAutomation, kIdentity, 0);
    if (identity) signature = static_cast<Canvara::Code>(*identity);
  } else if ((signature == kMain || signature == 0 || signature == kUnknown) &&
             IsConsumerEdition()) {
    // The consumer edition may come with the main host's signature or with none, so the help suite
    // decides.
    signature = kConsumerEdition;
  }
  return hostSignature_ = signature;
}

std::uint32_t CCanvaraPlugin::GetHostVersion() {
  if (hostVersion_) return hostVersion_;
  const Canvara::FilterRecord* record = GetFilterRecord();
  const Canvara::Code signature = GetHostSignature();
  if (signature == kBrowser) {
    hostVersion_ =
        static_cast<std::uint32_t>(GetSimpleProperty(kBrowser, kVersion, 0).value_or(0x10000));
  } else if (record && record->hostSignature == kAutomation) {
    // Tests the record's own signature, because GetHostSignature may have replaced it with the
    // identity.
    hostVersion_ =
        static_cast<std::uint32_t>(GetSimpleProperty(kAutomation, kVersion, 0).value_or(0x100));
  } else if (signature == kMain || signature == kConsumerEdition) {
    const std::uint32_t oldest = signature == kMain ? 0x700 : 0x200;
    const auto version = GetSimpleProperty(kMain, kVersion, 0);
    // Without the property the version is an estimate: 7.0 for the main host and 2.0 for the
    // consumer edition, or 8.0 and 3.0 if there is a big document record.
    hostVersion_ = version ? PackVersion(*version) : oldest + (HasBigDocument() ? 0x100 : 0);
  } else {
    hostVersion_ = 0x100;
  }
  return hostVersion_;
}

bool CCanvaraPlugin::IsConsumerEditionHost() {
  return std::ranges::find(kConsumerEditionHosts, GetHostSignature()) !=
         std::end(kConsumerEditionHosts);
}

bool CCanvaraPlugin::IsSiblingHostA() { return GetHostSignature() == kSiblingA; }
bool CCanvaraPlugin::IsSiblingHostB() { return GetHostSignature() == kSiblingB; }
bool CCanvaraPlugin::IsSiblingHostC() { return GetHostSignature() == kSiblingC; }

HWND CCanvaraPlugin::GetHostMainWindow() {
  const Canvara::PlatformData* platform = GetPlatformData();
  // The window passed with the call goes first; the suite is asked only without one.
  if (platform && platform->window) return platform->window;
  const Canvara::UIHooksSuite* hooks = Obtain(hooks_);
  return hooks && hooks->getMainWindow ? hooks->getMainWindow() : nullptr;
}

void CCanvaraPlugin::MakeSizeBox(CWindow& window) { new CSizeBox(window); }  // the window owns it

HWND CCanvaraPlugin::GetNativeWindow() {
  const HWND window = GetHostMainWindow();
  return window ? window : CProcess::GetNativeWindow();
}

// As a process

void CCanvaraPlugin::OnOpen() {
  CProcess::OnOpen();
  if (options_ & kInAbout) return;
  // A host that lacks the property leaves tool tips on; only a value of 0 turns them off.
  CTip::SetEnabled(GetSimpleProperty(kMain, kToolTips, 0).value_or(1) != 0);
  if (options_ & kHidesPalettes) HideHostPalettes();
}

void CCanvaraPlugin::OnClose() {
  // True if palettes are to be hidden and about is not being served, the same condition under
  // which OnOpen hid them.
  if ((options_ & (kInAbout | kHidesPalettes)) == kHidesPalettes) ShowHostPalettes(true);
  CProcess::OnClose();
}

void CCanvaraPlugin::ShowHostPalettes(bool show) {
  if (const Canvara::PaletteSuite* palettes = Obtain(palettes_)) {
    // The suite needs no masks; the walks below are for hosts without it.
    palettes->hide(!show);
    return;
  }
  // Bits left from an earlier round would bring back the wrong windows.
  if (!show) hiddenPalettes_ = hiddenBars_ = 0;
  // EnumWindows meets the top-level windows of other processes too, hence the restriction to this
  // one.
  PaletteWalk walk{"QVFLOATC", true, show, hiddenPalettes_};
  EnumWindows(PaletteWalk::Visit, reinterpret_cast<LPARAM>(&walk));
  if (const HWND window = GetHostMainWindow()) {
    // Has a mask of its own, because its count starts again at 0.
    PaletteWalk bars{"QVHOSTBARWCLASS", false, show, hiddenBars_};
    EnumChildWindows(window, PaletteWalk::Visit, reinterpret_cast<LPARAM>(&bars));
  }
  if (show) hiddenPalettes_ = hiddenBars_ = 0;
}

CString CCanvaraPlugin::GetProcessName() const {
  return "$$$/Vantor/Canvara/Plugin/Process/Name=Canvara Plugin";
}

LPCWSTR CCanvaraPlugin::GetWindowClassName(std::uint32_t kind) const {
  const auto* found = std::ranges::find(kClassNames, kind, &KindName::kind);
  return found == std::end(kClassNames) ? u"QVPlugin_WindowClass" : found->name;
}

std::uint32_t CCanvaraPlugin::GetWindowSignature(std::uint32_t kind) const {
  constexpr std::uint32_t kMarks[] = {CodeOf("PiWi"), CodeOf("PiVw"), CodeOf("PiCo"),
                                      CodeOf("PiRp"), CodeOf("PiCb")};
  return kMarks[kind < std::size(kMarks) ? kind : 0];
}

bool CCanvaraPlugin::LookupHostString(CString& text) {
  if (!lookedForStrings_) {
    // Set before the search, so that a host without these suites is asked once and not for every
    // text.
    lookedForStrings_ = true;
    Obtain(strings_);
    Obtain(dictionary_);
    Obtain(veloxpane_);
  }
  // With both suites there, a text the dictionary lacks is not looked for in the other one.
  if (strings_ && dictionary_) return LookupDictionary(text);
  return veloxpane_ && veloxpane_->localize && LookupVeloxpane(text);
}

bool CCanvaraPlugin::LookupDictionary(CString& text) {
  // Checked before the lookup, so that a string once received can also be measured, read and
  // released.
  if (!dictionary_->lookUp || !strings_->getLength || !strings_->getText || !strings_->release) {
    return false;
  }
  Canvara::HostString found = nullptr;
  if (dictionary_->lookUp(GetPluginReference(), std::string(text.GetUTF8()).c_str(), &found) != 0) {
    return false;
  }
  const ScopeExit release([&] { strings_->release(found); });

  std::uint32_t units = 0;
  if (strings_->getLength(found, &units) != 0) return false;
  // The count includes the closing zero: 6 units hold 5 characters, and 0 or 1 means an empty
  // text, which still counts as found.
  if (units < 2) {
    text.Clear();
    return true;
  }
  std::u16string wide(units, u'\0');
  if (strings_->getText(found, units, wide.data()) != 0) return false;
  text = CString(std::u16string_view(wide).substr(0, units - 1));
  return true;
}

bool CCanvaraPlugin::LookupVeloxpane(CString& text) {
  constexpr std::int32_t kCapacity = 4096;
  // The length has to fit into the one byte put in front, so longer texts are cut. "abc" is passed
  // as 3, 'a', 'b', 'c'.
  const std::string_view bytes = text.GetUTF8().substr(0, 255);
  std::string counted(1, static_cast<char>(bytes.size()));
  counted += bytes;
  std::u16string wide(kCapacity, u'\0');
  const std::int32_t units = std::min(
      kCapacity, veloxpane_->localize(reinterpret_cast<const std::uint8_t*>(counted.data()),
                                      kCapacity, wide.data()));
  // This way has no answer for a miss: a count below 2, even a negative one, empties the text and
  // counts as found.
  if (units < 2) {
    text.Clear();
  } else {
    text = CString(std::u16string_view(wide).substr(0, units - 1));
  }
  return true;
}

std::int32_t CCanvaraPlugin::ColorSpaceOfImageMode(std::int32_t mode) {
  // By image mode, from 0 on.
  constexpr std::uint8_t kSpaces[] = {4, 4, 0, 0, 2, 5, 1, 4, 4, 3, 4, 0, 3, 2, 4, 4};
  // Mode 0 gives 4, grey, and mode 4 gives 2, CMYK. Modes outside the table count as RGB.
  return mode >= 0 && mode < static_cast<std::int32_t>(std::size(kSpaces)) ? kSpaces[mode] : 0;
}

// Memory and the about box

bool CCanvaraPlugin::SplitBufferSpace(std::uint32_t total, std::uint32_t& first,
                                      std::uint32_t& second) {
  first = total / 2;
  // Takes the odd byte, so that the parts add up to the total: 5 becomes 2 and 3.
  second = total - first;
  return true;
}

std::uint64_t CCanvaraPlugin::ComputeHeapBudget(std::uint64_t physicalMemory) {
  constexpr std::uint64_t kLeast = 32 << 20;
  constexpr std::uint64_t kMost = 512 << 20;
  // Half the memory, rounded up, within the limits: 48 MiB gives 32, 256 MiB gives 128 and 4 GiB
  // gives 512.
  return std::clamp((physicalMemory + 1) / 2, kLeast, kMost);
}

void CCanvaraPlugin::SetVirtualHeapBudget() {
  CVirtualHeap* heap = CServiceT<CVirtualHeap>::Get(true);
  if (!heap) return;
  MEMORYSTATUS status{};
  status.dwLength = sizeof status;
  GlobalMemoryStatus(&status);
  heap->SetBudget(ComputeHeapBudget(status.dwTotalPhys));
}

void CCanvaraPlugin::RunAbout() {
  Open();
  // Made after Open, so that an Open that throws is not followed by Close, while a ShowAbout that
  // throws is.
  const ScopeExit close([this] { Close(); });
  ShowAbout();
}

}  // namespace Vantor
