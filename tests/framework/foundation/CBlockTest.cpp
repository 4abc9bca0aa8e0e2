/*
 * Exercises the memory blocks: how capacity grows, how edits behave when a block is its own
 * source, and what is left after an allocation fails. The failure test asks for 2^60 bytes and
 * needs the sanitizer option below, so that the allocator returns null and the error path runs.
 * CountingReserve makes itself the current reserve for its lifetime, and a failing allocation
 * calls it before CSystemError reaches the caller.
 */
#include <gtest/gtest.h>

#include <string>

#include "framework/foundation/CBlock.h"
#include "framework/foundation/CException.h"
#include "framework/foundation/Memory.h"

// Lets allocations fail the way they do without the sanitizer.
extern "C" __attribute__((visibility("default"))) const char* __asan_default_options() {
  return "allocator_may_return_null=1";
}

namespace Vantor {
namespace {

std::string Text(const CBlock& block) { return {block.As<char>(), block.GetSize()}; }

class CountingBlock : public CMemoryBlock {
 public:
  using CMemoryBlock::CMemoryBlock;
  ~CountingBlock() override { Free(); }
  int reallocations = 0;

 protected:
  void Reallocate(std::uint64_t capacity, std::uint64_t oldCapacity) override {
    ++reallocations;
    CMemoryBlock::Reallocate(capacity, oldCapacity);
  }
};

TEST(CBlock, ReallocatesInSteps) {
  CountingBlock block(0, 32);
  // The first call reserves 32 bytes, which also hold sizes 20 and 32. Size 33 then needs a second
  // step, giving 64.
  for (const int size : {1, 20, 32}) block.SetSize(size);
  EXPECT_EQ(block.reallocations, 1);
  block.SetSize(33);
  EXPECT_EQ(block.reallocations, 2);
  EXPECT_EQ(block.GetCapacity(), 64u);
  block.SetSize(0);
  EXPECT_EQ(block.GetData(), nullptr);
}

TEST(CBlock, Edits) {
  CObjectBlock block("xxabcdef", 2, 6, 1);
  block.Insert(6, CObjectBlock("gh", 0, 2, 1), 0, 2);
  // The source is the block being edited: "gh" at offset 6 goes to the front although the
  // insertion shifts it.
  block.Insert(0, block, 6, 2);
  EXPECT_EQ(Text(block), "ghabcdefgh");
  block.Remove(1, 2);
  EXPECT_EQ(Text(block), "gbcdefgh");
  block.RemoveTail(2);
  block.Assign(block, 1, 3);
  EXPECT_EQ(Text(block), "bcd");
  CPointerBlock copy;
  copy = block;
  EXPECT_EQ(Text(copy), "bcd");
  copy.Remove(0, 3);
  EXPECT_EQ(copy.GetData(), nullptr);
  // Removing more than the block holds empties it instead of failing.
  block.RemoveTail(99);
  EXPECT_EQ(block.GetSize(), 0u);
  block.SetSizeFilled(3, 'z');
  EXPECT_EQ(Text(block), "zzz");

  block = CObjectBlock("abcdef", 0, 6, 1);
  CObjectBlock target("123456", 0, 6, 1);
  block.CopyRange(1, 3, target, 2);
  EXPECT_EQ(Text(target), "12bcd6");
  // Source and target overlap, one byte apart. Copying upwards byte by byte would smear the first
  // 'a' over the rest.
  block.CopyRange(0, 5, block, 1);
  EXPECT_EQ(Text(block), "aabcde");
  BlockMove(block.GetData() + 2, block.GetData(), 4);
  EXPECT_EQ(Text(block), "bcdede");
}

class CountingReserve : public CMemoryReserve {
 public:
  CountingReserve() { SetCurrent(this); }
  ~CountingReserve() override { SetCurrent(nullptr); }
  // Repeats the impossible request from inside the purge, which would recurse without end if a
  // purge could start another.
  void PurgeForAllocation(std::uint64_t bytes) override {
    ++purges;
    EXPECT_THROW(AllocMemory(bytes), CSystemError);  // does not come back here
  }
  int purges = 0;
};

TEST(Memory, PurgesOnceBeforeItGivesUp) {
  constexpr std::uint64_t kTooMuch = std::uint64_t{1} << 60;
  CObjectBlock block("keep", 0, 4, 1);
  const auto fail = [&] {
    try {
      block.SetSize(kTooMuch);
      ADD_FAILURE();
    } catch (const CSystemError& error) {
      EXPECT_EQ(error.GetCode(), CSystemError::kOutOfMemory);
    }
  };
  fail();
  {
    CountingReserve reserve;
    fail();
    EXPECT_EQ(reserve.purges, 1);
    EXPECT_THROW(HeapAllocMemory(kTooMuch), CSystemError);
    EXPECT_EQ(reserve.purges, 2);
  }
  // A failed SetSize leaves the old contents and size in place.
  EXPECT_EQ(Text(block), "keep");
  EXPECT_EQ(ReallocMemory(AllocMemory(8), 0), nullptr);
}

}  // namespace
}  // namespace Vantor
