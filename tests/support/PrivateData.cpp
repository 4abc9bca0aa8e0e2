// Gives every test program a fresh data folder and a fixed locale, whoever runs it.
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <string>

namespace {

std::string* folder = nullptr;
pid_t owner = 0;

// Before any static object can ask for a file.
[[gnu::constructor(101)]] void MakeFolder() {
  folder = new std::string("/tmp/test-data-XXXXXX");
  if (!mkdtemp(folder->data())) std::abort();
  owner = getpid();
  setenv("XDG_DATA_HOME", folder->c_str(), 1);
  setenv("LC_ALL", "C", 1);
  unsetenv("QUADRANE_DRIVES");
}

[[gnu::destructor(101)]] void RemoveFolder() {
  if (getpid() != owner) return;  // a death test's copy of the program
  std::error_code error;
  std::filesystem::remove_all(*folder, error);
  delete folder;
}

}  // namespace
