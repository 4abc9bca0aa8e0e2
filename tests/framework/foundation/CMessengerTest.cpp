/*
 * Checks how messengers in a tree of supervisors pass the target role around and route messages.
 * Each Node writes its name and the callback to a log shared with the fixture, so the tests
 * compare the exact order of calls. The fixture builds a root with branches a and b and a leaf
 * under a. Its FakeProcess supplies the messenger that is the target at first and the list that
 * collects posted events.
 */
#include <gtest/gtest.h>

#include "framework/foundation/CMessage.h"
#include "framework/foundation/CMessenger.h"
#include "framework/foundation/Clock.h"
#include "tests/framework/foundation/FakeProcess.h"

namespace Vantor {
namespace {

class Node : public CMessenger {
 public:
  Node(std::string name, CMessenger* supervisor, std::string& log)
      : name_(std::move(name)), log_(log) {
    SetSupervisor(supervisor);
    SetActive(true);
    SetEnabled(true);
    // Drops whatever the set-up calls logged. A node made in the middle of a test therefore also
    // wipes the entries before it.
    log_.clear();
  }
  bool AllowResign(bool) override { return allowsResign; }
  bool HandleCommand(const CCommandMessage&) override { return Handle("command"); }
  bool HandleValue(const CValueMessage&) override { return Handle("value"); }
  bool HandleOther(const CMessage&) override { return Handle("other"); }

  bool allowsResign = true;
  bool handles = false;

 protected:
  void OnDutyBegin() override { Log("+duty"); }
  void OnDutyEnd() override { Log("-duty"); }
  void OnTargetGained() override { Log("+target"); }
  void OnTargetLost() override { Log("-target"); }

 private:
  // Logs before answering, so that nodes which decline a message show up in the route too.
  bool Handle(const char* kind) {
    Log(kind);
    return handles;
  }
  void Log(const char* what) { log_ += name_ + what + " "; }

  std::string name_;
  std::string& log_;
};

// A root with two branches, the first of them two deep.
struct Messenger : testing::Test {
  // At most one node may be the target; none is while the process's messenger holds the role. The
  // check runs here because the nodes are still alive in the destructor's body.
  ~Messenger() override { EXPECT_LE(CountTargets(), 1); }
  int CountTargets() const {
    return root.IsTarget() + a.IsTarget() + leaf.IsTarget() + b.IsTarget();
  }

  // Members are destroyed in reverse order, so the log outlives the nodes that refer to it, and
  // supervisors outlive those below them.
  std::string log;
  FakeProcess process;
  Node root{"r", nullptr, log};
  Node a{"a", &root, log};
  Node leaf{"l", &a, log};
  Node b{"b", &root, log};
};

TEST_F(Messenger, MovesTheTargetBetweenBranches) {
  EXPECT_EQ(CMessenger::GetTarget(), &process.messenger);
  EXPECT_TRUE(leaf.SwitchTarget(false));
  // Duty begins from the root downwards, and the target is gained last.
  EXPECT_EQ(log, "r+duty a+duty l+duty l+target ");
  log.clear();
  EXPECT_TRUE(leaf.SwitchTarget(false));
  EXPECT_EQ(log, "");
  EXPECT_TRUE(b.SwitchTarget(false));
  // Duty ends from the leaf upwards but stops below the root, which both branches share and which
  // stays on duty.
  EXPECT_EQ(log, "l-target l-duty a-duty b+duty b+target ");
  EXPECT_EQ(CMessenger::GetTarget(), &b);
  EXPECT_EQ(root.GetSubTarget(), &b);
  EXPECT_TRUE(root.IsOnDuty() && !a.IsOnDuty());
}

TEST_F(Messenger, AsksTheTargetToResign) {
  leaf.SwitchTarget(false);
  leaf.allowsResign = false;
  log.clear();
  EXPECT_FALSE(CMessenger::CanSwitchTarget(false));
  EXPECT_FALSE(b.SwitchTarget(false));
  EXPECT_EQ(log, "");
  EXPECT_TRUE(leaf.IsTarget() && a.IsOnDuty());
  // Passing true overrides the refusal that stopped the switch above.
  EXPECT_TRUE(b.SwitchTarget(true));
  EXPECT_TRUE(b.IsTarget() && !leaf.IsOnDuty());
}

TEST_F(Messenger, LosesTheTargetWhenItCannotHoldIt) {
  leaf.SwitchTarget(false);
  leaf.SetEnabled(false);
  // The role goes to the nearest supervisor that can still hold it.
  EXPECT_EQ(CMessenger::GetTarget(), &a);
  EXPECT_TRUE(a.IsTarget());
  root.SetEnabled(false);
  a.SetEnabled(false);  // nobody above is ready, and the process is not either
  EXPECT_FALSE(leaf.SwitchTarget(false));
  // The root is disabled, yet b can take the target because it is ready itself.
  EXPECT_TRUE(b.SwitchTarget(false));
  {
    Node guest("g", &b, log);
    EXPECT_TRUE(guest.SwitchTarget(false));
    EXPECT_EQ(b.GetSubTarget(), &guest);
  }
  EXPECT_EQ(b.GetSubTarget(), nullptr);
  // Destroying the target clears it from its supervisor and returns the role to the process, not
  // to b.
  EXPECT_EQ(CMessenger::GetTarget(), &process.messenger);
}

TEST_F(Messenger, PassesMessagesUpByTheirClass) {
  const CObjID id("Test/Message");
  EXPECT_FALSE(leaf.Dispatch(CValueMessage(&leaf, id, kValueCommitted)));
  EXPECT_EQ(log, "lvalue avalue rvalue ");
  log.clear();
  a.handles = true;
  EXPECT_TRUE(leaf.Dispatch(CCommandMessage(id)));
  EXPECT_EQ(log, "lcommand acommand ");
  // PassUp starts above a, which would have handled the message, and the root declines it.
  EXPECT_FALSE(a.PassUp(CCommandMessage(id)));
}

TEST_F(Messenger, GetsPostedMessagesLater) {
  const CCommandMessage message(&b, CObjID("Test/Posted"));
  // Without a receiver there is nobody to post to, so no event is made.
  EXPECT_EQ(PostMessageEvent(message, nullptr, EMessageRouting::kTo, 0), nullptr);
  {
    Node guest("g", &a, log);
    EXPECT_NE(PostMessageEvent(message, &guest, EMessageRouting::kTo, 0), nullptr);
    EXPECT_EQ(process.events.size(), 1u);
  }
  EXPECT_TRUE(process.events.empty());  // its receiver is gone

  // The target is looked up when the event runs, not when it is posted: the leaf takes the role
  // afterwards and still gets the message.
  PostMessageEvent(message, nullptr, EMessageRouting::kToTarget, -1);
  leaf.SwitchTarget(false);
  log.clear();
  EXPECT_EQ(process.events.at(0)->GetPriority(), -1);
  process.events[0]->Run();
  EXPECT_EQ(log, "lcommand acommand rcommand ");
}

}  // namespace
}  // namespace Vantor
