// Prints a benchmark program's results as rows of one table: case, ours, yardstick, ratio.
#include <benchmark/benchmark.h>

#include <cstdio>
#include <string>

namespace {

// Picks the largest unit that the value fills and keeps about three digits: 0.0042 seconds pass
// over "s", stop at "ms" and give "4.20 ms", while 0.25 gives "250 ms".
std::string Format(double value, bool areBytes) {
  constexpr struct {
    double size;
    const char* name;
  } kUnits[] = {{1 << 20, "MB"}, {1, "s"}, {1e-3, "ms"}, {1e-6, "us"}, {1e-9, "ns"}};
  // Bytes stay at the first unit. Times begin one further on, and the test against 1e-9 ends the
  // search at the last entry, so that a zero prints as "0.00 ns" and the pointer stays in the
  // array.
  const auto* unit = areBytes ? kUnits : kUnits + 1;
  while (!areBytes && unit->size > 1e-9 && value < unit->size) ++unit;
  const double number = value / unit->size;
  char text[32];
  std::snprintf(text, sizeof text, "%.*f %s",
                number < 10    ? 2
                : number < 100 ? 1
                               : 0,
                number, unit->name);
  return text;
}

class Table : public benchmark::BenchmarkReporter {
 public:
  // A false here would make the library run no benchmarks at all.
  bool ReportContext(const Context&) override { return true; }

  void ReportRuns(const std::vector<Run>& runs) override {
    for (const Run& run : runs) {
      const std::string name =
          run.run_name.function_name + (run.run_name.args.empty() ? "" : " ") + run.run_name.args;
      // Has to come before the counters are read: a failed run may lack them, and at() throws for
      // a missing name. Each benchmark that succeeds therefore has to set all three, as
      // ReportRatio does.
      if (run.error_occurred) {
        std::printf("%-58s failed: %s\n", name.c_str(), run.error_message.c_str());
        hasFailed = true;
        continue;
      }
      const benchmark::Counter& ours = run.counters.at("ours");
      // The unit of "ours" decides for the yardstick too, so both have to be of the same kind.
      const bool areBytes = ours.oneK == benchmark::Counter::kIs1024;
      std::printf("%-58s %8s %9s %7.2f  %s\n", name.c_str(), Format(ours, areBytes).c_str(),
                  Format(run.counters.at("yardstick"), areBytes).c_str(),
                  run.counters.at("ratio").value, run.report_label.c_str());
    }
    std::fflush(stdout);
  }

  bool hasFailed = false;
};

}  // namespace

int main(int count, char** arguments) {
  // Takes the flags that it knows out of the arguments, so what is left for the next check is
  // unknown.
  benchmark::Initialize(&count, arguments);
  if (benchmark::ReportUnrecognizedArguments(count, arguments)) return 1;
  Table table;
  benchmark::RunSpecifiedBenchmarks(&table);
  return table.hasFailed ? 1 : 0;
}
