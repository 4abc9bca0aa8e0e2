#include "framework/draw/ByteEnlarger.h"

#include <immintrin.h>

#include <algorithm>
#include <cstring>

#define WITH_AVX2 [[gnu::target("avx2"), gnu::always_inline]] inline

namespace Vantor {
namespace {

constexpr std::int32_t kAtOnce = 16;
constexpr std::int32_t kSourceBytes = 16;

constexpr int kFractionBits = 22;
constexpr std::int32_t kFraction = (1 << kFractionBits) - 1;
// More than a sum can be off: by half a unit for each of 255 steps, and by the little that the two
// weights of a sample, rounded on their own, can miss 1.
constexpr std::int32_t kDoubt = 160;

WITH_AVX2 __m256i Load(const void* numbers) {
  return _mm256_load_si256(static_cast<const __m256i*>(numbers));
}

WITH_AVX2 __m128i LoadBytes(const std::uint8_t* bytes) {
  return _mm_loadu_si128(reinterpret_cast<const __m128i*>(bytes));
}

// Sixteen samples on their way to the next ones.
class Mixer {
 public:
  WITH_AVX2 Mixer() : least_(_mm256_set1_epi32(kFraction)) {}

  // The weights belong to the halves that unpacking makes.
  WITH_AVX2 void Store(__m256i samples, __m256i steps, __m256i lowWeights, __m256i highWeights,
                       std::uint8_t* row) {
    const __m256i largeSteps = _mm256_slli_epi16(steps, 7);
    const __m256i low = Round(_mm256_unpacklo_epi16(largeSteps, steps), lowWeights);
    const __m256i high = Round(_mm256_unpackhi_epi16(largeSteps, steps), highWeights);
    const __m256i sums = _mm256_add_epi16(samples, _mm256_packs_epi32(low, high));
    _mm_storeu_si128(
        reinterpret_cast<__m128i*>(row),
        _mm_packus_epi16(_mm256_castsi256_si128(sums), _mm256_extracti128_si256(sums, 1)));
  }

  WITH_AVX2 bool IsSettled() const {
    const __m256i doubts = _mm256_cmpgt_epi32(_mm256_set1_epi32(2 * kDoubt + 1), least_);
    return _mm256_testz_si256(doubts, doubts);
  }

 private:
  WITH_AVX2 __m256i Round(__m256i steps, __m256i weights) {
    constexpr std::int32_t kHalf = 1 << (kFractionBits - 1);
    const __m256i sums =
        _mm256_add_epi32(_mm256_madd_epi16(steps, weights), _mm256_set1_epi32(kHalf + kDoubt));
    least_ = _mm256_min_epi32(least_, _mm256_and_si256(sums, _mm256_set1_epi32(kFraction)));
    return _mm256_srai_epi32(sums, kFractionBits);
  }

  __m256i least_;  // the least fractions above a half
};

}  // namespace

bool ByteEnlarger::IsPossible() {
  static const bool hasAvx2 = __builtin_cpu_supports("avx2");
  return hasAvx2;
}

ByteEnlarger::Weight ByteEnlarger::Weight::Of(float weight) {
  const auto whole = static_cast<std::int32_t>(weight * (1 << kFractionBits) + 0.5);
  const std::int32_t high = std::min(whole >> 7, INT16_MAX);
  return {static_cast<std::int16_t>(high), static_cast<std::int16_t>(whole - (high << 7))};
}

ByteEnlarger::ByteEnlarger(const ResampleWeight* weights, std::int32_t width)
    : sourceSize_(weights[width - 1].lastIndex + 1 - weights[0].firstIndex) {
  const std::int32_t lastStart = std::max(sourceSize_ - kSourceBytes, 0);
  columns_.reserve((width + kAtOnce - 1) / kAtOnce);
  for (std::int32_t x = 0; x < width; x += kAtOnce) {
    Columns& columns = columns_.emplace_back();
    for (std::int32_t i = 0; i < kAtOnce; ++i) {
      const ResampleWeight& weight = weights[std::min(x + i, width - 1)];
      std::int32_t& start = columns.starts[i / 8];
      const std::int32_t first = weight.firstIndex - weights[0].firstIndex;
      if (i % 8 == 0) start = std::min(first, lastStart);
      columns.places[2 * i] = static_cast<std::uint8_t>(first - start);
      columns.places[2 * i + 1] =
          static_cast<std::uint8_t>(first - start + weight.lastIndex - weight.firstIndex);
      columns.weights[i % 4 + i / 8 * 4 + i / 4 % 2 * 8] = Weight::Of(weight.lastWeight);
    }
  }
}

[[gnu::target("avx2")]] bool ByteEnlarger::EnlargeRow(const std::uint8_t* source,
                                                      std::int32_t start, std::int32_t end,
                                                      std::uint8_t* row) const {
  std::uint8_t shortSource[kSourceBytes] = {};
  if (sourceSize_ < kSourceBytes) {
    std::memcpy(shortSource, source, sourceSize_);
    source = shortSource;
  }
  Mixer mixer;
  const std::int32_t whole = end / kAtOnce * kAtOnce;
  std::uint8_t rest[kAtOnce];
  for (std::int32_t x = start; x < end; x += kAtOnce) {
    const Columns& columns = columns_[x / kAtOnce];
    const __m256i bytes = _mm256_set_m128i(LoadBytes(source + columns.starts[1]),
                                           LoadBytes(source + columns.starts[0]));
    const __m256i pairs = _mm256_shuffle_epi8(bytes, Load(columns.places));
    const __m256i steps = _mm256_maddubs_epi16(pairs, _mm256_set1_epi16(0x01FF));  // 1 and -1
    mixer.Store(_mm256_and_si256(pairs, _mm256_set1_epi16(0xFF)), steps, Load(columns.weights),
                Load(columns.weights + 8), x < whole ? row + x : rest);
  }
  std::memcpy(row + whole, rest, end - whole);
  return mixer.IsSettled();
}

[[gnu::target("avx2")]] bool ByteEnlarger::MixRows(const std::uint8_t* first,
                                                   const std::uint8_t* last,
                                                   const ResampleWeight& weight, std::int32_t width,
                                                   std::uint8_t* row) {
  if (width < kAtOnce) return false;
  const Weight step = Weight::Of(weight.lastWeight);
  const __m256i weights = _mm256_set1_epi32(step.low * 0x10000 + std::uint16_t(step.high));
  Mixer mixer;
  for (std::int32_t next = 0; next < width; next += kAtOnce) {
    const std::int32_t x = std::min(next, width - kAtOnce);  // the last ones may be made twice
    const __m256i samples = _mm256_cvtepu8_epi16(LoadBytes(first + x));
    const __m256i steps = _mm256_sub_epi16(_mm256_cvtepu8_epi16(LoadBytes(last + x)), samples);
    mixer.Store(samples, steps, weights, weights, row + x);
  }
  return mixer.IsSettled();
}

}  // namespace Vantor
