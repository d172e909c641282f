#pragma once

#include <QString>

// Files that are never seen half written, whenever the program ends and however full the disk is.
// After a failure the old file is as it was, and `problem` says why.

bool writeWholeFile(const QString& path, const QByteArray& bytes, QString* problem = nullptr);

// Gives `newFile` the place of `path`, in one step.
bool replaceFile(const QString& path, const QString& newFile, QString* problem = nullptr);
