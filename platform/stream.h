#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "turns.h"

// Values that go on arriving, to any number of listeners, until the source closes. Listeners hear
// them in order and through the event loop, never inside the call that sends: whoever listens
// before the current event ends misses nothing, and may call back into the source's owner.
template <typename T>
class Stream {
 public:
  struct Listener {
    std::function<void(const T&)> value = {};
    // An error does not end the stream.
    std::function<void(const std::exception_ptr&)> error = {};
    std::function<void()> end = {};
  };

  // Ends with the subscription. A stream that has ended says so.
  [[nodiscard]] Subscription listen(Listener listener) const {
    auto entry = std::make_shared<Entry>(Entry{std::move(listener)});
    state_->listeners.push_back(entry);
    if (state_->last || state_->ended) soon([entry, state = state_] { catchUp(*entry, *state); });
    return Subscription([entry, state = std::weak_ptr(state_)] {
      entry->active = false;
      if (const auto alive = state.lock()) std::erase(alive->listeners, entry);
    });
  }
  [[nodiscard]] Subscription listen(std::function<void(const T&)> value) const {
    return listen(Listener{std::move(value)});
  }

 private:
  template <typename>
  friend class StreamSource;

  struct Entry {
    Listener listener;
    bool active = true;
    bool hasHeard = false;
  };
  // As the listeners know it: it changes with what they are told.
  struct State {
    std::vector<std::shared_ptr<Entry>> listeners;
    bool ended = false;
    bool keepsLast = false;
    std::optional<T> last;
  };

  static void tell(Entry& entry, const T& value) {
    entry.hasHeard = true;
    if (entry.active && entry.listener.value) entry.listener.value(value);
  }
  static void tellEnd(Entry& entry) {
    if (std::exchange(entry.active, false) && entry.listener.end) entry.listener.end();
  }
  static void catchUp(Entry& entry, const State& state) {
    if (state.last && !entry.hasHeard) tell(entry, *state.last);
    if (state.ended) tellEnd(entry);
  }

  std::shared_ptr<State> state_ = std::make_shared<State>();
};

// The sending end. Closes its stream when it goes.
template <typename T>
class StreamSource {
 public:
  // With KeepLast, whoever listens late first hears the newest value.
  enum class Replay { Nothing, KeepLast };

  explicit StreamSource(Replay replay = Replay::Nothing) {
    stream_.state_->keepsLast = replay == Replay::KeepLast;
  }
  StreamSource(const StreamSource&) = delete;
  StreamSource& operator=(const StreamSource&) = delete;
  ~StreamSource() { close(); }

  const Stream<T>& stream() const { return stream_; }
  bool isClosed() const { return closed_; }

  // Nothing can be sent after the end.
  void send(T value) {
    post([value = std::move(value)](State& state) {
      if (state.keepsLast) state.last = value;
      forEach(state, [&value](Entry& entry) { Stream<T>::tell(entry, value); });
    });
  }
  void fail(std::exception_ptr error) {
    post([error = std::move(error)](State& state) {
      forEach(state, [&error](Entry& entry) {
        if (entry.active && entry.listener.error) entry.listener.error(error);
      });
    });
  }
  void close() {
    post([](State& state) {
      state.ended = true;
      forEach(state, Stream<T>::tellEnd);
      state.listeners.clear();
    });
    closed_ = true;
  }

 private:
  using State = typename Stream<T>::State;
  using Entry = typename Stream<T>::Entry;

  void post(std::function<void(State&)> event) {
    if (closed_) return;
    soon([state = stream_.state_, event = std::move(event)] { event(*state); });
  }
  static void forEach(State& state, const std::function<void(Entry&)>& call) {
    const auto listeners = state.listeners;  // Somebody may leave or join meanwhile.
    for (const auto& entry : listeners) call(*entry);
  }

  Stream<T> stream_;
  bool closed_ = false;
};
