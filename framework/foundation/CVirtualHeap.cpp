/*
 * Keeps tiles in memory within a budget and moves the longest unused ones to temporary files.
 * Locking a tile loads it: a buffer comes from the cache, from evicted tiles or from the system,
 * and is filled from the tile's slot if that holds data. Each buffer sits either in resident_,
 * ordered by use, or in the cache of its size class; allocated_ counts both and cached_ the
 * latter. Buffers move between these lists by splicing, which keeps the iterators in the tiles
 * valid.
 */
#include "framework/foundation/CVirtualHeap.h"

#include <algorithm>
#include <iterator>
#include <string>
#include <utility>

#include "framework/foundation/CDirectory.h"
#include "framework/foundation/CException.h"
#include "framework/foundation/CService.h"
#include "framework/foundation/CTileStore.h"
#include "framework/foundation/CVolume.h"
#include "framework/foundation/Module.h"
#include "platform/Kernel.h"

namespace Vantor {
namespace {

constexpr std::uint64_t kLeastBudget = 16 << 20;
constexpr std::size_t kMostVolumes = 4;
constexpr std::size_t kMostStores = 16;

// Keeps a tile in memory.
class TileLock {
 public:
  // Counting down in the destructor also releases the tile when reading or writing throws.
  explicit TileLock(std::uint16_t& count) : count_(count) { ++count_; }
  TileLock(const TileLock&) = delete;
  TileLock& operator=(const TileLock&) = delete;
  ~TileLock() { --count_; }

 private:
  std::uint16_t& count_;
};

struct RatedVolume {
  CVolume volume;
  std::uint64_t freeBytes;
};

// The local disks, the emptiest first.
std::vector<RatedVolume> FindVolumes() {
  std::vector<RatedVolume> volumes;
  const std::uint32_t count = GetLogicalDriveCount();
  for (std::uint32_t i = 0; i < count && volumes.size() < kMostVolumes; ++i) {
    const CVolume volume = CVolume::GetDrive(i);
    if (volume.IsFixed() && volume.Exists()) volumes.push_back({volume, volume.GetFreeBytes()});
  }
  std::ranges::stable_sort(volumes, std::greater(), &RatedVolume::freeBytes);
  return volumes;
}

}  // namespace

// ---- Buffers ------------------------------------------------------------------------------------

// Not through HeapAllocMemory: that would ask this very heap for memory.
CTileBuffer::CTileBuffer(int sizeClass)
    : data_(static_cast<std::uint8_t*>(HeapAlloc(GetFrameworkHeap(), 0, GetTileSize(sizeClass)))) {
  CSystemError::ThrowIfNoMemory(data_);
}

CTileBuffer::~CTileBuffer() { HeapFree(GetFrameworkHeap(), 0, data_); }

// Lowers cached_ but not allocated_, since the buffer still exists. Whoever destroys it must lower
// allocated_, as ReleaseCached does.
TileBuffers CVirtualHeap::TakeCached(int sizeClass) {
  TileBuffers taken;
  TileBuffers& cache = cache_[static_cast<std::size_t>(sizeClass)];
  if (cache.empty()) return taken;
  taken.splice(taken.end(), cache, cache.begin());
  cached_ -= GetTileSize(sizeClass);
  return taken;
}

// Tries the cheapest source first. If 1024 KB are wanted with 256 KB of headroom and 512 KB
// cached, 256 KB are paged out. Unless that yields a buffer of the right class, 768 KB of cached
// buffers are released before a new one is allocated.
TileBuffers CVirtualHeap::TakeBuffer(int sizeClass) {
  if (TileBuffers cached = TakeCached(sizeClass); !cached.empty()) return cached;

  const std::uint64_t size = GetTileSize(sizeClass);
  // The inner minimum keeps the unsigned difference at zero when locked tiles have exceeded the
  // budget.
  const std::uint64_t headroom = budget_ - std::min(budget_, allocated_);
  if (size > headroom + cached_) {
    PageOut(size - headroom - cached_);
    if (TileBuffers cached = TakeCached(sizeClass); !cached.empty()) return cached;
  }
  if (size > headroom) ReleaseCached(size - headroom);

  const std::uint64_t allocated = allocated_;
  try {
    return Allocate(sizeClass);
  } catch (...) {  // the system has less than the budget counts on
    Purge(size);
    // The budget falls to 95 percent of what was allocated before the failure: 200 MB gives 190
    // MB. A second failure goes to the caller.
    if (allocated > kLeastBudget) SetBudget(allocated - allocated / 20);
    return Allocate(sizeClass);
  }
}

TileBuffers CVirtualHeap::Allocate(int sizeClass) {
  TileBuffers made;
  made.emplace_back(sizeClass);
  // Counted only once the buffer exists, so a failed allocation leaves the sum right.
  allocated_ += GetTileSize(sizeClass);
  return made;
}

// Writes nothing to disk: a caller that needs changed data must store it first.
void CVirtualHeap::DetachBuffer(CVirtualTile& tile) noexcept {
  tile.resident_ = false;
  tile.buffer_->owner = nullptr;
  TileBuffers& cache = cache_[tile.sizeClass_];
  cache.splice(cache.begin(), resident_, tile.buffer_);
  cached_ += tile.GetSize();
}

// Evicts the longest unused tiles that nobody has locked.
void CVirtualHeap::PageOut(std::uint64_t bytes) {
  std::uint64_t evicted = 0;
  for (auto buffer = resident_.begin(); buffer != resident_.end() && evicted < bytes;) {
    // The iterator moves on before the eviction, which splices this buffer into another list.
    CVirtualTile& tile = *(buffer++)->owner;
    // Locked tiles are passed over, so less than the wanted amount may be evicted.
    if (tile.lockCount_) continue;
    EvictTile(tile);
    evicted += tile.GetSize();
  }
}

std::uint64_t CVirtualHeap::ReleaseCached(std::uint64_t bytes) noexcept {
  std::uint64_t released = 0;
  // Goes from the smallest class up and in whole buffers, so the last one may exceed the amount
  // asked for. Each list returned by TakeCached frees its buffer as it is destroyed.
  for (int k = 0; k < kSizeClasses && released < bytes; ++k) {
    while (released < bytes && !TakeCached(k).empty()) released += GetTileSize(k);
  }
  allocated_ -= released;
  return released;
}

std::uint64_t CVirtualHeap::Purge(std::uint64_t bytes) {
  if (bytes > cached_) PageOut(bytes - cached_);
  return ReleaseCached(bytes);
}

void CVirtualHeap::PurgeForAllocation(std::uint64_t bytes) {
  // Asks for a sixteenth more, but at least 4 KB and at most 64 KB: a request for 32 KB purges 36
  // KB.
  Purge(bytes + std::clamp<std::uint64_t>(bytes / 16, 4096, 65536));
}

void CVirtualHeap::SetBudget(std::uint64_t bytes) {
  budget_ = bytes;
  if (allocated_ > bytes) Purge(allocated_ - bytes);
}

// ---- Making and ending --------------------------------------------------------------------------

CVirtualHeap::CVirtualHeap() {
  MEMORYSTATUS memory{};
  memory.dwLength = sizeof memory;
  GlobalMemoryStatus(&memory);
  budget_ = std::max<std::uint64_t>(memory.dwTotalPhys / 2, kLeastBudget);
  CreateStores();
  // Comes last, so that a constructor that throws leaves no pointer to a heap that was never
  // finished.
  SetCurrent(this);
}

CVirtualHeap::~CVirtualHeap() { SetCurrent(nullptr); }

void CVirtualHeap::CreateStores() {
  const std::string base = std::to_string(GetTickCount()) + "_VVM_";
  std::uint32_t number = 0;
  const auto create = [&](const CDirectory& folder) {
    stores_.push_back(std::make_unique<CTileStore>(folder, base, number));
  };
  const auto createOn = [&](const RatedVolume& rated, std::size_t count) {
    try {
      const CDirectory folder = CDirectory::ForTemporaryFiles(rated.volume);
      for (; count && stores_.size() < kMostStores; --count) create(folder);
    } catch (const CException&) {  // the others may do
    }
  };

  // One for each 64 GB of a volume, then one more for the rest.
  const std::vector<RatedVolume> volumes = FindVolumes();
  for (const RatedVolume& rated : volumes) {
    // With 150 GB free this makes two stores and the next loop a third; with exactly 64 GB it
    // makes none. The test for zero keeps the subtraction from wrapping.
    if (rated.freeBytes) createOn(rated, (rated.freeBytes - 1) / CTileStore::kMaximumSize);
  }
  for (const RatedVolume& rated : volumes) createOn(rated, 1);
  // Not guarded: if this fails too, the exception ends the constructor.
  if (stores_.empty()) create(CDirectory(EFolderKind::kTemporary));
}

// ---- Tiles --------------------------------------------------------------------------------------

void CVirtualHeap::FreeTiles::PushFront(CVirtualTile& tile) {
  tile.nextFree_ = first;
  first = &tile;
  if (!last) last = &tile;
  ++count;
}

// Relies on the tile's nextFree_ being null, which holds for new tiles.
void CVirtualHeap::FreeTiles::PushBack(CVirtualTile& tile) {
  (last ? last->nextFree_ : first) = &tile;
  last = &tile;
  ++count;
}

// The list must not be empty; AcquireTile sees to that.
CVirtualTile* CVirtualHeap::FreeTiles::PopFront() {
  CVirtualTile* tile = first;
  first = std::exchange(tile->nextFree_, nullptr);
  if (!first) last = nullptr;
  --count;
  return tile;
}

std::uint32_t CVirtualHeap::ReserveTiles(int sizeClass, std::uint32_t wanted) {
  FreeTiles& free = free_[static_cast<std::size_t>(sizeClass)];
  for (const auto& store : stores_) {
    if (free.count >= wanted) break;
    for (CVirtualTile& tile : store->AddTiles(sizeClass, wanted - free.count)) free.PushBack(tile);
  }
  return free.count;
}

CVirtualTile* CVirtualHeap::AcquireTile(int sizeClass, std::uint32_t minimum) {
  FreeTiles& free = free_[static_cast<std::size_t>(sizeClass)];
  // Small tiles come 64 KB at a time, so that not each of them lengthens the file.
  const std::uint32_t batch = sizeClass < 8 ? 1u << (8 - sizeClass) : 1;
  if (!free.count && !ReserveTiles(sizeClass, std::max(batch, minimum))) {
    throw CError("$$$/Vantor/VirtualHeap/AcquireTileError=No more virtual tiles can be allocated.");
  }
  return free.PopFront();
}

// Changed data is dropped unwritten. With stored_ cleared, the next owner's first load skips the
// old slot, and at the front of the list the slot is reused before untouched ones.
void CVirtualHeap::FreeTile(CVirtualTile& tile) noexcept {
  if (tile.resident_) DetachBuffer(tile);
  tile.lockCount_ = 0;
  tile.stored_ = tile.dirty_ = false;
  free_[tile.sizeClass_].PushFront(tile);
}

void CVirtualHeap::LoadTile(CVirtualTile& tile) {
  if (tile.resident_) return;
  TileBuffers buffer = TakeBuffer(tile.sizeClass_);
  tile.buffer_ = buffer.begin();
  tile.buffer_->owner = &tile;
  tile.resident_ = true;
  resident_.splice(resident_.end(), buffer);
  if (!tile.stored_) return;
  try {
    // The tile is already in resident_, so without this lock a PageOut during the read could take
    // its buffer.
    const TileLock lock(tile.lockCount_);
    tile.store_->ReadTile(tile, tile.buffer_->GetData());
  } catch (...) {
    DetachBuffer(tile);  // it does not hold the tile's data
    throw;
  }
}

void CVirtualHeap::StoreTile(CVirtualTile& tile) {
  if (!tile.resident_ || !tile.dirty_) return;
  const TileLock lock(tile.lockCount_);
  tile.store_->WriteTile(tile, tile.buffer_->GetData());
  // The flags change only after the write has succeeded; a failed one leaves the tile dirty and
  // resident.
  tile.stored_ = true;
  tile.dirty_ = false;
}

void CVirtualHeap::EvictTile(CVirtualTile& tile) {
  if (!tile.resident_ || tile.lockCount_) return;
  StoreTile(tile);
  DetachBuffer(tile);
}

void CVirtualHeap::TouchTile(CVirtualTile& tile) noexcept {
  if (tile.resident_) resident_.splice(resident_.end(), resident_, tile.buffer_);
}

std::uint8_t* CVirtualTile::Lock(bool touch) {
  CVirtualHeap& heap = *CServiceT<CVirtualHeap>::Get(false);
  heap.LoadTile(*this);
  // Counted after loading, so a load that throws leaves no lock behind.
  ++lockCount_;
  if (touch) heap.TouchTile(*this);
  return buffer_->GetData();
}

void CVirtualTile::Unlock(std::uint8_t*& data, bool dirty, bool touch) {
  // Clearing the caller's pointer makes a second Unlock with it harmless to the count.
  if (!std::exchange(data, nullptr)) return;
  --lockCount_;
  if (dirty) {
    MarkDirty();
  } else if (touch) {
    CServiceT<CVirtualHeap>::Get(false)->TouchTile(*this);
  }
}

void CVirtualTile::MarkDirty() {
  if (!resident_) return;
  dirty_ = true;
  CServiceT<CVirtualHeap>::Get(false)->TouchTile(*this);
}

}  // namespace Vantor
