// What a benchmark reports: its own time, a yardstick's, and how many times that it is. Each takes
// its turns itself, in a single iteration.
#pragma once

#include <benchmark/benchmark.h>
#include <malloc.h>

#include <algorithm>
#include <chrono>
#include <vector>

inline double GetMedian(std::vector<double> values) {
  const auto middle = values.begin() + static_cast<std::ptrdiff_t>(values.size() / 2);
  std::nth_element(values.begin(), middle, values.end());
  return *middle;
}

template <class Work>
double MeasureSeconds(Work& work) {
  const auto start = std::chrono::steady_clock::now();
  work();
  benchmark::ClobberMemory();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// In seconds, or in bytes, which count in steps of 1024.
inline void ReportRatio(benchmark::State& state, double ours, double yardstick, double ratio,
                        const char* yardstickName,
                        benchmark::Counter::OneK unit = benchmark::Counter::kIs1000) {
  state.counters["ours"] = {ours, benchmark::Counter::kDefaults, unit};
  state.counters["yardstick"] = yardstick;
  state.counters["ratio"] = ratio;
  state.SetLabel(yardstickName);
}

// Calls work until there is enough to take medians of.
template <class Work>
void TakeTurns(benchmark::State& state, Work work) {
  constexpr int kLeast = 7;
  constexpr int kMost = 100;
  constexpr double kSeconds = 0.4;
  double spent = 0;
  for (auto _ : state) {
    for (int i = 0; i < kLeast || (i < kMost && spent < kSeconds); ++i) {
      spent += MeasureSeconds(work);
    }
  }
}

// Measures both in turns, so that they meet the same machine. Whatever disturbs a few turns leaves
// the medians alone.
template <class Kernel, class Yardstick>
void MeasureRatio(benchmark::State& state, Kernel kernel, Yardstick yardstick,
                  const char* yardstickName) {
  MeasureSeconds(kernel);
  MeasureSeconds(yardstick);
  std::vector<double> kernelTimes, yardstickTimes, ratios;
  TakeTurns(state, [&] {
    kernelTimes.push_back(MeasureSeconds(kernel));
    yardstickTimes.push_back(MeasureSeconds(yardstick));
    ratios.push_back(kernelTimes.back() / yardstickTimes.back());
  });
  ReportRatio(state, GetMedian(kernelTimes), GetMedian(yardstickTimes), GetMedian(ratios),
              yardstickName);
}

// Where nothing else does the same: against the time that a person doesn't notice.
template <class Kernel>
void MeasureShare(benchmark::State& state, Kernel kernel, double seconds, const char* limitName) {
  MeasureSeconds(kernel);
  std::vector<double> times;
  TakeTurns(state, [&] { times.push_back(MeasureSeconds(kernel)); });
  const double time = GetMedian(times);
  ReportRatio(state, time, seconds, time / seconds, limitName);
}

// On the heap.
inline std::size_t GetUsedBytes() {
  const struct mallinfo2 info = mallinfo2();
  return info.uordblks + info.hblkhd;
}

inline constexpr double kFrame = 1.0 / 60;  // seconds
