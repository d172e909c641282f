// Rooms as a person has them: with the mouse and the keyboard, in the window.
#include <gmock/gmock.h>

#include <QClipboard>
#include <QTemporaryDir>

#include "app_in_window.h"
#include "reading_aloud.h"
#include "spatial_layout_repository.h"

using testing::ElementsAre;

namespace {

// Drives the whole app in a window. Its helpers read what was stored, not what the page shows, so
// a check proves that an action got as far as the data.
struct Rooms : testing::Test {
  std::shared_ptr<BleDevice> addLight(const QString& id, int icon) {
    const auto light = BleDevice::create(icon, id, id, app.context.lightServices);
    app.context.devices.addDevice(light);
    return light;
  }
  // Loads the layout anew on each call, so it sees only what has been saved. A light without a
  // placement gives 9, 9, 9, which is far from every place the tests expect and makes a comparison
  // fail.
  Vector3D placeOf(const BleDevice& light) {
    const SpatialLayoutRecord room =
        SpatialLayoutRepository(app.context.database, *app.context.clock)
            .loadDefaultDesktopRhythmLayout();
    const StoredPlacement* const place = room.placementOf(light.deviceId());
    return place ? place->position : Vector3D{9, 9, 9};
  }
  // The pointer goes as a hand does, in many small steps.
  void drag(QPoint from, QPoint way) {
    QTest::mousePress(&app.view, Qt::LeftButton, {}, from);
    // Multiplying comes first because QPoint rounds when it is divided. For a way of 97 the first
    // step is 4.85, rounded to 5, and the last is exactly 97; twenty steps of 97 / 20 would end at
    // 100.
    for (int i = 1; i <= 20; ++i) QTest::mouseMove(&app.view, from + way * i / 20);
    QTest::mouseRelease(&app.view, Qt::LeftButton, {}, from + way);
  }
  // A missing room gives a text that no light has as its id, so it can't be mistaken for a room
  // without lights.
  QStringList membersOf(const QString& name) {
    for (const AreaModel& area : app.context.areas.areas()) {
      if (area.name == name) return app.context.areas.areaDeviceIds().value(area.id);
    }
    return {"no such room"};
  }

  QTemporaryDir home;
  // Made after its folder and destroyed before it, so the folder is still there while the app
  // closes.
  AppInWindow app{QDir(home.path())};
};

}  // namespace

TEST_F(Rooms, ALightIsDraggedToItsPlace) {
  const auto strip = addLight("mock-strip", 2);
  strip->capabilities().setRhythmSegmentCount(10);
  const auto lamp = addLight("mock-lamp", 4);
  app.context.navigator.open("/entertainment-space");
  QQuickItem* const canvas = app.find("room.canvas");
  ASSERT_TRUE(canvas);
  ASSERT_TRUE(QTest::qWaitFor([&] { return app.context.navigator.topName() != "/"; }));
  ASSERT_TRUE(QTest::qWaitFor(
      [&] {
        // While the page slides in, its left edge is elsewhere, and positions taken then would
        // miss the light.
        return canvas->mapToScene({0, 0}).x() == 16;
      },
      10'000))
      << "The page has come to rest";
  // The drag below counts on this width: its 97 pixels are a quarter of 388.
  ASSERT_NEAR(canvas->width(), 388, 0.01);
  const Vector3D lampPlace = placeOf(*lamp);

  // The strip is at (-0.5, -0.25, 0), which is here in the picture.
  const QPointF strips(canvas->width() * 0.3125, canvas->height() * 0.4688);
  // Going right raises x and y alike. The strip's place across the canvas fits 0.5 + 0.25 * (x +
  // y), which is 0.3125 for -0.5 and -0.25. A quarter of the width more therefore adds 1 to x + y,
  // half to each: x goes to 0 and y to 0.25.
  drag(canvas->mapToScene(strips).toPoint(), {97, 0});
  EXPECT_NEAR(placeOf(*strip).x, 0, 0.03);
  EXPECT_NEAR(placeOf(*strip).y, 0.25, 0.03);
  EXPECT_EQ(placeOf(*lamp), lampPlace);

  // The sheet moves it over the floor, also from the tab where lights are raised.
  app.click("room.tab.1");
  app.click("room.orientation");
  QQuickItem* const option = app.find("orientation.option.0");
  ASSERT_TRUE(QTest::qWaitFor([&] { return option->mapToScene({0, 0}).y() < 700; }, 10'000));
  // The sheet may still be moving when it passes 700, and the next drag starts from a point
  // measured on it.
  QTest::qWait(500);
  const Vector3D onTheFloor = placeOf(*strip);
  // Starts 160 above the option, outside the sheet's list, and goes up. Without the sheet this tab
  // would change z; here z has to stay exactly the same while y grows.
  drag(option->mapToScene({option->width(), -160}).toPoint(), {0, -40});
  EXPECT_EQ(placeOf(*strip).z, onTheFloor.z);
  EXPECT_GT(placeOf(*strip).y, onTheFloor.y + 0.05);

  // It lies along the screen; now it is to point at it.
  app.click("orientation.option.3");
  // Choosing an option leaves the sheet open; only the button below closes it.
  ASSERT_TRUE(app.find("orientation.option.4"));
  app.click("orientation.done");
  // Clicks that follow must reach the page and not the closing sheet.
  ASSERT_TRUE(QTest::qWaitFor([&] { return !app.shows("orientation.done"); }, 10'000));

  // With the keyboard alone.
  app.click("room.tab.0");
  // The item around the canvas takes the keys, so it gets the focus, with the reason that the Tab
  // key would give.
  canvas->parentItem()->forceActiveFocus(Qt::TabFocusReason);
  const double before = placeOf(*strip).x;
  QTest::keyClick(&app.view, Qt::Key_Right);
  // One press is one step of 0.05 along x.
  EXPECT_NEAR(placeOf(*strip).x, before + 0.05, 0.001);
  app.click("room.done");
  EXPECT_TRUE(QTest::qWaitFor([&] { return app.context.navigator.topName() == "/"; }));
}

TEST_F(Rooms, AStripWithoutAnIconOfItsOwnIsDrawnAsOne) {
  const auto add = [this](const QString& id, CapabilitySupport length) {
    // Both lights get the same icon, 0, so only their support for a strip length can make the
    // difference.
    addLight(id, 0)->capabilities().setLightStripLengthSupport(length);
  };
  add("mock-strip", CapabilitySupport::Supported);
  add("mock-bulb", CapabilitySupport::Unsupported);
  app.context.navigator.open("/entertainment-space");
  const auto kindOf = [&](const QString& id) {
    return DeviceCategory(app.find("room.light." + id)->property("kind").toInt());
  };
  EXPECT_EQ(kindOf("mock-strip"), DeviceCategory::LightStrip);
  EXPECT_EQ(kindOf("mock-bulb"), DeviceCategory::Bulb);
}

TEST_F(Rooms, ANewRoomTakesItsLightsFromOthers) {
  const auto lamp = addLight("mock-lamp", 4);
  const auto bulb = addLight("mock-bulb", 3);
  const auto strip = addLight("mock-strip", 2);
  // The lamp is in the old room and is chosen for the new one as well, so it has to leave the
  // first. The strip stays, and the bulb had no room.
  app.context.areas.saveArea("old", "Hall", "stair", {lamp->deviceId(), strip->deviceId()});

  app.click("home.header.add");
  app.click("home.add.room");
  // No name is typed in this test; the room is found as "Bedroom" further down because the icon
  // brings the name along.
  app.click("area.editor.icon.bed");
  app.click("area.editor.light.mock-lamp");
  app.click("area.editor.light.mock-bulb");
  app.click("area.editor.save");
  ASSERT_TRUE(QTest::qWaitFor([&] { return app.context.areas.areas().size() == 2; }, 10'000));

  app.context.areas.loadAreasFromDb();  // As after the next start.
  EXPECT_THAT(membersOf("Bedroom"), testing::UnorderedElementsAre("mock-lamp", "mock-bulb"));
  EXPECT_THAT(membersOf("Hall"), ElementsAre("mock-strip"));

  // A room's switch is that of its lights, and of no others.
  app.view.resize(420, 1100);  // The rooms stand last on their page.
  app.click("area.card.old.switch");
  EXPECT_TRUE(QTest::qWaitFor([&] { return !strip->power(); }, 10'000));
  // Looked at only after the strip has gone off, since there is no event to wait for when nothing
  // should happen. The lamp was in this room before.
  EXPECT_TRUE(lamp->power());
}

TEST_F(Rooms, OnlyARoomThatFollowsMusicSaysSo) {
  const auto lamp = addLight("mock-lamp", 4);
  app.context.areas.saveArea("hall", "Hall", "stair", {lamp->deviceId()});
  app.context.areas.setActiveRhythmMode("hall", "phone");
  // Asks the accessibility interface, so this is the text that a screen reader gets.
  const auto said = [&] {
    return QAccessible::queryAccessibleInterface(app.find("area.card.hall"))
        ->text(QAccessible::Description);
  };
  // The mode is already set here, but setting it alone must not count as following music.
  EXPECT_EQ(said(), "1 lights");
  lamp->cover();  // By the first frame of music.
  EXPECT_TRUE(QTest::qWaitFor([&] { return said() == "1 lights • Rhythm running"; }));
  app.context.navigator.open("/area-detail", "hall");
  const QQuickItem* const badge = app.find("area.rhythm.on");
  EXPECT_TRUE(badge->isVisible());
  // The task runs in the background, and the wait below lets it finish.
  spawn(lamp->setPower(false), "[Test]");
  EXPECT_TRUE(QTest::qWaitFor([&] { return !badge->isVisible(); }));

  // Nor does choosing how make it follow, and whoever can't see the page hears that.
  const ReadingAloud reading;
  const Announcements announced;
  app.click("area.rhythm.2");
  EXPECT_TRUE(QTest::qWaitFor([&] {
    return announced.said().contains("To begin, choose these lights under “Music”.");
  })) << qPrintable(announced.said().join(", "));
}

TEST_F(Rooms, OnlyALightThatAnUpdateWaitsForNeedsOne) {
  const auto lamp = addLight("mock-lamp", 4);
  app.context.areas.saveArea("hall", "Hall", "stair", {lamp->deviceId()});
  app.context.areas.setActiveRhythmMode("hall", "device");
  // No update is known yet, so a missing microphone is the light's nature and nothing is offered.
  // Once an update is stored below, the same light needs it.
  lamp->capabilities().setDeviceMicrophoneSupport(CapabilitySupport::Unsupported);
  app.context.navigator.open("/area-detail", "hall");
  const auto said = [&] { return app.find("area.hears.mock-lamp")->property("text").toString(); };
  EXPECT_EQ(said(), "Doesn’t listen by itself");
  EXPECT_FALSE(app.shows("area.update"));
  EXPECT_FALSE(app.shows("area.update.mock-lamp"));
  lamp->storeUpdateModel(FirmwareUpdateTarget{});
  EXPECT_TRUE(QTest::qWaitFor([&] { return said() == "Needs an update"; }));
  EXPECT_TRUE(app.shows("area.update"));
  EXPECT_TRUE(app.shows("area.update.mock-lamp"));
}

TEST_F(Rooms, ANewOneTakesItsNameAtOnce) {
  app.context.navigator.open("/area-editor");
  const QQuickItem* const name = app.find("area.editor.name");
  // Nothing is clicked before typing, so the field has to take the focus by itself when the page
  // opens.
  ASSERT_TRUE(QTest::qWaitFor([&] { return name->hasActiveFocus(); }));
  app.type("Den");
  EXPECT_EQ(name->property("text"), "Den");
  // The line break in front becomes the space between "Den" and "North".
  QGuiApplication::clipboard()->setText("\nNorth");
  QTest::keyClick(&app.view, Qt::Key_V, Qt::ControlModifier);
  app.click("area.editor.save");
  EXPECT_EQ(app.context.areas.areas().first().name, "Den North") << "no field shows a line break";
}

TEST_F(Rooms, TheAdviceForManyLightsIsInOrder) {
  QStringList ids{"mock-1", "mock-2", "mock-3", "mock-4"};
  for (const QString& id : ids) addLight(id, 4);
  app.context.areas.saveArea("hall", "Hall", "stair", ids);
  app.context.navigator.open("/area-editor", "hall");
  const QQuickItem* const lastLine = app.find("rhythm.more_lights");
  ASSERT_TRUE(lastLine);
  // The lines of advice are siblings in their order on the page. If the first one wraps, its parts
  // grow downwards, and none may reach below the top of the second line.
  const QList<QQuickItem*> lines = lastLine->parentItem()->childItems();
  for (const QQuickItem* const part : lines.first()->childItems()) {
    EXPECT_LE(part->mapToScene({0, part->height()}).y(), lines[1]->mapToScene({0, 0}).y());
  }
}
