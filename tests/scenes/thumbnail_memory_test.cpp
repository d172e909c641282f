/*
 * Measures by how much making a thumbnail raises the peak memory of the process, for a very long
 * and a very large picture.
 */
#include <gtest/gtest.h>
#include <sys/resource.h>

#include <QBuffer>
#include <QImage>

#include "scene_thumbnail_cache.h"

TEST(SquareThumbnail, CostsLittleWhateverThePictureIs) {
  const struct {
    const char* what;
    QSize size;
    const char* format;
  } cases[] = {
      {"a thin line", {30'000, 1}, "PNG"},
      {"a photo of 108 megapixels", {12'000, 9'000}, "JPG"},
  };
  for (const auto& c : cases) {
    QBuffer file;
    {
      // The block frees the picture before measuring. The peak never falls, so making it has
      // already counted, and the difference shows only what the thumbnail needs beyond that.
      QImage picture(c.size, QImage::Format_Grayscale8);
      picture.fill(Qt::white);
      ASSERT_TRUE(picture.save(&file, c.format));
    }
    rusage before{}, after{};
    getrusage(RUSAGE_SELF, &before);
    const QImage thumbnail = QImage::fromData(makeSquareThumbnail(file.data(), 200));
    getrusage(RUSAGE_SELF, &after);
    EXPECT_EQ(thumbnail.size(), QSize(200, 200)) << c.what;
    EXPECT_LT(after.ru_maxrss - before.ru_maxrss, 200'000) << c.what << ", in kilobytes";
  }
}
