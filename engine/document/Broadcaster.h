// Typed notifications. The owner of a Broadcaster<M> tells its listeners about a change at once, in
// the order in which they registered. M is what a handler gets: a const reference to a message that
// lives for the call, or an enumeration.
//
// Either side may die first. Handlers may add and remove listeners, and destroy themselves or the
// broadcaster; a listener added during a broadcast hears of the next one.
#pragma once

#include <algorithm>
#include <cstddef>
#include <memory>
#include <vector>

namespace Calvora {

template <typename M>
class Broadcaster;

template <typename M>
class Listener {
 public:
  Listener() = default;
  Listener(const Listener&) = delete;
  Listener& operator=(const Listener&) = delete;
  virtual ~Listener() {
    while (!broadcasters_.empty()) broadcasters_.front()->RemoveListener(this);
  }

  virtual void HandleMessage(M message) = 0;

 private:
  friend class Broadcaster<M>;

  std::vector<Broadcaster<M>*> broadcasters_;  // one entry for each registration
};

template <typename M>
class Broadcaster {
 public:
  Broadcaster() = default;
  Broadcaster(const Broadcaster&) = delete;
  Broadcaster& operator=(const Broadcaster&) = delete;
  ~Broadcaster() {
    for (Listener<M>* listener : state_->listeners) {
      if (listener) std::erase(listener->broadcasters_, this);
    }
    state_->listeners.clear();  // ends the broadcasts that are under way
  }

  // Who registers twice is called twice.
  void AddListener(Listener<M>* listener) {
    state_->listeners.push_back(listener);
    try {
      listener->broadcasters_.push_back(this);
    } catch (...) {
      state_->listeners.pop_back();
      throw;
    }
  }

  // Removes all registrations of the listener.
  void RemoveListener(Listener<M>* listener) {
    std::vector<Listener<M>*>& listeners = state_->listeners;
    if (state_->broadcasts > 0) {
      std::replace(listeners.begin(), listeners.end(), listener,
                   static_cast<Listener<M>*>(nullptr));
    } else {
      std::erase(listeners, listener);
    }
    std::erase(listener->broadcasters_, this);
  }

  // What a handler throws ends the broadcast and reaches the sender.
  void Broadcast(M message) const {
    const std::shared_ptr<State> state = state_;  // outlives a broadcaster destroyed meanwhile
    const Walk walk(*state);
    const std::size_t count = state->listeners.size();
    for (std::size_t i = 0; i < count && i < state->listeners.size(); ++i) {
      if (Listener<M>* listener = state->listeners[i]) listener->HandleMessage(message);
    }
  }

 private:
  struct State {
    std::vector<Listener<M>*> listeners;  // null: removed during a broadcast
    int broadcasts = 0;                   // under way, one within the other
  };

  struct Walk {
    explicit Walk(State& state) : state(state) { ++state.broadcasts; }
    Walk(const Walk&) = delete;
    Walk& operator=(const Walk&) = delete;
    ~Walk() {
      if (--state.broadcasts == 0) std::erase(state.listeners, nullptr);
    }
    State& state;
  };

  std::shared_ptr<State> state_ = std::make_shared<State>();
};

}  // namespace Calvora
