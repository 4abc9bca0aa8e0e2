// Opens a photograph on the desktop and runs the filter on it, for a person at the screen or for a
// script.

#include <cstdio>
#include <exception>
#include <memory>
#include <new>
#include <stdexcept>

#include "host/FilterLibrary.h"
#include "host/FilterSession.h"
#include "host/KeptData.h"
#include "host/Layer3D.h"
#include "host/Options.h"
#include "host/ResultFile.h"
#include "host/Viewer.h"
#include "platform/Clock.h"
#include "platform/ScreenUser.h"
#include "platform/ScriptUser.h"

namespace {

// kFailed also stands for an edit that succeeded but whose picture, or 3D layer, isn't where it
// was meant to be.
enum ExitCode { kDone = 0, kCancelled = 1, kFailed = 2 };

// Whoever uses the desktop while this exists.
class DesktopUser {
 public:
  explicit DesktopUser(const std::string& script) {
    if (script.empty()) {
      person_ = OpenScreen();
      Platform::SetUser(person_.get());
    } else {
      // Comes before the script's user is made, because the clock must be switched before anything
      // asks for the time.
      Platform::UseVirtualClock();
      script_ = std::make_unique<Platform::ScriptUser>(script);
      Platform::SetUser(script_.get());
    }
  }
  // Runs before the members are destroyed, so the platform doesn't keep a pointer to a user that
  // is gone.
  ~DesktopUser() { Platform::SetUser(nullptr); }
  DesktopUser(const DesktopUser&) = delete;
  DesktopUser& operator=(const DesktopUser&) = delete;

  // There are no more windows.
  void Finish() {
    if (script_) script_->Finish();
  }

 private:
  static std::unique_ptr<Platform::User> OpenScreen() {
    try {
      return std::make_unique<Platform::ScreenUser>("Quadrane");
    } catch (const std::runtime_error& error) {
      // Adds the way out to the message: a script runs without a screen.
      throw std::runtime_error(std::string(error.what()) + "; --script FILE needs none");
    }
  }

  std::unique_ptr<Platform::ScriptUser> script_;
  std::unique_ptr<Platform::User> person_;
};

const char* GetErrorText(Canvara::Result error) {
  switch (error) {
    case Canvara::kMemoryFull:
      return "the picture needs more memory than there is";
    case Canvara::kBadParameter:
      return "the filter and the host don't understand each other";
    default:
      return "the filter has failed";
  }
}

// Splits results three ways: 0 is done, 1 and kUserCanceled are cancelled, and everything else
// becomes an exception whose text ends with the number, which main prints before it answers
// kFailed.
ExitCode ToExitCode(Canvara::Result result) {
  if (result == 0) return kDone;
  if (result == 1 || result == Canvara::kUserCanceled) return kCancelled;
  throw std::runtime_error(std::string(GetErrorText(result)) + " (" + std::to_string(result) + ")");
}

std::unique_ptr<Document> OpenDocument(const Options& options, const FilterLibrary& filter) {
  auto document = std::make_unique<Document>(Photograph::Read(options.photograph));
  // Checked before the selection is read and any window opens, so the user learns at once that the
  // filter can't take this picture.
  if (!filter.GetProperties().Allows(document->GetMode())) {
    throw std::runtime_error(options.photograph + ": " + filter.GetName() +
                             " edits RGB pictures, and this one " +
                             (document->GetPhotograph().isIndexed ? "has a palette" : "is grey") +
                             "; change its mode to RGB in an image editor first");
  }
  if (!options.selection.empty()) {
    try {
      document->Select(Photograph::Read(options.selection));
    } catch (const std::invalid_argument& error) {
      throw std::runtime_error(options.selection + ": " + error.what());
    }
  }
  return document;
}

void PrintResources(const Document& document, const std::string& type) {
  const Canvara::Code code = ToCode(type);
  // Resources count from 1, so the last index is the count itself. Their bytes go out one after
  // another with nothing between them, and by length, as they may contain zeros.
  for (int i = 1; i <= document.CountResources(code); ++i) {
    const std::string data = Memory::GetBytes(document.GetResource(code, i));
    std::fwrite(data.data(), 1, data.size(), stdout);
  }
}

// Says where the picture is, unless the user has chosen that. False when it is elsewhere, or
// without the 3D layer that was asked for.
bool Store(const Options& options, const ResultFile& file, Document& document,
           const FilterSession& session) {
  std::string fault;
  const std::string place = file.Store(document.Encode(), fault);
  // A fault is reported even when the user has named the output, since the picture is then not
  // where they expect it.
  if (!fault.empty()) {
    std::fprintf(stderr, "%s; the edited picture is %s\n", fault.c_str(), place.c_str());
  } else if (options.output.empty()) {
    // Printed data may be for another program.
    std::fprintf(options.printResource.empty() ? stdout : stderr, "%s\n", place.c_str());
  }
  try {
    // Uses the place where the picture has really ended up, not the one asked for. When this fails
    // the picture stays stored, and only the exit code and the message tell of it.
    Layer3D::Keep(session.GetLayerFile(), place);
  } catch (const std::runtime_error& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return false;
  }
  return fault.empty();
}

// Nothing of the picture is in it.
void KeepData(const FilterLibrary& filter, const FilterSession& session) {
  try {
    KeptData::Write(filter.GetName(), session.GetKeptData());
  } catch (const std::exception& error) {
    std::fprintf(stderr, "the filter's clipboard isn't kept: %s\n", error.what());
  }
}

ExitCode Edit(const Options& options, const FilterLibrary& filter) {
  const std::unique_ptr<Document> document = OpenDocument(options, filter);
  // Made before any window opens: it throws when nothing can be written there, and the user then
  // hasn't edited in vain.
  const ResultFile file(options.output, options.photograph);
  bool isInPlace = true;
  // Declared outside the block below, so that it outlives the windows. At the block's end the
  // session goes first, then the viewer whose window it was given, and only then is the user told
  // to finish.
  DesktopUser user(options.script);
  Canvara::Result result = 0;
  {
    const Viewer viewer(document->GetPhotograph(), options.photograph);
    FilterSession session(filter.GetEntryPoint(), *document, viewer.GetWindow());
    const std::string kept = KeptData::Read(filter.GetName());
    if (!kept.empty()) session.SetKeptData(kept);
    result = session.Run();
    // After a cancelled or failed run neither the output file nor the kept data is written.
    if (result == 0) {
      isInPlace = Store(options, file, *document, session);
      KeepData(filter, session);
    }
  }
  user.Finish();
  if (!options.printResource.empty()) PrintResources(*document, options.printResource);
  // isInPlace can be false only after a result of 0, so kFailed never hides a cancellation or an
  // error of the filter. Resources are printed before this, as ToExitCode may throw.
  return isInPlace ? ToExitCode(result) : kFailed;
}

ExitCode ShowAbout(const Options& options, const FilterLibrary& filter) {
  DesktopUser user(options.script);
  const Canvara::Result result = FilterSession::CallAbout(filter.GetEntryPoint(), nullptr);
  user.Finish();
  return ToExitCode(result);
}

ExitCode Run(const Options& options) {
  if (options.help) {
    std::puts(Options::kUsage);
    return kDone;
  }
  // Help is answered above without loading the filter; the properties below need the filter but no
  // photograph.
  const FilterLibrary filter(FilterLibrary::GetDefaultPath());
  if (options.printProperties) {
    std::fputs(filter.GetProperties().Describe().c_str(), stdout);
    return kDone;
  }
  if (options.about) return ShowAbout(options, filter);
  // Without a script the resources are printed from the photograph as it is, and the filter
  // doesn't run. With one, Edit prints them after the run.
  if (!options.printResource.empty() && options.script.empty()) {
    PrintResources(Document(Photograph::Read(options.photograph)), options.printResource);
    return kDone;
  }
  return Edit(options, filter);
}

}  // namespace

int main(int count, char** arguments) {
  try {
    return Run(Options::Parse(count, arguments));
  } catch (const std::bad_alloc&) {
    std::fputs("the picture needs more memory than there is\n", stderr);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
  }
  return kFailed;
}
