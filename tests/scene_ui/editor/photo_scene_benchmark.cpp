/*
 * Compares two times: reading a large photo scaled down, and the whole way from choosing it in the
 * app to seeing its colours. Both use the same file, which photo makes on first use.
 */
#include <benchmark/benchmark.h>

#include <QImageReader>
#include <QTemporaryDir>

#include "app_in_window.h"
#include "home_controller.h"

// Twelve megapixels, as a phone takes them.
static QString photo() {
  // Static, so the folder and its photo last until the program ends and are not made for each
  // benchmark.
  static const QTemporaryDir folder;
  const QString file = folder.filePath("photo.jpg");
  if (QFile::exists(file)) return file;
  QImage image(4000, 3000, QImage::Format_RGB32);
  for (int y = 0; y < image.height(); ++y) {
    auto* const line = reinterpret_cast<QRgb*>(image.scanLine(y));
    for (int x = 0; x < image.width(); ++x) {
      // Grain from 0 to 22 keeps the picture from compressing too easily; the largest sum is 229 +
      // 22 = 251, within a byte.
      const int grain = (x * 7919 + y * 104729) % 23;
      line[x] = qRgb(x * 230 / 4000 + grain, y * 230 / 3000 + grain, (x ^ y) / 18 + grain);
    }
  }
  image.save(file, "JPG", 90);
  return file;
}

static void readingThePhoto(benchmark::State& state) {
  const QString file = photo();
  for (auto _ : state) {
    QImageReader reader(file);
    reader.setScaledSize({1000, 750});
    benchmark::DoNotOptimize(reader.read());
  }
}
BENCHMARK(readingThePhoto)->Unit(benchmark::kMillisecond);

// From the choice of the photo to its colours on the screen.
static void colorsOfThePhoto(benchmark::State& state) {
  state.SetLabel("at most twice readingThePhoto");
  const QTemporaryDir home;
  AppInWindow app{QDir(home.path())};
  const QString file = photo();
  // Answers the choice of a photo at once, so no dialog has to be served.
  app.context.pickImages = [&](int) { return finished(QStringList{file}); };
  QEventLoop drawn;
  QObject::connect(
      &app.view, &QQuickWindow::frameSwapped, &drawn,
      [&] {
        if (app.shows("photo_palette.color.0")) drawn.quit();
      },
      Qt::QueuedConnection);
  for (auto _ : state) {
    app.context.container.find<HomeController>()->createSceneFromPhoto();
    drawn.exec();
    // Going back and its 400 ms are not part of the measured way.
    state.PauseTiming();
    app.context.navigator.pop();
    QTest::qWait(400);
    state.ResumeTiming();
  }
}
BENCHMARK(colorsOfThePhoto)->UseRealTime()->Unit(benchmark::kMillisecond);
