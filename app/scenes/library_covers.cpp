/*
 * Finds the bytes of a scene's cover, first among the pictures built into the program and then on
 * the web. loadTemplateCover() tries the large address before the small one, and a failure is
 * logged and leads on to the next. An empty result means that no source had a usable picture.
 */
#include "library_covers.h"

#include <QFile>

#include "log.h"
#include "tasks.h"
#include "web_picture.h"

using namespace std::chrono_literals;

namespace {

// Whoever keeps a scene waits for its picture, but not for long.
constexpr Clock::Milliseconds patience = 6s;

QByteArray pictureOfTheProgram(const QString& name) {
  if (name.isEmpty()) return {};
  QFile file(QStringLiteral(":/qt/qml/Vantrel/scene_ui/kit/images/") + name);
  if (file.open(QIODevice::ReadOnly)) return file.readAll();
  appLog(QStringLiteral("读取场景封面资源失败: ") + file.errorString());
  return {};
}

}  // namespace

LibraryCovers::LibraryCovers(Clock& clock)
    : clock_(clock), http_(clock, {.connecting = patience, .receiving = patience}) {}

QCoro::Task<QByteArray> LibraryCovers::loadTemplateCover(LibraryScene scene) {
  const QByteArray own = pictureOfTheProgram(scene.localImageName);
  if (!own.isEmpty()) co_return own;
  QStringList addresses{scene.remoteImageLargeUrl, scene.remoteImageThumbUrl};
  addresses.removeDuplicates();
  // Set once for both addresses: if the large picture fails after 4 of the 6 seconds, the small
  // one has 2 left.
  const Clock::Milliseconds deadline = clock_.elapsed() + patience;
  for (const QString& address : addresses) {
    const Clock::Milliseconds left = deadline - clock_.elapsed();
    if (left <= 0ms) break;
    if (!isWebAddress(address)) continue;
    try {
      const QFuture<HttpAnswer> answer = http_.send(HttpRequest::get(QUrl(address)));
      const HttpAnswer picture = co_await withTimeout(clock_, left, answer, "No picture in time");
      // A body that does not pass is skipped without a log entry, and the next address gets its
      // turn.
      if (isSafePicture(picture.body)) co_return picture.body;
    } catch (const std::exception& error) {
      appLog(QStringLiteral("下载场景封面失败: ") + QString::fromUtf8(error.what()));
    }
  }
  co_return QByteArray();
}
