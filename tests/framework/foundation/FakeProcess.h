// A process without an event loop, current for as long as it lives.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "framework/foundation/CMessenger.h"
#include "framework/foundation/CProcessAccess.h"
#include "framework/foundation/CProcessEvent.h"
#include "framework/foundation/CString.h"
#include "framework/foundation/Language.h"

namespace Vantor {

class FakeProcess : public CProcessAccess {
 public:
  // The destructor clears the current process whichever it is, so the lives of two of these must
  // not overlap.
  FakeProcess() { SetCurrent(this); }
  ~FakeProcess() override { SetCurrent(nullptr); }

  CMessenger* GetMessenger() override { return &messenger; }
  void PostProcessEvent(std::unique_ptr<CProcessEvent> event) override {
    // Nothing delivers the events; they wait here for the test to look at.
    events.push_back(std::move(event));
  }
  void ForgetMessengerEvents(CMessenger* forgotten) override {
    // Each event drops its link to the messenger first, and only those that are no longer valid
    // without it are removed.
    std::erase_if(events, [=](auto& event) {
      event->ForgetMessenger(forgotten);
      return !event->IsValid();
    });
  }
  bool LookupHostString(CString& text) override {
    // Counted before the search, so misses count too and a test can see whether answers are
    // remembered.
    ++lookups;
    const auto found = hostStrings.find(std::string(text.GetUTF8()));
    if (found == hostStrings.end()) return false;
    text = found->second;
    return true;
  }
  CString GetUILanguage() override {
    // An empty language means that none was chosen.
    return language.HasText() ? language : GetFrameworkLanguage();
  }

  std::map<std::string, CString> hostStrings;  // by the whole localisable text
  CString language;
  int lookups = 0;
  std::vector<std::unique_ptr<CProcessEvent>> events;
  CMessenger messenger;
};

}  // namespace Vantor
