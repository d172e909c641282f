/*
 * Checks two helpers for pictures from elsewhere: retryUrl() writes the number of an attempt into
 * an address, and isPhoto() judges a file by its content, whatever its name says.
 */
#include "web_picture.h"

#include <gtest/gtest.h>

#include <QImage>
#include <QTemporaryDir>

TEST(RetryUrl, KeepsTheOtherParameters) {
  // An older retry is replaced and the new one goes to the end. An address that is no valid URL
  // still gets its number.
  const struct {
    const char *address, *second;
  } cases[] = {{"https://a.example/b.png", "https://a.example/b.png?retry=2"},
               {"https://a.example/b.png?c=d", "https://a.example/b.png?c=d&retry=2"},
               {"https://a.example/b.png?retry=7&c=d", "https://a.example/b.png?c=d&retry=2"},
               {"http://[b", "http://[b?retry=2"}};
  for (const auto& c : cases) {
    EXPECT_EQ(retryUrl(c.address, 2), QString(c.second));
    // Attempt 0 is the first request and changes nothing, not even a retry that is already there.
    EXPECT_EQ(retryUrl(c.address, 0), QString(c.address));
  }
}

TEST(Photo, IsNoDrawingInDisguise) {
  const QTemporaryDir folder;
  const QByteArray drawing =
      "<svg xmlns='http://www.w3.org/2000/svg'><image href='//share/x.png'/></svg>";
  const QByteArray packed =  // "<svg/>", as gzip makes it.
      QByteArray::fromHex("1f8b08000000000002ffb3292e4bd7b7030049fbb9ac06000000");
  // The last drawing begins after 5000 line breaks, so a look at the first few bytes would not
  // find it.
  const struct {
    const char* name;
    QByteArray content;
  } cases[] = {{"sunset.jpg", drawing},
               {"sunset.png", "<?xml version='1.0'?>\n" + drawing},
               {"sunset", packed},
               {"sunset.svgz", packed},
               {"sunset.svg", QByteArray(5000, '\n') + drawing},
               {"letter.png", "Dear Anna,"}};
  for (const auto& c : cases) {
    QFile file(folder.filePath(c.name));
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    file.write(c.content);
    file.close();
    EXPECT_FALSE(isPhoto(file.fileName())) << c.name;
  }
  EXPECT_FALSE(isPhoto(folder.filePath("gone.jpg")));

  const QString photo = folder.filePath("photo.jpg");
  // The format is given explicitly and wins over the ending, so this is a PNG with the name of a
  // JPEG.
  ASSERT_TRUE(QImage(8, 8, QImage::Format_RGB32).save(photo, "PNG"));
  EXPECT_TRUE(isPhoto(photo)) << "cameras and people name files as they like";
}
