// Gives every test program a fresh folder for its data and temporary files, and a fixed locale,
// whoever runs it.
#include <fcntl.h>
#include <unistd.h>

#include <cstdlib>
#include <initializer_list>

namespace {

// Removes the folder when the last process that inherits the pipe has ended, however it ends.
void RemoveAfterwards(const char* folder) {
  int life[2];
  if (pipe2(life, O_CLOEXEC) != 0) std::abort();
  if (fork() != 0) {
    close(life[0]);
    return;
  }
  setsid();  // Ctrl+C is for the others
  for (const int descriptor : {STDIN_FILENO, STDOUT_FILENO, STDERR_FILENO, life[1]}) {
    close(descriptor);
  }
  char nothing;
  if (read(life[0], &nothing, 1) == 0) execlp("rm", "rm", "-rf", folder, nullptr);
  _exit(1);
}

// Before any static object can ask for a file.
[[gnu::constructor(101)]] void MakeFolder() {
  char folder[] = "/tmp/test-data-XXXXXX";
  if (!mkdtemp(folder)) std::abort();
  RemoveAfterwards(folder);
  setenv("XDG_DATA_HOME", folder, 1);
  setenv("TMPDIR", folder, 1);
  setenv("LC_ALL", "C", 1);
  unsetenv("QUADRANE_DRIVES");
}

}  // namespace
