// A host whose procedures fail, one after the other, at any of their calls. The document is then as
// it was or fully stored, nothing stays lent out, and the user can try again.
#include <numeric>

#include "engine/geometry/BoxConstruction.h"
#include "engine/tools/SurfacesModeManager.h"
#include "plugin/HostDocument.h"
#include "tests/plugin/HostedFilter.h"

namespace Project {
namespace {

// Counts the calls of one procedure of a table and makes one of them fail.
struct Sabotage {
  // The default of -1 matches no call, as the count starts at 0, so a fresh Sabotage lets
  // everything through.
  int failing = -1;  // from 0 on
  int calls = 0;
  // Only one call is due, since the count goes on rising past it: with failing = 2 the third call
  // fails and the fourth works again. That is what gives a second try its chance.
  bool IsDue() { return calls++ == failing; }
};
// It is global because the replaced procedures are plain function pointers, whose lambdas cannot
// capture anything.
Sabotage sabotage;

// A copy of a table in which one procedure is sabotaged.
template <auto kProcedure, auto kFailure>
struct Sabotaged;
// The table, the result and the arguments are deduced from the member pointer, so a use names just
// the procedure and its failure.
template <typename Table, typename Result, typename... Arguments,
          Result (*Table::*kProcedure)(Arguments...), auto kFailure>
struct Sabotaged<kProcedure, kFailure> {
  // There is one static table for each pair of procedure and failure. The pointer that Of returns
  // therefore outlives the call, until the next Of for the same pair overwrites what it points to.
  static inline Table table;
  static inline Result (*original)(Arguments...);

  static const Table* Of(const Table& whole) {
    table = whole;
    original = whole.*kProcedure;
    table.*kProcedure = [](Arguments... arguments) -> Result {
      // The original is skipped on failure, so a failed call has no effect in the host. The cast
      // lets one template serve result codes and null pointers alike.
      if (sabotage.IsDue()) return Result(kFailure);
      return original(arguments...);
    };
    return &table;
  }
};

using Canvara::ChannelPortsSuite;
using Canvara::HandleProcs;
using Canvara::ResourceSuite;

// The suite is released at once to keep the count of lent suites even, which the fixture checks at
// its end. The pointer then only serves to copy the table.
const ResourceSuite* GetResources(FilterSession& session) {
  const void* suite = nullptr;
  session.GetRecord().basicSuite->acquire(ResourceSuite::kName, ResourceSuite::kVersion, &suite);
  session.GetRecord().basicSuite->release(ResourceSuite::kName, ResourceSuite::kVersion);
  return static_cast<const ResourceSuite*>(suite);
}

template <auto kProcedure, auto kFailure = Canvara::Result{-1}>
void SpoilPorts(FilterSession&) {
  Suites::Offer(Sabotaged<kProcedure, kFailure>::Of(Document::kChannelPorts));
}
template <auto kProcedure, auto kFailure>
void SpoilResources(FilterSession& session) {
  Suites::Offer(Sabotaged<kProcedure, kFailure>::Of(*GetResources(session)));
}
// The handle procedures hang directly in the session's record, so they are replaced there and not
// offered as a suite.
template <auto kProcedure, auto kFailure>
void SpoilHandles(FilterSession& session) {
  session.GetRecord().handleProcs = Sabotaged<kProcedure, kFailure>::Of(Memory::kHandleProcs);
}
void SpoilSuites(FilterSession& session) {
  session.GetRecord().basicSuite =
      Sabotaged<&Canvara::BasicSuite::acquire, Canvara::Result{-1}>::Of(Suites::kBasicSuite);
}

struct HostProcedure {
  const char* name;
  void (*spoil)(FilterSession& session);
};
// Procedures that hand out a pointer or handle fail with null, the others with a result code.
constexpr HostProcedure kProcedures[] = {
    {"acquire suite", SpoilSuites},
    {"can read", SpoilPorts<&ChannelPortsSuite::canRead>},
    {"read", SpoilPorts<&ChannelPortsSuite::read>},
    {"can write", SpoilPorts<&ChannelPortsSuite::canWrite>},
    {"write", SpoilPorts<&ChannelPortsSuite::write>},
    {"get resource", SpoilResources<&ResourceSuite::get, nullptr>},
    {"add resource", SpoilResources<&ResourceSuite::add, Canvara::kMemoryFull>},
    {"make handle", SpoilHandles<&HandleProcs::make, nullptr>},
    {"lock handle", SpoilHandles<&HandleProcs::lock, nullptr>},
};

class HostFailureTest : public HostedFilter {
 protected:
  // Pixels and resource are compared together, so a document with new pixels and the old resource
  // equals neither the state before nor the one after.
  struct State {
    std::vector<std::vector<std::uint8_t>> planes;
    std::string saved;
    bool operator==(const State&) const = default;
  };

  // The noise starts from a fixed seed, so each call gives an equal document and states of
  // different documents can be compared.
  static std::unique_ptr<Document> Open() {
    auto document = std::make_unique<Document>(MakeNoise(300, 40, 8, true));
    document->AddResource(Calvora::kPlanesResource, "old planes");
    return document;
  }
  // A missing resource reads as "none", which differs from both texts that the test stores.
  static State GetState(const Document& document) {
    const Canvara::Handle saved = document.GetResource(Calvora::kPlanesResource, 1);
    return {const_cast<Document&>(document).GetPhotograph().planes,
            saved ? Memory::GetBytes(saved) : "none"};
  }

  static void Edit(ScriptedDialog& dialog) {
    auto& data = dialog.filter.GetDocument().GetData();
    EXPECT_EQ(data.GetSavedPlanes(), "old planes");
    data.SetSavedPlanes("new planes");
    auto& image = *data.GetSourceImage()->GetWorkImage()->Get8();
    // The line wraps every 40 rows, so x = 85 lands in row 5. Its alpha is x modulo 256:
    // transparent at 0 and 256, opaque at 255.
    for (int x = 0; x < 300; ++x) {
      image.SetPixel(x, x % 40, {50, 60, 70, static_cast<std::uint8_t>(x)});
    }
    // It is drawn into the result once, also when storing takes two tries.
    data.GetSurfacesModeManager()->CreateSurface(
        Calvora::MakeSurfaceBoxFromCorners({50, 5}, {90, 8}, {92, 30}, {48, 33}));
    data.SetRenderGrids(true);
  }
};

// Two runs set the standard: the untouched document and one stored without trouble. Each further
// run breaks one call and has to end in one of these two states.
TEST_F(HostFailureTest, LeavesNothingHalfDone) {
  const State before = GetState(*Open());
  steps = {Edit, Accept};
  const State after = [&] {
    const auto document = Open();
    EXPECT_EQ(FilterSession(Entry, *document, nullptr).Run(), 0);
    return GetState(*document);
  }();
  // If the edit changed nothing, the comparisons below could not tell stored from untouched.
  ASSERT_NE(before, after);

  for (const bool triesAgain : {false, true}) {
    steps = {Edit, Accept};
    if (triesAgain) steps.push_back(Accept);
    for (const HostProcedure& procedure : kProcedures) {
      // How many calls a run makes is known only after it ran. The first run raises the limit, say
      // to 5, and the loop goes on through call 4. A failure can cut a run short, so the limit
      // only grows.
      int callCount = 1;
      for (int call = 0; call < callCount; ++call) {
        SCOPED_TRACE(std::string(procedure.name) + ", call " + std::to_string(call));
        notices.clear();
        const auto document = Open();
        FilterSession session(Entry, *document, nullptr);
        // This also sets the count of calls back to 0.
        sabotage = {call};
        procedure.spoil(session);
        const Canvara::Result result = session.Run();
        // The count is taken before the finishing call, so procedures called there do not lengthen
        // the loop.
        callCount = std::max(callCount, sabotage.calls);
        session.Call(Canvara::kFinish);
        EXPECT_EQ(GetState(*document), result == 0 ? after : before);
        // The user has heard of it, or the host has. Few calls do without their procedure.
        const bool hasAlert = !notices.empty();
        // With one try and no negative result, a message box must have come up exactly when the
        // result is 1. With two tries an alert may be followed by success, so nothing is asked.
        EXPECT_TRUE(result < 0 || triesAgain || hasAlert == (result == 1));
        session.GetRecord().basicSuite = &Suites::kBasicSuite;
      }
      // Without a single call the procedure would have passed untested.
      EXPECT_GT(sabotage.calls, 0) << procedure.name;
    }
  }
}

}  // namespace
}  // namespace Project
