// The application as the library that the program loads: the one place where both meet.
#include <private/qfontdatabase_p.h>
#include <QAbstractEventDispatcher>
#include <QApplication>
#include <QDir>
#include <QIcon>
#include <QMessageBox>
#include <QStandardPaths>
#include <QtQml/QQmlExtensionPlugin>

#include "app_engine.h"
#include "feedback_desk.h"
#include "firmware_offer.h"
#include "image_file_picker.h"
#include "program_offer.h"
#include "qt_ble_plugin.h"
#include "runner/engine_api.h"
#include "simulated_ble_plugin.h"
#include "tray_icon.h"
#include "turns.h"
#include "vendor_server.h"
#ifdef Q_OS_UNIX
#include "quit_signals.h"
#else
#include <qt_windows.h>
#endif

// A static QML module is only there when its plug-in is named once.
Q_IMPORT_QML_PLUGIN(VantrelPlugin)

struct Engine {
  // Qt keeps both for as long as it runs, and changes them.
  int argumentCount = 1;
  char name[8] = "vantrel";
  char* arguments[2] = {name, nullptr};

  QApplication qt{argumentCount, arguments};
  std::unique_ptr<QWindow> parent;       // The program's window, where that is not Qt's.
  std::unique_ptr<VendorServer> server;  // With VANTREL_SERVER=simulated.
  std::unique_ptr<AppEngine> app;
  std::unique_ptr<TrayIcon> trayIcon;
  bool running = false;
};

namespace {

QString pathFrom(const EnginePathChar* path) {
#ifdef _WIN32
  return QDir::fromNativeSeparators(QString::fromWCharArray(path));
#else
  return QFile::decodeName(path);
#endif
}

std::shared_ptr<BlePlugin> makeBlePlugin(Clock& clock, const Settings& settings) {
  if (!settings.simulatedLights) return std::make_shared<QtBlePlugin>(clock);
  const auto lights = std::make_shared<SimulatedBlePlugin>(
      clock, simulatedRoster(),
      LightKeys{settings.authAddend, settings.authShift, settings.resetValue});
  if (!settings.simulationLog.isEmpty()) lights->keepLogIn(settings.simulationLog);
  lights->keepMemoryIn(QStandardPaths::writableLocation(QStandardPaths::AppDataLocation) +
                       QStringLiteral("/simulated_lights"));
  return lights;
}

Settings makeSettings(Engine& engine) {
  Settings settings = Settings::fromEnvironment();
  if (settings.server == QStringLiteral("simulated")) {
    engine.server = std::make_unique<VendorServer>();
    openFeedbackDesk(*engine.server);
    offerProgram(*engine.server, {});
    offerFirmware(*engine.server);
    settings.server = settings.testServer = engine.server->url();
  }
  return settings;
}

// After the system's own font come those for the letters that it lacks, or Qt would take them from
// fonts of the last century.
void completeFont() {
#ifdef Q_OS_WIN
  QFont font = QApplication::font();
  font.setFamilies(font.families() +
                   QStringList{QStringLiteral("Segoe UI"), QStringLiteral("Microsoft YaHei UI"),
                               QStringLiteral("Malgun Gothic"), QStringLiteral("Segoe UI Emoji")});
  QApplication::setFont(font);
#endif
}

// Where part of the program's folder is missing, no page can say so.
void tellOfMissingPages(QQuickView& view) {
  QObject::connect(&view, &QQuickView::statusChanged, [&view](QQuickView::Status status) {
    if (status != QQuickView::Error) return;
    soon(&view, [problem = view.errors().constLast().description()] {
      QMessageBox::critical(nullptr, QStringLiteral("vantrel"),
                            QStringLiteral("vantrel cannot start: %1.").arg(problem));
      QCoreApplication::exit();
    });
  });
}

Engine* create(const EngineProject* project, int32_t width, int32_t height) try {
  const QString assets = pathFrom(project->assets_path);
#ifdef Q_OS_LINUX
  // The web view understands nothing else.
  if (qEnvironmentVariableIsEmpty("QSG_RHI_BACKEND")) {
    QQuickWindow::setGraphicsApi(QSGRendererInterface::OpenGL);
  }
#endif
  QCoreApplication::setApplicationName(QStringLiteral("vantrel"));
  auto engine = std::make_unique<Engine>();
  completeFont();
  if (project->parent_window) {
    engine->parent.reset(QWindow::fromWinId(WId(project->parent_window)));
    // For Qt a dialog is the last window, since the view is none by itself.
    QGuiApplication::setQuitOnLastWindowClosed(false);
  }
  engine->app = std::make_unique<AppEngine>(QSize(width, height), makeSettings(*engine),
                                            makeBlePlugin, engine->parent.get());
  QQuickView* const window = engine->app->window();
  tellOfMissingPages(*window);
  QWindow* const top = engine->parent ? engine->parent.get() : window;
  engine->app->pickImagesWith([top](int most) { return pickImageFiles(*top, most); });
  // The desktop can wait for the icon, people not for the window.
  afterFrame(window, window, [icon = assets + QStringLiteral("/vantrel.png")] {
    QGuiApplication::setWindowIcon(QIcon(icon));
  });
  return engine.release();
} catch (const std::exception& error) {
  qCritical("The application cannot start: %s", error.what());
  return nullptr;
}

void run(Engine* engine) {
#ifdef Q_OS_UNIX
  const QuitSignals quitSignals;  // Windows tells the program's window instead.
#endif
  engine->running = true;
  QCoreApplication::exec();
  engine->running = false;
  if (!engine->app) delete engine;
}

void destroy(Engine* engine) {
  engine->trayIcon.reset();
  engine->app.reset();
  engine->parent.reset();
  // Qt itself has to outlive its event loop.
  if (engine->running) {
    QCoreApplication::quit();
  } else {
    delete engine;
  }
}

void onNextFrame(Engine* engine, void (*drawn)(void*), void* context) {
  QQuickWindow* const window = engine->app->window();
  // Nothing is drawn in a hidden parent, which waits for this call to show itself.
  if (engine->parent) return soon(window, [=] { drawn(context); });
  afterFrame(window, window, [=] { drawn(context); });
}

void* viewWindow(Engine* engine) { return reinterpret_cast<void*>(engine->app->window()->winId()); }

void forceRedraw(Engine* engine) { engine->app->window()->update(); }

int32_t handleMessage(Engine* engine, void* window, uint32_t message, uintptr_t wparam,
                      intptr_t lparam, intptr_t* result) {
  if (!engine->app) return 0;  // Windows that end still get messages.
#ifdef Q_OS_WIN
  if (message == WM_CLOSE && !engine->app->mayClose()) {
    *result = 0;
    return 1;
  }
  // Windows shows the question as well, and a button to end the session all the same.
  if (message == WM_QUERYENDSESSION && !engine->app->mayClose()) {
    const std::wstring question = engine->app->questionOnClosing().toStdWString();
    ShutdownBlockReasonCreate(HWND(window), question.c_str());
    *result = FALSE;
    return 1;
  }
  if (message == WM_ENDSESSION) ShutdownBlockReasonDestroy(HWND(window));
  if (message == WM_SIZE) engine->app->setParentMinimised(wparam == SIZE_MINIMIZED);
  if (message == WM_SETTINGCHANGE) {  // Only top-level windows are told.
    MSG news{.hwnd = HWND(window), .message = message, .wParam = wparam, .lParam = lparam};
    qintptr ignored = 0;
    QAbstractEventDispatcher::instance()->filterNativeEvent("windows_generic_MSG", &news, &ignored);
  }
#endif
  return engine->app->plugins().offerMessage(window, message, wparam, lparam, result);
}

PluginRegistrar* pluginRegistrar(Engine* engine) { return engine->app->plugins().registrar(); }

void reloadFonts(Engine*) { QFontDatabasePrivate::instance()->invalidate(); }

void bringForward(Engine* engine) {
  QQuickWindow* const window = engine->app->window();
  soon(window, [window] {
    window->setWindowStates(window->windowStates() & ~Qt::WindowMinimized);
    window->show();
    window->raise();
    window->requestActivate();
  });
}

void close(Engine* engine) {
  if (!engine->app->window()->close()) bringForward(engine);  // It asks something first.
}

void addTrayIcon(Engine* engine, const char* tip, const EngineMenuItem* items, int32_t count,
                 void (*chosen)(void*, int32_t), void* context) {
  engine->trayIcon =
      std::make_unique<TrayIcon>(QString::fromUtf8(tip), std::span(items, size_t(count)),
                                 [=](int command) { chosen(context, command); });
}

}  // namespace

const EngineApi* vantrel_engine_api() {
  static const EngineApi api = {
      .create = create,
      .run = run,
      .destroy = destroy,
      .on_next_frame = onNextFrame,
      .plugin_registrar = pluginRegistrar,
      .view_window = viewWindow,
      .force_redraw = forceRedraw,
      .handle_message = handleMessage,
      .reload_fonts = reloadFonts,
      .bring_forward = bringForward,
      .close = close,
      .add_tray_icon = addTrayIcon,
  };
  return &api;
}
