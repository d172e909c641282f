#pragma once

#include <QObject>
#include <QPointer>
#include <functional>
#include <memory>
#include <vector>

class QQuickWindow;

// Runs `action` after the current event, first come, first served. Dropped when `owner` is gone.
void soon(QObject* owner, std::function<void()> action);
// For what has no owner.
void soon(std::function<void()> action);

// Runs `action` once the window has shown its next frame. Dropped when `owner` is gone.
void afterFrame(QQuickWindow* window, QObject* owner, std::function<void()> action);

// Deletes all that waits for it since deleteLater(), and whatever is let go of by that.
void finishDeletions();

// Many requests, one run: ten changed lights recompute the header once.
class Coalesced {
 public:
  explicit Coalesced(std::function<void()> action) : action_(std::move(action)) {}
  Coalesced(const Coalesced&) = delete;
  Coalesced& operator=(const Coalesced&) = delete;

  void request();
  void cancel() { pending_.reset(); }

 private:
  std::function<void()> action_;
  std::shared_ptr<bool> pending_;  // The posted call holds it weakly, so it ends with its owner.
};

// Ends a subscription when it goes. Ending it twice is harmless.
class Subscription {
 public:
  Subscription() = default;
  explicit Subscription(std::function<void()> end) : end_(std::move(end)) {}
  Subscription(Subscription&& other) noexcept : end_(std::exchange(other.end_, nullptr)) {}
  Subscription& operator=(Subscription&& other) noexcept {
    if (this != &other) {
      end();
      end_ = std::exchange(other.end_, nullptr);
    }
    return *this;
  }
  ~Subscription() { end(); }

  bool isActive() const { return end_ != nullptr; }
  void end() {
    if (auto end = std::exchange(end_, nullptr)) end();
  }

 private:
  std::function<void()> end_;
};

// Tells values to whoever listens, in the order of their subscription. A listener may end any
// subscription, and add others, which hear the next value.
template <typename T>
class Broadcast {
 public:
  using Listener = std::function<void(const T&)>;

  [[nodiscard]] Subscription subscribe(Listener listener) {
    auto entry = std::make_shared<Listener>(std::move(listener));
    listeners_->push_back(entry);
    return Subscription([entry, list = std::weak_ptr(listeners_)] {
      *entry = nullptr;
      if (const auto alive = list.lock()) std::erase(*alive, entry);
    });
  }

  void send(const T& value) {
    const Listeners now = *listeners_;
    for (const auto& entry : now) {
      const Listener call = *entry;  // A copy: the listener may end its own subscription.
      if (call) call(value);
    }
  }

 private:
  using Listeners = std::vector<std::shared_ptr<Listener>>;

  std::shared_ptr<Listeners> listeners_ = std::make_shared<Listeners>();
};
