/*
 * Opens the colour library at the first lookup and keeps, for each function, the first of its
 * symbols that is found. A missing library throws and is tried again at the next call, while a
 * missing function is remembered and only answers false.
 */
#include "color_library.h"

#include "color_maths.h"
#include "log.h"

QFunctionPointer ColorLibrary::find(const char* symbol) {
  if (!library_.isLoaded()) open();
  return library_.resolve(symbol);
}

void ColorLibrary::open() {
  for (const QString& place : places_) {
    library_.setFileName(place);
    if (library_.load()) return;
  }
  const QString problem = QStringLiteral("Failed to load Hue FFI runtime on Windows: %1 (%2)")
                              .arg(places_.join(QStringLiteral(", ")), library_.errorString());
  // Once: most callers have an answer of their own and go on asking.
  if (!std::exchange(saidMissing_, true)) appLog("[ColorLibrary] " + problem);
  throw std::invalid_argument(problem.toStdString());
}

bool LibrarySymbol::isAvailable() {
  if (function_ || isMissing_) return function_;
  // When `find` throws here neither field has changed, so the next call starts over.
  for (const char* symbol : symbols_) {
    function_ = library_.find(symbol);
    if (!function_) continue;
    if (logName_) {
      appLog(QStringLiteral("[HueCppPickerMapper] %1 -> symbol=%2").arg(logName_, symbol));
    }
    return true;
  }
  isMissing_ = true;
  if (logName_) {
    appLog(QStringLiteral("[HueCppPickerMapper] %1 lookup failed, falling back to C++ math.")
               .arg(logName_));
  }
  return false;
}

void LibrarySymbol::fail(int32_t status) const {
  // The last symbol is named even if another variant was called. A missing function is told apart
  // first, because `call` passes -1 for it.
  const std::string name = symbols_.back();
  if (!function_) throw std::runtime_error("The colour library has no " + name);
  throw std::runtime_error(name + " failed with code " + std::to_string(status));
}

QColor toColor(const HueRgb& color) {
  return RgbColor{color.red, color.green, color.blue}.toColor();
}
