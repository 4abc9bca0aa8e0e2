// Copies of strings and resolved texts, next to a copy of a standard string of the same text.
#include <benchmark/benchmark.h>

#include <string>

#include "framework/foundation/CService.h"
#include "framework/foundation/CString.h"

namespace Vantor {
namespace {

constexpr char kKey[] = "$$$/Vantor/Reporter/Default=The operation could not be completed.";

void CopyStandardString(benchmark::State& state) {
  const std::string text = kKey;
  for (auto _ : state) {
    std::string copy = text;
    benchmark::DoNotOptimize(copy);
  }
}
BENCHMARK(CopyStandardString);

void CopyString(benchmark::State& state) {
  const CString text = kKey;
  for (auto _ : state) {
    CString copy = text;
    benchmark::DoNotOptimize(copy);
  }
}
BENCHMARK(CopyString);

void LocalizeCachedKey(benchmark::State& state) {
  const CString key = kKey;
  for (auto _ : state) {
    CString text = key;
    benchmark::DoNotOptimize(text.Localize());
  }
  CService::DestroyAll();
}
BENCHMARK(LocalizeCachedKey);

// As it is mostly written: from the literal.
void LocalizeLiteral(benchmark::State& state) {
  for (auto _ : state) {
    CString text = kKey;
    benchmark::DoNotOptimize(text.Localize());
  }
  CService::DestroyAll();
}
BENCHMARK(LocalizeLiteral);

}  // namespace
}  // namespace Vantor
