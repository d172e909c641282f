/*
 * Clicks through the settings tab of an app in a window and compares what it shows with what the
 * fixture's server was told to answer. Replies are set before the start or the click that asks for
 * them. Apps started within one test share the home folder, so a second one finds what the first
 * has stored. The last test needs no window and checks only which URLs openDownloadUrl() refuses.
 */
#include <gmock/gmock.h>

#include <QTemporaryDir>

#include "app_in_window.h"
#include "program_offer.h"

using namespace std::chrono_literals;

namespace {

class SettingsPageTest : public testing::Test {
 protected:
  // The check is requested first and the app's clock moved afterwards, so that one put off by up
  // to 3 seconds falls due without a real wait.
  std::unique_ptr<AppInWindow> start() {
    auto app = std::make_unique<AppInWindow>(QDir(home.path()), Settings{.server = server.url()});
    app->context.appUpdates.checkAfterStart();
    app->clock().advance(3s);
    return app;
  }
  // Handles events while it waits and gives up after 20 seconds of real time, which moving the
  // app's clock does not shorten.
  bool happens(const std::function<bool()>& holds) { return QTest::qWaitFor(holds, 20'000); }

  const QTemporaryDir home;
  VendorServer server;
};

}  // namespace

TEST_F(SettingsPageTest, TellsOfANewerProgramUntilSomebodyHasSeenIt) {
  // The app calls itself 3.5.0 with code 38, so 3.6.0 with 39 is newer. The ftp address is one
  // that openDownloadUrl() refuses, so the click on “update.now” ends in a toast and starts no
  // other program.
  offerProgram(server,
               {.version = "3.6.0", .versionCode = 39, .fileUrl = "ftp://vantrel.example/a"});
  {
    const auto app = start();
    ASSERT_TRUE(happens([&] { return app->shows("app_update_tab_dot"); }));
    EXPECT_EQ(server.requests().value(0).target,
              "/api/v1/desktop/check?platform=windows&arch=x64&version=3.5.0&version_code=38");
    app->click("main.tab.3");
    EXPECT_EQ(app->find("settings.update")->property("note"), "v3.5.0 (38)");
    EXPECT_EQ(app->find("settings.update")->property("value"), "v3.6.0");

    app->click("settings.update");
    const auto heightOf = [&](const char* name) { return app->find(name)->mapToScene({}).y(); };
    EXPECT_LT(heightOf("update.version"), heightOf("update.notes"));
    app->click("update.now");
    EXPECT_TRUE(happens([&] { return app->toast().startsWith("Unable to open"); }));
    EXPECT_TRUE(app->shows("update.now")) << "the dialog stays";
    EXPECT_FALSE(app->shows("app_update_tab_dot"));
    // Version and code are kept together: 3.6.0 and 39 give 3.6.0+39.
    EXPECT_EQ(app->context.preferences.text("app_update_seen_windows_official_v1"), "3.6.0+39");
    app->click("update.close");
    EXPECT_TRUE(happens([&] { return !app->shows("update.now"); }));
    EXPECT_EQ(server.requests().size(), 1);
  }
  // The first app ended with its block. This one knows of 3.6.0 without a second request, so it
  // must have read it from the home folder. The row stays marked, while the dot on the tab is gone
  // because the offer has been seen.
  const auto app = start();
  EXPECT_EQ(app->context.appUpdates.latestVersion(), "v3.6.0");
  app->click("main.tab.3");
  EXPECT_TRUE(app->find("settings.update")->property("marked").toBool());
  EXPECT_FALSE(app->shows("app_update_tab_dot"));
  EXPECT_EQ(server.requests().size(), 1) << "asked within the last 24 hours";
}

TEST_F(SettingsPageTest, WhoAsksForANewerProgramGetsAnAnswer) {
  const auto app = start();
  const struct {
    const char* what;
    std::function<void()> change;
    QString answer;
  } cases[] = {
      {"none", [&] { offerProgram(server, {}); }, "You’re up to date"},
      {"broken",
       [&] {
         server.answer("/api/v1/desktop/check", [](const auto&) {
           // The code of 1 makes this a failure, although the data claims an update and the HTTP
           // status is not set to an error.
           return WebServer::Reply{.body = R"({"code":1,"data":{"has_update":true,"is_force":1}})"};
         });
       },
       "Failed to check for updates."},
      {"gone",
       [&] {
         server.answer("/api/v1/desktop/check",
                       [](const auto&) { return WebServer::Reply{.status = 500}; });
       },
       "Failed to check for updates."},
  };
  app->click("main.tab.3");
  for (const auto& c : cases) {
    c.change();
    app->click("settings.update");
    EXPECT_TRUE(happens([&] { return app->toast() == c.answer; })) << c.what;
    EXPECT_FALSE(app->shows("update.now")) << c.what;
  }
}

TEST_F(SettingsPageTest, CountsTheLightsForWhichNewFirmwareWaits) {
  const auto app = start();
  const auto add = [&](const QString& id) {
    const auto light = BleDevice::create(1, id, "Lamp", app->context.lightServices);
    app->context.devices.addDevice(light);
    return light;
  };
  app->click("main.tab.3");
  QQuickItem* const row = app->find("settings.devices");
  EXPECT_EQ(row->property("note"), "0 devices");
  QList<std::shared_ptr<BleDevice>> lights;
  for (int i = 1; i <= 5; ++i) lights << add(QStringLiteral("mock-lamp-%1").arg(i));
  EXPECT_EQ(row->property("note"), "5 devices");
  // The list counts from 0, so these are mock-lamp-2 and mock-lamp-4. Two of five lights then
  // wait, and the note changes from the number of devices to the number of updates.
  for (const int i : {1, 3}) lights[i]->storeUpdateModel(FirmwareUpdateTarget{});
  EXPECT_EQ(row->property("note"), "Updates available for 2 devices");
}

TEST(OpenDownloadUrl, OpensNothingButTheWeb) {
  for (const char* url :
       {"", "https://", "file:///bin/true", "/bin/true", "ftp://vantrel.example/a"}) {
    EXPECT_FALSE(openDownloadUrl(QUrl(url))) << url;
  }
}
