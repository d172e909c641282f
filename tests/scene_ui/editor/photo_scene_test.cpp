/*
 * Follows a photo on its way to a saved scene, mostly through the real window: clicks and keys go
 * to items found by name, and results are read from the app's context, its navigator and the
 * pixels on screen. The fixture writes picture files into a temporary home, and a Photographer
 * hands them to the app as if they had been picked. Other tests open the editor's route directly
 * with a stored scene, or with parameters that can't work. The last two leave the window out and
 * ask the palette extractor and the palette itself.
 */
#include <gmock/gmock.h>

#include <QImage>
#include <QTemporaryDir>

#include "app_in_window.h"
#include "photo_palette_extractor.h"
#include "simulated_ble_plugin.h"

using testing::IsSupersetOf;

namespace {

class PhotoSceneTest : public testing::Test {
 protected:
  // The file name is the same in each call, so a second picture replaces the first under one path,
  // which AnEditedPhotoIsShownAsItIsNow needs. The space, the # and the % would spoil a path that
  // is put into a URL without escaping.
  QString picture(const QColor& color, QImage::Format format = QImage::Format_RGB32) {
    QImage image(60, 40, format);
    image.fill(color);
    const QString file = home_.filePath("my photo #1 100%.png");
    image.save(file);
    return file;
  }
  // The name says PNG and the content doesn't, so only a look into the file can tell. The QFile
  // closes when the function ends, so the content is written out before the caller uses the path.
  QString noPicture(const QByteArray& content = "Dear Anna,") {
    QFile file(home_.filePath("letter.png"));
    std::ignore = file.open(QIODevice::WriteOnly);
    file.write(content);
    return file.fileName();
  }

  // Outlives the app, which is a local of the test body, and takes all files with it when it goes.
  const QTemporaryDir home_;
};

// Somebody at home, with a light and photos to choose from.
class Photographer : public AppInWindow {
 public:
  explicit Photographer(const QDir& home) : AppInWindow(home) {
    context.devices.addDevice(
        BleDevice::create(1, "C4:5D:83:20:00:01", "Lamp", context.lightServices));
  }
  void choose(const QString& photo) {
    // The answer is there as soon as the app asks, so no system dialog opens. The path is captured
    // by value because the function stays in the context after choose() has returned.
    context.pickImages = [photo](int) { return finished(QStringList{photo}); };
    click("home.header.add");
    click("home.add.photo");
  }
  void closeWith(const QString& button) {  // The sheet takes clicks until it is gone.
    click(button);
    EXPECT_TRUE(QTest::qWaitFor([&] { return !shows(button); }, 10'000));
  }
};

}  // namespace

TEST_F(PhotoSceneTest, BecomesASceneByClicks) {
  Photographer app{QDir(home_.path())};
  // A file that can't be read must leave the app usable: the next choose() starts from the same
  // header button.
  app.choose(noPicture());
  EXPECT_TRUE(QTest::qWaitFor([&] { return app.toast().startsWith("This photo can't"); }, 10'000));

  app.choose(picture({200, 100, 50}));
  ASSERT_TRUE(app.find("photo_palette.color.0"));
  // The colour isn't the photo's own. Scaling 200, 100, 50 until red is 255 would give about 255,
  // 128, 64; the expected 255, 129, 66 lies close to that but not on it. ColorsAreThoseOfThePhoto
  // expects the same value from the extractor alone.
  EXPECT_EQ(app.find("photo_palette.color.0")->property("color").value<QColor>(),
            QColor(255, 129, 66));
  // A picture of one colour gives a palette of one, so there must be no second entry.
  EXPECT_FALSE(app.shows("photo_palette.color.1"));
  EXPECT_FALSE(app.shows("photo_palette.white")) << "only a full palette has one";
  EXPECT_EQ(QAccessible::queryAccessibleInterface(app.find("photo_palette.done"))
                ->text(QAccessible::Description),
            "Orange");
  app.click("photo_palette.done");
  app.click("scene.edit.rename");
  app.click("rename.field");
  // Selects the text that is already in the field, so that typing replaces it instead of adding to
  // it.
  QTest::keySequence(&app.view, QKeySequence::SelectAll);
  app.type("Beach");
  app.closeWith("rename.save");
  // The scene isn't saved yet, so closing asks first. Cancelling has to leave the editor open, or
  // the click on save below would find nothing.
  app.click("scene.edit.close");
  app.closeWith("confirm.cancel");
  app.click("scene.edit.save");
  // The scene is stored some time after the click. This is an ASSERT because first() below must
  // not be called on an empty list.
  ASSERT_TRUE(QTest::qWaitFor([&] { return !app.context.scenes.scenes().isEmpty(); }, 10'000));
  const SceneModel scene = app.context.scenes.scenes().first();
  EXPECT_EQ(scene.name, "Beach");
  EXPECT_EQ(scene.sceneType, SceneType::Gradient);
  EXPECT_FALSE(app.context.scenes.pictureOf(scene).isEmpty());
  EXPECT_TRUE(app.find("scene.item." + QString::number(scene.id)));
  EXPECT_EQ(app.context.navigator.topName(), "/");
}

TEST_F(PhotoSceneTest, AnEditedPhotoIsShownAsItIsNow) {
  Photographer app{QDir(home_.path())};
  // Both passes use the same path with another colour in the file. If the app kept showing what it
  // had loaded for that path, the second pass would wait in vain.
  for (const QColor& color : {QColor(50, 200, 100), QColor(200, 100, 50)}) {
    app.choose(picture(color));
    const auto isShown = [&] {
      // The point is given within the palette item and mapped to the window, then read from a grab
      // of what is really drawn. The colours can be compared exactly because PNG keeps them
      // without loss.
      const QPointF inPhoto = app.find("photo_palette")->mapToScene({150, 75});
      return app.view.grabWindow().pixelColor(inPhoto.toPoint()) == color;
    };
    EXPECT_TRUE(QTest::qWaitFor(isShown, 10'000)) << qPrintable(color.name());
    app.closeWith("photo_palette.close");
  }
}

TEST_F(PhotoSceneTest, EditorCanBeUsedByKeyboardAndHeard) {
  AppInWindow app{QDir(home_.path())};
  app.context.devices.addDevice(
      BleDevice::create(1, "C4:5D:83:20:00:01", "Lamp", app.context.lightServices));
  // The scene is made directly in the store, since this test is about the editor and not the way
  // to it.
  const SceneModel scene = app.context.scenes.createCustomScene(
      {.name = "Harbour", .colors = {{.cieX = 0.3, .cieY = 0.3}}, .speed = 9});
  app.context.navigator.open("/finish-create-scene", {}, {{"scene", scene.id}});
  ASSERT_TRUE(app.find("scene.edit.save"));
  QStringList visited;
  // The first pass puts the empty name into the list. The walk therefore ends when Tab returns to
  // a name already met, and also at an item that has no name.
  for (QString name; !visited.contains(name);) {
    visited << name;
    QTest::keyClick(&app.view, Qt::Key_Tab);
    QQuickItem* const item = app.view.activeFocusItem();
    name = item->objectName();
    QAccessibleInterface* const heard = QAccessible::queryAccessibleInterface(item);
    EXPECT_TRUE(heard && !heard->text(QAccessible::Name).isEmpty()) << name.toStdString();
    // An item that gets the focus outside the window has to be scrolled into view completely. That
    // may take a while, so it is waited for.
    const auto isInSight = [&] {
      const QRectF place = item->mapRectToScene({0, 0, item->width(), item->height()});
      return QRectF(0, 0, app.view.width(), app.view.height()).contains(place);
    };
    EXPECT_TRUE(QTest::qWaitFor(isInSight, 10'000)) << name.toStdString();
  }
  // Other stops are allowed; the list holds those that must not be missing. The light's entries
  // carry its address in their names.
  EXPECT_THAT(visited, IsSupersetOf<QString>(
                           {"scene.edit.rename", "scene.edit.brightness.slider", "scene.edit.speed",
                            "scene.edit.auto_play", "scene.edit.shuffle",
                            "scene.edit.light.C4:5D:83:20:00:01",
                            "scene.edit.light.C4:5D:83:20:00:01.switch", "scene.edit.reset",
                            "scene.edit.delete", "scene.edit.close", "scene.edit.save"}));
}

TEST_F(PhotoSceneTest, TheWindowsCloseBoxLosesNoSceneUnasked) {
  Photographer app{QDir(home_.path())};
  const SceneModel scene = app.context.scenes.createCustomScene(
      {.name = "Harbour", .colors = {{.cieX = 0.3, .cieY = 0.3}}, .speed = 9});
  app.context.navigator.open("/finish-create-scene", {}, {{"scene", scene.id}});
  // Makes the scene differ from the stored one, so the close box must be refused and a question
  // asked.
  app.click("scene.edit.auto_play");
  EXPECT_FALSE(app.view.close());
  app.click("confirm.cancel");
  app.click("scene.edit.auto_play");          // As it was.
  // With a page on top of the editor the window must ask even though the scene is unchanged,
  // because the two clicks on auto play have cancelled out.
  app.context.navigator.push("/contact-us");  // As the colour wheel, when a light is there.
  // The second round closes the window while the question is already up; that must not count as a
  // yes.
  for (int i = 0; i < 2; ++i) {
    EXPECT_FALSE(app.view.close()) << "a colour may have been picked";
    EXPECT_TRUE(app.find("confirm.action"));
  }
  // Connected before the click, so that the signal can't be missed. It is only noted here.
  bool ends = false;
  QObject::connect(app.view.engine(), &QQmlEngine::quit, &app.view, [&ends] { ends = true; });
  app.click("confirm.action");
  EXPECT_TRUE(QTest::qWaitFor([&ends] { return ends; }));
}

TEST_F(PhotoSceneTest, EditorWithoutLightsLeadsToTheFirst) {
  // No light is added, unlike in the tests above, and Bluetooth is simulated on the app's own
  // clock.
  AppInWindow app{QDir(home_.path()), {}, [](Clock& clock, const Settings&) {
                    return std::make_shared<SimulatedBlePlugin>(clock);
                  }};
  const SceneModel scene =
      app.context.scenes.createCustomScene({.name = "Sea", .colors = {{}}, .speed = 9});
  app.context.navigator.open("/finish-create-scene", {}, {{"scene", scene.id}});
  app.click("scene.edit.add_light");
  EXPECT_TRUE(QTest::qWaitFor([&] { return app.context.navigator.topName() == "/scan"; }));
}

TEST_F(PhotoSceneTest, EditorWithoutASceneSaysSoAndGoes) {
  AppInWindow app{QDir(home_.path())};
  // An empty list is not the same as no list. Without "colors" the parameters count as missing;
  // with an empty list the file is looked at first and the colours after it, which is why the last
  // two cases get different texts.
  const QVariant noColors = QVariant::fromValue(QList<QColor>());
  const QString gone = home_.filePath("gone.png");
  const struct {
    const char* text;
    QVariantMap parameters;
  } cases[] = {
      {"There is no scene to edit here.", {}},
      {"There is no scene to edit here.", {{"scene", 7}}},
      {"The photo or its colours are missing.", {{"imageFile", gone}}},
      {"The photo is no longer there.", {{"imageFile", gone}, {"colors", noColors}}},
      {"No colours were found in the photo.",
       {{"imageFile", picture(Qt::red)}, {"colors", noColors}}},
  };
  for (const auto& c : cases) {
    QString told;
    // The connection writes to a local of this pass, so it is cut before the pass ends.
    const auto watch =
        QObject::connect(&app.context.notices, &Notices::noticeRequested,
                         [&](const QString&, const QString& message) { told = message; });
    app.context.navigator.open("/finish-create-scene", {}, c.parameters);
    // There is no wait: the notice has to come while open() runs.
    EXPECT_EQ(told, c.text);
    EXPECT_EQ(app.context.navigator.topName(), "/finish-create-scene");
    // The page stays until the app's clock has moved on. Advancing it by hand gives both states,
    // before and after, without real waiting.
    app.clock().advance(std::chrono::milliseconds(500));
    EXPECT_EQ(app.context.navigator.topName(), "/");
    QObject::disconnect(watch);
  }
}

TEST_F(PhotoSceneTest, ColorsAreThoseOfThePhoto) {
  ColorLibrary library;
  const auto colorsOf = [&](const QString& file) {
    // result() blocks until the extraction has finished and throws its exception here, in the
    // calling thread. The EXPECT_THROW lines below rely on that.
    const QFuture<PhotoPalette> palette = PhotoPaletteExtractor(library).extractFromFile(file);
    return palette.result().colors;
  };
  const QList<QColor> orange{QColor(255, 129, 66)};
  EXPECT_EQ(colorsOf(picture({200, 100, 50})), orange);
  // The same colour at half opacity must give the same palette, so transparency doesn't shift it.
  EXPECT_EQ(colorsOf(picture({200, 100, 50, 128}, QImage::Format_ARGB32)), orange);
  EXPECT_THROW(colorsOf(noPicture()), std::runtime_error);
  EXPECT_THROW(colorsOf(home_.filePath("gone.png")), std::runtime_error);
  // A well-formed SVG under a .png name: it has to be refused for its kind, not because it is
  // broken.
  const QByteArray drawing = "<svg viewBox='0 0 9 9'><rect width='9' height='9'/></svg>";
  EXPECT_THROW(colorsOf(noPicture(drawing)), std::runtime_error) << "it could name other files";
}

TEST_F(PhotoSceneTest, ItsWhiteIsOneOfScenes) {
  const struct {
    double mired, kelvin;
    // A mired value is turned into kelvin as 1,000,000 / mired: 250 gives 4000, and 100 gives
    // 10,000, which is cut to 6500. With 0 mired the kelvin value counts: 2700.4 is rounded to
    // 2700, while 800 and NaN end at the lower limit of 1000.
    int normalized;
  } cases[] = {{250, 0, 4000}, {100, 0, 6500}, {0, 2700.4, 2700}, {0, 800, 1000}, {0, NAN, 1000}};
  for (const auto& c : cases) {
    const PhotoPalette palette{.colors = {}, .whiteKelvin = c.kelvin, .whiteMired = c.mired};
    EXPECT_EQ(palette.normalizedKelvin(), c.normalized) << c.mired << " mired, " << c.kelvin;
  }
}
