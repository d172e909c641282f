#pragma once

#include <QList>
#include <QSet>

#include "light_identity.h"
#include "scene_enums.h"

// Which scene is on which lights, as plain values.

// All lights of the home.
inline LightingScopeKey homeAllScope() { return LightingScopeKey(QStringLiteral("home_all")); }

inline SceneKey sceneKeyOf(int sceneId) { return SceneKey(QString::number(sceneId)); }

// Lights that show one scene together: all, or those of a room or a zone.
struct LightingScope {
  LightingScopeKey key;
  LightingScopeKind kind = LightingScopeKind::AllDevices;
  QSet<LightIdentity> members;

  bool operator==(const LightingScope&) const = default;
};

class LightingScopeIndex {
 public:
  LightingScopeIndex() = default;
  // Of scopes with the same key the last one counts.
  explicit LightingScopeIndex(const QList<LightingScope>& scopes);

  const QList<LightingScope>& scopes() const { return scopes_; }
  const LightingScope* find(const LightingScopeKey& key) const;
  // All that hold one of the lights.
  QSet<LightingScopeKey> scopesOf(const QSet<LightIdentity>& lights) const;

 private:
  QList<LightingScope> scopes_;
};

// A scene that lights show together.
class ActiveSceneSession {
 public:
  // Throws std::invalid_argument for a negative revision and for an idle session.
  ActiveSceneSession(LightingScopeKey scope, SceneKey scene, ScenePlaybackStatus status,
                     QSet<VersionedLightIdentity> members, qint64 revision);

  const LightingScopeKey& scope() const { return scope_; }
  const SceneKey& scene() const { return scene_; }
  ScenePlaybackStatus status() const { return status_; }
  const QSet<VersionedLightIdentity>& members() const { return members_; }
  qint64 revision() const { return revision_; }

  ActiveSceneSession with(ScenePlaybackStatus status) const;
  ActiveSceneSession with(QSet<VersionedLightIdentity> members) const;

  bool operator==(const ActiveSceneSession&) const = default;

 private:
  LightingScopeKey scope_;
  SceneKey scene_;
  ScenePlaybackStatus status_;
  QSet<VersionedLightIdentity> members_;
  qint64 revision_;
};

// A scene on its way to the lights.
struct PendingSceneIntent {
  LightingScopeKey scope;
  SceneKey scene;
  qint64 intentId = 0;

  bool operator==(const PendingSceneIntent&) const = default;
};

// A scope has at most one of each.
struct SceneRuntimeState {
  QList<ActiveSceneSession> sessions;
  QList<PendingSceneIntent> pendingIntents;

  const ActiveSceneSession* sessionOn(const LightingScopeKey& scope) const;
  const PendingSceneIntent* intentFor(const LightingScopeKey& scope) const;

  bool operator==(const SceneRuntimeState&) const = default;
};

// What a change made of the state, and the sessions that it ended.
struct SceneRuntimeUpdate {
  SceneRuntimeState state;
  QList<ActiveSceneSession> ended;
};
