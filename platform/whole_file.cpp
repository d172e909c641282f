/*
 * Writes through QSaveFile, which replaces the target at commit() alone; a failure in any step
 * before leaves the old file.
 */
#include "whole_file.h"

#include <QSaveFile>

bool commitWhole(QSaveFile& file) {
  // After cancelWriting(), commit() discards the new content and returns false.
  if (!file.flush()) file.cancelWriting();
  return file.commit();
}

bool writeWholeFile(const QString& path, const QByteArray& content, QString* problem) {
  QSaveFile file(path);
  const bool isWhole =
      file.open(QIODevice::WriteOnly) && file.write(content) == content.size() && commitWhole(file);
  if (!isWhole && problem) *problem = file.errorString();
  return isWhole;
}
