#include "light_identity.h"

#include <stdexcept>

namespace {

[[noreturn]] void refuse(const char* name, const char* message, const QString& value) {
  throw std::invalid_argument(
      qPrintable(QStringLiteral("Invalid argument (%1): %2: %3").arg(name, message, value)));
}

}  // namespace

const QString& requireIdentity(const QString& text, const char* name) {
  if (text.trimmed().isEmpty()) refuse(name, "empty identity", text);
  return text;
}

qint64 requireNonNegative(qint64 value, const char* name) {
  if (value < 0) refuse(name, "must be non-negative", QString::number(value));
  return value;
}

double requireUnitInterval(const char* name, double value) {
  const bool inside = value >= 0 && value <= 1;  // False for what is no number, too.
  if (!inside) refuse(name, "must be finite and in [0, 1]", QString::number(value));
  return value;
}
