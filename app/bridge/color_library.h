#pragma once

#include <QColor>
#include <QCoreApplication>
#include <QLibrary>
#include <QStringList>
#include <cstdint>
#include <stdexcept>
#include <vector>

#include "tintmill.h"

// The colour library `tintmill`, opened at the first question.
class ColorLibrary {
 public:
  // Beside the program, or else where the system keeps its libraries. Qt adds "lib", ".so" or
  // ".dll" as the system wants them.
  static QStringList usualPlaces() {
    return {QCoreApplication::applicationDirPath() + "/tintmill", QStringLiteral("tintmill")};
  }
  explicit ColorLibrary(const QStringList& places = usualPlaces()) : places_(places) {}

  // Null when the library has no such function. Throws std::invalid_argument when there is no
  // library; the next call looks for it again.
  QFunctionPointer find(const char* symbol);

 private:
  void open();

  const QStringList places_;
  QLibrary library_;
  bool saidMissing_ = false;
};

// What a function of the library is called, and whether the library at hand has it.
class LibrarySymbol {
 public:
  // Newer libraries have better variants of some functions, so the first symbol found counts. The
  // last one is what every library calls it. With a name for the log, the choice is told there.
  LibrarySymbol(ColorLibrary& library, std::vector<const char*> symbols,
                const char* logName = nullptr)
      : library_(library), symbols_(std::move(symbols)), logName_(logName) {}

  // Looks it up once. Throws as ColorLibrary::find does.
  bool isAvailable();

 protected:
  [[noreturn]] void fail(int32_t status) const;
  QFunctionPointer function_ = nullptr;

 private:
  ColorLibrary& library_;
  const std::vector<const char*> symbols_;
  const char* const logName_;
  bool isMissing_ = false;
};

// LibraryFunction<decltype(hue_recovered_…)>: a function of tintmill.h that nobody links.
template <typename Signature>
class LibraryFunction;

template <typename... Args>
class LibraryFunction<int32_t(Args...)> : public LibrarySymbol {
 public:
  using LibrarySymbol::LibrarySymbol;

  // False when the function is missing or fails.
  bool tryCall(Args... args) { return isAvailable() && status(args...) == 0; }

  // Throws std::runtime_error when the function is missing or fails.
  void call(Args... args) {
    if (const int32_t result = isAvailable() ? status(args...) : -1; result != 0) fail(result);
  }

  // Only for a function that is available.
  int32_t status(Args... args) const {
    return reinterpret_cast<int32_t (*)(Args...)>(function_)(args...);
  }
};

// In 8-bit steps, as a screen shows it.
QColor toColor(const HueRgb& color);
