// An empty folder for one test, and what it takes to see a file operation fail.
#pragma once

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>
#include <filesystem>
#include <string>

#include "framework/foundation/CDirectory.h"
#include "framework/foundation/CException.h"
#include "platform/Files.h"

namespace Vantor {

class TestFolder {
 public:
  TestFolder() {
    std::string name = std::filesystem::temp_directory_path() / "folder-XXXXXX";
    if (!mkdtemp(name.data())) ADD_FAILURE() << "no folder";
    path_ = name;
    folder_.SetPath(Platform::FromLinuxPath(name + "/"));
  }
  TestFolder(const TestFolder&) = delete;
  TestFolder& operator=(const TestFolder&) = delete;
  ~TestFolder() { std::filesystem::remove_all(path_); }

  const CDirectory& Get() const { return folder_; }
  const std::filesystem::path& GetLinuxPath() const { return path_; }

 private:
  std::filesystem::path path_;
  CDirectory folder_;
};

// No file can grow beyond the size while it lives, as on a full disk.
class FileSizeLimit {
 public:
  explicit FileSizeLimit(std::uint64_t bytes) : handler_(std::signal(SIGXFSZ, SIG_IGN)) {
    getrlimit(RLIMIT_FSIZE, &before_);
    const rlimit limit{bytes, before_.rlim_max};
    setrlimit(RLIMIT_FSIZE, &limit);
  }
  FileSizeLimit(const FileSizeLimit&) = delete;
  FileSizeLimit& operator=(const FileSizeLimit&) = delete;
  ~FileSizeLimit() {
    setrlimit(RLIMIT_FSIZE, &before_);
    std::signal(SIGXFSZ, handler_);
  }

 private:
  void (*handler_)(int);
  rlimit before_{};
};

// The code of the CSystemError that the action throws; 0 when it throws none.
template <typename Action>
std::uint32_t FailureOf(Action action) {
  try {
    action();
  } catch (const CSystemError& error) {
    return error.GetCode();
  }
  return 0;
}

}  // namespace Vantor
