// A pattern far larger than the heap's budget, written and read back through its tiles, against the
// same bytes written to and read from a plain file.
#include <cstdint>
#include <mutex>
#include <vector>

#include "bench/Ratio.h"
#include "framework/foundation/CDirectory.h"
#include "framework/foundation/CFile.h"
#include "framework/foundation/CFilePort.h"
#include "framework/foundation/CService.h"
#include "framework/foundation/CTileTable.h"
#include "framework/foundation/CVirtualHeap.h"

namespace Vantor {
namespace {

constexpr std::uint64_t kTotal = 256 << 20;
constexpr std::uint64_t kBudget = 8 << 20;
constexpr int kSizeClass = 10;
// 262144 bytes, which makes 32768 words to a tile and 1024 tiles in all; the budget has room for
// 32 of them. FillTile writes this many bytes, so a tile of kSizeClass must hold no fewer.
constexpr std::uint64_t kTile = 256 << kSizeClass;
constexpr std::uint64_t kWords = kTile / sizeof(std::uint64_t);
constexpr std::uint32_t kTiles = kTotal / kTile;

// No two words of the pattern are alike, so that a tile in the wrong place changes the sum.
std::uint64_t WordAt(std::uint64_t index) { return (index + 1) * 0x9E3779B97F4A7C15; }
// The order counts as well as the words. Multiplying by an odd number is reversible in 64 bits, so
// two sums that differ stay different while the same words follow.
std::uint64_t AddToSum(std::uint64_t sum, std::uint64_t word) {
  return (sum ^ word) * 0x100000001B3;
}

// Takes the sum so far and returns it extended, so that one sum runs through all the tiles. Words
// are numbered across tiles: tile 2 starts at index 65536. data must be aligned for 64-bit words.
std::uint64_t FillTile(std::uint8_t* data, std::uint32_t tile, std::uint64_t sum) {
  auto* words = reinterpret_cast<std::uint64_t*>(data);
  for (std::uint64_t i = 0; i < kWords; ++i) {
    words[i] = WordAt(tile * kWords + i);
    sum = AddToSum(sum, words[i]);
  }
  return sum;
}

std::uint64_t SumTile(const std::uint8_t* data, std::uint64_t sum) {
  const auto* words = reinterpret_cast<const std::uint64_t*>(data);
  for (std::uint64_t i = 0; i < kWords; ++i) sum = AddToSum(sum, words[i]);
  return sum;
}

// Both answer whether they have read what they wrote.
bool PageTiles() {
  CServiceT<CVirtualHeap>::Get(true)->SetBudget(kBudget);
  std::uint64_t written = 0;
  std::uint64_t read = 0;
  {
    CTileTable table(kSizeClass);
    table.SetCount(kTiles);
    for (std::uint32_t i = 0; i < kTiles; ++i) {
      std::uint8_t* data = table.LockTile(i, true);
      written = FillTile(data, i, written);
      table.UnlockTile(i, data, true, true);
    }
    // Goes through the tiles in the order in which they were written, as the sum depends on it. By
    // now 1023 other tiles have been filled since tile 0, with a budget for 32.
    for (std::uint32_t i = 0; i < kTiles; ++i) {
      std::uint8_t* data = table.LockTile(i, true);
      read = SumTile(data, read);
      table.UnlockTile(i, data, false, false);
    }
  }
  CService::DestroyAll();
  return read == written;
}

bool PagePlainFile() {
  std::vector<std::uint8_t> tile(kTile);
  CFile file(CDirectory(EFolderKind::kTemporary), "plain.tmp", true);
  CFilePort port(file, EFileAccess::kReadWrite);
  std::uint64_t written = 0;
  for (std::uint32_t i = 0; i < kTiles; ++i) {
    written = FillTile(tile.data(), i, written);
    port.WriteBytes(tile.data(), kTile);
  }
  // Writing has left the position at the end of the file.
  port.SetPosition(0);
  std::uint64_t read = 0;
  for (std::uint32_t i = 0; i < kTiles; ++i) {
    port.ReadBytes(tile.data(), kTile);
    read = SumTile(tile.data(), read);
  }
  port.SetSize(0);
  port.Close();
  file.Delete();
  return read == written;
}

void PageMemory(benchmark::State& state) {
  bool isRight = true;
  // The work stands to the left of &&, so it runs in full even after a wrong result. The other way
  // round, one failure would leave the later runs with nothing to measure.
  MeasureRatio(
      state, [&] { isRight = PageTiles() && isRight; },
      [&] { isRight = PagePlainFile() && isRight; }, "a plain file");
  if (!isRight) state.SkipWithError("the checksum is wrong");
}
BENCHMARK(PageMemory)->Iterations(1);

// What a thousand locks cost while their tile is in memory.
void LockResidentTile(benchmark::State& state) {
  CTileTable table(kSizeClass);
  table.SetCount(1);
  std::mutex mutex;
  MeasureRatio(
      state,
      [&] {
        // One thread takes both kinds of lock, so neither loop waits for another and the ratio
        // compares the bookkeeping alone.
        for (int i = 0; i < 1000; ++i) {
          std::uint8_t* data = table.LockTile(0, true);
          benchmark::DoNotOptimize(data);
          table.UnlockTile(0, data, false, false);
        }
      },
      [&] {
        for (int i = 0; i < 1000; ++i) {
          const std::lock_guard lock(mutex);
          benchmark::ClobberMemory();
        }
      },
      "std::mutex");
  CService::DestroyAll();
}
BENCHMARK(LockResidentTile)->Iterations(1);

}  // namespace
}  // namespace Vantor
