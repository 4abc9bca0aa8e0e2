#include "host/FileWriting.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string_view>

namespace {

[[noreturn]] void Fail(const std::string& path, int error) {
  throw std::runtime_error(path + ": " + std::strerror(error));
}

std::optional<struct stat> StatusOf(const std::string& path) {
  struct stat status;
  if (stat(path.c_str(), &status) == 0) return status;
  if (errno != ENOENT) Fail(path, errno);
  return std::nullopt;
}

// What a file's name leads to, also when that is not there yet.
std::string FollowLinks(const std::string& path) {
  std::filesystem::path place = path;
  constexpr int kMostLinks = 40;
  for (int i = 0; i < kMostLinks; ++i) {
    std::error_code noLink;
    const std::filesystem::path next = std::filesystem::read_symlink(place, noLink);
    if (noLink) return place.string();
    place = place.parent_path() / next;  // next itself when it begins at the root
  }
  Fail(path, ELOOP);
}

// Removes an unfinished file whose program has died: it would still have it locked.
void RemoveAbandoned(const std::string& path) {
  const int descriptor = open(path.c_str(), O_RDWR | O_CLOEXEC | O_NOFOLLOW | O_NONBLOCK);
  if (descriptor < 0) return;
  struct stat locked, named;
  const bool isFree = flock(descriptor, LOCK_EX | LOCK_NB) == 0;
  // Its program may just have finished it, under its new name.
  if (isFree && fstat(descriptor, &locked) == 0 && lstat(path.c_str(), &named) == 0 &&
      locked.st_dev == named.st_dev && locked.st_ino == named.st_ino) {
    std::remove(path.c_str());
  }
  close(descriptor);
}

// A file beside another. It goes with this object unless it takes that one's place.
class Unfinished {
 public:
  Unfinished(const std::string& target, mode_t mode) {
    const std::filesystem::path folder = std::filesystem::path(target).parent_path();
    for (int number = 1; !Make(folder / (".quadrane-" + std::to_string(number) + ".part"), mode);
         ++number) {
      if (errno != EEXIST) Fail(target, errno);
    }
  }
  ~Unfinished() {
    if (!path_.empty()) std::remove(path_.c_str());
    close(descriptor_);
  }
  Unfinished(const Unfinished&) = delete;
  Unfinished& operator=(const Unfinished&) = delete;

  void TakeOver(const struct stat& former) const {
    // Only few may give files away; the mode is the former one's in any case.
    if (fchown(descriptor_, former.st_uid, former.st_gid) != 0) errno = 0;
    fchmod(descriptor_, former.st_mode & 07777);
  }

  void Fill(const std::string& target, std::string_view bytes) {
    while (!bytes.empty()) {
      const ssize_t written = write(descriptor_, bytes.data(), bytes.size());
      if (written < 0 && errno == EINTR) continue;
      if (written < 0) Fail(target, errno);
      bytes.remove_prefix(static_cast<std::size_t>(written));
    }
    if (fsync(descriptor_) != 0 && errno != EINVAL) Fail(target, errno);
  }

  void Become(const std::string& target) {
    if (std::rename(path_.c_str(), target.c_str()) != 0) Fail(target, errno);
    path_.clear();
  }
  // Only where nothing is.
  bool BecomeNew(const std::string& target) {
    if (link(path_.c_str(), target.c_str()) == 0) return true;
    if (errno == EEXIST) return false;
    // Some disks know no second name for a file.
    const int descriptor = open(target.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666);
    if (descriptor < 0 && errno == EEXIST) return false;
    if (descriptor < 0) Fail(target, errno);
    close(descriptor);
    Become(target);
    return true;
  }

 private:
  bool Make(const std::string& path, mode_t mode) {
    RemoveAbandoned(path);
    descriptor_ = open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, mode);
    if (descriptor_ < 0) return false;
    flock(descriptor_, LOCK_EX);
    struct stat status;
    if (fstat(descriptor_, &status) == 0 && status.st_nlink == 0) {
      // Not locked yet, it looked like an abandoned one.
      close(descriptor_);
      return Make(path, mode);
    }
    path_ = path;
    return true;
  }

  const UninterruptedStep step_;  // ends when the file is gone or complete
  std::string path_;
  int descriptor_ = -1;
};

// Pipes, terminals and the like; the program's own standard output, too, whatever it is.
bool IsWrittenInto(const std::string& path, const std::optional<struct stat>& status) {
  const std::string_view name = path;
  return (status && !S_ISREG(status->st_mode)) || name.starts_with("/dev/") ||
         name.starts_with("/proc/");
}

}  // namespace

UninterruptedStep::UninterruptedStep() {
  sigset_t ends;
  sigemptyset(&ends);
  for (const int signal : {SIGHUP, SIGINT, SIGQUIT, SIGTERM}) sigaddset(&ends, signal);
  pthread_sigmask(SIG_BLOCK, &ends, &before_);
}

UninterruptedStep::~UninterruptedStep() { pthread_sigmask(SIG_SETMASK, &before_, nullptr); }

void CheckWritable(const std::string& path) {
  const std::optional<struct stat> status = StatusOf(path);
  if (status && S_ISDIR(status->st_mode)) Fail(path, EISDIR);
  if (status && access(path.c_str(), W_OK) != 0) Fail(path, errno);
  if (!IsWrittenInto(path, status)) Unfinished(FollowLinks(path), 0600);
}

std::string ReadFile(const std::string& path) {
  const std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(std::fopen(path.c_str(), "rb"),
                                                             std::fclose);
  if (!file) Fail(path, errno);
  std::string bytes;
  std::error_code unknown;  // a pipe has no size
  const std::uintmax_t size = std::filesystem::file_size(path, unknown);
  if (!unknown) bytes.reserve(size);
  char buffer[1 << 16];
  while (const std::size_t count = std::fread(buffer, 1, sizeof buffer, file.get())) {
    bytes.append(buffer, count);
  }
  if (std::ferror(file.get())) Fail(path, errno);
  return bytes;
}

void WriteFile(const std::string& path, const std::string& bytes) {
  const std::optional<struct stat> status = StatusOf(path);
  if (IsWrittenInto(path, status)) {
    const std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(std::fopen(path.c_str(), "wb"),
                                                               std::fclose);
    if (!file || std::fwrite(bytes.data(), 1, bytes.size(), file.get()) != bytes.size() ||
        std::fflush(file.get()) != 0) {
      Fail(path, errno);
    }
    return;
  }
  if (status && access(path.c_str(), W_OK) != 0) Fail(path, errno);
  const std::string target = FollowLinks(path);
  Unfinished file(target, 0666);
  if (status) file.TakeOver(*status);
  file.Fill(path, bytes);
  file.Become(target);
}

bool WriteNewFile(const std::string& path, const std::string& bytes) {
  Unfinished file(path, 0666);
  file.Fill(path, bytes);
  return file.BecomeNew(path);
}
