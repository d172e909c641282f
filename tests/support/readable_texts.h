#pragma once

#include <QString>
#include <ostream>

// What a failed comparison of texts shows.
inline void PrintTo(const QString& text, std::ostream* out) {
  *out << '"' << text.toStdString() << '"';
}
