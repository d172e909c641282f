#pragma once

#include <QByteArray>
#include <QString>

class QSaveFile;

// Writes a file completely, or leaves it as it was: on a full disk, and when the program is killed
// on the way. `problem` gets the system's words for a failure.
bool writeWholeFile(const QString& path, const QByteArray& content, QString* problem = nullptr);

// The end of a file that was written piece by piece. QSaveFile::commit() alone overlooks what did
// not fit on the disk any more.
bool commitWhole(QSaveFile& file);
