// A client's numbered tiles, all of one size class. Each is taken from the heap when it is first
// locked.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace Vantor {

class CVirtualHeap;
class CVirtualTile;

class CTileTable {
 public:
  explicit CTileTable(int sizeClass);  // see CVirtualHeap.h; makes the heap when there is none
  CTileTable(const CTileTable&) = delete;
  CTileTable& operator=(const CTileTable&) = delete;
  ~CTileTable() { SetCount(0); }

  std::uint32_t GetCount() const { return static_cast<std::uint32_t>(tiles_.size()); }
  void SetCount(std::uint32_t count);  // frees the tiles beyond
  void AcquireAll();                   // so that no later lock can lack room on the disks

  // See CVirtualTile::Lock and Unlock.
  std::uint8_t* LockTile(std::uint32_t index, bool touch);
  void UnlockTile(std::uint32_t index, std::uint8_t*& data, bool dirty, bool touch);

  void Touch(std::uint32_t index);
  void MarkDirty(std::uint32_t index);

 private:
  CVirtualHeap& GetHeap();

  std::vector<CVirtualTile*> tiles_;    // null until it is first needed
  std::weak_ptr<const void> heapLife_;  // the tiles are gone when the heap is
  int sizeClass_;
};

}  // namespace Vantor
