// The paging store for large pixel data: a service that lends out tiles.
//
// A tile has its memory while it is locked or was used lately. What the budget has no room for goes
// to temporary files on the local disks, the longest unused tiles first and only those that have
// changed. The heap is also the framework's memory reserve (see Memory.h).
//
// A tile of size class k, from 0 to 15, holds 256 << k bytes. A new tile's content is undefined.
#pragma once

#include <array>
#include <cstdint>
#include <list>
#include <memory>
#include <vector>

#include "framework/foundation/Memory.h"

namespace Vantor {

class CTileStore;
class CVirtualTile;

constexpr std::uint64_t GetTileSize(int sizeClass) { return std::uint64_t{256} << sizeClass; }

// The memory of one tile, or of none while it waits to be used again.
class CTileBuffer {
 public:
  explicit CTileBuffer(int sizeClass);
  CTileBuffer(const CTileBuffer&) = delete;
  CTileBuffer& operator=(const CTileBuffer&) = delete;
  ~CTileBuffer();

  std::uint8_t* GetData() const { return data_; }

  CVirtualTile* owner = nullptr;

 private:
  std::uint8_t* data_;
};
using TileBuffers = std::list<CTileBuffer>;

// A tile, and its slot in a temporary file. Made by the stores; lives as long as the heap.
class CVirtualTile {
 public:
  // The tile's bytes, which stay in place until the matching Unlock. `touch` makes it the most
  // recently used tile.
  std::uint8_t* Lock(bool touch);

  // Clears `data`; does nothing when it is null already. A tile that was written to is dirty, and
  // thereby touched.
  void Unlock(std::uint8_t*& data, bool dirty, bool touch);

  void MarkDirty();  // when it is in memory

  std::uint64_t GetSize() const { return GetTileSize(sizeClass_); }

 private:
  friend class CTileStore;
  friend class CVirtualHeap;

  CVirtualTile* nextFree_ = nullptr;
  CTileStore* store_ = nullptr;
  std::uint64_t offset_ = 0;        // of its slot
  TileBuffers::iterator buffer_{};  // while it is resident
  std::uint16_t lockCount_ = 0;
  std::uint8_t sizeClass_ = 0;
  bool resident_ = false;
  bool stored_ = false;  // the slot holds the tile's data
  bool dirty_ = false;   // the buffer differs from it
};

class CVirtualHeap final : public CMemoryReserve {
 public:
  static constexpr int kSizeClasses = 16;

  CVirtualHeap();  // by CServiceT<CVirtualHeap>::Get(true)
  CVirtualHeap(const CVirtualHeap&) = delete;
  CVirtualHeap& operator=(const CVirtualHeap&) = delete;
  ~CVirtualHeap() override;

  // The limit for the memory of all tiles. Locked tiles may exceed it.
  void SetBudget(std::uint64_t bytes);
  std::uint64_t GetBudget() const { return budget_; }
  std::uint64_t GetAllocated() const { return allocated_; }

  // A tile, which is the caller's until FreeTile. When none is free, slots for at least `minimum`
  // are made first. Raises a CError when there is no room on any disk.
  CVirtualTile* AcquireTile(int sizeClass, std::uint32_t minimum);
  void FreeTile(CVirtualTile& tile) noexcept;  // its content is lost

  // Makes that many free tiles ready if the disks allow it. Answers how many there are.
  std::uint32_t ReserveTiles(int sizeClass, std::uint32_t wanted);

  void LoadTile(CVirtualTile& tile);   // into memory
  void StoreTile(CVirtualTile& tile);  // to disk, when it is dirty
  void EvictTile(CVirtualTile& tile);  // out of memory, unless it is locked
  void TouchTile(CVirtualTile& tile) noexcept;

  // Gives memory back to the system, that of waiting buffers first. Answers how much.
  std::uint64_t Purge(std::uint64_t bytes);
  void PurgeForAllocation(std::uint64_t bytes) override;

  // Expires with the heap.
  std::weak_ptr<const void> GetLife() const { return life_; }

 private:
  // Tiles that nobody has, the next one to be lent out first.
  struct FreeTiles {
    CVirtualTile* first = nullptr;
    CVirtualTile* last = nullptr;
    std::uint32_t count = 0;

    void PushFront(CVirtualTile& tile);
    void PushBack(CVirtualTile& tile);
    CVirtualTile* PopFront();
  };

  void CreateStores();

  TileBuffers TakeBuffer(int sizeClass);  // a list of one
  TileBuffers TakeCached(int sizeClass);  // a list of one or none
  TileBuffers Allocate(int sizeClass);
  void DetachBuffer(CVirtualTile& tile) noexcept;
  void PageOut(std::uint64_t bytes);
  std::uint64_t ReleaseCached(std::uint64_t bytes) noexcept;

  std::vector<std::unique_ptr<CTileStore>> stores_;
  std::array<FreeTiles, kSizeClasses> free_;
  std::array<TileBuffers, kSizeClasses> cache_;  // buffers without a tile
  TileBuffers resident_;                         // those of tiles, the longest unused first
  std::uint64_t allocated_ = 0;                  // bytes of all buffers
  std::uint64_t cached_ = 0;                     // of those in the cache
  std::uint64_t budget_;
  std::shared_ptr<const void> life_ = std::make_shared<char>();
};

}  // namespace Vantor
