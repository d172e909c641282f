#include "home_card_editor_controller.h"

#include <QBuffer>
#include <QFile>
#include <QImageReader>

#include "log.h"
#include "tasks.h"
#include "translate.h"

namespace {

constexpr int kPictureSize = 72;

QUrl lightPicture(const BleDevice& light) {
  return QUrl(
      QStringLiteral("qrc:/qt/qml/Vantrel/scene_ui/kit/images/%1.svg").arg(light.iconCode()));
}

// Empty for what is no picture.
QString pngDataUrl(const QUrl& picture) {
  QFile file(picture.scheme() == QLatin1String("qrc") ? u':' + picture.path()
                                                      : picture.toLocalFile());
  QImageReader reader(&file);
  reader.setScaledSize({kPictureSize, kPictureSize});
  const QImage image = reader.read();
  QBuffer png;
  if (image.isNull() || !image.save(&png, "PNG")) return {};
  return QStringLiteral("data:image/png;base64,") + QString::fromLatin1(png.data().toBase64());
}

}  // namespace

QString colorToHexText(const QColor& color) { return color.name(QColor::HexArgb); }

void HomeCardEditorController::onInit() {
  card_ = store_.load();
  if (!card_) return;
  card_->actions.resize(card_->maxActionSlots());
  emit cardChanged();
}

QVariantList HomeCardEditorController::actions() const {
  QVariantList actions;
  if (!card_) return actions;
  for (const HomeCardAction& action : card_->actions) actions << QVariant::fromValue(action);
  return actions;
}

QVariantList HomeCardEditorController::lights() const {
  QVariantList lights;
  for (const auto& light : devices_.devices()) {
    lights << QVariantMap{{QStringLiteral("id"), light->deviceId()},
                          {QStringLiteral("name"), light->name()},
                          {QStringLiteral("picture"), lightPicture(*light)}};
  }
  return lights;
}

QVariantList HomeCardEditorController::scenes() const {
  QVariantList scenes;
  for (const SceneModel& scene : scenes_.scenes()) {
    scenes << QVariantMap{{QStringLiteral("id"), scene.id},
                          {QStringLiteral("name"), translate(scene.name)},
                          {QStringLiteral("picture"), scenes_.pictureOf(scene)}};
  }
  return scenes;
}

// ---- Changing the card

void HomeCardEditorController::reorderActions(int from, int to) {
  if (!card_ || from < 0 || from >= card_->actions.size()) return;
  card_->actions.move(from, std::clamp(from < to ? to - 1 : to, 0, int(card_->actions.size()) - 1));
  emit cardChanged();
}

void HomeCardEditorController::clearActionSlot(int slot) { setActionSlot(slot, {}); }

void HomeCardEditorController::setActionSlot(int slot, const HomeCardAction& action) {
  if (!card_ || slot < 0 || slot >= card_->actions.size()) return;
  card_->actions[slot] = action;
  emit cardChanged();
}

void HomeCardEditorController::setPowerAction(int slot, bool on) {
  setActionSlot(slot, {.title = translate(on ? QStringLiteral("ohos_widget_turn_on")
                                             : QStringLiteral("ohos_widget_turn_off")),
                       .type = on ? QStringLiteral("turn_on") : QStringLiteral("turn_off")});
}

void HomeCardEditorController::setSceneAction(int slot, int sceneId) {
  const std::optional<SceneModel> scene = scenes_.findById(sceneId);
  if (!scene) return;
  HomeCardAction action{.sceneId = sceneId,
                        .title = scene->name,
                        .type = QStringLiteral("apply_scene"),
                        .image = pngDataUrl(scenes_.pictureOf(*scene))};
  for (const QColor& color : scene->orderedColors()) action.colors << colorToHexText(color);
  setActionSlot(slot, action);
}

void HomeCardEditorController::chooseLight(const QString& deviceId) {
  const auto light = devices_.findById(deviceId);
  if (!card_ || !light) return;
  card_->deviceId = light->deviceId();
  card_->deviceName = light->name();
  card_->powerOn = light->power();
  card_->deviceImage = pngDataUrl(lightPicture(*light));
  emit cardChanged();
}

// ---- Saving

void HomeCardEditorController::tell(const char* message) {
  notices_.notify(translate(QStringLiteral("error")), translate(QString::fromLatin1(message)));
}

void HomeCardEditorController::save() {
  if (!card_ || card_->deviceId.isEmpty()) return tell("ohos_widget_select_light");
  if (!saving()) spawn(saveCard(), "[OhosWidgetSave]");
}

QCoro::Task<void> HomeCardEditorController::saveCard() {
  const auto alive = keepAlive();
  storeSaving(true);
  HomeCardConfig card = *card_;
  card.actions.removeIf([](const HomeCardAction& action) { return action.isEmpty(); });
  card.configured = true;
  appLog(QStringLiteral("[OhosWidgetSave] editor save started: formId=") + card.formId);
  bool isSaved = false;
  try {
    co_await store_.save(card);
    isSaved = true;
    appLog(QStringLiteral("[OhosWidgetSave] editor save completed: formId=") + card.formId);
  } catch (...) {
    appLog(QStringLiteral("[OhosWidgetSave] editor save failed: ") +
           describe(std::current_exception()));
  }
  storeSaving(false);
  if (isClosed()) co_return;
  if (isSaved) {
    emit saved();
  } else {
    tell("ohos_widget_save_failed");
  }
}

#include "moc_home_card_editor_controller.cpp"
