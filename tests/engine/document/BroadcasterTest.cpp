/*
 * Checks the order in which a broadcaster calls its listeners and what happens when they throw,
 * vanish or register during a call. The listeners append their letter and the message to one
 * shared string, so the expected text is the exact sequence of calls.
 */
#include <gtest/gtest.h>

#include <array>
#include <functional>
#include <memory>
#include <stdexcept>
#include <string>

#include "engine/document/Broadcaster.h"

namespace Calvora {
namespace {

struct Ear : Listener<int const> {
  Ear(std::string& heard, char name) : heard(heard), name(name) {}
  void HandleMessage(int message) override {
    heard += name + std::to_string(message) + " ";
    if (const auto action = then) action();  // a copy: it may destroy this
  }
  std::string& heard;
  char name;
  std::function<void()> then;
};

TEST(Broadcaster, CallsInOrderOfRegistrationAndOnceForEach) {
  std::string heard;
  Broadcaster<int const> first, second;
  first.Broadcast(0);
  Ear a(heard, 'a'), c(heard, 'c');
  {
    Ear b(heard, 'b');
    // Registered twice, a is called twice, in the places where it was added.
    for (Ear* ear : {&a, &b, &c, &a}) first.AddListener(ear);
    second.AddListener(&b);
    first.Broadcast(1);
    EXPECT_EQ(heard, "a1 b1 c1 a1 ");
  }
  heard.clear();
  // Leaving the block destroyed b, which took it off both broadcasters, so nothing is heard here.
  second.Broadcast(2);
  first.RemoveListener(&a);
  first.RemoveListener(&a);
  first.Broadcast(3);
  EXPECT_EQ(heard, "c3 ");
}

TEST(Broadcaster, AnErrorEndsOneBroadcastOnly) {
  std::string heard;
  Broadcaster<int const> broadcaster;
  Ear a(heard, 'a'), b(heard, 'b');
  broadcaster.AddListener(&a);
  broadcaster.AddListener(&b);
  // The note is made before the throw: a1 is heard, b misses 1, and 2 reaches both.
  a.then = [] { throw std::runtime_error("no"); };
  EXPECT_THROW(broadcaster.Broadcast(1), std::runtime_error);
  a.then = nullptr;
  broadcaster.Broadcast(2);
  EXPECT_EQ(heard, "a1 a2 b2 ");
}

// Whatever a handler does to the listeners, the broadcaster or itself.
TEST(Broadcaster, EverythingMayChangeDuringABroadcast) {
  std::string heard;
  auto broadcaster = std::make_unique<Broadcaster<int const>>();
  std::array<std::unique_ptr<Ear>, 4> ears;
  for (int i = 0; i < 4; ++i) {
    ears[i] = std::make_unique<Ear>(heard, static_cast<char>('a' + i));
    broadcaster->AddListener(ears[i].get());
  }
  Ear late(heard, 'z');
  // The inner broadcast reaches d and z. The outer one then goes on to d but not to z, which
  // joined after it began.
  ears[1]->then = [&] {
    for (const int i : {0, 1, 2}) ears[i].reset();
    broadcaster->AddListener(&late);
    broadcaster->Broadcast(7);  // one broadcast within the other
  };
  broadcaster->Broadcast(1);
  EXPECT_EQ(heard, "a1 b1 d7 z7 d1 ");

  heard.clear();
  // With the broadcaster gone in the middle of the call, z is no longer reached.
  ears[3]->then = [&] { broadcaster.reset(); };
  broadcaster->Broadcast(2);
  EXPECT_EQ(heard, "d2 ");
}

}  // namespace
}  // namespace Calvora
