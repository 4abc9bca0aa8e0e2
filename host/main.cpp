// Opens a photograph on the desktop, for a person at the screen or for a script.

#include <cstdio>
#include <exception>
#include <memory>

#include "host/Options.h"
#include "host/Photograph.h"
#include "host/Viewer.h"
#include "platform/Clock.h"
#include "platform/ScreenUser.h"
#include "platform/ScriptUser.h"

namespace {

constexpr int kBadInput = 2;

void Run(const Options& options) {
  const Photograph photograph = Photograph::Read(options.photograph);
  std::unique_ptr<Platform::ScriptUser> script;
  std::unique_ptr<Platform::User> person;
  if (!options.script.empty()) {
    Platform::UseVirtualClock();
    script = std::make_unique<Platform::ScriptUser>(options.script);
    Platform::SetUser(script.get());
  } else {
    person = std::make_unique<Platform::ScreenUser>("Quadrane");
    Platform::SetUser(person.get());
  }
  std::fprintf(stderr, "Editing isn't there yet: the picture is only shown.\n");
  ShowPhotograph(photograph, options.photograph);
  if (script) script->Finish();
  Platform::SetUser(nullptr);
}

}  // namespace

int main(int count, char** arguments) {
  try {
    Run(Options::Parse(count, arguments));
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return kBadInput;
  }
}
