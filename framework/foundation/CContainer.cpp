#include "framework/foundation/CContainer.h"

#include <algorithm>
#include <cstring>

#include "framework/foundation/CException.h"

namespace Vantor {
namespace {

[[noreturn]] void ThrowEndOfData() {
  throw CError(
      "$$$/Vantor/Container/Error/EndOfData=The end of data was reached while reading from a "
      "container.");
}

}  // namespace

void CContainer::SetLength(std::uint64_t length) {
  if (length == length_) return;
  SetStorageLength(length);
  length_ = length;
  position_ = std::min(position_, length);
}

void CContainer::SetPosition(std::uint64_t position) {
  if (position > length_) ThrowEndOfData();
  position_ = position;
}

void CContainer::SetPositionGrow(std::uint64_t position) {
  if (position > length_) SetLength(position);
  position_ = position;
}

void CContainer::Read(void* buffer, std::uint64_t count) {
  if (!count) return;
  if (count > length_ - position_) ThrowEndOfData();
  ReadStorage(buffer, count, position_);
  position_ += count;
}

void CContainer::Write(const void* buffer, std::uint64_t count) {
  if (!count) return;
  WriteStorage(buffer, count, position_);
  position_ += count;
  length_ = std::max(length_, position_);
}

void CContainer::Advance(std::uint64_t count) {
  if (count > length_ - position_) ThrowEndOfData();
  position_ += count;
}

void CContainer::Skip(std::uint64_t count) { SetPositionGrow(position_ + count); }

void CBlockContainer::SetStorageLength(std::uint64_t length) {
  const std::uint64_t oldLength = block_.GetSize();
  block_.SetSize(length);
  if (length > oldLength) std::memset(block_.GetData() + oldLength, 0, length - oldLength);
}

void CBlockContainer::ReadStorage(void* buffer, std::uint64_t count, std::uint64_t position) {
  std::memcpy(buffer, block_.GetData() + position, count);
}

void CBlockContainer::WriteStorage(const void* buffer, std::uint64_t count,
                                   std::uint64_t position) {
  if (position + count > block_.GetSize()) block_.SetSize(position + count);
  std::memcpy(block_.GetData() + position, buffer, count);
}

}  // namespace Vantor
