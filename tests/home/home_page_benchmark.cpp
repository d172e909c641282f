#include <benchmark/benchmark.h>

#include <QEventLoop>
#include <QGuiApplication>
#include <QQmlEngine>
#include <QQuickItem>
#include <QQuickView>
#include <QTemporaryDir>
#include <ctime>

#include "app_context.h"
#include "routes.h"
#include "scene_device_scope.h"
#include "translation_store.h"

namespace {

// The window of the program with lights that are always there.
struct Home {
  explicit Home(int lights, bool moving = false) {
    for (int i = 0; i < lights; ++i) {
      const QString id = QStringLiteral("mock-%1").arg(i);
      const auto light = BleDevice::create(i % 8 + 1, id, "Light", context.lightServices);
      context.devices.addDevice(light);
      if (!moving) continue;
      SceneModel scene{.speed = 12};
      const QList<PickedColor> colors = *light->pickedColors();
      for (const PickedColor& color : colors) scene.colors << color.point;
      const auto shown = std::make_shared<SceneViewModel>(scene);
      shown->storePlaying(true);
      light->storeCurrentScene(shown);
    }
  }
  void open() {
    context.attachTo(*view.engine());
    view.engine()->addImportPath("qrc:/qt/qml");
    defineRoutes(context, *view.engine());
    context.navigator.reset("/");
    view.setResizeMode(QQuickView::SizeRootObjectToView);
    view.resize(420, 780);
    view.setSource(QUrl("qrc:/qt/qml/Vantrel/shell/AppWindow.qml"));
    view.show();
    waitForFrame();
  }
  void waitForFrame() {
    QEventLoop loop;
    QObject::connect(&view, &QQuickWindow::frameSwapped, &loop, &QEventLoop::quit,
                     Qt::QueuedConnection);
    loop.exec();
  }

  QTemporaryDir folder;
  AppContext context{Storage(folder.path(), folder.path())};
  QQuickView view;
};

// Wanted: with 20 lights at most 1.3 times as long as with none.
void firstFrame(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
    auto home = std::make_unique<Home>(int(state.range(0)));
    state.ResumeTiming();
    home->open();
    state.PauseTiming();
    home.reset();
    state.ResumeTiming();
  }
}
BENCHMARK(firstFrame)
    ->ArgName("lights")
    ->Arg(0)
    ->Arg(20)
    ->UseRealTime()
    ->Iterations(10)
    ->Unit(benchmark::kMillisecond);

// All of the cards move, and somebody scrolls through them. Wanted: 60 frames a second on no more
// than one processor core.
void scrollingStrip(benchmark::State& state) {
  Home home(int(state.range(0)), true);
  home.open();
  auto* const scope = home.context.container.find<SceneDeviceScope>().get();
  auto scroll = [&, place = 0]() mutable {
    place = (place + 5) % 3000;
    scope->setScrollPosition(place);
    home.waitForFrame();
  };
  for (int warmUp = 0; warmUp < 30; ++warmUp) scroll();
  const std::clock_t before = std::clock();
  for (auto _ : state) scroll();
  using benchmark::Counter;
  state.counters["frames/s"] = Counter(double(state.iterations()), Counter::kIsRate);
  state.counters["cores"] =
      Counter(double(std::clock() - before) / CLOCKS_PER_SEC, Counter::kIsRate);
}
BENCHMARK(scrollingStrip)
    ->ArgName("lights")
    ->Arg(30)
    ->UseRealTime()
    ->Iterations(300)
    ->Unit(benchmark::kMillisecond);

}  // namespace

int main(int argc, char** argv) {
  QGuiApplication application(argc, argv);
  qInstallMessageHandler([](QtMsgType, const QMessageLogContext&, const QString&) {});
  initTranslations();
  benchmark::Initialize(&argc, argv);
  benchmark::RunSpecifiedBenchmarks();
}
