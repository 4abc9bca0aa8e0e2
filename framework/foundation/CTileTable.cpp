/*
 * Maps a client's indices to tiles of the virtual heap, taking each tile when it is first needed.
 * The tile pointers are good only as long as the heap that made them, so the methods test
 * heapLife_ before they follow one. Locking makes a new heap if the old one has ended, and then
 * starts with empty entries; the other operations do not revive it.
 */
#include "framework/foundation/CTileTable.h"

#include <algorithm>

#include "framework/foundation/CService.h"
#include "framework/foundation/CVirtualHeap.h"

namespace Vantor {

CTileTable::CTileTable(int sizeClass) : sizeClass_(sizeClass) { GetHeap(); }

// The heap ends with the other services. Tiles taken from the former one are no more.
CVirtualHeap& CTileTable::GetHeap() {
  CVirtualHeap& heap = *CServiceT<CVirtualHeap>::Get(true);
  // A new table's weak pointer is empty and counts as expired, so the first call also lands here.
  if (heapLife_.expired()) {
    std::ranges::fill(tiles_, nullptr);
    heapLife_ = heap.GetLife();
  }
  return heap;
}

void CTileTable::SetCount(std::uint32_t count) {
  while (tiles_.size() > count) {
    CVirtualTile* tile = tiles_.back();
    tiles_.pop_back();
    // After the heap's end the pointer dangles and is merely dropped.
    if (tile && !heapLife_.expired()) CServiceT<CVirtualHeap>::Get(false)->FreeTile(*tile);
  }
  tiles_.resize(count);
}

void CTileTable::AcquireAll() {
  CVirtualHeap& heap = GetHeap();
  // Reserving the whole number first lets the files grow in large steps instead of once per batch.
  heap.ReserveTiles(sizeClass_, static_cast<std::uint32_t>(std::ranges::count(tiles_, nullptr)));
  for (CVirtualTile*& tile : tiles_) {
    if (!tile) tile = heap.AcquireTile(sizeClass_, 1);
  }
}

std::uint8_t* CTileTable::LockTile(std::uint32_t index, bool touch) {
  CVirtualHeap& heap = GetHeap();
  CVirtualTile*& tile = tiles_[index];
  if (!tile) tile = heap.AcquireTile(sizeClass_, 1);
  return tile->Lock(touch);
}

void CTileTable::UnlockTile(std::uint32_t index, std::uint8_t*& data, bool dirty, bool touch) {
  // The memory went with the heap, so the caller's pointer is cleared without touching the tile.
  if (heapLife_.expired()) {
    data = nullptr;
  } else if (tiles_[index]) {
    tiles_[index]->Unlock(data, dirty, touch);
  }
}

void CTileTable::Touch(std::uint32_t index) {
  if (heapLife_.expired() || !tiles_[index]) return;
  CServiceT<CVirtualHeap>::Get(false)->TouchTile(*tiles_[index]);
}

void CTileTable::MarkDirty(std::uint32_t index) {
  if (!heapLife_.expired() && tiles_[index]) tiles_[index]->MarkDirty();
}

}  // namespace Vantor
