// A library that the tests load and unload. It reads its own resources while its static objects are
// made and while they go.
#include "platform/Modules.h"

namespace {

const char here = 0;

bool HasLayout() { return FindResourceA(Platform::ModuleOf(&here), "main", "IXAf") != nullptr; }

struct Witness {
  bool sawResources = HasLayout();
  int* farewell = nullptr;
  ~Witness() {
    if (farewell) *farewell += HasLayout();
  }
};
Witness witness;

}  // namespace

extern "C" {

// 1 when the resources were there from the start. `farewell` counts the unloads that still had
// them.
[[gnu::visibility("default")]] int SampleEntry(int* farewell) {
  witness.farewell = farewell;
  return witness.sawResources;
}

[[gnu::visibility("default")]] HMODULE SampleModule() { return Platform::ModuleOf(&here); }

}  // extern "C"
