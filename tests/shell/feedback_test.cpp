/*
 * Drives the feedback page in a real window against a web server inside the test, from the taps to
 * the messages and files that arrive at the desk. The image picker is replaced by one that returns
 * `picked`, so a test fills that list before it taps on add. Answers come through the event loop,
 * so checks of what follows them wait in happens(). A test makes one step of the upload fail with
 * server.answer() and opens a new desk to get working answers again.
 */
#include <gmock/gmock.h>
#include <zip.h>

#include <QJsonArray>
#include <QRandomGenerator>
#include <QTemporaryDir>

#include "app_in_window.h"
#include "feedback_controller.h"
#include "feedback_desk.h"
#include "log.h"

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// The names and contents of an archive.
QMap<QString, QByteArray> unpack(const QByteArray& archive) {
  QMap<QString, QByteArray> files;
  // The 0 leaves the bytes with the caller: libzip reads them in place, so `archive` must live
  // until the zip is discarded.
  zip_source_t* const source =
      zip_source_buffer_create(archive.constData(), archive.size(), 0, nullptr);
  zip_t* const zip = zip_open_from_source(source, ZIP_RDONLY, nullptr);
  if (!zip) return files;
  for (zip_int64_t i = 0; i < zip_get_num_entries(zip, 0); ++i) {
    zip_stat_t facts;
    zip_stat_index(zip, i, 0, &facts);
    // The size is that of the unpacked content, so a single read takes the whole entry.
    QByteArray content(qsizetype(facts.size), '\0');
    zip_file_t* const file = zip_fopen_index(zip, i, 0);
    zip_fread(file, content.data(), facts.size);
    zip_fclose(file);
    files[QString::fromUtf8(facts.name)] = content;
  }
  zip_discard(zip);
  return files;
}

class FeedbackTest : public testing::Test {
 protected:
  void SetUp() override {
    // The lambda looks at `picked` when it is called, not now, so each tap on add can bring other
    // files.
    app.context.pickImages = [this](int) { return finished(picked); };
    app.click("main.tab.3");
    app.click("settings.feedback");
  }

  QString makePicture(const QString& name) {
    QFile file(home.filePath(name));
    EXPECT_TRUE(file.open(QIODevice::WriteOnly));
    pictures[name] = QByteArray(100'000, '\0');
    // Random content makes every picture different, so a mix-up of two uploads would show. Only
    // the first 8 bytes are set, to the signature of a PNG, and the size stays at 100,000. The
    // rest is no real image.
    for (char& byte : pictures[name]) byte = char(QRandomGenerator::global()->generate());
    pictures[name].replace(0, 8, "\x89PNG\r\n\x1a\n");
    file.write(pictures[name]);
    return file.fileName();
  }
  void write(const QString& text) {
    app.click("feedback.description");
    app.type(text);
  }
  // Needs the feedback page to be open: once it is left, the controller is taken out of the
  // container and there is nothing to refer to.
  FeedbackController& controller() { return *app.context.container.find<FeedbackController>(); }
  // Keeps the event loop running while it waits and returns as soon as the condition holds, so the
  // 20 seconds are spent only on a failure.
  bool happens(const std::function<bool()>& holds) { return QTest::qWaitFor(holds, 20'000); }

  const QTemporaryDir home{QDir::tempPath() + "/Jörg-XXXXXX"};  // As in a user's name.
  VendorServer server;
  // The desk and the address of the server must be ready before the app below is built with them.
  // The app is destroyed first, while both are still there.
  std::shared_ptr<FeedbackDesk> desk = openFeedbackDesk(server);
  AppInWindow app{QDir(home.path()), Settings{.server = server.url()}};
  QStringList picked;
  QMap<QString, QByteArray> pictures;
};

}  // namespace

TEST_F(FeedbackTest, ArrivesWithItsPicturesAndTheLog) {
  write("The lamp blinks");
  picked = {makePicture("my #1 100%.png"), makePicture("two.png")};
  app.click("feedback.add");
  app.click("feedback.contact");
  app.type("me@example");
  appLog("A line of this run");
  QList<double> progress;
  // The values are compared exactly, so they are rounded to three decimals first: 0.46666 becomes
  // 0.467. The 0 at the end is the reset after success.
  QObject::connect(&controller(), &FeedbackController::progressChanged,
                   [&, c = &controller()] { progress << std::round(c->progress() * 1000) / 1000; });
  app.click("feedback.submit");
  // Must hold before going on, as the checks below take the first message of the desk.
  ASSERT_TRUE(happens([&] { return app.toast() == "Success: Feedback submitted successfully"; }));
  EXPECT_EQ(app.context.navigator.topName(), "/");
  EXPECT_THAT(progress, ElementsAre(0.1, 0.467, 0.633, 0.8, 1, 0));

  ASSERT_EQ(desk->messages.size(), 1);
  const QJsonObject message = desk->messages.first();
  EXPECT_EQ(message["content"], "The lamp blinks");
  EXPECT_EQ(message["contact"], "me@example");
  EXPECT_TRUE(message["device_model"].isNull());
  const QJsonArray urls = message["screenshots"].toArray();
  ASSERT_EQ(urls.size(), 2);
  // The addresses keep the order in which the pictures were picked. The space, # and % in the
  // first name have a meaning in addresses and must not spoil the upload.
  EXPECT_EQ(desk->files.value(urls[0].toString()), pictures["my #1 100%.png"]);
  EXPECT_EQ(desk->files.value(urls[1].toString()), pictures["two.png"]);
  const auto logs = unpack(desk->files.value(message["log_file"].toString()));
  ASSERT_EQ(logs.size(), 1);
  EXPECT_TRUE(logs.firstKey().endsWith(".log"));
  EXPECT_THAT(logs.first().toStdString(), HasSubstr("A line of this run"));
}

TEST_F(FeedbackTest, TakesNoDrawing) {
  QFile drawing(home.filePath("sunset.jpg"));
  ASSERT_TRUE(drawing.open(QIODevice::WriteOnly));
  // The name says JPEG and the content is SVG, so only a look at the bytes can tell. The good
  // picture picked along with it must still be taken.
  drawing.write("<svg><image href='//share/x.png'/></svg>");
  drawing.close();
  picked = {drawing.fileName(), makePicture("one.png")};
  app.click("feedback.add");
  EXPECT_THAT(controller().screenshots(), ElementsAre(QUrl::fromLocalFile(picked[1])));
  EXPECT_TRUE(happens([&] { return app.toast().contains("can't be read"); }));
}

TEST_F(FeedbackTest, TheWindowAsksBeforeItClosesOnWhatIsBeingTyped) {
  app.click("feedback.contact");
  // A field that has the focus but no text doesn't hold the window back. After the first letter,
  // the same call is refused.
  EXPECT_TRUE(app.view.close());
  app.view.show();
  app.type("me");
  EXPECT_FALSE(app.view.close());
}

TEST_F(FeedbackTest, KeepsWhatWasWrittenUntilItHasArrived) {
  write("Hello");
  picked = {makePicture("one.png")};
  app.click("feedback.add");
  // The upload takes these steps in turn. Each is made to fail in three ways, which gives 9 cases,
  // less the one skipped below.
  const QStringList steps = {"/api/ota.feedback/getUploadToken", "/feedback/",
                             "/api/ota.feedback/add"};
  const struct {
    const char* what;
    WebServer::Reply reply;
    QString word;
  } cases[] = {
      {"the line breaks",
       {.manner = WebServer::Reply::Manner::HangsUp},
       "Check your internet connection"},
      {"refused", {.status = 403, .body = "go away"}, "403"},
      {"no JSON", {.body = "<html>"}, "Error: "},
  };
  for (const QString& step : steps) {
    for (const auto& c : cases) {
      const bool isStored =
          step == "/feedback/" && c.reply.status == 200 && !c.reply.body.isEmpty();
      if (isStored) continue;  // Whatever the store says, it has the file.
      app.context.notices.hide();
      // The old message must be gone first, or the check below could be met by the one from the
      // case before.
      ASSERT_TRUE(happens([&] { return app.toast().isEmpty(); }));
      server.answer(step, [&](const auto&) { return c.reply; });
      app.click("feedback.submit");
      EXPECT_TRUE(happens([&] { return app.toast().contains(c.word); }))
          << c.what << ' ' << qPrintable(step) << ' ' << qPrintable(app.toast());
      EXPECT_FALSE(app.toast().contains("q-signature")) << "the address holds a key";
      EXPECT_FALSE(app.toast().contains("Exception"));
      EXPECT_EQ(controller().description(), "Hello");
      EXPECT_EQ(controller().screenshots().size(), 1);
      // Brings back good answers for every step, so the next case gets as far as the step that it
      // breaks, and the last submission below succeeds.
      desk = openFeedbackDesk(server);
    }
  }
  // Nothing is typed or picked again: what survived all the failures is what gets sent.
  app.click("feedback.submit");
  EXPECT_TRUE(happens([&] { return desk->messages.size() == 1; }));
}

TEST_F(FeedbackTest, AServersErrorPageIsNotForPeople) {
  const struct {
    const char* what;
    QByteArray body;
    const char* shown;
  } cases[] = {
      {"words", "Come back tomorrow", "Error 502: Come back tomorrow"},
      {"a web page", "\n<!DOCTYPE html><p>Bad gateway", "Error 502:"},
      {"no text", QByteArray("\xff\xfe\0", 3), "Error 502:"},
      {"a flood", QByteArray(15'000'000, 'x'), "Error 502: xxx"},
  };
  write("Hello");
  for (const auto& c : cases) {
    app.context.notices.hide();
    server.answer("/api/ota.feedback/getUploadToken",
                  [&](const auto&) { return WebServer::Reply{.status = 502, .body = c.body}; });
    app.click("feedback.submit");
    EXPECT_TRUE(happens([&] { return app.toast().contains(c.shown); })) << c.what;
    EXPECT_FALSE(app.toast().contains("Bad gateway"));
    // The flood brings 15 million letters; the message may show a few of them but must stay short
    // in text and in height.
    EXPECT_LT(app.toast().size(), 600) << c.what;
    EXPECT_LT(app.find("toast")->height(), 300) << c.what;
  }
}

TEST_F(FeedbackTest, WhoLeavesInMidUploadLosesNoPageAndGetsTheirThanks) {
  controller().setDescription("Hello");
  // Called directly and not through a tap, so that no events are handled between sending and
  // leaving.
  controller().submit();
  // Before any answer can come.
  app.context.navigator.pop();
  app.context.navigator.open("/contact-us");
  // Shows that the upload was still under way when the page changed. Success later must not close
  // the page that is open by then.
  ASSERT_TRUE(desk->messages.isEmpty());
  EXPECT_TRUE(happens([&] { return app.toast() == "Success: Feedback submitted successfully"; }));
  EXPECT_EQ(desk->messages.size(), 1);
  EXPECT_EQ(app.context.navigator.topName(), "/contact-us");
}

TEST_F(FeedbackTest, WhoReturnsInMidUploadFindsTheirWordsOnTheirWay) {
  write("Hello");
  controller().submit();
  app.context.navigator.pop();
  // The old controller has to be gone, so that the words found below come from what outlived it
  // and not from the same object.
  ASSERT_TRUE(happens([&] { return !app.context.container.isRegistered<FeedbackController>(); }));
  ASSERT_TRUE(desk->messages.isEmpty());
  app.context.navigator.open("/feedback");
  EXPECT_EQ(controller().description(), "Hello");
  EXPECT_TRUE(controller().submitting()) << "or they would send it again";
  EXPECT_TRUE(happens([&] { return app.toast() == "Success: Feedback submitted successfully"; }));
  EXPECT_EQ(desk->messages.size(), 1);
  // Now the page on top is the feedback page again, so success closes it, unlike when another page
  // has been opened.
  EXPECT_TRUE(happens([&] { return app.context.navigator.topName() == "/"; }));
}

TEST_F(FeedbackTest, WhoLeavesAndWasNotHeardFindsTheirWordsAgain) {
  server.answer("/api/ota.feedback/add",
                [](const auto&) { return WebServer::Reply{.status = 500}; });
  write("Hello");
  picked = {makePicture("my #1 100%.png")};
  app.click("feedback.add");
  app.click("feedback.submit");
  app.context.navigator.pop();
  ASSERT_TRUE(happens([&] { return app.toast().startsWith("Error: "); }));
  // The first round finds "Hello" and leaves "Hello, again"; the second finds that and leaves
  // nothing. Later edits must replace what was kept, and an emptied field must not bring old words
  // back.
  for (const char* next : {"Hello, again", ""}) {
    app.context.navigator.open("/feedback");
    EXPECT_TRUE(controller().description().startsWith("Hello"));
    EXPECT_EQ(app.find("feedback.description")->property("text"), controller().description());
    EXPECT_EQ(controller().screenshots().size(), 1);
    controller().setDescription(next);
    QTest::keyClick(&app.view, Qt::Key_Escape);
    ASSERT_TRUE(happens([&] { return !app.context.container.isRegistered<FeedbackController>(); }));
  }
  app.context.navigator.open("/feedback");
  EXPECT_EQ(controller().description(), "");
}

TEST_F(FeedbackTest, TheKeyboardReachesAPicture) {
  picked = {makePicture("1.png"), makePicture("2.png")};
  app.click("feedback.add");
  app.find("feedback.description")->forceActiveFocus();
  // Two tabs from the description lead to the second picture and the space bar removes it, which
  // is why 1.png is the one left. The focus must then move on to the add button, since the item
  // that had it is gone.
  for (const Qt::Key key : {Qt::Key_Tab, Qt::Key_Tab, Qt::Key_Space}) {
    QTest::keyClick(&app.view, key);
  }
  ASSERT_EQ(controller().screenshots().size(), 1);
  EXPECT_EQ(controller().screenshots().first().fileName(), "1.png");
  EXPECT_TRUE(app.find("feedback.add")->hasActiveFocus());
}

TEST_F(FeedbackTest, TakesFourPicturesAtMost) {
  picked = {makePicture("1.png"), makePicture("2.png"), makePicture("3.png")};
  app.click("feedback.add");
  // With three taken there is room for one of these two: 4.png is accepted and 5.png causes the
  // message. The add button hides at four and returns when one is removed.
  picked = {makePicture("4.png"), makePicture("5.png")};
  app.click("feedback.add");
  EXPECT_TRUE(happens([&] { return app.toast().contains("up to 4"); }));
  EXPECT_EQ(controller().screenshots().size(), 4);
  EXPECT_FALSE(app.shows("feedback.add"));
  app.click("feedback.remove.0");
  EXPECT_EQ(controller().screenshots().first().fileName(), "2.png");
  EXPECT_TRUE(app.shows("feedback.add"));
}

TEST_F(FeedbackTest, NeedsAWordOrAPicture) {
  app.click("feedback.submit");
  EXPECT_TRUE(happens([&] { return app.toast().contains("provide a description"); }));
  // The refusal comes before any request is sent.
  EXPECT_TRUE(server.requests().isEmpty());
}

TEST_F(FeedbackTest, ATapBesideTheFieldsEndsTheWriting) {
  write("Hello");
  // The middle of the window, 20 above its lower edge, lies beside the fields. The letter typed
  // next must reach none of them.
  QTest::mouseClick(&app.view, Qt::LeftButton, {}, {app.view.width() / 2, app.view.height() - 20});
  app.type("x");
  EXPECT_EQ(controller().description(), "Hello");
  QTest::keyClick(&app.view, Qt::Key_Escape);
  EXPECT_EQ(app.context.navigator.topName(), "/") << "the keyboard still serves the page";
}
