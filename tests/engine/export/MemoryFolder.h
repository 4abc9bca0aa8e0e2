// Exported files in memory.
#pragma once

#include <map>
#include <stdexcept>
#include <string>

#include "engine/export/ExportFolder.h"

namespace Calvora {

struct MemoryStream final : OByteStream {
  void PutByte(std::uint8_t byte) override {
    // Fails like a full disk, before the byte is stored.
    if (position == capacity) throw std::runtime_error("full");
    if (position == bytes.size()) bytes += '\0';
    // The string grows by one byte at a time, so writing after a Seek beyond its end throws out of
    // at().
    bytes.at(position++) = static_cast<char>(byte);
  }
  void Seek(std::uint64_t to) override { position = to; }
  std::uint64_t Tell() const override { return position; }

  std::string bytes;
  std::uint64_t position = 0;
  std::uint64_t capacity = 1 << 30;
};

struct MemoryFolder final : ExportFolder {
  bool Exists(const std::u16string& name) const override { return files.contains(name); }
  void WriteFiles(const std::vector<ExportedFile>& exported) override {
    for (const ExportedFile& file : exported) {
      MemoryStream stream;
      stream.capacity = capacity;
      // If this throws, the file keeps its former content; files earlier in the list have been
      // replaced already.
      file.write(stream);
      files[file.name] = stream.bytes;
    }
  }

  std::map<std::u16string, std::string> files;
  std::uint64_t capacity = 1 << 30;  // of a file
};

}  // namespace Calvora
