// Growable byte blocks: paths, converted texts, arrays of pointers, loaded resources.
//
// Storage is held in whole multiples of the granularity and is reallocated only when that rounded
// size changes. Bytes gained by growing are undefined. A block whose reallocation fails keeps its
// bytes. Running out of memory raises CSystemError 14 (see Memory.h).
#pragma once

#include <cstddef>
#include <cstdint>

namespace Vantor {

class CBlock {
 public:
  virtual ~CBlock() = default;
  CBlock& operator=(const CBlock& other);

  std::uint8_t* GetData() { return data_; }  // null while the block is empty
  const std::uint8_t* GetData() const { return data_; }
  std::uint64_t GetSize() const { return size_; }
  std::uint64_t GetGranularity() const { return granularity_; }
  std::uint64_t GetCapacity() const { return RoundUp(size_); }

  // The bytes seen as items of another type.
  template <typename T>
  T* As() {
    return reinterpret_cast<T*>(data_);
  }
  template <typename T>
  const T* As() const {
    return reinterpret_cast<const T*>(data_);
  }

  void SetSize(std::uint64_t size);
  void SetSizeFilled(std::uint64_t size, std::uint8_t fill);
  void Free() { SetSize(0); }

  void Assign(const CBlock& other, std::uint64_t offset, std::uint64_t count);
  void AssignBytes(const void* bytes, std::uint64_t offset, std::uint64_t count);
  void Insert(std::uint64_t offset, const CBlock& other, std::uint64_t otherOffset,
              std::uint64_t count);
  void Remove(std::uint64_t offset, std::uint64_t count);
  void RemoveTail(std::uint64_t count);  // at most the whole block

  // Copies into another block, which must be large enough.
  void CopyRange(std::uint64_t offset, std::uint64_t count, CBlock& destination,
                 std::uint64_t destinationOffset) const;

 protected:
  explicit CBlock(std::uint64_t granularity) : granularity_(granularity ? granularity : 1) {}
  CBlock(const CBlock&) = delete;

  // Where the storage lives. Both are called with capacities, never for an unchanged one.
  virtual void Reallocate(std::uint64_t capacity, std::uint64_t oldCapacity) = 0;
  virtual void Release(std::uint64_t capacity) = 0;

  std::uint8_t* data_ = nullptr;

 private:
  std::uint64_t RoundUp(std::uint64_t size) const;

  std::uint64_t size_ = 0;
  std::uint64_t granularity_;
};

// A block from the general allocator.
class CMemoryBlock : public CBlock {
 public:
  explicit CMemoryBlock(std::uint64_t size = 0, std::uint64_t granularity = 1);
  CMemoryBlock(const CMemoryBlock& other);
  ~CMemoryBlock() override { Free(); }
  CMemoryBlock& operator=(const CMemoryBlock& other);
  using CBlock::operator=;

 protected:
  void Reallocate(std::uint64_t capacity, std::uint64_t oldCapacity) override;
  void Release(std::uint64_t capacity) override;
};

// The same, with more ways to begin.
class CObjectBlock : public CMemoryBlock {
 public:
  using CMemoryBlock::CMemoryBlock;
  CObjectBlock(std::uint64_t size, std::uint8_t fill, std::uint64_t granularity);
  CObjectBlock(const void* bytes, std::uint64_t offset, std::uint64_t count,
               std::uint64_t granularity);
  CObjectBlock(const CBlock& other, std::uint64_t offset, std::uint64_t count);
  using CMemoryBlock::operator=;
};

// A block from the process heap.
class CPointerBlock : public CBlock {
 public:
  explicit CPointerBlock(std::uint64_t size = 0);
  CPointerBlock(const CPointerBlock&) = delete;
  ~CPointerBlock() override { Free(); }
  CPointerBlock& operator=(const CPointerBlock& other);
  using CBlock::operator=;

 protected:
  void Reallocate(std::uint64_t capacity, std::uint64_t oldCapacity) override;
  void Release(std::uint64_t capacity) override;
};

}  // namespace Vantor
