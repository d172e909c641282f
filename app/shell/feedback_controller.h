#pragma once

#include <QtQml/qqml.h>
#include <QPointer>
#include <QUrl>

#include "container.h"
#include "feedback_service.h"
#include "image_picker.h"
#include "notices.h"
#include "observable.h"

class DebugLog;
class Storage;

// The page on which people write to the makers of the program.
class FeedbackController : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  ADJUSTABLE(FeedbackController, QString, description, setDescription)
  ADJUSTABLE(FeedbackController, QString, contact, setContact)
  OBSERVABLE(FeedbackController, QList<QUrl>, screenshots, storeScreenshots)
  OBSERVABLE(FeedbackController, bool, submitting, storeSubmitting, false)
  OBSERVABLE(FeedbackController, double, progress, storeProgress, 0)

 public:
  static constexpr int maxScreenshots = 4;

  struct Services {
    FeedbackService& feedback;
    Notices& notices;
    DebugLog& log;
    const Storage& storage;
    ImagePicker pickImages;
    // What was written and has not arrived: the page begins with it when it is opened again.
    std::shared_ptr<FeedbackRequest> unsent;
  };
  explicit FeedbackController(Services services)
      : services_(std::move(services)), notices_(&services_.notices) {}

  Q_INVOKABLE void pickScreenshots();
  Q_INVOKABLE void removeScreenshot(int index);
  Q_INVOKABLE void submit();
  Q_INVOKABLE void hideNotice() { notices_->hide(); }

 signals:
  // It has arrived: the page is no longer needed.
  void submitted();

 protected:
  void onInit() override;
  void onClose() override;

 private:
  FeedbackRequest written() const;
  QCoro::Task<void> addPicked();
  QCoro::Task<void> send();
  void tell(const char* title, const char* message);

  const Services services_;
  bool hasArrived_ = false;
  // A submission may outlive not only its page but the whole application.
  const QPointer<Notices> notices_;
};
