// Measures a kernel together with a yardstick, in turns, so that both meet the same machine.
#pragma once

#include <benchmark/benchmark.h>

#include <chrono>

// Reports the kernel's time, and as "ratio" how many times the yardstick's that is.
template <class Kernel, class Yardstick>
void MeasureRatio(benchmark::State& state, Kernel kernel, Yardstick yardstick) {
  const auto time = [](auto& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    benchmark::ClobberMemory();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
  };
  double kernelTime = 0;
  double yardstickTime = 0;
  time(kernel);
  time(yardstick);
  for (auto _ : state) {
    const double seconds = time(kernel);
    state.SetIterationTime(seconds);
    kernelTime += seconds;
    yardstickTime += time(yardstick);
  }
  state.counters["ratio"] = kernelTime / yardstickTime;
}
