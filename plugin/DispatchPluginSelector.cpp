#include "plugin/DispatchPluginSelector.h"

#include "framework/foundation/CService.h"
#include "framework/foundation/StartFramework.h"

namespace Vantor {
namespace {

using Handler = Canvara::Result (*)(CCanvaraFilter& filter, void* block, std::intptr_t* data);

template <auto kHandle>
Canvara::Result Call(CCanvaraFilter& filter, void* block, std::intptr_t* data) {
  return (filter.*kHandle)(block, data);
}

// By selector.
constexpr Handler kHandlers[] = {
    Call<&CCanvaraFilter::HandleAbout>,    Call<&CCanvaraFilter::HandleParameters>,
    Call<&CCanvaraFilter::HandlePrepare>,  Call<&CCanvaraFilter::HandleStart>,
    Call<&CCanvaraFilter::HandleContinue>, Call<&CCanvaraFilter::HandleFinish>};

using OwnedFilter = std::unique_ptr<CCanvaraFilter>;

// The object is the call's own while it runs, so that whatever escapes ends it.
Canvara::Result Serve(std::int16_t selector, void* block, std::intptr_t* data, FilterMaker make) {
  const bool isAbout = selector == Canvara::kAbout;
  const bool mayMake = selector <= Canvara::kStart;
  OwnedFilter filter(CCanvaraFilter::GetCurrentFilter());
  // There is one process at a time: about in the middle of a run ends the run's object.
  if (isAbout) filter.reset();
  if (!filter && mayMake) {
    StartFramework();
    filter = make();
  }

  Canvara::Result result = 0;
  if (filter) result = kHandlers[selector](*filter, block, data);
  const bool keeps = selector == Canvara::kContinue || (!isAbout && mayMake && result == 0);
  if (keeps) {
    [[maybe_unused]] CCanvaraFilter* current = filter.release();  // the next call finds it
  } else {
    filter.reset();
    CService::DestroyAll();
  }
  return result;
}

}  // namespace

void DispatchPluginSelector(std::int16_t selector, void* block, std::intptr_t* data,
                            Canvara::Result* result, FilterMaker make) noexcept {
  if (selector < Canvara::kAbout || selector > Canvara::kFinish) {
    *result = 0;
    return;
  }
  try {
    *result = Serve(selector, block, data, make);
  } catch (...) {
    CService::DestroyAll();
    *result = 1;
  }
}

}  // namespace Vantor
