// Services: singletons that are made on first use and destroyed together, newest first, when the
// host's call that used them ends.
//
//   CServiceT<CReporter>::Get(true)->Report(exception);
#pragma once

#include <memory>
#include <utility>

namespace Vantor {

// The holder of one service. It is on the list of live services while its instance exists.
class CService {
 public:
  CService(const CService&) = delete;
  CService& operator=(const CService&) = delete;

  // Destroys every live instance, those included that are made meanwhile.
  static void DestroyAll();

 protected:
  CService() = default;
  virtual ~CService();

  virtual void DestroyInstance() = 0;
  void Enlist();  // at the front of the list
  void Delist();  // nothing when it is not there

 private:
  CService* next_ = nullptr;
};

// What makes the instance. A service that is not simply `new T` (or that may refuse, with null)
// specialises it next to its class.
template <typename T>
struct ServiceMaker {
  static std::unique_ptr<T> Make() { return std::make_unique<T>(); }
};

template <typename T>
class CServiceT final : public CService {
 public:
  // The instance; null when there is none and `create` is false, or when it cannot be made.
  static T* Get(bool create) {
    CServiceT& holder = GetHolder();
    if (!holder.instance_ && create) {
      holder.instance_ = ServiceMaker<T>::Make();
      if (holder.instance_) holder.Enlist();
    }
    return holder.instance_.get();
  }

  // Replaces a live instance with a fresh one; does nothing without one.
  static void Recreate() {
    CServiceT& holder = GetHolder();
    if (!holder.instance_) return;
    holder.DestroyInstance();
    Get(true);
  }

 private:
  static CServiceT& GetHolder() {
    static CServiceT holder;
    return holder;
  }

  ~CServiceT() override { DestroyInstance(); }

  // The pointer is cleared first: the instance's destructor may ask for its own service.
  void DestroyInstance() override {
    Delist();
    std::unique_ptr<T> instance = std::move(instance_);
  }

  std::unique_ptr<T> instance_;
};

}  // namespace Vantor
