/*
 * Sums up and writes a chunk tree depth first; GetSize must count exactly the bytes that Write
 * puts out, since the length in each head comes from it.
 */
#include "engine/export/Chunk3DS.h"

namespace Calvora {

std::uint32_t Chunk_3DS::GetSize() const {
  constexpr std::uint32_t kHeaderSize = 6;
  // Two bytes of id and four of length: a 4-byte value makes 10.
  std::uint32_t size = GetValueSize() + (hasHeader_ ? kHeaderSize : 0);
  for (const auto& child : children_) size += child->GetSize();
  return size;
}

void Chunk_3DS::Write(oLittleEndByteStream& stream) const {
  if (hasHeader_) stream << id_ << GetSize();
  WriteValue(stream);
  for (const auto& child : children_) child->Write(stream);
}

oLittleEndByteStream& operator<<(oLittleEndByteStream& stream, const XYZPoint& point) {
  return stream << static_cast<float>(point.x) << static_cast<float>(point.y)
                << static_cast<float>(point.z);
}

}  // namespace Calvora
