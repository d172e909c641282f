#include "photo_scene.h"

#include <QElapsedTimer>

#include "log.h"
#include "photo_palette_extractor.h"
#include "scene_thumbnail_cache.h"
#include "translate.h"

namespace {

// For the support: what was found in the photo, and how long it took.
void logPalette(const PhotoPalette& palette, qint64 milliseconds) {
  appLog(QStringLiteral("[CreateSceneTrace] extracted native scene temperature rawKelvin=%1 "
                        "rawMired=%2 normalizedKelvin=%3")
             .arg(palette.whiteKelvin, 0, 'f', 2)
             .arg(palette.whiteMired, 0, 'f', 2)
             .arg(palette.normalizedKelvin()));
  appLog(QStringLiteral("✅ 原生颜色提取完成，耗时: %1ms").arg(milliseconds));
  appLog(QStringLiteral("最终提取到 %1 种颜色").arg(palette.colors.size()));
  for (qsizetype i = 0; i < palette.colors.size(); ++i) {
    const QColor& color = palette.colors[i];
    const QColor hsl = color.toHsl();
    appLog(QStringLiteral("最终颜色 %1: ARGB(%2, %3, %4, %5) - HSL(%6°, %7%, %8%)")
               .arg(i)
               .arg(color.alpha())
               .arg(color.red())
               .arg(color.green())
               .arg(color.blue())
               .arg(std::max(0.f, hsl.hslHueF()) * 360, 0, 'f', 2)
               .arg(hsl.hslSaturationF() * 100, 0, 'f', 2)
               .arg(hsl.lightnessF() * 100, 0, 'f', 2));
  }
}

Navigator::Route paletteDialog(const QString& file, const PhotoPalette& palette,
                               const QColor& white) {
  return {
      .name = {},
      .page = QUrl(QStringLiteral("qrc:/qt/qml/Vantrel/scene_ui/editor/PhotoPaletteDialog.qml")),
      .properties =
          [=](Container&, const RouteArguments&) {
            return QVariantMap{{QStringLiteral("photo"), pictureUrl(file)},
                               {QStringLiteral("colors"), QVariant::fromValue(palette.colors)},
                               {QStringLiteral("white"), white}};
          },
      .transition = Navigator::Transition::Fade,
      .kind = Navigator::Kind::Dialog};
}

}  // namespace

QCoro::Task<void> createSceneFromPhoto(PhotoSceneServices services) {
  const QStringList files = co_await services.pickImages(1);
  if (files.isEmpty()) co_return;
  const QString file = files.first();

  PhotoPalette palette;
  try {
    QElapsedTimer time;
    time.start();
    PhotoPaletteExtractor extractor(services.colors.library);
    palette = co_await extractor.extractFromFile(file);
    logPalette(palette, time.elapsed());
  } catch (const std::exception& error) {
    appLog(QStringLiteral("颜色提取失败: ") + QString::fromUtf8(error.what()));
    services.notices.toast(translate(QStringLiteral("photo_not_read")));
    co_return;
  }

  const int kelvin = palette.normalizedKelvin();
  const QVariant isWanted = co_await services.navigator.show(
      paletteDialog(file, palette, services.colors.colorOfKelvin(kelvin)));
  if (!isWanted.toBool()) co_return;
  services.navigator.open(QStringLiteral("/finish-create-scene"), {},
                          {{QStringLiteral("imageFile"), file},
                           {QStringLiteral("colors"), QVariant::fromValue(palette.colors)},
                           {QStringLiteral("colorTemperature"), kelvin}});
  appLog(QStringLiteral("[CreateSceneTrace] route push finishCreateScene colorTemperature=%1")
             .arg(kelvin));
}
