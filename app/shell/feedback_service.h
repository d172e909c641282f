#pragma once

#include <QObject>
#include <QStringList>

#include "http_client.h"
#include "object_store_signer.h"
#include "tasks.h"

class ServerEnvironment;

struct FeedbackRequest {
  QString content;
  QString contact;
  QString logArchive;  // Empty: none.
  QStringList screenshots;
};

// For the log, what it says begins with "Exception: "; people read the rest.
struct FeedbackError : std::runtime_error {
  explicit FeedbackError(const QString& message)
      : std::runtime_error("Exception: " + message.toStdString()) {}
};

// Brings what people write, and the files with it, to the vendor. The files go to an object store
// first, with credentials that the vendor's server gives for one submission.
class FeedbackService : public QObject {
  Q_OBJECT

 public:
  using OnProgress = std::function<void(double part)>;

  FeedbackService(Clock& clock, ServerEnvironment& server, QString objectStoreDomain);

  // Throws a FeedbackError that tells why it did not arrive.
  QCoro::Task<void> submitFeedback(FeedbackRequest request, OnProgress onProgress);

 private:
  struct Uploads {
    QStringList screenshots;
    QString logFile;
  };
  QCoro::Task<void> submit(FeedbackRequest request, OnProgress onProgress);
  QCoro::Task<UploadCredentials> fetchUploadCredentials();
  QCoro::Task<Uploads> uploadAttachments(FeedbackRequest request, UploadCredentials credentials,
                                         OnProgress onProgress);
  QCoro::Task<QString> uploadFile(QString path, QString kind, UploadCredentials credentials);

  Clock& clock_;
  ServerEnvironment& server_;
  const QString objectStoreDomain_;
  HttpClient client_;
};
