// What an open dialog costs while its user does nothing: the share of one core that the event loop
// takes on the real clock, bare and with a timer of 100 ticks a second as the canvas has one,
// against one percent of it.
#include <ctime>

#include "bench/Ratio.h"
#include "framework/foundation/Clock.h"
#include "framework/window/CProcess.h"
#include "framework/window/CTimer.h"
#include "platform/User.h"

namespace Vantor {
namespace {

// Looks at the screen and does nothing.
class Idler : public Platform::User {
 public:
  Idler() { Platform::SetUser(this); }
  ~Idler() override { Platform::SetUser(nullptr); }
  std::optional<Platform::UserAction> NextAction() override { return std::nullopt; }
  void Wait(std::uint64_t milliseconds) override { SleepSeconds(double(milliseconds) / 1000); }
  void Show(const Platform::Raster&, const Platform::Region&) override {}
};

double GetProcessorSeconds() { return double(std::clock()) / CLOCKS_PER_SEC; }

void IdleLoop(benchmark::State& state) {
  constexpr double kDuration = 3;
  const Idler user;
  CProcess process;
  CTimer timer(0.01, nullptr);
  if (state.range(0)) timer.Start();
  for (int i = 0; i < 10; ++i) process.DoEventStep();  // the first picture of the desktop
  for (auto _ : state) {
    const double start = GetTickSeconds();
    const double used = GetProcessorSeconds();
    while (GetTickSeconds() - start < kDuration) process.DoEventStep();
    const double share = (GetProcessorSeconds() - used) / (GetTickSeconds() - start);
    ReportRatio(state, share, 0.01, share / 0.01, "each second");
  }
}
BENCHMARK(IdleLoop)->ArgName("canvas_timer")->Arg(0)->Arg(1)->Iterations(1);

}  // namespace
}  // namespace Vantor
