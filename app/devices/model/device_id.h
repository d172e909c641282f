#pragma once

#include <QString>

// Systems write the same address in capitals or not. The stored spelling stays as it is.
inline bool sameDeviceId(const QString& a, const QString& b) {
  return a.compare(b, Qt::CaseInsensitive) == 0;
}
