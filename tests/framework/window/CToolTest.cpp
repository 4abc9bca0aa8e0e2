/*
 * Checks how a tool set keeps track of its groups, its tools and the current tool, and how one
 * tool passes its events to another. Groups register with the set and tools with the group they
 * are given; they are then destroyed in another order, and each owner or member must forget what
 * has gone. A client of the set is shown the current tool and is told when the set ends.
 */
#include <gtest/gtest.h>

#include <memory>

#include "framework/window/CTool.h"

namespace Vantor {
namespace {

class LoggedSet : public CToolSet {
 public:
  using CToolSet::CToolSet;
  int changes = 0;

 protected:
  void ToolChanged(CToolGroup*, CTool*, CToolGroup*, CTool*) override { ++changes; }
};

class Client : public CToolSetClient {
 public:
  void ShowCurrentTool(CToolGroup*, CTool* tool, bool) override { shown = tool; }
  void ToolSetGone(CToolSet*) override { gone = true; }
  CTool* shown = nullptr;
  bool gone = false;
};

TEST(CTool, SetsKnowTheCurrentTool) {
  const CObjID setID("test/tools");
  auto set = std::make_unique<LoggedSet>(setID);
  // Two sets share an ID: the older one is found, and the younger once that one has gone.
  const CToolSet younger(setID);
  EXPECT_EQ(CToolSet::FindToolSet(setID), set.get());

  Client client;
  set->AddClient(&client);
  auto view = std::make_unique<CToolGroup>(set.get(), CObjID(11));
  CToolGroup draw(set.get(), CObjID(12));
  CTool hand(view.get(), "", CObjID(1));
  auto zoom = std::make_unique<CTool>(view.get(), "", CObjID(2));
  CTool pen(&draw, "", CObjID(3));
  EXPECT_EQ(set->GetCurrentTool(), &hand);

  // Choosing the current tool again or an unknown ID is no change, and neither was filling the
  // set.
  set->SelectToolByID(CObjID(1));
  set->SelectToolByID(CObjID(99));
  EXPECT_EQ(set->changes, 0);
  set->SelectToolByID(CObjID(3));
  EXPECT_EQ(set->GetCurrentGroup(), &draw);
  EXPECT_EQ(client.shown, &pen);
  set->SelectToolByID(CObjID(2));
  EXPECT_EQ(set->changes, 2);

  CToolGroup* group = nullptr;
  CTool* tool = nullptr;
  // The ID of a group finds the group alone; the ID of a tool gives both.
  set->FindTool(CObjID(12), group, tool);
  EXPECT_TRUE(group == &draw && !tool);
  set->FindTool(CObjID(2), group, tool);
  EXPECT_TRUE(group == view.get() && tool == zoom.get());
  EXPECT_EQ(set->FindGroup(CObjID(12)), &draw);
  EXPECT_EQ(set->FindGroup(CObjID(2)), nullptr);

  // Whoever goes first is forgotten.
  zoom.reset();
  // zoom was the current tool, so the set had to find another.
  EXPECT_EQ(set->GetCurrentTool(), &hand);
  view.reset();
  EXPECT_EQ(hand.GetGroup(), nullptr);
  set.reset();
  EXPECT_TRUE(client.gone);
  EXPECT_EQ(CToolSet::FindToolSet(setID), &younger);
}

// As a pen that is the hand while a key is held.
TEST(CTool, LetsAnotherToolStandIn) {
  struct Tool : CTool {
    Tool() : CTool(nullptr, "", CObjID()) {}
    // With Shift held pen gives way to hand, for events and buttons alike.
    CTool* FindSubTool(const CEventInfo& event) override {
      return event.modifiers.HasShift() ? other : this;
    }
    void HandleEvent(EToolEvent kind, CView*, const CEventInfo&) override { last = kind; }
    bool HandleButton(CView*, const CMouseButtonEvent&, std::uint32_t count) override {
      clicks += count;
      return true;
    }
    CTool* other = nullptr;
    // No test step dispatches kLeave, so it marks a tool that has had no event.
    EToolEvent last = EToolEvent::kLeave;
    std::uint32_t clicks = 0;
  } pen, hand;
  pen.other = &hand;
  CMouseButtonEvent event;
  pen.DispatchEvent(EToolEvent::kEnter, nullptr, event);
  EXPECT_TRUE(pen.DispatchButton(nullptr, event, 1));
  event.modifiers.SetShift(true);
  pen.DispatchEvent(EToolEvent::kWithin, nullptr, event);
  EXPECT_TRUE(pen.DispatchButton(nullptr, event, 2));
  EXPECT_TRUE(pen.last == EToolEvent::kEnter && pen.clicks == 1);
  EXPECT_TRUE(hand.last == EToolEvent::kWithin && hand.clicks == 2);
}

}  // namespace
}  // namespace Vantor
