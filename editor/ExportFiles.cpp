#include "editor/ExportFiles.h"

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

// Takes the place of the file only when it is complete.
class UnfinishedFile {
 public:
  explicit UnfinishedFile(const CFile& file) {
    int number = 0;
    do {
      const CString suffix(("~" + std::to_string(++number)).c_str());
      entry_.SetPath((file.GetPath() + suffix).ToWide());
    } while (!port_.CreateNew(entry_));
  }
  UnfinishedFile(const UnfinishedFile&) = delete;
  UnfinishedFile& operator=(const UnfinishedFile&) = delete;
  ~UnfinishedFile() {
    if (isFinished_) return;
    try {
      port_.Close();
    } catch (const CException&) {  // it goes anyway
    }
    DeleteFileW(entry_.GetWidePath().c_str());
  }

  CFilePort& GetPort() { return port_; }

  void Become(const CFile& file) {
    port_.Close();
    CSystemError::ThrowIfFalse(MoveFileExW(entry_.GetWidePath().c_str(), file.GetWidePath().c_str(),
                                           MOVEFILE_REPLACE_EXISTING));
    isFinished_ = true;
  }

 private:
  CFile entry_;
  CFilePort port_;
  bool isFinished_ = false;
};

}  // namespace

CFile ExportFiles::GetEntry(const std::u16string& name) const {
  CFile entry;
  entry.SetPath(folder_.GetWidePath() + name);
  return entry;
}

bool ExportFiles::Exists(const std::u16string& name) const { return GetEntry(name).Exists(); }

void ExportFiles::WriteFile(const std::u16string& name,
                            const std::function<void(Calvora::OByteStream&)>& write) {
  const CFile entry = GetEntry(name);
  UnfinishedFile file(entry);
  OVantorByteStream stream(file.GetPort());
  write(stream);
  file.Become(entry);
}

}  // namespace Project
