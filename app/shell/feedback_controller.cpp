#include "feedback_controller.h"

#include "log.h"
#include "log_archive.h"
#include "translate.h"
#include "web_picture.h"

void FeedbackController::onInit() {
  if (submitting()) return;  // The page is back before the message has arrived.
  const FeedbackRequest unsent = std::exchange(*services_.unsent, {});
  setDescription(unsent.content);
  setContact(unsent.contact);
  QList<QUrl> pictures;
  for (const QString& path : unsent.screenshots) pictures << QUrl::fromLocalFile(path);
  storeScreenshots(pictures);
}

void FeedbackController::onClose() {
  if (!submitting() && !hasArrived_) *services_.unsent = written();
}

FeedbackRequest FeedbackController::written() const {
  FeedbackRequest request{.content = description(), .contact = contact()};
  for (const QUrl& picture : screenshots()) request.screenshots << picture.toLocalFile();
  return request;
}

void FeedbackController::tell(const char* title, const char* message) {
  if (notices_) {
    notices_->notify(translate(QString::fromLatin1(title)),
                     translate(QString::fromLatin1(message)));
  }
}

void FeedbackController::pickScreenshots() { spawn(addPicked(), "[Feedback]"); }

QCoro::Task<void> FeedbackController::addPicked() {
  const auto alive = keepAlive();
  if (screenshots().size() >= maxScreenshots) {
    tell("Tip", "maxImagesTip");
    co_return;
  }
  QStringList picked;
  try {
    picked = co_await services_.pickImages(maxScreenshots - int(screenshots().size()));
  } catch (...) {
    appLog(QStringLiteral("Error picking images: ") + describe(std::current_exception()));
  }
  if (picked.removeIf(std::not_fn(isPhoto)) > 0) tell("Error", "photo_not_read");
  // The system's window may allow more than was asked for.
  QList<QUrl> changed = screenshots();
  for (const QString& path : picked) changed << QUrl::fromLocalFile(path);
  if (changed.size() > maxScreenshots) tell("Tip", "maxImagesTip");
  storeScreenshots(changed.mid(0, maxScreenshots));
}

void FeedbackController::removeScreenshot(int index) {
  QList<QUrl> left = screenshots();
  if (submitting() || index < 0 || index >= left.size()) return;
  left.removeAt(index);
  storeScreenshots(left);
}

void FeedbackController::submit() {
  if (submitting()) return;
  if (description().isEmpty() && screenshots().isEmpty()) {
    return tell("Error", "missingContentTip");
  }
  spawn(send(), "[Feedback]");
}

QCoro::Task<void> FeedbackController::send() {
  const auto alive = keepAlive();  // Who leaves the page has written all the same.
  storeSubmitting(true);
  storeProgress(0);
  FeedbackRequest request = written();
  QString problem;
  try {
    request.logArchive = co_await compressLogs(services_.log, services_.storage);
    if (!notices_) co_return;
    const FeedbackService::OnProgress onProgress = [this](double part) { storeProgress(part); };
    co_await services_.feedback.submitFeedback(request, onProgress);
  } catch (const std::exception& error) {
    problem = QString::fromUtf8(error.what());
    appLog(QStringLiteral("Feedback submission error: ") + problem);
  }
  storeSubmitting(false);
  storeProgress(0);
  if (!problem.isEmpty() && isClosed()) *services_.unsent = request;
  if (problem.isEmpty()) {
    hasArrived_ = true;
    emit submitted();
    tell("Success", "feedbackSuccess");
  } else if (notices_) {
    notices_->notify(translate(QStringLiteral("Error")),
                     problem.remove(QStringLiteral("Exception: ")), false, 5000);
  }
}

#include "moc_feedback_controller.cpp"
