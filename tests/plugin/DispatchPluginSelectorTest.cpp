/*
 * Sends sequences of selectors, in and out of their usual order, to the dispatcher and compares
 * the resulting trail of hooks with the expected one. A filter that only logs its creation, hooks
 * and end can be told to fail in one of them; a service made along with it logs when the services
 * end. Two further tests call a filter directly, without the dispatcher, to see what it holds
 * before a run and how it splits the host's memory.
 */
#include <stdexcept>

#include "framework/foundation/CService.h"
#include "plugin/CCanvaraError.h"
#include "plugin/DispatchPluginSelector.h"
#include "tests/plugin/HostedFilter.h"

namespace Vantor {
namespace {

std::string journal;
std::string trouble;  // the hook in which it happens, and its kind

// Lives from its first use to the end of the services.
struct Witness {
  ~Witness() { journal += "services end. "; }
};

class LoggingFilter : public CCanvaraFilter {
 public:
  LoggingFilter() {
    journal += "new ";
    CServiceT<Witness>::Get(true);
    // Comes after the service, so that a constructor that throws still leaves one behind to be
    // ended. No complete filter exists then, hence no "gone" in the journal.
    Meet("new");
  }
  ~LoggingFilter() override { journal += "gone "; }

 protected:
  void ShowAbout() override { Meet("about"); }
  bool DoParameters() override { return Meet("parameters"); }
  bool DoPrepare() override { return Meet("prepare"); }
  bool DoStart() override { return Meet("start"); }
  bool DoContinue() override { return Meet("continue"); }
  void DoFinish() override { Meet("finish"); }

 private:
  static bool Meet(const std::string& hook) {
    if (hook != "new") journal += hook + " ";
    if (trouble == hook + " fails") return false;
    // Running out of memory becomes the result -108 without an alert; the other exception becomes
    // 1, with an alert unless it comes from the constructor.
    if (trouble == hook + " runs out") throw CCanvaraError(Canvara::kMemoryFull);
    if (trouble == hook + " throws") throw std::runtime_error("secret");
    return true;
  }
};

class DispatchTest : public Project::HostedFilter {
 protected:
  static void Entry(std::int16_t selector, void* block, std::intptr_t* data,
                    Canvara::Result* result) {
    DispatchPluginSelector(selector, block, data, result, []() -> std::unique_ptr<CCanvaraFilter> {
      return std::make_unique<LoggingFilter>();
    });
  }
};

TEST_F(DispatchTest, KeepsOneObjectForARunInWhateverOrder) {
  struct Case {
    std::vector<int> selectors;
    std::string trouble;
    std::string journal;
    std::vector<int> results;
    std::size_t alerts = 0;
  };
  const std::string end = "gone services end. ";
  // Selectors 0 to 5 mean about, parameters, prepare, start, continue and finish. Others do
  // nothing, and so do continue and finish when there is no filter; 1, 2 and 3 make one if needed.
  // About ends a filter that is there and uses one of its own. A failure in parameters or start
  // ends the filter without finish, while after one in continue the finish hook still runs.
  const Case cases[] = {
      {{1, 2, 3, 4, 5}, "", "new parameters prepare start continue finish " + end, {0, 0, 0, 0, 0}},
      {{6, -1, 4}, "", "", {0, 0, 0}},
      {{5, 3, 5}, "", "new start finish " + end, {0, 0, 0}},
      {{0}, "", "new about " + end, {0}},
      {{1, 0, 2, 5},
       "",
       "new parameters " + std::string("gone new about ") + end + "new prepare finish " + end,
       {0, 0, 0, 0}},
      {{1, 2, 5},
       "parameters fails",
       "new parameters " + end + "new prepare finish " + end,
       {1, 0, 0}},
      {{3, 5}, "start runs out", "new start " + end, {-108, 0}},
      {{3, 4}, "start throws", "new start " + end, {1, 0}, 1},
      {{4, 3, 4, 5}, "continue throws", "new start continue finish " + end, {0, 0, 1, 0}, 1},
      {{0}, "about throws", "new about " + end, {1}, 1},
      {{3}, "new throws", "new services end. ", {1}},
  };
  Document document(MakeNoise(4, 4, 8, false));
  for (const Case& test : cases) {
    SCOPED_TRACE(test.trouble + " / " + test.journal);
    journal.clear();
    notices.clear();
    trouble = test.trouble;
    FilterSession session(Entry, document, nullptr);
    std::vector<int> results;
    for (const int selector : test.selectors) {
      results.push_back(selector == 0 ? FilterSession::CallAbout(Entry, nullptr)
                                      : session.Call(static_cast<std::int16_t>(selector)));
    }
    EXPECT_EQ(journal, test.journal);
    EXPECT_EQ(results, test.results);
    EXPECT_EQ(notices.size(), test.alerts);
    EXPECT_EQ(CCanvaraFilter::GetCurrentFilter(), nullptr);
  }
}

TEST_F(DispatchTest, KnowsNothingOfADocumentBeforeARun) {
  const CCanvaraFilter filter;
  EXPECT_EQ(filter.GetFilterRect(), CRect());
  EXPECT_EQ(filter.GetColorSpace(), 0);
}

TEST_F(DispatchTest, SharesTheHostsMemory) {
  class Splitter : public CCanvaraFilter {
   public:
    bool SplitBufferSpace(std::uint32_t total, std::uint32_t& first,
                          std::uint32_t& second) override {
      if (ownFirst == 0) return CCanvaraFilter::SplitBufferSpace(total, first, second);
      first = ownFirst;
      second = total - ownFirst;
      return ownFirst < total;
    }
    std::uint32_t ownFirst = 0;
  } filter;
  Document document(MakeNoise(4, 4, 8, false));
  FilterSession session(Entry, document, nullptr);
  Canvara::FilterRecord& record = session.GetRecord();
  constexpr std::uint32_t kKilo = 1024;
  struct Case {
    std::uint32_t total, ownFirst, buffer, spare;
  };
  // Left alone, the filter halves the total. In the second case it asks for 100 K and 500 K, yet
  // gets 300 K each, so its own split isn't simply taken over.
  for (const Case& test : {Case{3072 * kKilo, 0, 1536 * kKilo, 1536 * kKilo},
                           Case{600 * kKilo, 100 * kKilo, 300 * kKilo, 300 * kKilo}}) {
    record.maximumSpace = test.total;
    filter.ownFirst = test.ownFirst;
    EXPECT_EQ(filter.HandlePrepare(&record, nullptr), 0);
    EXPECT_EQ(filter.GetBufferSpace(), test.buffer);
    EXPECT_EQ(filter.GetSpareSpace(), test.spare);
  }
  // More than the total, so the override returns false and the prepare call fails with an alert.
  filter.ownFirst = ~0u;
  EXPECT_EQ(filter.HandlePrepare(&record, nullptr), 1);
  ASSERT_EQ(notices.size(), 1u);
  EXPECT_NE(notices[0].find("more memory than the host"), std::string::npos);
  // No dispatcher has run here to end the services.
  CService::DestroyAll();
}

}  // namespace
}  // namespace Vantor
