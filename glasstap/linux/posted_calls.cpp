#include "posted_calls.h"

namespace desktop_capture {

void PostedCalls::Post() {
  registrar_->call_later(
      registrar_, 0, [](void* self) { static_cast<PostedCalls*>(self)->listener_->OnPosted(); },
      this);
}

void PostedCalls::StartTimer(std::chrono::milliseconds delay) {
  current_ = &timers_.emplace_back(Timer{this});
  registrar_->call_later(
      registrar_, int32_t(delay.count()),
      [](void* context) {
        auto* const timer = static_cast<Timer*>(context);
        timer->owner->Expire(timer);
      },
      current_);
}

void PostedCalls::Expire(Timer* timer) {
  const bool is_current = timer == current_;
  timers_.remove_if([timer](const Timer& other) { return &other == timer; });
  if (!is_current) return;
  current_ = nullptr;
  listener_->OnTimer();
}

}  // namespace desktop_capture
