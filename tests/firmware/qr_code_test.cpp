/*
 * Paints a QR code into an image, saves it as a PNG and has zbarimg decode the file, so an
 * independent reader judges the result.
 */
#include "qr_code.h"

#include <gtest/gtest.h>

#include <QImage>
#include <QPainter>
#include <QProcess>
#include <QTemporaryDir>

// Read as a phone would read it.
TEST(QrCode, OtherProgramsReadWhatTheLightTold) {
  const QString text = "MT:Y.K9042C00KA0648G00";
  QrCode code;
  code.setProperty("text", text);
  code.setSize({220, 220});
  QImage picture(220, 220, QImage::Format_RGB32);
  QPainter painter(&picture);
  code.paint(&painter);
  painter.end();
  const QTemporaryDir folder;
  ASSERT_TRUE(picture.save(folder.filePath("code.png")));

  QProcess reader;
  reader.start("zbarimg", {"--quiet", "--raw", folder.filePath("code.png")});
  ASSERT_TRUE(reader.waitForFinished());
  // zbarimg ends its output with a newline, which trimmed() takes off.
  EXPECT_EQ(QString::fromUtf8(reader.readAllStandardOutput()).trimmed(), text);
}
