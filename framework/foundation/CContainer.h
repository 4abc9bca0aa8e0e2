// Streams that one can move about in: over memory, over a caller's block, over a file.
//
// The position never lies beyond the length. Reading or moving past the end raises a CError and
// leaves position and data as they were.
#pragma once

#include <cstdint>
#include <memory>
#include <utility>

#include "framework/foundation/CBlock.h"
#include "framework/foundation/CFilePort.h"
#include "framework/foundation/CStream.h"

namespace Vantor {

class CContainer : public CStream {
 public:
  CContainer(const CContainer&) = delete;
  CContainer& operator=(const CContainer&) = delete;

  std::uint64_t GetLength() const { return length_; }
  std::uint64_t GetPosition() const { return position_; }

  void SetLength(
      std::uint64_t length);  // takes the position along when it shrinks; new bytes are 0
  void SetPosition(std::uint64_t position);
  void SetPositionGrow(std::uint64_t position);  // first makes the data that long

  void Read(void* buffer, std::uint64_t count) override;
  void Write(const void* buffer, std::uint64_t count) override;
  void Advance(std::uint64_t count) override;
  void Skip(std::uint64_t count) override;

 protected:
  explicit CContainer(std::uint64_t length) : length_(length) {}

  // Where the bytes live. Writing extends the storage when it must.
  virtual void SetStorageLength(std::uint64_t length) = 0;
  virtual void ReadStorage(void* buffer, std::uint64_t count, std::uint64_t position) = 0;
  virtual void WriteStorage(const void* buffer, std::uint64_t count, std::uint64_t position) = 0;

 private:
  std::uint64_t length_;
  std::uint64_t position_ = 0;
};

// Over a block that outlives it.
class CBlockContainer : public CContainer {
 public:
  explicit CBlockContainer(CBlock& block) : CBlockContainer(block, block.GetSize()) {}

 protected:
  CBlockContainer(CBlock& block, std::uint64_t length) : CContainer(length), block_(block) {}

  void SetStorageLength(std::uint64_t length) override;
  void ReadStorage(void* buffer, std::uint64_t count, std::uint64_t position) override;
  void WriteStorage(const void* buffer, std::uint64_t count, std::uint64_t position) override;

 private:
  CBlock& block_;
};

class CMemoryContainer : public CBlockContainer {
 public:
  explicit CMemoryContainer(std::uint64_t granularity)
      : CBlockContainer(data_, 0), data_(0, granularity) {}

  const CMemoryBlock& GetBlock() const { return data_; }

 private:
  CMemoryBlock data_;
};

// Over a file that exists. The destructor closes it.
class CFileContainer : public CContainer {
 public:
  CFileContainer(const CVolEntry& file, EFileAccess access)
      : CFileContainer(std::make_unique<CFilePort>(file, access)) {}

 protected:
  void SetStorageLength(std::uint64_t length) override { port_->SetSize(length); }
  void ReadStorage(void* buffer, std::uint64_t count, std::uint64_t position) override {
    port_->ReadAt(buffer, count, position);
  }
  void WriteStorage(const void* buffer, std::uint64_t count, std::uint64_t position) override {
    port_->WriteAt(buffer, count, position);
  }

 private:
  explicit CFileContainer(std::unique_ptr<CFilePort> port)
      : CContainer(port->GetSize()), port_(std::move(port)) {}

  std::unique_ptr<CFilePort> port_;
};

}  // namespace Vantor
