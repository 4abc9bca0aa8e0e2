// A 3DS file as a tree of chunks, which is made in memory and then written in one go. A chunk
// begins with its id and its length, children included. One without that head is a bare value in
// its parent's data, or only groups its children.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/export/ByteStream.h"
#include "engine/geometry/XYZPoint.h"

namespace Calvora {

class Chunk_3DS {
 public:
  Chunk_3DS(std::uint16_t id, bool hasHeader) : id_(id), hasHeader_(hasHeader) {}
  Chunk_3DS(const Chunk_3DS&) = delete;
  Chunk_3DS& operator=(const Chunk_3DS&) = delete;
  virtual ~Chunk_3DS() = default;

  std::uint16_t GetID() const { return id_; }

  // Written in the order in which they are added. A chunk may have several parents, and is written
  // under each.
  void AddChild(std::shared_ptr<const Chunk_3DS> child) { children_.push_back(std::move(child)); }

  std::uint32_t GetSize() const;  // of all that Write writes
  void Write(oLittleEndByteStream& stream) const;

 protected:
  virtual std::uint32_t GetValueSize() const { return 0; }
  virtual void WriteValue(oLittleEndByteStream&) const {}

 private:
  std::uint16_t id_;
  bool hasHeader_;
  std::vector<std::shared_ptr<const Chunk_3DS>> children_;
};

inline std::uint32_t GetSize3DS(const std::string& text) {
  return static_cast<std::uint32_t>(text.size()) + 1;
}
inline std::uint32_t GetSize3DS(const XYZPoint&) { return 3 * sizeof(float); }
template <typename Number>
std::uint32_t GetSize3DS(const Number&) {
  return sizeof(Number);
}

oLittleEndByteStream& operator<<(oLittleEndByteStream& stream, const XYZPoint& point);

template <typename T>
class Typed_Chunk_3DS final : public Chunk_3DS {
 public:
  Typed_Chunk_3DS(std::uint16_t id, bool hasHeader, T value)
      : Chunk_3DS(id, hasHeader), value_(std::move(value)) {}

 private:
  std::uint32_t GetValueSize() const override { return GetSize3DS(value_); }
  void WriteValue(oLittleEndByteStream& stream) const override { stream << value_; }

  T value_;
};

}  // namespace Calvora
