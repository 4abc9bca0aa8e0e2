/*
 * Turns typed values into bytes and back through the virtual Read and Write of the derived stream.
 * Values keep the machine's byte order, or are reversed when the swap flag is set; containers pass
 * through as plain bytes.
 */
#include "framework/foundation/CStream.h"

#include <algorithm>
#include <array>
#include <bit>

#include "framework/foundation/CContainer.h"

namespace Vantor {

template <typename T>
T CStream::ReadValue() {
  std::array<std::uint8_t, sizeof(T)> bytes;
  Read(bytes.data(), bytes.size());
  if (swap_) std::ranges::reverse(bytes);
  return std::bit_cast<T>(bytes);
}

template <typename T>
void CStream::WriteValue(T value) {
  auto bytes = std::bit_cast<std::array<std::uint8_t, sizeof(T)>>(value);
  if (swap_) std::ranges::reverse(bytes);
  Write(bytes.data(), bytes.size());
}

// The templates are defined only here, so the header's inline callers link against these
// instances.
template std::uint8_t CStream::ReadValue();
template std::uint16_t CStream::ReadValue();
template std::uint32_t CStream::ReadValue();
template std::uint64_t CStream::ReadValue();
template void CStream::WriteValue(std::uint8_t);
template void CStream::WriteValue(std::uint16_t);
template void CStream::WriteValue(std::uint32_t);
template void CStream::WriteValue(std::uint64_t);

void CStream::ReadContainer(CMemoryContainer& container, std::uint64_t count) {
  container.SetLength(0);
  container.SetSwapped(swap_);
  // In pieces: a damaged count then takes no more memory than there is data.
  std::array<std::uint8_t, 16384> piece;
  while (count) {
    // A count of 40000 is taken as 16384, 16384 and 7232.
    const std::uint64_t taken = std::min<std::uint64_t>(count, piece.size());
    Read(piece.data(), taken);
    container.Write(piece.data(), taken);
    count -= taken;
  }
  // Writing has moved the position to the end; readers start at the front.
  container.SetPosition(0);
}

void CStream::WriteContainer(const CMemoryContainer& container) {
  Write(container.GetBlock().GetData(), container.GetLength());
}

}  // namespace Vantor
