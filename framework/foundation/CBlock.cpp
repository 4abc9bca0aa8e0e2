/*
 * Implements growable blocks whose size logic lives in CBlock, while the subclasses supply the
 * storage through Reallocate and Release. Every change of size passes through SetSize, which calls
 * them only when the rounded capacity changes. The editing methods move bytes before shrinking and
 * after growing, so that nothing is lost.
 */
#include "framework/foundation/CBlock.h"

#include <algorithm>
#include <cstring>
#include <functional>

#include "framework/foundation/CException.h"
#include "framework/foundation/Memory.h"

namespace Vantor {
namespace {

void Copy(void* destination, const void* source, std::uint64_t count) {
  // Empty blocks have null data, which memmove must not be given even for no bytes. Insert and
  // Remove rely on overlapping ranges being allowed.
  if (count) std::memmove(destination, source, count);
}

}  // namespace

std::uint64_t CBlock::RoundUp(std::uint64_t size) const {
  const std::uint64_t excess = size % granularity_;
  if (!excess) return size;
  const std::uint64_t rounded = size + (granularity_ - excess);
  // The sum has wrapped around, so no capacity could hold this size.
  if (rounded < size) throw CSystemError(CSystemError::kOutOfMemory);
  return rounded;
}

void CBlock::SetSize(std::uint64_t size) {
  if (size == size_) return;
  const std::uint64_t oldCapacity = RoundUp(size_);
  if (!size) {
    Release(oldCapacity);
    data_ = nullptr;
  } else if (const std::uint64_t capacity = RoundUp(size); capacity != oldCapacity) {
    Reallocate(capacity, oldCapacity);
  }
  // Set last: if the reallocation throws, size and data still describe the old block. With a
  // granularity of 16, going from 20 to 30 changes only this, as both need 32 bytes.
  size_ = size;
}

void CBlock::SetSizeFilled(std::uint64_t size, std::uint8_t fill) {
  SetSize(size);
  if (size) std::memset(data_, fill, size);
}

CBlock& CBlock::operator=(const CBlock& other) {
  if (this != &other) Assign(other, 0, other.size_);
  return *this;
}

void CBlock::Assign(const CBlock& other, std::uint64_t offset, std::uint64_t count) {
  AssignBytes(other.data_, offset, count);
}

void CBlock::AssignBytes(const void* bytes, std::uint64_t offset, std::uint64_t count) {
  if (!count) return Free();
  const auto* source = static_cast<const std::uint8_t*>(bytes) + offset;
  // std::less orders even pointers into unrelated memory, which a plain < does not guarantee.
  const bool isOwn = data_ && !std::less<>()(source, data_) && std::less<>()(source, data_ + size_);
  if (isOwn) Copy(data_, source, count);  // before the resizing may move or drop them
  SetSize(count);
  if (!isOwn) Copy(data_, source, count);
}

void CBlock::Insert(std::uint64_t offset, const CBlock& other, std::uint64_t otherOffset,
                    std::uint64_t count) {
  if (!count) return;
  // Inserting from itself needs a copy first, since resizing may move the bytes and shifting the
  // tail may overwrite them.
  if (&other == this) return Insert(offset, CObjectBlock(other, otherOffset, count), 0, count);
  const std::uint64_t oldSize = size_;
  SetSize(oldSize + count);
  // The tail must make room before the new bytes arrive. `offset` may be at most the old size, or
  // the count here would wrap around.
  Copy(data_ + offset + count, data_ + offset, oldSize - offset);
  Copy(data_ + offset, other.data_ + otherOffset, count);
}

void CBlock::Remove(std::uint64_t offset, std::uint64_t count) {
  if (!count || offset >= size_) return;
  // Limits the count by subtraction, because offset + count could overflow.
  count = std::min(count, size_ - offset);
  Copy(data_ + offset, data_ + offset + count, size_ - offset - count);
  SetSize(size_ - count);
}

void CBlock::RemoveTail(std::uint64_t count) { SetSize(size_ - std::min(count, size_)); }

void CBlock::CopyRange(std::uint64_t offset, std::uint64_t count, CBlock& destination,
                       std::uint64_t destinationOffset) const {
  if (count) Copy(destination.data_ + destinationOffset, data_ + offset, count);
}

CMemoryBlock::CMemoryBlock(std::uint64_t size, std::uint64_t granularity) : CBlock(granularity) {
  // Done in this constructor because during that of CBlock the call to Reallocate could not reach
  // the override.
  SetSize(size);
}

CMemoryBlock::CMemoryBlock(const CMemoryBlock& other) : CBlock(other.GetGranularity()) {
  // Assignment copies bytes but not the granularity, so that is passed to the base above.
  CBlock::operator=(other);
}

CMemoryBlock& CMemoryBlock::operator=(const CMemoryBlock& other) {
  CBlock::operator=(other);
  return *this;
}

void CMemoryBlock::Reallocate(std::uint64_t capacity, std::uint64_t oldCapacity) {
  // If this throws, data_ keeps the old storage.
  data_ = static_cast<std::uint8_t*>(ReallocMemory(data_, oldCapacity, capacity));
}

void CMemoryBlock::Release(std::uint64_t capacity) { FreeMemory(data_, capacity); }

CObjectBlock::CObjectBlock(std::uint64_t size, std::uint8_t fill, std::uint64_t granularity)
    : CMemoryBlock(0, granularity) {
  SetSizeFilled(size, fill);
}

CObjectBlock::CObjectBlock(const void* bytes, std::uint64_t offset, std::uint64_t count,
                           std::uint64_t granularity)
    : CMemoryBlock(0, granularity) {
  AssignBytes(bytes, offset, count);
}

CObjectBlock::CObjectBlock(const CBlock& other, std::uint64_t offset, std::uint64_t count)
    : CMemoryBlock(0, other.GetGranularity()) {
  Assign(other, offset, count);
}

CPointerBlock::CPointerBlock(std::uint64_t size) : CBlock(1) { SetSize(size); }

CPointerBlock& CPointerBlock::operator=(const CPointerBlock& other) {
  CBlock::operator=(other);
  return *this;
}

void CPointerBlock::Reallocate(std::uint64_t capacity, std::uint64_t) {
  data_ = static_cast<std::uint8_t*>(HeapReallocMemory(data_, capacity));
}

void CPointerBlock::Release(std::uint64_t) { HeapFreeMemory(data_); }

}  // namespace Vantor
