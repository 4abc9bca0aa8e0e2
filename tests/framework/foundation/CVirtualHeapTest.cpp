/*
 * Tests a heap that keeps tiles within a memory budget and moves the rest to a file. Most tests
 * reach it through a table: they lock a tile, change its bytes and unlock it, then push everything
 * out by setting the budget to zero. They can then alter or shorten the file behind the heap's
 * back and see what the next lock returns. The heap is a service, made when first asked for and
 * ended by DestroyAll, so the fixture has to set up the drives before a test touches it.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <random>
#include <utility>
#include <vector>

#include "framework/foundation/CException.h"
#include "framework/foundation/CService.h"
#include "framework/foundation/CTileTable.h"
#include "framework/foundation/CVirtualHeap.h"
#include "platform/Clock.h"
#include "platform/Kernel.h"
#include "tests/framework/foundation/TestFolder.h"

namespace Vantor {
namespace {

constexpr int kClass64K = 8;
constexpr std::uint64_t k64K = 65536;

// The heap keeps its files on a drive of the test's own: C: is none that it would choose.
class CVirtualHeapTest : public testing::Test {
 protected:
  CVirtualHeapTest() {
    SetDiskType(DRIVE_REMOTE);
    Platform::SetDrive('D', {.root = folder_.GetLinuxPath()});
  }
  // The order matters. The folder must look empty while the heap still has its file open, and only
  // after DestroyAll may no descriptor be left. The drive goes last, as the heap's file lies on
  // it.
  ~CVirtualHeapTest() override {
    // A program that is killed now leaves nothing behind.
    EXPECT_TRUE(std::filesystem::is_empty(folder_.GetLinuxPath()));
    CService::DestroyAll();
    EXPECT_TRUE(GetFiles().empty());
    Platform::RemoveDrive('D');
    SetDiskType(DRIVE_FIXED);
  }

  static void SetDiskType(UINT type) {
    Platform::SetDrive('C', {.root = Platform::ToLinuxPath(u"C:\\"), .type = type});
  }

  // The reference ends with DestroyAll, so ask again after it.
  static CVirtualHeap& GetHeap() { return *CServiceT<CVirtualHeap>::Get(true); }

  // The heap's files have no names in the folder, but the system still knows them.
  static std::vector<std::filesystem::path> GetFiles(const std::string& folder) {
    std::vector<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::directory_iterator("/proc/self/fd")) {
      // A descriptor can be gone by the time its link is read. The error code then yields an empty
      // path, which matches no folder, where the other overload would throw.
      std::error_code isClosed;
      const std::string file = std::filesystem::read_symlink(entry, isClosed);
      // Linux adds " (deleted)" to the link of an open file without a name. The entry itself is
      // kept, as opening or resizing through /proc/self/fd still reaches that file.
      if (file.starts_with(folder) && file.ends_with(".tmp (deleted)")) files.push_back(entry);
    }
    return files;
  }
  std::vector<std::filesystem::path> GetFiles() const { return GetFiles(folder_.GetLinuxPath()); }

  static void Fill(CTileTable& table, std::uint32_t index, int value) {
    std::uint8_t* data = table.LockTile(index, true);
    std::memset(data, value, k64K);
    // The first flag says that the bytes have changed; Read passes false, so that looking at a
    // tile gives no reason to store it.
    table.UnlockTile(index, data, true, true);
  }

  // The value of all the tile's bytes, or -1.
  static int Read(CTileTable& table, std::uint32_t index) {
    std::uint8_t* data = table.LockTile(index, true);
    const bool isEven = std::all_of(data, data + k64K, [=](int byte) { return byte == data[0]; });
    // Bytes run from 0 to 255, so -1 cannot be mistaken for a value.
    const int value = isEven ? data[0] : -1;
    table.UnlockTile(index, data, false, false);
    return value;
  }

  // Writes over what the heap has on disk.
  void Overwrite(char value) const {
    // Opening with both in and out keeps the file's length; out alone would cut it to nothing
    // before its size is taken.
    std::fstream file(GetFiles().at(0), std::ios::in | std::ios::out | std::ios::binary);
    const std::string text(std::filesystem::file_size(GetFiles().at(0)), value);
    file.write(text.data(), static_cast<std::streamsize>(text.size()));
  }

  // A budget of zero drives out every tile that is not locked. The old budget comes back at once,
  // so later locks behave as before.
  static void EvictAll() {
    const std::uint64_t budget = GetHeap().GetBudget();
    GetHeap().SetBudget(0);
    GetHeap().SetBudget(budget);
  }

  TestFolder folder_;
};

TEST_F(CVirtualHeapTest, HoldsMoreThanItsBudget) {
  constexpr std::uint64_t kBudget = 2 << 20;
  GetHeap().SetBudget(kBudget);
  // Tables of several sizes, used in turn and at random.
  std::vector<std::unique_ptr<CTileTable>> tables;
  // A tile has 256 << class bytes: 256, 8K, 64K and 256K here. With 48 of each that is about 15
  // MB, more than seven times the budget.
  for (const int sizeClass : {0, 5, 8, 10}) {
    tables.push_back(std::make_unique<CTileTable>(sizeClass));
    tables.back()->SetCount(48);
  }
  // Zero means never written, and such a tile is not checked. Steps start at 1, so no written
  // value is zero.
  std::vector<std::vector<std::uint32_t>> written(tables.size(), std::vector<std::uint32_t>(48));
  // The fixed seed repeats the same sequence in each run.
  std::minstd_rand random(1);
  for (std::uint32_t step = 1; step < 4000; ++step) {
    const std::size_t t = random() % tables.size();
    const std::uint32_t index = random() % 48;
    const std::size_t words = (std::size_t{256} << std::array{0, 5, 8, 10}[t]) / 4;
    std::uint8_t* data = tables[t]->LockTile(index, true);
    auto* values = reinterpret_cast<std::uint32_t*>(data);
    if (written[t][index]) {
      ASSERT_EQ(values[0], written[t][index]);
      ASSERT_EQ(values[words - 1], ~written[t][index]);
    }
    const bool writes = random() % 2;
    if (writes) {
      written[t][index] = values[0] = step;
      // The first and last words are complements, so a tile that came back cut short or from
      // another slot would show.
      values[words - 1] = ~step;
    }
    tables[t]->UnlockTile(index, data, writes, false);
    // Only one tile is locked at a time, so the budget can be kept at each step.
    ASSERT_LE(GetHeap().GetAllocated(), kBudget);
  }
}

TEST_F(CVirtualHeapTest, WritesOnlyWhatHasChanged) {
  CTileTable table(kClass64K);
  table.SetCount(1);
  Fill(table, 0, 1);
  EvictAll();
  Overwrite(2);
  EXPECT_EQ(Read(table, 0), 2);  // it was stored, and comes from the file
  Overwrite(3);
  // Had Read's unlock marked the tile as changed, this would write the 2s over the 3s in the file.
  EvictAll();
  EXPECT_EQ(Read(table, 0), 3);  // unchanged, it was not stored again
}

TEST_F(CVirtualHeapTest, AFailedReadIsTriedAgain) {
  CTileTable table(kClass64K);
  table.SetCount(2);
  Fill(table, 0, 1);
  Fill(table, 1, 2);
  EvictAll();
  const auto file = GetFiles().at(0);
  // Tile 0 stays whole, but only 100 bytes of tile 1 are left.
  std::filesystem::resize_file(file, k64K + 100);
  // The second round shows that a failed read leaves the tile neither locked nor taken for loaded.
  for (int i = 0; i < 2; ++i) EXPECT_EQ(FailureOf([&] { table.LockTile(1, true); }), 38u);
  EXPECT_EQ(Read(table, 0), 1);
  std::filesystem::resize_file(file, 2 * k64K);
  Overwrite(4);
  EXPECT_EQ(Read(table, 1), 4);
}

TEST_F(CVirtualHeapTest, AFullDiskLosesNothing) {
  // Two tiles fill the budget, so locking the third must first store one of them.
  GetHeap().SetBudget(2 * k64K);
  CTileTable table(kClass64K);
  table.SetCount(3);
  table.AcquireAll();
  Fill(table, 0, 1);
  Fill(table, 1, 2);
  {
    const FileSizeLimit limit(1000);
    // The store fails under the limit, and the lock with it. The changed tiles have no good copy
    // on disk, so they must stay in memory.
    EXPECT_NE(FailureOf([&] { table.LockTile(2, true); }), 0u);
    EXPECT_EQ(Read(table, 0), 1);
  }
  Fill(table, 2, 3);
  for (std::uint32_t i = 0; i < 3; ++i) EXPECT_EQ(Read(table, i), static_cast<int>(i) + 1);

  // Without room for its slots a tile is refused in words.
  CService::DestroyAll();
  Platform::SetDrive('D', {.root = folder_.GetLinuxPath(), .capacity = 8 << 20});
  try {
    table.LockTile(0, true);
    ADD_FAILURE() << "there is no room";
  } catch (const CError& error) {
    EXPECT_TRUE(
        error.GetMessageText().BeginsWith("$$$/Vantor/VirtualHeap/AcquireTileError=", true));
  }
}

TEST_F(CVirtualHeapTest, LocksExceedTheBudgetAndPurgesFollowIt) {
  CVirtualHeap& heap = GetHeap();
  heap.SetBudget(k64K);
  CTileTable table(kClass64K);
  table.SetCount(4);
  std::uint8_t* data[4];
  for (std::uint32_t i = 0; i < 4; ++i) {
    data[i] = table.LockTile(i, true);
    std::memset(data[i], static_cast<int>(i), k64K);
  }
  EXPECT_EQ(heap.GetAllocated(), 4 * k64K);
  // Purge returns the bytes it freed, none while all tiles are locked.
  EXPECT_EQ(heap.Purge(k64K), 0u);
  for (std::uint32_t i = 0; i < 4; ++i) table.UnlockTile(i, data[i], true, false);
  EXPECT_EQ(data[0], nullptr);
  // Unlocking alone frees nothing, so four tiles are still in memory. Whole tiles go: asking for 1
  // byte frees 65536, which leaves three for the next purge.
  EXPECT_EQ(heap.Purge(1), k64K);
  CMemoryReserve::GetCurrent()->PurgeForAllocation(k64K);  // and a margin: two tiles
  EXPECT_EQ(heap.GetAllocated(), k64K);
  heap.SetBudget(0);
  EXPECT_EQ(heap.GetAllocated(), 0u);
  for (std::uint32_t i = 0; i < 4; ++i) EXPECT_EQ(Read(table, i), static_cast<int>(i));
}

TEST_F(CVirtualHeapTest, SmallSlotsComeInBatchesAndAreUsedAgain) {
  CVirtualHeap& heap = GetHeap();
  CVirtualTile* first = heap.AcquireTile(0, 1);
  // Class 0 has slots of 256 bytes, so the first request makes 256 of them at once.
  EXPECT_EQ(std::filesystem::file_size(GetFiles().at(0)), k64K);
  CVirtualTile* second = heap.AcquireTile(0, 1);
  heap.FreeTile(*first);
  EXPECT_EQ(heap.AcquireTile(0, 1), first);
  EXPECT_NE(second, first);
  EXPECT_EQ(heap.ReserveTiles(0, 300), 300u);
  // The two tiles in use and 300 reserved ones make 302 slots, so the file grows by just the 46
  // that the first batch lacks.
  EXPECT_EQ(std::filesystem::file_size(GetFiles().at(0)), 302 * 256u);
  heap.AcquireTile(10, 1);
  EXPECT_EQ(std::filesystem::file_size(GetFiles().at(0)), 302 * 256u + (256 << 10));
}

TEST_F(CVirtualHeapTest, TakesNoFileOfOthers) {
  if (!Platform::IsClockVirtual()) Platform::UseVirtualClock();
  // The heap's file name starts with the tick count, so the clock must stand still until the heap
  // has chosen its name.
  const std::string base = std::to_string(GetTickCount()) + "_VVM_";
  const auto taken = folder_.GetLinuxPath() / (base + "0.tmp");
  std::ofstream(taken) << "theirs";
  CTileTable table(kClass64K);
  table.SetCount(1);
  Fill(table, 0, 1);
  EvictAll();
  EXPECT_FALSE(GetFiles().empty());
  EXPECT_EQ(std::filesystem::file_size(taken), 6u);
  // The fixture expects an empty folder at the end.
  std::filesystem::remove(taken);
}

TEST_F(CVirtualHeapTest, FallsBackToTheTemporaryFolder) {
  const std::string temporary =
      Platform::ToLinuxPath(CDirectory(EFolderKind::kTemporary).GetWidePath());
  Platform::SetDrive('D', {.root = "/proc"});  // no file can be made there
  GetHeap();
  EXPECT_EQ(GetFiles(temporary).size(), 1u);
}

TEST_F(CVirtualHeapTest, TablesOutliveIt) {
  CTileTable table(kClass64K);
  table.SetCount(2);
  Fill(table, 0, 1);
  std::uint8_t* data = table.LockTile(1, true);
  CService::DestroyAll();
  // The heap that lent the bytes is gone, so the unlock can only clear the pointer.
  table.UnlockTile(1, data, true, true);
  EXPECT_EQ(data, nullptr);
  table.MarkDirty(0);
  Fill(table, 0, 2);  // in a new heap
  EXPECT_EQ(Read(table, 0), 2);
}

}  // namespace
}  // namespace Vantor
