/*
 * Lets QML show pictures from the web through an image provider. source() packs a web address into
 * an id that is fit for a URL; the provider unpacks it and starts a Download on the network
 * manager of the loading thread. Once the reply has ended, the picture is decoded or the error
 * kept, and finished() tells the engine to fetch either.
 */
#include "remote_pictures.h"

#include <QImageReader>
#include <QNetworkAccessManager>
#include <QNetworkReply>
#include <QQuickAsyncImageProvider>
#include <QThreadStorage>
#include <algorithm>

#include "web_picture.h"

namespace {

constexpr qint64 mostBytes = 20 * 1000 * 1000;
constexpr int patience = 15000;  // Milliseconds without a byte.

class Download : public QQuickImageResponse {
 public:
  Download(QNetworkAccessManager& network, const QUrl& url, int width) : width_(width) {
    QNetworkRequest request(url);
    request.setTransferTimeout(patience);
    reply_ = network.get(request);
    reply_->setParent(this);
    connect(reply_, &QNetworkReply::downloadProgress, this, [this](qint64 received, qint64 total) {
      // The total is -1 when the server doesn't announce it; then the bytes received so far count.
      if (std::max(received, total) > mostBytes) reply_->abort();
    });
    // The progress alone would let a server that announces much and sends nothing keep us waiting.
    connect(reply_, &QNetworkReply::metaDataChanged, this, [this] {
      const QVariant announced = reply_->header(QNetworkRequest::ContentLengthHeader);
      // Without an announced length this is 0 and passes, which leaves the limit to the progress
      // above.
      if (announced.toLongLong() > mostBytes) reply_->abort();
    });
    connect(reply_, &QNetworkReply::finished, this, [this] {
      if (reply_->error() == QNetworkReply::NoError) {
        decode();
      } else {
        error_ = reply_->errorString();
      }
      // Sent after failures and aborts too, since the engine waits for it before it lets go of the
      // response.
      emit finished();
    });
  }

  QQuickTextureFactory* textureFactory() const override {
    return QQuickTextureFactory::textureFactoryForImage(image_);
  }
  QString errorString() const override { return error_; }
  void cancel() override {
    // Aborting ends the reply and so brings finished() as well. A reply that has ended has already
    // sent it.
    if (reply_->isRunning()) reply_->abort();
  }

 private:
  void decode() {
    QImageReader reader(reply_);
    reader.setAutoTransform(true);
    error_ = problemOfPicture(reader);
    if (!error_.isEmpty()) return;
    const QSize size = reader.size();
    if (width_ > 0 && size.width() > width_) {
      // Keeps the proportions: 4000 by 3000 at a width of 800 becomes 800 by 600. Very flat
      // pictures keep at least one row, and small ones are not enlarged.
      reader.setScaledSize({width_, std::max(1, size.height() * width_ / size.width())});
    }
    image_ = reader.read();
    if (image_.isNull()) error_ = reader.errorString();
  }

  int width_;
  QNetworkReply* reply_;
  QImage image_;
  QString error_;
};

class Provider : public QQuickAsyncImageProvider {
 public:
  QQuickImageResponse* requestImageResponse(const QString& id, const QSize& size) override {
    // Called by the thread that loads pictures, which keeps its connections open from one to the
    // next and closes them when it ends.
    if (!network_.hasLocalData()) network_.setLocalData(new QNetworkAccessManager);
    // Has to match the encoding in source(), whose alphabet has no slash or plus to upset the URL.
    const QByteArray address = QByteArray::fromBase64(id.toLatin1(), QByteArray::Base64UrlEncoding);
    return new Download(*network_.localData(), QUrl(QString::fromUtf8(address)), size.width());
  }

 private:
  QThreadStorage<QNetworkAccessManager*> network_;
};

}  // namespace

RemotePictures::RemotePictures(QQmlEngine& engine) {
  // The engine owns the provider from here on.
  engine.addImageProvider(QStringLiteral("remote"), new Provider);
}

QString RemotePictures::source(const QString& address, int attempt) const {
  if (!isWebAddress(address)) return {};
  const QByteArray id =
      retryUrl(address, attempt)
          .toUtf8()
          .toBase64(QByteArray::Base64UrlEncoding | QByteArray::OmitTrailingEquals);
  return QStringLiteral("image://remote/") + QString::fromLatin1(id);
}

#include "moc_remote_pictures.cpp"
