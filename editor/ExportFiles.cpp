/*
 * Writes a set of exported files so that a failure while they are being written leaves the
 * folder's existing files untouched. Each file is first written in full under a temporary name
 * beside its target, and only when all of them are closed do they take their places, one after
 * another. Whatever has not been kept when the objects go is deleted.
 */
#include "editor/ExportFiles.h"

#include <deque>
#include <utility>

#include "framework/foundation/CException.h"
#include "framework/foundation/CFilePort.h"
#include "framework/foundation/Path.h"
#include "platform/Files.h"

namespace Project {

using namespace Vantor;

namespace {

class OVantorByteStream final : public Calvora::OByteStream {
 public:
  explicit OVantorByteStream(CFilePort& port) : port_(port) {}

  void PutByte(std::uint8_t byte) override { port_.WriteBytes(&byte, 1); }
  void Write(const std::uint8_t* data, std::uint32_t count) override {
    port_.WriteBytes(data, count);
  }
  void Seek(std::uint64_t position) override { port_.SetPosition(position); }
  std::uint64_t Tell() const override { return port_.GetPosition(); }

 private:
  CFilePort& port_;
};

// Stands beside its target until all files are complete. It goes with this object unless kept.
class UnfinishedFile {
 public:
  explicit UnfinishedFile(CFile target) : target_(std::move(target)) {
    int number = 0;
    do {
      // For a.dxf this tries a.dxf~1, then a.dxf~2, until CreateNew takes one. Staying in the
      // target's folder lets TakePlace rename instead of copy.
      const CString suffix(("~" + std::to_string(++number)).c_str());
      entry_.SetPath((target_.GetPath() + suffix).ToWide());
    } while (!port_.CreateNew(entry_));
  }
  UnfinishedFile(const UnfinishedFile&) = delete;
  UnfinishedFile& operator=(const UnfinishedFile&) = delete;
  ~UnfinishedFile() {
    if (isKept_) return;
    try {
      port_.Close();
    } catch (const CException&) {  // it goes anyway
    }
    DeleteFileW(entry_.GetWidePath().c_str());
  }

  void Write(const std::function<void(Calvora::OByteStream&)>& write) {
    OVantorByteStream stream(port_);
    write(stream);
    // An error on closing comes out here, before any target has been replaced.
    port_.Close();
  }
  void TakePlace() {
    const bool replaces = target_.Exists();
    CSystemError::ThrowIfFalse(MoveFileExW(
        entry_.GetWidePath().c_str(), target_.GetWidePath().c_str(), MOVEFILE_REPLACE_EXISTING));
    // From here on the destructor would delete the target itself. That is right for a new file
    // when a later one fails, but not for one that has replaced another, hence isKept_.
    entry_ = target_;
    isKept_ = replaces;  // there is no way back
  }
  void Keep() { isKept_ = true; }

 private:
  CFile target_;
  CFile entry_;
  CFilePort port_;
  bool isKept_ = false;
};

}  // namespace

CFile ExportFiles::GetEntry(const std::u16string& name) const {
  CFile entry;
  entry.SetPath(folder_.GetWidePath() + name);
  return entry;
}

bool ExportFiles::Exists(const std::u16string& name) const { return GetEntry(name).Exists(); }

void ExportFiles::WriteFiles(const std::vector<Calvora::ExportedFile>& files) {
  // A deque builds its elements in place and never moves them, as UnfinishedFile can be neither
  // copied nor moved.
  std::deque<UnfinishedFile> written;
  for (const auto& [name, write] : files) written.emplace_back(GetEntry(name)).Write(write);
  for (UnfinishedFile& file : written) file.TakePlace();
  for (UnfinishedFile& file : written) file.Keep();
}

}  // namespace Project
