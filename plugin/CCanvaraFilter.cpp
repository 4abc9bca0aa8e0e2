/*
 * Answers the host's calls for a filter. Each handler takes over what the host passed, then runs
 * the matching hook inside Guard, which turns its answer or exception into a result code. One flag
 * lasts from call to call: Parameters sets it, and About, Finish, or a Prepare or Start whose hook
 * answers false clears it. By that flag ShouldShowDialog tells an invoked filter from a repeated
 * one.
 */
#include "plugin/CCanvaraFilter.h"

#include <algorithm>
#include <iterator>

#include "framework/foundation/CReporter.h"
#include "plugin/CCanvaraError.h"

namespace Vantor {
namespace {

constexpr Canvara::Result kFailed = 1;

// Set by the constructor and cleared by the destructor, so only one filter may exist at a time.
constinit CCanvaraFilter* currentFilter = nullptr;

// Runs a selector's work, which answers whether it succeeded.
template <typename Work>
Canvara::Result Guard(Work work) {
  try {
    return work() ? Canvara::Result{0} : kFailed;
  } catch (const CCanvaraError& error) {
    // This clause must stand before the general one, which would report the error here and reduce
    // its code to 1. A code of 0 would read as success, but ThrowIfError throws none.
    return error.GetCode();
  } catch (...) {
    ReportCurrentException();
    return kFailed;
  }
}

// One of the two parts that the host's memory is split into: enough to work with, if possible, and
// no more than the other part leaves.
std::uint32_t FitPart(std::uint32_t part, std::uint32_t least, std::uint32_t available) {
  return part < least ? least : std::min(part, available);
}

}  // namespace

CCanvaraFilter::CCanvaraFilter(std::uint32_t pluginOptions, std::uint32_t filterOptions)
    : CCanvaraPlugin(pluginOptions), filterOptions_(filterOptions) {
  currentFilter = this;
}

CCanvaraFilter::~CCanvaraFilter() { currentFilter = nullptr; }

CCanvaraFilter* CCanvaraFilter::GetCurrentFilter() { return currentFilter; }

// The handlers

void CCanvaraFilter::BeginCall(std::int16_t selector, std::intptr_t* data) {
  data_ = data;
  selector_ = selector;
}

void CCanvaraFilter::BeginFilterCall(std::int16_t selector, void* record, std::intptr_t* data) {
  record_ = static_cast<Canvara::FilterRecord*>(record);
  SetOption(kInFilter, true);
  BeginCall(selector, data);
}

Canvara::Result CCanvaraFilter::HandleAbout(void* block, std::intptr_t* data) {
  SetAboutRecord(static_cast<Canvara::AboutRecord*>(block));
  BeginCall(Canvara::kAbout, data);
  SetOption(kInFilter, false);
  // While this is set, OnOpen and OnClose leave the host's palettes alone.
  SetOption(kInAbout, true);
  ForgetParameters();
  return Guard([this] {
    RunAbout();
    // Cleared only after RunAbout has closed the process, because OnClose still tests it.
    SetOption(kInAbout, false);
    return true;
  });
}

Canvara::Result CCanvaraFilter::HandleParameters(void* block, std::intptr_t* data) {
  BeginFilterCall(Canvara::kParameters, block, data);
  // Set before the hook runs, so that DoParameters can already ask ShouldShowDialog.
  filterOptions_ |= kAskedForParameters;
  return Guard([this] { return DoParameters(); });
}

Canvara::Result CCanvaraFilter::HandlePrepare(void* block, std::intptr_t* data) {
  BeginFilterCall(Canvara::kPrepare, block, data);
  return Guard([this] {
    // Comes before the hook, so that DoPrepare finds the final sizes in the record.
    NegotiateBuffers();
    const bool done = DoPrepare();
    if (!done) ForgetParameters();
    return done;
  });
}

Canvara::Result CCanvaraFilter::HandleStart(void* block, std::intptr_t* data) {
  BeginFilterCall(Canvara::kStart, block, data);
  return Guard([this] {
    SetVirtualHeapBudget();
    // The default hook answers false, so a filter without its own DoStart ends the call with 1.
    const bool done = DoStart();
    if (!done) ForgetParameters();
    return done;
  });
}

Canvara::Result CCanvaraFilter::HandleContinue(void* block, std::intptr_t* data) {
  BeginFilterCall(Canvara::kContinue, block, data);
  return Guard([this] { return DoContinue(); });
}

Canvara::Result CCanvaraFilter::HandleFinish(void* block, std::intptr_t* data) {
  BeginFilterCall(Canvara::kFinish, block, data);
  return Guard([this] {
    DoFinish();
    ForgetParameters();
    return true;
  });
}

void CCanvaraFilter::NegotiateBuffers() {
  constexpr std::uint32_t kEnough = 512 << 10;
  const std::uint32_t total = record_->maximumSpace;
  std::uint32_t first = total / 2;
  std::uint32_t second = total - first;
  // Takes the halves by reference and may replace them with a plug-in's own split, which the steps
  // below then correct.
  if (!SplitBufferSpace(total, first, second)) {
    throw CError(
        "$$$/Vantor/CanvaraPlugin/Error/NotEnoughMemory=This plugin requires more memory than the "
        "host can currently supply.");
  }
  // Neither part gets less than this, and it is at most half the total, so both fit. If a plug-in
  // splits 2 MiB into 100 KiB and the rest, the first part rises to 512 KiB and the second is cut
  // to 1536 KiB. Of 600 KiB each part gets 300 KiB, whatever the split was.
  const std::uint32_t least = std::min(total / 2, kEnough);
  first = FitPart(first, least, total - least);
  second = FitPart(second, least, total - first);
  record_->maximumSpace = first + second;
  // GetSpareSpace subtracts this from the new maximum, which leaves the second part.
  record_->bufferSpace = first;
  SetVirtualHeapBudget();
}

// The record

CRect CCanvaraFilter::GetFilterRect() const {
  if (UsesBigCoordinates()) {
    const Canvara::Rect32 rect = record_->bigDocument->filterRect;
    return {rect.left, rect.top, rect.right, rect.bottom};
  }
  if (!record_) return {};
  const Canvara::Rect16 rect = record_->filterRect;
  return {rect.left, rect.top, rect.right, rect.bottom};
}

std::int32_t CCanvaraFilter::GetColorSpace() const {
  return record_ ? ColorSpaceOfImageMode(record_->imageMode) : 0;
}

bool CCanvaraFilter::UsesBigCoordinates() const {
  // The first test keeps bigDocument from being read when the host passed none.
  return HasBigDocument() && record_->bigDocument->usesBigCoordinates != 0;
}

void CCanvaraFilter::SetBigCoordinates(bool use) {
  if (HasBigDocument()) record_->bigDocument->usesBigCoordinates = use;
}

CCanvaraFilter::HostColor CCanvaraFilter::GetHostColor() const {
  // Needs a record, unlike GetFilterRect and GetColorSpace, which have an answer without one.
  const auto& color = record_->foregroundColor;
  return {color[0], color[1], color[2], color[3]};
}

bool CCanvaraFilter::ShouldShowDialog() const {
  return CCanvaraPlugin::ShouldShowDialog() && (filterOptions_ & kAskedForParameters);
}

// Windows

LPCWSTR CCanvaraFilter::GetWindowClassName(std::uint32_t kind) const {
  // From kind 2 on.
  constexpr LPCWSTR kNames[] = {u"QVFilter_ModalClass",    u"QVFilter_FloatingClass",
                                u"QVFilter_PopupClass",    u"QVFilter_LayeredClass",
                                u"QVFilter_MDIFrameClass", u"QVFilter_MDIChildClass"};
  // Kind 2 gives the modal class and 7 the MDI child; 0, 1 and anything from 8 on get the general
  // name.
  return kind >= 2 && kind - 2 < std::size(kNames) ? kNames[kind - 2] : u"QVFilter_WindowClass";
}

std::uint32_t CCanvaraFilter::GetWindowSignature(std::uint32_t kind) const {
  using Canvara::CodeOf;
  constexpr std::uint32_t kMarks[] = {CodeOf("FiWi"), CodeOf("FiVw"), CodeOf("FiCo"),
                                      CodeOf("FiRp"), CodeOf("FiCb")};
  return kMarks[kind < std::size(kMarks) ? kind : 0];
}

}  // namespace Vantor
