/*
 * Builds and searches the plain values of the scene runtime. Each lookup walks a list from the
 * front and returns a pointer into it, or null when nothing matches, so the pointer is good only
 * while that list is neither changed nor destroyed. with() leaves its session alone and returns a
 * copy that differs in one field.
 */
#include "scene_runtime_state.h"

#include <stdexcept>

namespace {

template <typename List, typename Matches>
auto pointerTo(const List& list, Matches matches) {
  const auto found = std::find_if(list.begin(), list.end(), matches);
  return found == list.end() ? nullptr : &*found;
}

}  // namespace

LightingScopeIndex::LightingScopeIndex(const QList<LightingScope>& scopes) {
  for (const LightingScope& scope : scopes) {
    // Replacing in place keeps the position of the first: keys a, b, a give two scopes, a before
    // b, with a holding the members of the third.
    const auto known = std::find_if(scopes_.begin(), scopes_.end(),
                                    [&](const auto& other) { return other.key == scope.key; });
    if (known == scopes_.end()) {
      scopes_ << scope;
    } else {
      *known = scope;
    }
  }
}

const LightingScope* LightingScopeIndex::find(const LightingScopeKey& key) const {
  return pointerTo(scopes_, [&](const LightingScope& scope) { return scope.key == key; });
}

QSet<LightingScopeKey> LightingScopeIndex::scopesOf(const QSet<LightIdentity>& lights) const {
  QSet<LightingScopeKey> keys;
  for (const LightingScope& scope : scopes_) {
    // One shared light is enough. A scope without members is not reported, and without lights the
    // result is empty.
    if (scope.members.intersects(lights)) keys << scope.key;
  }
  return keys;
}

ActiveSceneSession::ActiveSceneSession(LightingScopeKey scope, SceneKey scene,
                                       ScenePlaybackStatus status,
                                       QSet<VersionedLightIdentity> members, qint64 revision)
    : scope_(std::move(scope)),
      scene_(std::move(scene)),
      status_(status),
      members_(std::move(members)),
      revision_(requireNonNegative(revision, "revision")) {
  if (status == ScenePlaybackStatus::Idle) {
    throw std::invalid_argument("ActiveSceneSession cannot have idle status");
  }
}

// Goes through the constructor, so asking for Idle throws here as well.
ActiveSceneSession ActiveSceneSession::with(ScenePlaybackStatus status) const {
  return {scope_, scene_, status, members_, revision_};
}

ActiveSceneSession ActiveSceneSession::with(QSet<VersionedLightIdentity> members) const {
  return {scope_, scene_, status_, std::move(members), revision_};
}

const ActiveSceneSession* SceneRuntimeState::sessionOn(const LightingScopeKey& scope) const {
  return pointerTo(sessions, [&](const auto& session) { return session.scope() == scope; });
}

const PendingSceneIntent* SceneRuntimeState::intentFor(const LightingScopeKey& scope) const {
  return pointerTo(pendingIntents, [&](const auto& intent) { return intent.scope == scope; });
}
