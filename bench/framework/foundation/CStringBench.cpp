// A thousand copies of strings and resolved texts, against copies of a standard string of the same
// text.
#include <string>

#include "bench/Ratio.h"
#include "framework/foundation/CService.h"
#include "framework/foundation/CString.h"

namespace Vantor {
namespace {

constexpr char kKey[] = "$$$/Vantor/Reporter/Default=The operation could not be completed.";

template <class Work>
void MeasureThousand(benchmark::State& state, Work work) {
  const std::string text = kKey;
  const auto repeat = [](const auto& once) {
    for (int i = 0; i < 1000; ++i) once();
  };
  MeasureRatio(
      state, [&] { repeat(work); },
      [&] {
        repeat([&] {
          std::string copy = text;
          benchmark::DoNotOptimize(copy);
        });
      },
      "std::string");
  CService::DestroyAll();
}

void CopyString(benchmark::State& state) {
  const CString text = kKey;
  MeasureThousand(state, [&] {
    CString copy = text;
    benchmark::DoNotOptimize(copy);
  });
}
BENCHMARK(CopyString)->Iterations(1);

void LocalizeCachedKey(benchmark::State& state) {
  const CString key = kKey;
  MeasureThousand(state, [&] {
    CString text = key;
    benchmark::DoNotOptimize(text.Localize());
  });
}
BENCHMARK(LocalizeCachedKey)->Iterations(1);

// As it is mostly written: from the literal.
void LocalizeLiteral(benchmark::State& state) {
  MeasureThousand(state, [] {
    CString text = kKey;
    benchmark::DoNotOptimize(text.Localize());
  });
}
BENCHMARK(LocalizeLiteral)->Iterations(1);

}  // namespace
}  // namespace Vantor
