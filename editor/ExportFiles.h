// The folder that an export writes into.
#pragma once

#include "engine/export/ExportFolder.h"
#include "framework/foundation/CDirectory.h"
#include "framework/foundation/CFile.h"

namespace Project {

class ExportFiles final : public Calvora::ExportFolder {
 public:
  explicit ExportFiles(Vantor::CDirectory folder) : folder_(std::move(folder)) {}

  bool Exists(const std::u16string& name) const override;
  // An error before the first file takes its place leaves the folder's own files as they were;
  // after that, files already replaced keep their new content.
  void WriteFiles(const std::vector<Calvora::ExportedFile>& files) override;

 private:
  Vantor::CFile GetEntry(const std::u16string& name) const;

  Vantor::CDirectory folder_;
};

}  // namespace Project
