// Where an export puts its files. The program implements it over its own files and dialogs.
#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "engine/export/ByteStream.h"

namespace Calvora {

struct ExportedFile {
  std::u16string name;
  std::function<void(OByteStream&)> write;
};

class ExportFolder {
 public:
  virtual ~ExportFolder() = default;

  virtual bool Exists(const std::u16string& name) const = 0;

  // Makes the files, or replaces them, once all have been written in their order. When one of them
  // throws, or the disk is full, what was there before stays and the exception passes on.
  virtual void WriteFiles(const std::vector<ExportedFile>& files) = 0;
};

// With small writes gathered.
inline ExportedFile MakeBufferedFile(std::u16string name, std::uint32_t capacity,
                                     std::function<void(OByteStream&)> write) {
  return {std::move(name), [capacity, write = std::move(write)](OByteStream& file) {
            OBufferedByteStream stream(file, capacity);
            write(stream);
            stream.Flush();
          }};
}

}  // namespace Calvora
