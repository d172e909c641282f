#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "turns.h"

// Values that go on arriving, to any number of listeners, until the source closes. Listeners hear
// them in order and through the event loop, never inside the call that sends: a listener may
// therefore call back into the source's owner.
template <typename T>
class Stream {
 public:
  struct Listener {
    std::function<void(const T&)> value;
    // An error does not end the stream.
    std::function<void(const std::exception_ptr&)> error = {};
    std::function<void()> end = {};
  };

  // Ends with the subscription. A closed stream still tells its end.
  [[nodiscard]] Subscription listen(Listener listener) const {
    auto entry = std::make_shared<Entry>(Entry{std::move(listener)});
    if (state_->last) post({entry}, tell(*state_->last));
    if (state_->closed) {
      post({entry}, tellEnd);
    } else {
      state_->listeners.push_back(entry);
    }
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
  };
  using Entries = std::vector<std::shared_ptr<Entry>>;
  using Call = std::function<void(const Listener&)>;
  struct State {
    Entries listeners;
    bool closed = false;
    bool keepsLast = false;
    std::optional<T> last;
  };

  static Call tell(T value) {
    return [value = std::move(value)](const Listener& to) {
      if (to.value) to.value(value);
    };
  }
  static void tellEnd(const Listener& to) {
    if (to.end) to.end();
  }
  static void post(Entries entries, Call call) {
    if (entries.empty()) return;
    soon([entries = std::move(entries), call = std::move(call)] {
      for (const auto& entry : entries) {
        if (entry->active) call(entry->listener);
      }
    });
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
  bool isClosed() const { return state().closed; }

  // Nothing is heard after the end.
  void send(T value) {
    if (isClosed()) return;
    if (state().keepsLast) state().last = value;
    Stream<T>::post(state().listeners, Stream<T>::tell(std::move(value)));
  }
  void fail(std::exception_ptr error) {
    if (isClosed()) return;
    Stream<T>::post(state().listeners, [error](const typename Stream<T>::Listener& to) {
      if (to.error) to.error(error);
    });
  }
  void close() {
    if (std::exchange(state().closed, true)) return;
    Stream<T>::post(std::exchange(state().listeners, {}), Stream<T>::tellEnd);
  }

 private:
  typename Stream<T>::State& state() const { return *stream_.state_; }

  Stream<T> stream_;
};
