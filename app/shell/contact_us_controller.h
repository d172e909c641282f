#pragma once

#include <QtQml/qqml.h>

#include "container.h"
#include "notices.h"

// Where people find help: an address, and a button that copies it.
class ContactUsController : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  Q_PROPERTY(QString address READ address CONSTANT)

 public:
  ContactUsController(QString address, Notices& notices)
      : address_(std::move(address)), notices_(notices) {}
  const QString& address() const { return address_; }
  Q_INVOKABLE void copyAddress();

 protected:
  // What it said belongs to its page.
  void onClose() override { notices_.hide(); }

 private:
  const QString address_;
  Notices& notices_;
};
