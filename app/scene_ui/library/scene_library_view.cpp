/*
 * Turns the groups of the pod controller into tiles and sections for the page, and runs the
 * preview over them. A place is an index into both scenes_ and tiles(), so the two are always
 * filled together. preview() opens or turns the preview and shuffle() changes the colours of its
 * scene, while save(), applyOnce() and cancel() end it through finishPreview() of the controller.
 * During a save these calls do nothing, which keeps current() steady until the answer is there.
 */
#include "scene_library_view.h"

#include <algorithm>

#include "color_maths.h"
#include "device_capabilities.h"
#include "log.h"
#include "tasks.h"
#include "translate.h"

using namespace std::chrono_literals;

namespace {

QString titleOf(const SceneGroup& group) {
  static const QHash<QString, QString> titles{
      {QStringLiteral("default"), QStringLiteral("defaultScenes")},
      {QStringLiteral("extreme"), QStringLiteral("scenePodGroupExtreme")},
      {QStringLiteral("cultural"), QStringLiteral("scenePodGroupCultural")},
      {QStringLiteral("dark"), QStringLiteral("scenePodGroupDark")},
      {QStringLiteral("natural"), QStringLiteral("scenePodGroupNatural")},
      {QStringLiteral("plant"), QStringLiteral("scenePodGroupPlant")}};
  // A group with an id that isn't listed here shows the name it carries itself.
  const QString key = titles.value(group.groupId);
  return key.isEmpty() ? group.groupName : translate(key);
}

LibraryTile tileOf(const LibraryScene& scene) {
  LibraryTile tile{.name = translate(scene.name),
                   .address = scene.remoteImageUrl(),
                   .author = scene.author,
                   .source = scene.sourceUrl,
                   .license = scene.license};
  if (!scene.localImageName.isEmpty()) {
    tile.picture =
        QUrl(QStringLiteral("qrc:/qt/qml/Vantrel/scene_ui/kit/images/") + scene.localImageName);
  }
  for (const PickedColor& color : scene.colors) tile.colors << xyToColor(color.xy());
  // The same colours twice: `colors` keeps the order of the scene, which shuffle() changes, and
  // `face` has the display order.
  for (const PickedColor& color : displayOrderedColors(scene.colors)) {
    tile.face << xyToColor(color.xy());
  }
  return tile;
}

}  // namespace

SceneLibraryView::SceneLibraryView(std::shared_ptr<ScenePodController> pod, Services services)
    : pod_(std::move(pod)), services_(services), pause_(services.clock) {}

void SceneLibraryView::onInit() {
  connect(pod_.get(), &ScenePodController::groupsChanged, this, &SceneLibraryView::showGroups);
  // The signal only tells of later changes, so the groups that are there already are fetched once
  // by hand.
  showGroups();
}

void SceneLibraryView::onClose() { cancel(); }

void SceneLibraryView::showGroups() {
  // scenes_ is about to be refilled, and current() would then point at another scene or past the
  // end.
  if (current() >= 0) return;  // An open preview keeps its scenes.
  scenes_.clear();
  QList<LibrarySection> sections;
  QList<LibraryTile> tiles;
  for (const SceneGroup& group : pod_->groups()) {
    if (group.scenes.isEmpty()) continue;
    LibrarySection section{.title = titleOf(group)};
    for (const LibraryScene& scene : group.scenes) {
      LibraryTile tile = tileOf(scene);
      // The place counts on through all groups, while the number in the identifier starts again in
      // each. After a group of three scenes, the next one's first tile has place 3 and an
      // identifier that ends in 0.
      tile.place = int(scenes_.size());
      tile.identifier =
          QStringLiteral("scene_gallery.tile.%1.%2").arg(group.groupId).arg(section.tiles.size());
      scenes_ << scene;
      tiles << tile;
      section.tiles << tile;
    }
    sections << section;
  }
  storeTiles(tiles);
  storeSections(sections);
}

void SceneLibraryView::preview(int place) {
  if (isSaving() || place < 0 || place >= scenes_.size() || place == current()) return;
  // The new scene goes to the lights at once below; a shuffle still waiting would only send it a
  // second time.
  pause_.stop();
  // Has to be read before storeCurrent(), which makes the preview count as open.
  const bool isFirst = current() < 0;
  storeCurrent(place);
  appLog(QStringLiteral("[SMOKE_SCENE_PREVIEW] event=%1 index=%2 scene=\"%3\"")
             .arg(isFirst ? QStringLiteral("start") : QStringLiteral("page_changed"))
             .arg(place)
             .arg(scenes_[place].name));
  pod_->applyLibraryPreview(scenes_[place]);
}

void SceneLibraryView::shuffle() {
  if (isSaving() || current() < 0) return;
  QList<PickedColor>& colors = scenes_[current()].colors;
  const auto count = std::min<qsizetype>(colors.size(), kLightColors);
  if (count < 2) return;
  // Only the first `count` colours move; any behind them stay. If four take part, A B C D becomes
  // B C D A. The change is made in scenes_ itself, so a later save keeps the new order.
  std::rotate(colors.begin(), colors.begin() + 1, colors.begin() + count);
  appLog(QStringLiteral("[SMOKE_SCENE_PREVIEW] event=shuffle index=%1 scene=\"%2\" colors=%3")
             .arg(current())
             .arg(scenes_[current()].name)
             .arg(count));
  QList<LibraryTile> tiles = this->tiles();
  tiles[current()].colors = tileOf(scenes_[current()]).colors;
  storeTiles(tiles);
  // The scene is looked up when the time is over, not now. So whatever sets current() to -1 must
  // have stopped the timer before, as cancel() and flush() do.
  pause_.start(150ms, [this] { pod_->applyLibraryPreview(scenes_[current()]); });
}

// The lights show what the screen shows.
void SceneLibraryView::flush() {
  if (!pause_.isActive()) return;
  pause_.stop();
  pod_->applyLibraryPreview(scenes_[current()]);
}

void SceneLibraryView::save() {
  if (!isSaving() && current() >= 0) spawn(keep(), "[ScenePreview]");
}

QCoro::Task<void> SceneLibraryView::keep() {
  // Keeps this object until the coroutine ends, even if the page is closed while the scene is
  // being saved.
  const auto alive = keepAlive();
  // A shuffle that still waits must reach the lights before the scene is kept.
  flush();
  storeSaving(true);
  std::optional<SceneModel> saved;
  try {
    const LibraryScene scene = scenes_[current()];
    saved = co_await pod_->saveTemplateToMyScenes(scene);
  } catch (...) {
    appLog(QStringLiteral("[SMOKE_SCENE_PREVIEW] event=save_failed error=") +
           describe(std::current_exception()));
  }
  storeSaving(false);
  // Both an exception and a refusal by the controller end up here. The preview stays open, so that
  // the person can try again or cancel.
  if (!saved) {
    services_.notices.toast(translate(QStringLiteral("sceneSaveFailed")));
    co_return;
  }
  services_.notices.say(translateWithParams(QStringLiteral("sceneSavedToast"),
                                            {{QStringLiteral("name"), translate(saved->name)}}));
  pod_->finishPreview(ScenePodController::PreviewResult::Saved, saved);
  // After the page was closed, the navigator may show something else, which must not be popped.
  if (!isClosed()) leave(QStringLiteral("saved"));
}

void SceneLibraryView::applyOnce() {
  if (isSaving() || current() < 0) return;
  // Without this, a shuffle of the last 150 ms would be missing from what the lights keep.
  flush();
  pod_->finishPreview(ScenePodController::PreviewResult::AppliedOnce);
  leave(QStringLiteral("applied_once"));
}

void SceneLibraryView::cancel() {
  // onClose() comes through here too; after leave() there is no preview any more, and nothing is
  // taken back.
  if (isSaving() || current() < 0) return;
  pause_.stop();
  storeCurrent(-1);
  pod_->finishPreview(ScenePodController::PreviewResult::Cancelled);
}

void SceneLibraryView::leave(const QString& result) {
  const QString root = QStringLiteral("/");
  // Comes before popping, so that cancel() finds nothing to do if that closes this page.
  storeCurrent(-1);
  services_.navigator.popUntil([&](const QString& route) { return route == root; });
  if (services_.navigator.topName() != root) {
    appLog(QStringLiteral("[SMOKE_SCENE_PREVIEW] event=close_to_root result=") + result);
  }
}

#include "moc_scene_library_view.cpp"
