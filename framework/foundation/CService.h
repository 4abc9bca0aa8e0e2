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

template <typename T>
class CServiceT final : public CService {
 public:
  // A program whose service is a subclass says so when it starts:
  //
  //   CServiceT<CDrawTools>::Use<DarkDrawTools>();
  //
  // All instances from the next one on are of that class.
  template <typename Class>
  static void Use() {
    GetHolder().make_ = Make<Class>;
  }

  // The instance; null when there is none and `create` is false.
  static T* Get(bool create) {
    CServiceT& holder = GetHolder();
    if (!holder.instance_ && create) {
      holder.instance_ = holder.make_();
      holder.Enlist();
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

  template <typename Class>
  static std::unique_ptr<T> Make() {
    return std::make_unique<Class>();
  }

  ~CServiceT() override { DestroyInstance(); }

  // The pointer is cleared first: the instance's destructor may ask for its own service.
  void DestroyInstance() override {
    Delist();
    std::unique_ptr<T> instance = std::move(instance_);
  }

  std::unique_ptr<T> instance_;
  std::unique_ptr<T> (*make_)() = Make<T>;
};

}  // namespace Vantor
