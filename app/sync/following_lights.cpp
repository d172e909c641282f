#include "following_lights.h"

#include <algorithm>

using namespace std::chrono_literals;

// What lights have told meanwhile is still on its way then, and a frame would end the sunrise of
// one that wakes somebody.
bool FollowingLights::hasJustSlept() {
  // A picture may stand still, and then nobody asks for long.
  if (!beat_.isActive()) beat_.startRepeating(1s, [this] { hasJustSlept(); });
  const QDateTime now = clock_.now();
  if (std::exchange(lastBeat_, now).secsTo(now) > 5) afterSleep_.start(3s, [] {});
  return afterSleep_.isActive();
}

DeviceList FollowingLights::among(DeviceList lights) {
  const bool isWaking = hasJustSlept();
  lights.removeIf([&](const auto& light) {
    const QString& id = light->deviceId();
    if (!followers_.contains(id)) {
      if (!borrowed_.borrow(*light)) return true;
      followers_[id].brightness = borrowed_.before(id).brightness;
      // Its first frame ends a sunrise, and the light would dance as dark as that has left it.
      if (light->isFading()) light->setBrightness(followers_[id].brightness);
    }
    if (!light->hasToldLook()) return true;  // It may return in a sunrise, which a frame would end.
    Follower& follower = followers_[id];
    const int session = light->sessionEpoch();
    if (std::exchange(follower.session, session) != session) {
      spawn(light->queryAllTimerWakeSleepSlots(), "[FollowingLights]");
    }
    // A frame on its way would end the sunrise that has just begun.
    if (isWaking || light->isTimerDue()) return true;
    follower.wasOn |= light->power();
    const bool isPutOut = follower.wasOn && !light->power();
    return isPutOut || !borrowed_.has(*light);
  });
  return lights;
}

// Music is as bright as its own page says, whatever the lights showed before. Who dims them
// meanwhile on another page wants that of the music, and finds it on its own page as well.
double FollowingLights::brightnessFrom(double brightness, const DeviceList& lights) {
  bool isDimmed = false;
  double most = 0;
  for (const auto& light : lights) {
    Follower& follower = followers_[light->deviceId()];
    const double wanted = borrowed_.before(light->deviceId()).brightness;
    if (std::exchange(follower.brightness, wanted) != wanted) {
      follower.share = wanted / brightness;
      isDimmed = true;
    }
    most = std::max(most, follower.share);
  }
  if (!isDimmed || most == 0) return brightness;
  for (Follower& follower : followers_) follower.share /= most;
  return brightness * most;
}

double FollowingLights::shareOf(const BleDevice& light) const {
  return std::min(1.0, followers_[light.deviceId()].share);
}

bool FollowingLights::areAllTaken(const DeviceList& lights) {
  const QStringList left = borrowed_.ids();
  const bool isOneJustTaken = left.size() < std::exchange(left_, left.size());
  if (left.isEmpty()) return !followers_.isEmpty();
  // Only then: a light may as well lose its radio for a moment.
  return isOneJustTaken && std::ranges::none_of(lights, [&](const auto& light) {
           return left.contains(light->deviceId());
         });
}

void FollowingLights::giveBack(const QFuture<void>& afterLastFrames) {
  borrowed_.giveBack(borrowed_.ids(), afterLastFrames);
  followers_.clear();
  left_ = 0;
  beat_.stop();
  lastBeat_ = {};
}
