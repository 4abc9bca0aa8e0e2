#include "framework/draw/ByteEnlarger.h"

#include <immintrin.h>

#include <algorithm>
#include <cstring>

namespace Vantor {
namespace {

constexpr std::int32_t kAtOnce = 8;
constexpr std::int32_t kSourceBytes = 16;

// Stores eight rounded sums. Those next to a half are added to the doubts.
[[gnu::target("avx2"), gnu::always_inline]] inline void StoreRounded(__m256 sums, __m256& doubts,
                                                                     std::uint8_t* samples) {
  const __m256 raised = _mm256_add_ps(sums, _mm256_set1_ps(0.5f));
  const __m256i whole = _mm256_cvttps_epi32(raised);
  const __m256 part = _mm256_sub_ps(raised, _mm256_cvtepi32_ps(whole));
  const __m256 fromMiddle =
      _mm256_andnot_ps(_mm256_set1_ps(-0.0f), _mm256_sub_ps(part, _mm256_set1_ps(0.5f)));
  constexpr float kDoubt = 1.0f / 4096;
  doubts =
      _mm256_or_ps(doubts, _mm256_cmp_ps(fromMiddle, _mm256_set1_ps(0.5f - kDoubt), _CMP_GT_OQ));
  const __m128i words =
      _mm_packus_epi32(_mm256_castsi256_si128(whole), _mm256_extracti128_si256(whole, 1));
  _mm_storel_epi64(reinterpret_cast<__m128i*>(samples), _mm_packus_epi16(words, words));
}

[[gnu::target("avx2"), gnu::always_inline]] inline __m256 LoadSamples(const std::uint8_t* samples) {
  return _mm256_cvtepi32_ps(
      _mm256_cvtepu8_epi32(_mm_loadl_epi64(reinterpret_cast<const __m128i*>(samples))));
}

// Picks eight bytes, for which there are two equal halves to pick from.
[[gnu::target("avx2"), gnu::always_inline]] inline __m256 Pick(__m256i halves,
                                                               const std::uint8_t* places) {
  return _mm256_cvtepi32_ps(
      _mm256_shuffle_epi8(halves, _mm256_load_si256(reinterpret_cast<const __m256i*>(places))));
}

}  // namespace

bool ByteEnlarger::IsPossible() {
  static const bool hasAvx2 = __builtin_cpu_supports("avx2");
  return hasAvx2;
}

ByteEnlarger::ByteEnlarger(const ResampleWeight* weights, std::int32_t width) : width_(width) {
  const std::int32_t start = weights[0].firstIndex;
  const std::int32_t lastStart = weights[width - 1].lastIndex + 1 - kSourceBytes - start;
  if (lastStart < 0) return;
  columns_.resize((width + kAtOnce - 1) / kAtOnce);
  for (Columns& columns : columns_) {
    // Three of four bytes are 0.
    std::ranges::fill(columns.firstPlaces, 0x80);
    std::ranges::fill(columns.lastPlaces, 0x80);
  }
  for (std::int32_t x = 0; x < width; ++x) {
    Columns& columns = columns_[x / kAtOnce];
    const std::int32_t i = x % kAtOnce;
    if (i == 0) columns.start = std::min(weights[x].firstIndex - start, lastStart);
    const auto getPlace = [&](std::int32_t index) {
      return static_cast<std::uint8_t>(index - start - columns.start);
    };
    columns.firstPlaces[4 * i] = getPlace(weights[x].firstIndex);
    columns.lastPlaces[4 * i] = getPlace(weights[x].lastIndex);
    columns.firstWeights[i] = weights[x].firstWeight;
    columns.lastWeights[i] = weights[x].lastWeight;
  }
}

[[gnu::target("avx2")]] bool ByteEnlarger::EnlargeRow(const std::uint8_t* source,
                                                      std::uint8_t* row) const {
  if (columns_.empty()) return false;
  __m256 doubts = _mm256_setzero_ps();
  const std::int32_t whole = width_ / kAtOnce * kAtOnce;
  std::uint8_t rest[kAtOnce];
  for (std::int32_t x = 0; x < width_; x += kAtOnce) {
    const Columns& columns = columns_[x / kAtOnce];
    const __m256i bytes = _mm256_broadcastsi128_si256(
        _mm_loadu_si128(reinterpret_cast<const __m128i*>(source + columns.start)));
    const __m256 sums = _mm256_add_ps(
        _mm256_mul_ps(Pick(bytes, columns.firstPlaces), _mm256_load_ps(columns.firstWeights)),
        _mm256_mul_ps(Pick(bytes, columns.lastPlaces), _mm256_load_ps(columns.lastWeights)));
    StoreRounded(sums, doubts, x < whole ? row + x : rest);
  }
  std::memcpy(row + whole, rest, width_ - whole);
  return _mm256_testz_ps(doubts, doubts);
}

[[gnu::target("avx2")]] bool ByteEnlarger::MixRows(const std::uint8_t* first,
                                                   const std::uint8_t* last,
                                                   const ResampleWeight& weight, std::int32_t width,
                                                   std::uint8_t* row) {
  if (width < kAtOnce) return false;
  const __m256 firstWeight = _mm256_set1_ps(weight.firstWeight);
  const __m256 lastWeight = _mm256_set1_ps(weight.lastWeight);
  __m256 doubts = _mm256_setzero_ps();
  for (std::int32_t next = 0; next < width; next += kAtOnce) {
    const std::int32_t x = std::min(next, width - kAtOnce);  // the last ones may be made twice
    const __m256 sums = _mm256_add_ps(_mm256_mul_ps(LoadSamples(first + x), firstWeight),
                                      _mm256_mul_ps(LoadSamples(last + x), lastWeight));
    StoreRounded(sums, doubts, row + x);
  }
  return _mm256_testz_ps(doubts, doubts);
}

}  // namespace Vantor
