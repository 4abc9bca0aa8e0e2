// The library's only export.
#include "plugin/DispatchPluginSelector.h"
#include "plugin/PFilter.h"

// The result starts at zero, so a selector whose handling stores nothing there leaves a zero, not
// what the caller had in it.
extern "C" [[gnu::visibility("default")]] void EntryFI(std::int16_t selector, void* block,
                                                       std::intptr_t* data,
                                                       Canvara::Result* result) {
  *result = 0;
  Vantor::DispatchPluginSelector(selector, block, data, result, Project::PFilter::Create);
}
