/*
 * Computes new runtime states from old ones without touching lights or signals; the coordinator
 * publishes the results and stops what has ended. Most changes go through endSessions(), which
 * splits the sessions into those that stay and those reported as ended. Lights are compared
 * without their version, scopes through the index, so a session can end because of a light that
 * its scope holds but that never joined it.
 */
#include "scene_runtime_changes.h"

namespace {

// Drops the versions: a light that has come back under a newer one still counts as the same.
QSet<LightIdentity> lightsOf(const ActiveSceneSession& session) {
  QSet<LightIdentity> lights;
  for (const VersionedLightIdentity& member : session.members()) lights << member.light();
  return lights;
}

// ends decides on one session at a time. Those it picks move from the state to the ended list, and
// pending intents stay untouched.
template <typename Ends>
SceneRuntimeUpdate endSessions(const SceneRuntimeState& state, Ends ends) {
  SceneRuntimeUpdate update{.state = state, .ended = {}};
  update.state.sessions.removeIf([&](const ActiveSceneSession& session) {
    if (!ends(session)) return false;
    update.ended << session;
    return true;
  });
  return update;
}

// What is in just one of them: A, B against B, C gives A, C.
QSet<LightIdentity> difference(const QSet<LightIdentity>& one, const QSet<LightIdentity>& other) {
  return (one - other) + (other - one);
}

// A scope that the index doesn't have counts as empty, so for a new or vanished scope all its
// members count as moved.
QSet<LightIdentity> membersOf(const LightingScopeIndex& index, const LightingScopeKey& scope) {
  const LightingScope* found = index.find(scope);
  return found ? found->members : QSet<LightIdentity>();
}

}  // namespace

SceneRuntimeUpdate activateSceneSession(const SceneRuntimeState& state,
                                        const LightingScopeIndex& index,
                                        const ActiveSceneSession& session) {
  // Both sets are needed: the lights of the session may not all be in its scope by now, and the
  // scope may hold lights that refused. If a session on a room with A and B was taken by A only,
  // one on another scope with B ends as well. The session's own scope is added by hand in case it
  // has no lights in the index.
  const QSet<LightIdentity> lights = lightsOf(session);
  const QSet<LightingScopeKey> scopes = index.scopesOf(membersOf(index, session.scope()) + lights)
                                        << session.scope();
  SceneRuntimeUpdate update = endSessions(state, [&](const ActiveSceneSession& other) {
    return scopes.contains(other.scope()) || lightsOf(other).intersects(lights);
  });
  // Added last, or the test above would end the new session, too.
  update.state.sessions << session;
  return update;
}

SceneRuntimeUpdate releaseLights(const SceneRuntimeState& state, const LightingScopeIndex& index,
                                 const QSet<LightIdentity>& lights) {
  const QSet<LightingScopeKey> scopes = index.scopesOf(lights);
  // The second test catches sessions whose members are no longer in their scope according to the
  // index.
  return endSessions(state, [&](const ActiveSceneSession& session) {
    return scopes.contains(session.scope()) || lightsOf(session).intersects(lights);
  });
}

SceneRuntimeUpdate detachLights(const SceneRuntimeState& state, const QSet<LightIdentity>& lights) {
  SceneRuntimeState reduced = state;
  for (ActiveSceneSession& session : reduced.sessions) {
    QSet<VersionedLightIdentity> members = session.members();
    const auto gone = members.removeIf(
        [&](const VersionedLightIdentity& member) { return lights.contains(member.light()); });
    // Sessions that lost nobody stay as they are.
    if (gone > 0) session = session.with(members);
  }
  // Taken from the reduced state, so the sessions reported as ended have no members left.
  return endSessions(reduced, [](const auto& session) { return session.members().isEmpty(); });
}

SceneRuntimeUpdate reduceScopeChange(const SceneRuntimeState& state, const LightingScopeIndex& old,
                                     const LightingScopeIndex& current) {
  QSet<LightIdentity> moved;
  QSet<LightingScopeKey> ending;
  for (const LightingScope& scope : old.scopes()) {
    // The first loop sees scopes that shrank, grew or vanished, the second adds those that are
    // new.
    moved += difference(scope.members, membersOf(current, scope.key));
    if (!current.find(scope.key)) ending << scope.key;
  }
  for (const LightingScope& scope : current.scopes()) {
    moved += difference(scope.members, membersOf(old, scope.key));
  }
  // When A goes from one room to another, sessions on both rooms end, and so do those on any
  // larger scope that holds A, before or after.
  ending += old.scopesOf(moved) + current.scopesOf(moved);
  SceneRuntimeUpdate update = endSessions(
      state, [&](const ActiveSceneSession& session) { return ending.contains(session.scope()); });
  // An intent for a scope that only changed stays, because its lights are looked up when its turn
  // comes.
  update.state.pendingIntents.removeIf(
      [&](const PendingSceneIntent& intent) { return !current.find(intent.scope); });
  return update;
}

SceneRuntimeUpdate removeSceneFromRuntimeState(const SceneRuntimeState& state,
                                               const SceneKey& scene) {
  SceneRuntimeUpdate update = endSessions(
      state, [&](const ActiveSceneSession& session) { return session.scene() == scene; });
  update.state.pendingIntents.removeIf(
      [&](const PendingSceneIntent& intent) { return intent.scene == scene; });
  return update;
}

SceneRuntimeUpdate applyDynamicPlaybackChange(const SceneRuntimeState& state,
                                              const LightingScopeKey& scope, const SceneKey& scene,
                                              bool start) {
  SceneRuntimeUpdate update{.state = state, .ended = {}};
  for (ActiveSceneSession& session : update.state.sessions) {
    // Without a match the state goes back as it came, which publish() then doesn't report.
    if (session.scope() != scope || session.scene() != scene) continue;
    session =
        session.with(start ? ScenePlaybackStatus::DynamicPlaying : ScenePlaybackStatus::Active);
  }
  return update;
}

SceneRuntimeState clearPendingIntent(SceneRuntimeState state, const PendingSceneIntent& intent) {
  // Compared as a whole, with its number, so that a later intent for the same scope isn't taken
  // for this one.
  state.pendingIntents.removeOne(intent);
  return state;
}
