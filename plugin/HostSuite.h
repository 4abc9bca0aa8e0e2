// Suites and handles of the host, held for the length of a scope.
#pragma once

#include <cstdint>
#include <span>
#include <utility>

#include "plugin/HostInterface.h"

namespace Vantor {

// Null when the host doesn't have the suite.
template <typename Suite>
class HostSuite {
 public:
  HostSuite() = default;
  explicit HostSuite(const Canvara::BasicSuite* basic) : basic_(basic) {
    const void* suite = nullptr;
    if (basic && basic->acquire(Suite::kName, Suite::kVersion, &suite) == 0) {
      suite_ = static_cast<const Suite*>(suite);
    }
  }
  HostSuite(HostSuite&& other) noexcept
      : basic_(other.basic_), suite_(std::exchange(other.suite_, nullptr)) {}
  HostSuite& operator=(HostSuite&& other) noexcept {
    std::swap(basic_, other.basic_);
    std::swap(suite_, other.suite_);
    return *this;
  }
  ~HostSuite() {
    if (suite_) basic_->release(Suite::kName, Suite::kVersion);
  }

  explicit operator bool() const { return suite_; }
  const Suite* operator->() const { return suite_; }
  const Suite* Get() const { return suite_; }

 private:
  const Canvara::BasicSuite* basic_ = nullptr;
  const Suite* suite_ = nullptr;
};

// The handle's bytes, in place until the end of the scope. Without data when it can't be locked.
class HandleLock {
 public:
  HandleLock(const Canvara::HandleProcs& procs, Canvara::Handle handle, bool moveHigh)
      : procs_(procs), handle_(handle), data_(procs.lock(handle, moveHigh)) {}
  HandleLock(const HandleLock&) = delete;
  HandleLock& operator=(const HandleLock&) = delete;
  ~HandleLock() {
    if (data_) procs_.unlock(handle_);
  }

  char* GetData() const { return data_; }
  std::span<char> GetBytes() const {
    if (!data_) return {};
    return {data_, static_cast<std::size_t>(procs_.getSize(handle_))};
  }

 private:
  const Canvara::HandleProcs& procs_;
  Canvara::Handle handle_;
  char* data_;
};

// Disposes of a handle that nobody has taken over.
class OwnedHandle {
 public:
  OwnedHandle(const Canvara::HandleProcs& procs, Canvara::Handle handle)
      : procs_(&procs), handle_(handle) {}
  OwnedHandle(OwnedHandle&& other) noexcept
      : procs_(other.procs_), handle_(std::exchange(other.handle_, nullptr)) {}
  OwnedHandle& operator=(OwnedHandle&&) = delete;
  ~OwnedHandle() {
    if (handle_) procs_->dispose(handle_);
  }

  explicit operator bool() const { return handle_; }
  Canvara::Handle Get() const { return handle_; }
  Canvara::Handle Release() { return std::exchange(handle_, nullptr); }

 private:
  const Canvara::HandleProcs* procs_;
  Canvara::Handle handle_;
};

}  // namespace Vantor
