// A process on a fresh desktop, with a user who answers every message box, and a log that all parts
// of a test write to.
#pragma once

#include <string>
#include <utility>

#include "framework/foundation/CMessage.h"
#include "framework/foundation/CService.h"
#include "framework/foundation/Clock.h"
#include "framework/window/CProcess.h"
#include "framework/window/CWindow.h"
#include "platform/Dialogs.h"
#include "tests/platform/PlayedUser.h"

namespace Vantor {

class ProcessFixture : public DesktopTest {
 public:
  void Log(const std::string& entry) { log_ += (log_.empty() ? "" : ", ") + entry; }
  // Empties the log as it returns it, so the next expectation covers only what came later.
  std::string TakeLog() { return std::exchange(log_, {}); }

 protected:
  class Clerk : public PlayedUser {
   public:
    explicit Clerk(ProcessFixture& test) : test_(test) {}
    // Gives an answer without waiting, so a message box cannot hold up a test.
    std::optional<std::u16string> TakeAnswer() override { return u"OK"; }
    // Logs the known fragment and not the whole text, so expected logs do not depend on the full
    // wording. A text with neither fragment leaves no entry.
    void Notice(const std::u16string& text) override {
      const std::string notice = Platform::ToUtf8(text);
      for (const char* known : {"Broken", "could not be completed"}) {
        if (notice.find(known) != std::string::npos) test_.Log(std::string("alert: ") + known);
      }
    }

   private:
    ProcessFixture& test_;
  };

  // Logs its name and then does what it was given.
  class Event : public CProcessEvent {
   public:
    // The priority is narrowed to eight bits, so it has to lie between -128 and 127.
    Event(ProcessFixture& test, std::string name, int priority, std::function<void()> action)
        : CProcessEvent(static_cast<std::int8_t>(priority)),
          test_(test),
          name_(std::move(name)),
          action_(std::move(action)) {}
    void Run() override {
      test_.Log(name_);
      if (action_) action_();
    }

   private:
    ProcessFixture& test_;
    std::string name_;
    std::function<void()> action_;
  };

  class Executable : public CExecutable {
   public:
    Executable(ProcessFixture& test, std::string name, CExecutable* parent, bool opens = false,
               bool deletes = false)
        : CExecutable(parent, opens, deletes), test_(test), name_(std::move(name)) {}
    ~Executable() override { test_.Log("~" + name_); }

    // Read anew at each CanClose, so a test can change it while the executable runs.
    bool mayClose = true;
    std::function<void()> onOpen;
    std::function<void()> onChildClosed;

   protected:
    bool CanClose() override { return mayClose; }
    void OnOpen() override {
      test_.Log("+" + name_);
      if (onOpen) onOpen();
    }
    void OnClose() override { test_.Log("-" + name_); }
    void ChildClosed(CExecutable*) override {
      if (onChildClosed) onChildClosed();
    }

   private:
    ProcessFixture& test_;
    std::string name_;
  };

  // An open window that logs where the mouse is over it.
  class Window : public CWindow {
   public:
    // Without a parent the window belongs to the fixture's process. It is open once the
    // constructor returns.
    Window(ProcessFixture& test, std::string name, const CRect& place,
           EWindowKind kind = kWin_Document, CExecutable* parent = nullptr)
        : CWindow(parent ? parent : &test.process, kind, 0, {kWinState_Normal, place}, CObjID()),
          test_(test),
          name_(std::move(name)) {
      Open();
    }
    // Disposes here, while name_ and the overrides still exist; from the base destructor, virtual
    // calls would no longer reach this class.
    ~Window() override { Dispose(); }
    void MouseMoved(const CEventInfo& event) override {
      test_.Log(name_ + " " + std::to_string(event.location.x));
    }

   private:
    ProcessFixture& test_;
    std::string name_;
  };

  ProcessFixture() { Platform::SetUser(&clerk); }
  // The platform holds the address of clerk, so the user of the base class has to be set again
  // before the members go. Services are destroyed first, while process and clerk are still there.
  ~ProcessFixture() override {
    CService::DestroyAll();
    Platform::SetUser(&user);
  }

  // Only queues the event, which then belongs to the process. Without an action it does no more
  // than log its name.
  void Post(std::string name, int priority, std::function<void()> action = {}) {
    process.PostProcessEvent(
        std::make_unique<Event>(*this, std::move(name), priority, std::move(action)));
  }

  // Pending events are asked for only when a step reports nothing done, so events posted by other
  // events are handled too. It does not return as long as new ones keep coming.
  void HandleAll() {
    while (process.DoEventStep(CProcess::kStep_NoWait) || process.HasPendingEvents()) {
    }
  }

 private:
  // Stands before clerk and process and is therefore destroyed after them, so that what is logged
  // while they go still has a place.
  std::string log_;

 protected:
  Clerk clerk{*this};
  CProcess process;
};

}  // namespace Vantor
