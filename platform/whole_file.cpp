#include "whole_file.h"

#include <QSaveFile>
#include <filesystem>

namespace {
bool answer(bool isDone, const QString& text, QString* problem) {
  if (!isDone && problem) *problem = text;
  return isDone;
}
}  // namespace

bool writeWholeFile(const QString& path, const QByteArray& bytes, QString* problem) {
  QSaveFile file(path);
  // commit() overlooks a failed flush, and would put an empty file in place of the old one.
  const bool isWritten = file.open(QIODevice::WriteOnly) && file.write(bytes) == bytes.size() &&
                         file.flush() && file.commit();
  return answer(isWritten, file.errorString(), problem);
}

bool replaceFile(const QString& path, const QString& newFile, QString* problem) {
  std::error_code error;
  std::filesystem::rename(newFile.toStdU16String(), path.toStdU16String(), error);
  return answer(!error, QString::fromStdString(error.message()), problem);
}
