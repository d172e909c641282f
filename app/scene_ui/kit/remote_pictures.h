#pragma once

#include <QObject>
#include <QQmlEngine>

// Pictures from a server, for `Image { source: RemotePictures.source(address, attempt) }`. Only web
// addresses are followed, and neither a huge file nor a huge picture is taken in.
class RemotePictures : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON

 public:
  // Installs the loader; so it has to be made this way, and not by QML itself.
  explicit RemotePictures(QQmlEngine& engine);
  static RemotePictures* create(QQmlEngine* engine, QJSEngine*) {
    return new RemotePictures(*engine);
  }

  // Empty for what is no web address. `attempt` counts the repetitions, which caches must not
  // answer.
  Q_INVOKABLE QString source(const QString& address, int attempt = 0) const;
};
