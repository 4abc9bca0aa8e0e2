/*
 * Records what progress ranges report to their display, under a clock that moves only when a test
 * moves it. The display registers itself for its lifetime, so it must be made before the ranges
 * and outlive them.
 */
#include <gtest/gtest.h>

#include <vector>

#include "engine/image/Progress.h"

namespace Calvora {
namespace {

class RecordingDisplay : public ProgressDisplay {
 public:
  RecordingDisplay() { Progress::SetDisplay(this); }
  ~RecordingDisplay() override { Progress::SetDisplay(nullptr); }

  void ShowProgress(double fraction) noexcept override { shown.push_back(fraction); }
  void SetBusy(bool busy) noexcept override { notices.push_back(busy); }
  std::uint32_t GetMilliseconds() noexcept override { return now; }

  std::vector<double> shown;
  std::vector<bool> notices;
  std::uint32_t now = 0xffffff00;  // the count wraps
};

TEST(ProgressTest, ShowsWholePercentOfTheOutermostRange) {
  RecordingDisplay display;
  {
    Progress whole;
    for (const double value : {0.004, 0.0099, 0.01, 0.2}) whole.SetValue(value);
    {
      // Starts at the 0.2 reached so far and covers half of the whole, up to 0.7. Its middle is
      // 0.2 + 0.5 * 0.5 = 0.45, where the inner range begins; that one ends at 0.7.
      Progress part(&whole, 0.5);
      part.SetValue(0.5);
      Progress inner(&part, 0.5);
      inner.SetValue(1);
    }
    whole.SetValue(1);
  }
  EXPECT_EQ(display.shown, (std::vector<double>{0.01, 0.2, 0.45, 0.7, 1}));
  EXPECT_TRUE(display.notices.empty());
}

TEST(ProgressTest, LongOperationsMakeTheDisplayBusy) {
  RecordingDisplay display;
  {
    Progress whole;
    // The clock wraps to 744 here, yet 1000 milliseconds must count as elapsed. That is not long
    // enough yet.
    display.now += 1000;
    whole.SetValue(0.1);
    display.now += 1;
    // Now it is long enough, but the percentage is still 10, so no notice comes before 0.2.
    whole.SetValue(0.1001);
    EXPECT_TRUE(display.notices.empty());
    whole.SetValue(0.2);
    whole.SetValue(0.3);
    EXPECT_EQ(display.notices, std::vector<bool>{true});
  }
  EXPECT_EQ(display.notices, (std::vector<bool>{true, false}));
  Progress unseen;
}

}  // namespace
}  // namespace Calvora
