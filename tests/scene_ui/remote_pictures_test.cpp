/*
 * Puts a RemotePicture in a view, lets it load from a web server whose replies the test decides,
 * and checks how often it asks, what it refuses and how a stored photo is drawn. show() creates
 * the item and sets its address, then loads() waits until nothing more is to come and reads the
 * item's own verdict. For refused drawings the verdict is not enough: a message handler also
 * counts what Qt's SVG code says meanwhile.
 */
#include "remote_pictures.h"

#include <gmock/gmock.h>

#include <QBuffer>
#include <QFile>
#include <QImage>
#include <QQuickItem>
#include <QTemporaryDir>
#include <QTest>

#include "gallery_view.h"
#include "web_server.h"

using testing::ElementsAre;

namespace {

QByteArray png(const QImage& image) {
  // Needs no open(), since the image writer opens a closed device by itself.
  QBuffer buffer;
  image.save(&buffer, "PNG");
  return buffer.data();
}

QImage picture(int width, int height, QImage::Format format = QImage::Format_RGB32) {
  QImage image(width, height, format);
  // A new QImage has undefined content until it is filled.
  image.fill(0);
  return image;
}

QQuickItem& show(GalleryView& view, const QString& address) {
  QQuickItem* item = view.add("RemotePicture { width: 140; height: 86 }");
  // Set as a property and not written into the QML text, so that no address needs quoting.
  item->setProperty("address", address);
  return *item;
}

// Whether it comes, at last.
bool loads(QQuickItem& picture) {
  QObject* image = nullptr;
  for (QObject* child : picture.children()) {
    // Found by class name, because QQuickImage is not part of Qt's public headers.
    if (child->inherits("QQuickImage")) image = child;
  }
  // The order follows the status values of QML's Image, which arrive here as plain numbers.
  enum Status { Null, Ready, Loading, Error };
  const auto isAtRest = [&] {
    const int status = image->property("status").toInt();
    // Attempts count from 0, so 2 is the third. An error before that is followed by another try
    // and is not the end.
    const bool isLastAttempt = picture.property("attempt").toInt() == 2;
    return status == Null || status == Ready || (status == Error && isLastAttempt);
  };
  EXPECT_TRUE(QTest::qWaitFor(isAtRest, 60'000));
  return picture.property("loaded").toBool();
}

// Drawings may name files of this computer and of its network, which must not even be opened.
int openedDrawings = 0;
// Qt takes a plain function as handler, hence the global counter. Messages of other categories are
// swallowed while it is installed.
void countOpenedDrawings(QtMsgType, const QMessageLogContext& context, const QString&) {
  if (qstrcmp(context.category, "qt.svg") == 0) ++openedDrawings;
}

}  // namespace

TEST(RemotePicture, IsAskedForThreeTimes) {
  WebServer server([](const WebServer::Request&) { return WebServer::Reply{.status = 500}; });
  GalleryView view({.page = ""});
  QQuickItem& picture = show(view, server.url("/lake.png?size=large"));
  EXPECT_FALSE(loads(picture));
  QTest::qWait(1000);  // A fourth would come now.
  // The first request is unchanged. Later ones carry their number, joined with & because the
  // address already has a query.
  EXPECT_THAT(server.targets(), ElementsAre("/lake.png?size=large", "/lake.png?size=large&retry=1",
                                            "/lake.png?size=large&retry=2"));
}

TEST(RemotePicture, ComesWhenTheServerHasRecovered) {
  int asked = 0;
  WebServer server([&](const WebServer::Request&) {
    // Requests 1 and 2 fail and the third gets the picture, just within the number of attempts.
    return ++asked < 3 ? WebServer::Reply{.status = 500}
                       : WebServer::Reply{.body = png(picture(600, 400))};
  });
  GalleryView view({.page = ""});
  QQuickItem& shown = show(view, server.url("/lake.png"));
  EXPECT_TRUE(loads(shown));
}

TEST(RemotePicture, TakesNothingInThatCouldDoHarm) {
  const QTemporaryDir folder;
  const QString file = folder.filePath("own.png");
  picture(10, 10).save(file);
  const QByteArray drawing =
      "<svg xmlns='http://www.w3.org/2000/svg' width='9' height='9'><image href='//share/x.png'/>"
      "</svg>";
  // The two large ones are large in one respect only: 48 million pixels of one bit pack into a
  // small file, and the other sends a tiny picture but announces 100 million bytes.
  const std::map<QString, WebServer::Reply> replies{
      {"/good", {.body = png(picture(10, 10))}},
      {"/drawing", {.body = drawing}},
      {"/manyPixels", {.body = png(picture(8000, 6000, QImage::Format_Mono))}},
      {"/manyBytes", {.body = png(picture(10, 10)), .announcedSize = 100'000'000}}};
  // Looked up by path, without the query, so repeated requests get the same reply.
  WebServer server([&](const WebServer::Request& request) { return replies.at(request.path); });
  const struct {
    QString address;
    bool isTaken;
  } cases[] = {{server.url("/good"), true},
               {server.url("/drawing"), false},
               {server.url("/manyPixels"), false},
               {server.url("/manyBytes"), false},
               {QUrl::fromLocalFile(file).toString(), false},
               {file, false}};
  const auto before = qInstallMessageHandler(countOpenedDrawings);
  for (const auto& c : cases) {
    GalleryView view({.page = ""});
    EXPECT_EQ(loads(show(view, c.address)), c.isTaken) << qPrintable(c.address);
  }
  qInstallMessageHandler(before);
  // A drawing could be opened first and refused afterwards, which the property alone would not
  // show.
  EXPECT_EQ(openedDrawings, 0);
}

// Left half red, right half blue, and the note of a phone that the left side is to be above.
TEST(RemotePicture, AScenesPhotoStandsUprightAndNothingShinesThroughIt) {
  QImage photo = picture(80, 80);
  photo.fill(Qt::blue);
  for (int y = 0; y < 80; ++y) {
    for (int x = 0; x < 40; ++x) photo.setPixelColor(x, y, Qt::red);
  }
  QBuffer jpeg;
  ASSERT_TRUE(photo.save(&jpeg, "JPG"));
  const QByteArray turned = QByteArray::fromHex(
      "FFE1 0022 457869660000 4D4D002A00000008 0001 0112 0003 00000001 00060000 00000000");
  const QTemporaryDir folder;
  QFile file(folder.filePath("photo.jpg"));
  ASSERT_TRUE(file.open(QFile::WriteOnly));
  // A JPEG begins with a marker of two bytes, and the note has to follow it directly.
  file.write(QByteArray(jpeg.data()).insert(2, turned));
  file.close();

  GalleryView view({.page = "", .reducedMotion = true});
  // The disc is green below the photo and half transparent as a whole. Were photo and ground faded
  // separately, the green would show through the photo.
  QQuickItem* disc = view.add("SceneDisc { colors: ['#00FF00']; opacity: 0.5; side: 80 }");
  disc->setProperty("picture", QUrl::fromLocalFile(file.fileName()));
  const auto colorAt = [&](int y) { return view.grabWindow().pixelColor(50, y); };
  // Pure red at half opacity over a dark page is about 128, so 100 leaves some room.
  const auto isRed = [&] { return colorAt(20).red() > 100; };
  EXPECT_TRUE(QTest::qWaitFor(isRed, 5000));
  EXPECT_GT(colorAt(60).blue(), 100);
  EXPECT_LT(colorAt(20).green(), 40) << "the page alone shines through";
}
