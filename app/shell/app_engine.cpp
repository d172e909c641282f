#include "app_engine.h"

AppEngine::AppEngine(const QString& assets, QSize size)
    : window_(std::make_unique<QQuickWindow>()) {
  Q_UNUSED(assets)
  window_->setTitle(QStringLiteral("vantrel"));
  window_->setColor(QColor(0x18, 0x1B, 0x1F));
  window_->resize(size);
  window_->setMinimumSize(size);
  window_->setMaximumSize(size);
  window_->show();
}

AppEngine::~AppEngine() = default;
