// All that a filter changes in the host's document at once. Unless it is committed, everything is
// taken back when it ends.
#pragma once

#include <functional>
#include <utility>
#include <vector>

namespace Calvora {

class HostDocumentChange {
 public:
  HostDocumentChange() = default;
  HostDocumentChange(const HostDocumentChange&) = delete;
  HostDocumentChange& operator=(const HostDocumentChange&) = delete;
  ~HostDocumentChange() {
    for (; !steps_.empty(); steps_.pop_back()) steps_.back()();
  }

  // Tells how to take back what is about to be done. `revert` must not throw, and do nothing where
  // nothing has been done yet.
  void OnFailure(std::function<void()> revert) { steps_.push_back(std::move(revert)); }

  void Commit() { steps_.clear(); }

 private:
  std::vector<std::function<void()>> steps_;
};

}  // namespace Calvora
