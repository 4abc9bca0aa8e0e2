// Typed values read from and written to a run of bytes. They are stored with the lowest byte first;
// with the swap flag set, the highest.
#pragma once

#include <cstdint>

#include "framework/foundation/CColor.h"

namespace Vantor {

class CMemoryContainer;

class CStream {
 public:
  virtual ~CStream() = default;

  // Each moves on by `count`. Read and Advance stay within the data, Write and Skip extend it.
  virtual void Read(void* buffer, std::uint64_t count) = 0;
  virtual void Write(const void* buffer, std::uint64_t count) = 0;
  virtual void Advance(std::uint64_t count) = 0;
  virtual void Skip(std::uint64_t count) = 0;

  bool IsSwapped() const { return swap_; }
  void SetSwapped(bool swap) { swap_ = swap; }

  std::uint8_t ReadByte() { return ReadValue<std::uint8_t>(); }
  bool ReadBool() { return ReadByte() != 0; }
  std::uint16_t ReadShort() { return ReadValue<std::uint16_t>(); }
  std::uint32_t ReadLong() { return ReadValue<std::uint32_t>(); }
  std::uint64_t Read64() { return ReadValue<std::uint64_t>(); }
  CColor ReadColor() { return CColor(ReadLong()); }

  void WriteByte(std::uint8_t value) { WriteValue(value); }
  void WriteBool(bool value) { WriteByte(value); }
  void WriteShort(std::uint16_t value) { WriteValue(value); }
  void WriteLong(std::uint32_t value) { WriteValue(value); }
  void Write64(std::uint64_t value) { WriteValue(value); }
  void WriteColor(CColor value) { WriteLong(value.GetValue()); }

  // Replaces the container's data by the next `count` bytes, goes to their start and hands on the
  // swap flag.
  void ReadContainer(CMemoryContainer& container, std::uint64_t count);
  void WriteContainer(const CMemoryContainer& container);  // all of it, wherever it stands

 private:
  template <typename T>
  T ReadValue();
  template <typename T>
  void WriteValue(T value);

  bool swap_ = false;
};

}  // namespace Vantor
