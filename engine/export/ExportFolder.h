// Where an export puts its files. The program implements it over its own files and dialogs.
#pragma once

#include <functional>
#include <string>

#include "engine/export/ByteStream.h"

namespace Calvora {

class ExportFolder {
 public:
  virtual ~ExportFolder() = default;

  virtual bool Exists(const std::u16string& name) const = 0;

  // Makes the file, or replaces it once `write` has written all of it and has returned. When that
  // throws, or the disk is full, what was there before stays and the exception passes on.
  virtual void WriteFile(const std::u16string& name,
                         const std::function<void(OByteStream&)>& write) = 0;
};

// The same, with small writes gathered.
inline void WriteBuffered(ExportFolder& folder, const std::u16string& name, std::uint32_t capacity,
                          const std::function<void(OByteStream&)>& write) {
  folder.WriteFile(name, [&](OByteStream& file) {
    OBufferedByteStream stream(file, capacity);
    write(stream);
    stream.Flush();
  });
}

}  // namespace Calvora
