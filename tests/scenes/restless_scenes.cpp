#include <QBuffer>
#include <QGuiApplication>
#include <QImage>
#include <cstdio>

#include "scene_manager.h"

// A program to be killed: saves, changes, reorders and deletes scenes without end. Each is named by
// the colour of its picture.
int main(int argc, char** argv) {
  QGuiApplication application(argc, argv);
  AppDatabase database([&] { return application.arguments().at(1); });
  SystemClock clock;
  SceneThumbnailCache thumbnails([&] { return QDir(application.arguments().at(2)); });
  SceneManager scenes(database, thumbnails, clock);
  scenes.initialize();

  int colors = int(clock.now().toMSecsSinceEpoch() % 0xffff);
  const auto pictureFor = [&](SceneModel& scene) {
    const QColor color = QColor::fromRgb(QRgb(0xff000000 + 0x100 * (++colors % 0xffff)));
    scene.name = color.name();
    QImage image(200, 200, QImage::Format_RGB32);
    image.fill(color);
    QBuffer png;
    image.save(&png, "PNG");
    return png.data();
  };
  for (int round = 0;; ++round) {
    SceneModel scene{.colors = {{}}, .speed = 9};
    const QByteArray picture = pictureFor(scene);
    scenes.createCustomScene(scene, picture);
    if (scenes.scenes().size() < 6) continue;
    QList<int> order;
    for (const SceneModel& each : scenes.scenes()) order.prepend(each.id);
    scenes.reorderScenes(order);
    SceneModel changed = scenes.scenes()[2];
    const QByteArray newPicture = pictureFor(changed);
    scenes.updateScene(changed, newPicture);
    scenes.deleteScene(scenes.scenes().last().id);
    scenes.deleteScene(scenes.scenes().first().id);
    if (round > 20) continue;
    std::puts("busy");
    std::fflush(stdout);
  }
}
