/*
 * Checks what the user is told about an exception and what the alert functions return, then covers
 * system error codes, services, idle tasks, the monitor and embedded resources. Clerk stands in
 * for the user: it presses a preset button and keeps the text of each box. Report throws an
 * exception, lets ReportCurrentException show it and returns the first text. Services, the user
 * and resources are global state, so the tests that set them up take them down again.
 */
#include <gtest/gtest.h>

#include <stdexcept>

#include "framework/foundation/CIdleTask.h"
#include "framework/foundation/CMonitor.h"
#include "framework/foundation/CReporter.h"
#include "framework/foundation/Module.h"
#include "framework/foundation/SystemAlert.h"
#include "platform/Dialogs.h"
#include "platform/Kernel.h"
#include "tests/framework/foundation/FakeProcess.h"
#include "tests/platform/PlayedUser.h"

namespace Vantor {
namespace {

// Presses one button in every message box and notes what they say.
class Clerk : public PlayedUser {
 public:
  Clerk() { Platform::SetUser(this); }
  ~Clerk() override { Platform::SetUser(nullptr); }
  std::optional<std::u16string> TakeAnswer() override { return answer; }
  void Notice(const std::u16string& text) override { notices.push_back(Platform::ToUtf8(text)); }

  std::u16string answer = u"OK";
  std::vector<std::string> notices;
};

class Reporter : public testing::Test {
 protected:
  // Ends the services that reporting may have started, so the next test begins without them.
  ~Reporter() override { CService::DestroyAll(); }

  template <typename Exception>
  std::string Report(const Exception& exception) {
    clerk.notices.clear();
    try {
      // Thrown for real, because ReportCurrentException takes no argument and works on the
      // exception being handled.
      throw exception;
    } catch (...) {
      ReportCurrentException();
    }
    // An empty result means that no box appeared, which the silent error below relies on.
    return clerk.notices.empty() ? "" : clerk.notices[0];
  }

  Clerk clerk;
};

TEST_F(Reporter, TellsWhatAnExceptionCarries) {
  const std::string general = "The operation could not be completed.";
  const auto shows = [](const std::string& notice, const std::string& text) {
    return notice.find(text) != std::string::npos;
  };
  EXPECT_PRED2(shows, Report(CException()), general);
  EXPECT_PRED2(shows, Report(CError()), general);
  EXPECT_PRED2(shows, Report(7), general);
  const std::string standard = Report(std::logic_error("internal detail"));
  EXPECT_PRED2(shows, standard, general);
  // The text of a standard exception is meant for programmers and must not reach the user.
  EXPECT_FALSE(shows(standard, "internal"));

  EXPECT_PRED2(shows, Report(std::bad_alloc()), general + "\n\nThere is not enough memory");

  const std::string own = Report(CError("$$$/Test/Full=The disk is full."));
  EXPECT_PRED2(shows, own, "The disk is full.");
  // An error with its own text replaces the general sentence, while a system error adds its reason
  // below it.
  EXPECT_FALSE(shows(own, general));
  EXPECT_PRED2(shows, Report(CSystemError(0)), general + "\n\nAn unknown operating system error");
  EXPECT_FALSE(shows(Report(CSystemError(2)), "unknown"));

  CError retold;
  // A task takes the place of the general sentence, and the message follows after a blank line.
  retold.SetTask("$$$/Test/Task=The picture was not saved.");
  retold.SetMessageText("The disk is full.");
  EXPECT_PRED2(shows, Report(retold), "The picture was not saved.\n\nThe disk is full.");

  EXPECT_EQ(Report(CError("silent", true)), "");
  const int beeps = Platform::BeepCount();
  // Not silent, but without an alert: the user hears a beep.
  Report(CError("beep", false, false));
  EXPECT_EQ(Platform::BeepCount(), beeps + 1);
}

TEST_F(Reporter, AsksAndCountsTheModalBox) {
  struct Counter : FakeProcess {
    void BeginModal() override {
      // Throws before counting, so a box that could not begin leaves the depth as it was.
      if (fails) throw CException();
      ++depth, ++boxes;
    }
    void EndModal() override { --depth; }
    int depth = 0;
    int boxes = 0;
    bool fails = false;
  } process;
  const auto ask = [&](EAlertButtons buttons, const char16_t* answer) {
    clerk.answer = answer;
    return ShowSystemAlert(buttons, EAlertIcon::kQuestion, EAlertModality::kApplication, "Task", "",
                           "Title", kAlertCancel);
  };
  EXPECT_TRUE(kAlertNo == ask(EAlertButtons::kYesNoCancel, u"No"));
  EXPECT_TRUE(kAlertCancel == ask(EAlertButtons::kYesNoCancel, u"Cancel"));
  EXPECT_TRUE(kAlertRetry == ask(EAlertButtons::kRetryCancel, u"Retry"));
  EXPECT_TRUE(kAlertAbort == ask(EAlertButtons::kAbortRetryIgnore, u"Abort"));
  EXPECT_TRUE(kAlertOk == ask(EAlertButtons::kYesYesToAllNoCancel, u"OK"));
  EXPECT_EQ(process.boxes, 5);
  // Each BeginModal must be matched by an EndModal, or the process would go on believing a box is
  // open.
  EXPECT_EQ(process.depth, 0);

  process.fails = true;
  // The box cannot begin, so the "OK" is never pressed and the default passed in ask comes back.
  EXPECT_TRUE(kAlertCancel == ask(EAlertButtons::kOk, u"OK"));
}

TEST(CSystemError, CarriesTheRightCode) {
  // Gives the code of the CSystemError thrown, or -1 when the call returns normally.
  const auto code = [](auto call) -> int {
    try {
      call();
    } catch (const CSystemError& error) {
      return static_cast<int>(error.GetCode());
    }
    return -1;
  };
  SetLastError(0);
  // With no last error set, a null result still has to throw and gets code 14. Further down the
  // last error is 5, and that code is kept.
  EXPECT_EQ(code([] { CSystemError::ThrowIfNull(nullptr); }), 14);
  EXPECT_EQ(code([] { CSystemError::ThrowIfFalse(0); }), 0);
  // A last error of 0 means nothing failed, so nothing is thrown.
  EXPECT_EQ(code([] { CSystemError::ThrowLastError(); }), -1);
  SetLastError(5);
  EXPECT_EQ(code([] { CSystemError::ThrowIfNull(nullptr); }), 5);
  // Check throws the code it is given, not the last error, which is 5 here.
  EXPECT_EQ(code([] { CSystemError::Check(0, 7); }), 7);
  EXPECT_EQ(code([] { CSystemError::Check(1, 7); }), -1);
}

// The services are made without arguments, so their destructors need a global to write to.
std::string ended;

// Each letter makes a type of its own and thereby a separate service.
template <char name>
struct Named {
  ~Named() {
    ended += name;
    // A service that is asked for while the others end is ended with them.
    if (name == 'c') CServiceT<Named<'d'>>::Get(true);
  }
};

TEST(CService, EndsTheNewestFirst) {
  EXPECT_EQ(CServiceT<Named<'a'>>::Get(false), nullptr);
  CServiceT<Named<'b'>>::Get(true);
  auto* a = CServiceT<Named<'a'>>::Get(true);
  CServiceT<Named<'c'>>::Get(true);
  EXPECT_EQ(CServiceT<Named<'a'>>::Get(false), a);
  ended.clear();
  CService::DestroyAll();
  // Made in the order b, a, c. Ending starts with c, whose destructor makes d; d is now the newest
  // and goes next, before a and b.
  EXPECT_EQ(ended, "cdab");
  EXPECT_EQ(CServiceT<Named<'a'>>::Get(false), nullptr);
}

class Task : public CIdleTask {
 public:
  Task(char name, int priority, int runs, std::string& log)
      : CIdleTask(static_cast<std::int16_t>(priority)), name_(name), runs_(runs), log_(log) {
    Enqueue();
  }
  bool Run() override {
    log_ += name_;
    // True asks for another turn. With two runs the first call returns true and the second false,
    // after which Finished adds the dot.
    return --runs_ > 0;
  }
  void Finished() override { log_ += '.'; }

 private:
  char name_;
  int runs_;
  std::string& log_;
};

TEST(CIdleTask, TakesTurnsWithinAPriority) {
  std::string log;
  EXPECT_FALSE(RunIdleTask());
  {
    Task low('l', -1, 1, log);
    Task a('a', 5, 2, log);
    Task b('b', 5, 2, log);
    // Has the lowest priority and never gets a turn in eight characters. Its destructor has to
    // take it out of the queue, as the last check shows.
    Task forgotten('f', -2, 1, log);
    while (log.size() < 8) EXPECT_TRUE(RunIdleTask());
    // The two tasks of priority 5 alternate until both are finished, and only then does the one of
    // priority -1 run.
    EXPECT_EQ(log, "aba.b.l.");
  }
  EXPECT_FALSE(HasIdleTask());
}

TEST(CMonitor, MeasuresTheWholeScreen) {
  const CMonitor screen;
  EXPECT_FALSE(screen.GetBounds().IsEmpty());
  // A union equal to the bounds means that the work area lies inside them.
  EXPECT_EQ(screen.GetBounds().Union(screen.GetWorkArea()), screen.GetBounds());
  EXPECT_TRUE(screen.IsPrimary() && screen.HasColor());
}

const unsigned char kBytes[] = "abc";
// Each entry gives its first byte and the one past its last, so equal pointers make an empty
// resource.
const Platform::EmbeddedResource kResources[] = {
    {"TEST", "Empty", kBytes, kBytes},
    {"TEST", "Text", kBytes, kBytes + 3},
    {"TEST", "12", kBytes + 1, kBytes + 2},
};

TEST(Module, CopiesResources) {
  Platform::AddResources(kResources, std::size(kResources));
  const HMODULE module = GetResourceModule();
  const std::uint32_t count = CountResources(module, "TEST");
  EXPECT_EQ(count, 3u);
  CMemoryBlock block(9);
  EXPECT_TRUE(LoadResourceByName(module, block, "TEST", "Text", true));
  EXPECT_EQ(block.GetSize(), 3u);
  EXPECT_TRUE(LoadResourceByName(module, block, "TEST", "Empty", true));
  EXPECT_EQ(block.GetSize(), 0u);
  // A numeric id finds the resource whose name is that number in digits.
  EXPECT_TRUE(LoadResourceById(module, block, "TEST", 12, false));
  EXPECT_EQ(*block.GetData(), 'b');
  // Indexes run from 0, so the count itself is one too far. The failed load also empties the
  // block, which held one byte.
  EXPECT_FALSE(LoadResourceByIndex(module, block, "TEST", count, true));
  EXPECT_EQ(block.GetSize(), 0u);
  EXPECT_TRUE(LoadResourceByIndex(module, block, "TEST", 1, true));
  EXPECT_EQ(block.GetSize(), 3u);
  // The table is registered globally and would otherwise stay visible to later tests.
  Platform::RemoveResources(kResources);
}

}  // namespace
}  // namespace Vantor
