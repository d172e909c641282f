#include "contact_us_controller.h"

#include <QClipboard>
#include <QGuiApplication>

#include "translate.h"

void ContactUsController::copyAddress() {
  QGuiApplication::clipboard()->setText(address_);
  notices_.toast(translate(QStringLiteral("contactUsCopySuccess")), true);
}

#include "moc_contact_us_controller.cpp"
