// Weak links between objects that may die in any order: a torn-off plane refers to the plane it
// came from through a Reference, and every plane owns a Referenced that knows who refers to it.
#pragma once

#include <vector>

namespace Calvora {

template <typename T>
class Reference;

// The links that point at one object, in the order they were made.
template <typename T>
class Referenced {
 public:
  explicit Referenced(T* target) : target_(target) {}
  Referenced(const Referenced&) = delete;
  Referenced& operator=(const Referenced&) = delete;
  ~Referenced() { ClearReferences(); }

  // The objects that hold the links.
  std::vector<T*> GetHolders() const {
    std::vector<T*> holders;
    holders.reserve(references_.size());
    for (const Reference<T>* reference : references_) holders.push_back(reference->holder_);
    return holders;
  }

  // From now on every link made so far leads nowhere.
  void ClearReferences() {
    for (Reference<T>* reference : references_) reference->referenced_ = nullptr;
    references_.clear();
  }

 private:
  friend class Reference<T>;

  T* target_;
  std::vector<Reference<T>*> references_;
};

template <typename T>
class Reference {
 public:
  Reference(T* holder, Referenced<T>* referenced) : holder_(holder), referenced_(referenced) {
    if (referenced_) referenced_->references_.push_back(this);
  }
  Reference(const Reference&) = delete;
  Reference& operator=(const Reference&) = delete;
  ~Reference() {
    if (referenced_) std::erase(referenced_->references_, this);
  }

  // The object referred to, or null once it has died.
  T* Get() const { return referenced_ ? referenced_->target_ : nullptr; }

 private:
  friend class Referenced<T>;

  T* holder_;
  Referenced<T>* referenced_;
};

}  // namespace Calvora
