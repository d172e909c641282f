/*
 * Holds the groups of the library page and the state of a scene on trial. At the start it shows
 * the snapshot at hand, fills it up with local groups and then asks the server, whose answer
 * replaces everything. The first applyLibraryPreview() begins a trial, further ones only change
 * the scene, and finishPreview() ends it once: the lights go back, stay as they are or take over
 * the saved scene.
 */
#include "scene_pod_controller.h"

#include "log.h"
#include "scene_rules.h"

namespace {
// The first entry is the preset group that showSnapshot() puts on top; the others follow in the
// order in which missing groups are added.
const QStringList pageCategories{"default", "extreme", "cultural", "dark", "natural", "plant"};
}

void ScenePodController::onInit() {
  showSnapshot(services_.library.loadSnapshot());
  // Needs the snapshot to be shown before, as loadGroup() looks at both groups() and shown_.
  loadRemainingGroups();
  spawn(revalidateRemoteScenes(), "[ScenePodController]");
}

// Whoever leaves the page has decided nothing.
void ScenePodController::onClose() { finishPreview(PreviewResult::Cancelled); }

// ---- The groups

// The preset scenes come first, whatever the server thinks of them.
void ScenePodController::showSnapshot(const SceneLibrarySnapshot& snapshot) {
  shown_ = snapshot.source;
  const QString first = pageCategories.first();
  QList<SceneGroup> groups;
  for (const SceneGroup& group : snapshot.groups) {
    // From "dark", "default", "plant" this makes "default", "dark", "plant"; the others keep their
    // order.
    if (group.groupId == first)
      groups.prepend(group);
    else
      groups << group;
  }
  if (groups.isEmpty() || groups.first().groupId != first) {
    // localGroup() has to know this group, as its result is used without a check.
    groups.prepend(*services_.library.localGroup(first, 0));
  }
  storeGroups(groups);
}

void ScenePodController::loadRemainingGroups() {
  for (const QString& key : pageCategories) loadGroup(key);
}

// What ships with the program only fills up what ships with the program.
void ScenePodController::loadGroup(const QString& key) {
  QList<SceneGroup> groups = this->groups();
  const bool isThere = std::any_of(groups.begin(), groups.end(),
                                   [&](const SceneGroup& group) { return group.groupId == key; });
  if (isThere || shown_ != SceneLibrarySource::Local) return;
  const auto group = services_.library.localGroup(key, int(pageCategories.indexOf(key)) + 1);
  if (group) storeGroups(groups << *group);
}

QCoro::Task<void> ScenePodController::revalidateRemoteScenes() {
  const auto alive = keepAlive();
  const SceneLibrarySnapshot newest = co_await services_.library.refresh();
  // A local answer brings nothing new from the server, and would throw out the groups that
  // loadGroup() has added.
  if (!isClosed() && newest.source != SceneLibrarySource::Local) showSnapshot(newest);
}

QList<LibraryScene> ScenePodController::allLibraryScenes() const {
  QList<LibraryScene> scenes;
  for (const SceneGroup& group : groups()) scenes << group.scenes;
  return scenes;
}

// ---- A scene for a try

void ScenePodController::applyLibraryPreview(const LibraryScene& scene) {
  // The flag is set and its old value tested in one go, so turning to the next scene doesn't log
  // another start.
  if (!std::exchange(isPreviewing_, true)) {
    appLog(QStringLiteral("[SMOKE_SCENE_PREVIEW] event=start scene=\"%1\"").arg(scene.name));
  }
  services_.previews.applyPreview(sceneFromLibrary(scene));
}

// Takes the scene by value, because the coroutine still needs it after waiting, when the caller's
// may be gone.
QCoro::Task<std::optional<SceneModel>> ScenePodController::saveTemplateToMyScenes(
    LibraryScene scene) {
  const auto alive = keepAlive();
  if (isAdding_) {
    appLog(QStringLiteral("saveTemplateToMyScenes ignored: adding scene in progress"));
    co_return std::nullopt;
  }
  // Nothing waits between the test and this line, so a second call during the save is turned away
  // rather than adding the scene twice.
  isAdding_ = true;
  std::optional<SceneModel> saved;
  try {
    const QByteArray cover = co_await services_.covers.loadTemplateCover(scene);
    const QByteArray thumbnail = co_await prepareSceneThumbnail(cover);
    // The scene is created only once cover and thumbnail are there; if either throws, nothing has
    // been added and the result is empty.
    saved = services_.scenes.createCustomScene(sceneFromLibrary(scene), thumbnail);
  } catch (const std::exception& error) {
    appLog(QStringLiteral("[SMOKE_SCENE_PREVIEW] event=save_failed error=") +
           QString::fromUtf8(error.what()));
  }
  isAdding_ = false;
  co_return saved;
}

void ScenePodController::finishPreview(PreviewResult result,
                                       const std::optional<SceneModel>& saved) {
  // Only the first call after a preview counts. So onClose() can always cancel: after a scene was
  // saved or applied, it changes nothing.
  if (!std::exchange(isPreviewing_, false)) return;
  // Indexed by the value of PreviewResult, so the order must match the enum.
  constexpr const char* names[] = {"cancelled", "applied_once", "saved"};
  const bool isTakenBack = result == PreviewResult::Cancelled;
  appLog(QStringLiteral("[SMOKE_SCENE_PREVIEW] event=done result=%1 post_state=%2")
             .arg(QLatin1String(names[int(result)]), isTakenBack
                                                         ? QStringLiteral("revertToCaptured")
                                                         : QStringLiteral("keepApplied")));
  if (isTakenBack) return services_.previews.restoreDeviceStates();
  if (!saved) return services_.previews.keepDeviceStates();
  services_.previews.endWithSaved(*saved);
  // Not awaited: the preview has ended already, and the lights take on the saved scene in their
  // own time.
  spawn(services_.runtime.makeSceneCurrentOnAllLights(saved->id), "[ScenePodController]");
}

#include "moc_scene_pod_controller.cpp"
