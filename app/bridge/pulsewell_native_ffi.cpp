/*
 * Loads the engine library at the first question, checks that it is complete and creates one
 * engine, which later calls share. Setting fixtures and reading outputs both go through open(),
 * which does its work once. After a failure the function pointers stay null, so fixtures are
 * ignored and the outputs are empty.
 */
#include "pulsewell_native_ffi.h"

#include <QCoreApplication>
#include <algorithm>
#include <cstring>
#include <stdexcept>

#include "log.h"

namespace {

constexpr int32_t kSampleRate = 48'000;
constexpr int32_t kMostOutputs = 128;

// What the engine must have, used here or not: one that lacks any of it is another engine.
constexpr const char* kRequired[] = {"pulsewell_engine_destroy",
                                     "pulsewell_engine_set_intensity",
                                     "pulsewell_engine_set_palette",
                                     "pulsewell_engine_set_master_brightness",
                                     "pulsewell_engine_process_pcm",
                                     "pulsewell_engine_process_tick",
                                     "pulsewell_engine_advance_interpolation"};

}  // namespace

QStringList PulsewellNativeFfi::usualPlaces() {
  return {QCoreApplication::applicationDirPath() + "/pulsewell", QStringLiteral("pulsewell")};
}

void PulsewellNativeFfi::setSpatialFixtures(const std::vector<PulsewellFixture>& fixtures) {
  open();
  // The pointer is set only after the engine was created, so this test covers a null engine too.
  if (setFixtures_ && !fixtures.empty()) {
    setFixtures_(engine_, fixtures.data(), int32_t(fixtures.size()));
  }
}

std::vector<PulsewellSpatialOutput> PulsewellNativeFfi::spatialOutputs() {
  open();
  if (!outputs_) return {};
  std::vector<PulsewellSpatialOutput> outputs(kMostOutputs);
  const int32_t count = outputs_(engine_, outputs.data(), kMostOutputs);
  // The engine's count is held to the room it was given: -1 yields an empty list, 200 yields 128
  // entries.
  outputs.resize(size_t(std::clamp(count, 0, kMostOutputs)));
  return outputs;
}

QString PulsewellNativeFfi::deviceIdOf(const PulsewellSpatialOutput& output) {
  // An id that fills all 64 bytes has no zero; end is then the end of the array, and nothing past
  // it is read.
  const auto* const end = std::find(std::begin(output.device_id), std::end(output.device_id), '\0');
  return QString::fromLatin1(output.device_id, end - output.device_id);
}

void PulsewellNativeFfi::open() {
  // The flag is set before the attempt, so a failed load is neither repeated nor logged again by
  // this object.
  if (std::exchange(isOpened_, true)) return;
  for (const QString& place : places_) {
    library_.setFileName(place);
    // The first place that loads wins. If none does, the library keeps the last one, and require()
    // reports its error.
    if (library_.load()) break;
  }
  try {
    const auto create = reinterpret_cast<void* (*)(int32_t)>(require("pulsewell_engine_create"));
    // Checked before create is called, so an incomplete library makes no engine.
    for (const char* const symbol : kRequired) require(symbol);
    engine_ = create(kSampleRate);
  } catch (const std::runtime_error& error) {
    appLog(QStringLiteral("[PulsewellNativeFfi] ❌ 未加载 C++ DSP 动态库，手机律动不可用: ") +
           QString::fromUtf8(error.what()));
    return;
  }
  if (!engine_) {
    appLog(QStringLiteral("[PulsewellNativeFfi] ❌ C++ DSP 引擎创建失败，手机律动不可用"));
    return;
  }
  appLog(QStringLiteral(
      "[PulsewellNativeFfi] 🚀 成功加载 Hue 官方 C++ 原生 DSP 律动引擎 (含色彩拓扑)！"));
  const auto fixtures = library_.resolve("pulsewell_engine_set_spatial_fixtures");
  const auto outputs = library_.resolve("pulsewell_engine_get_spatial_outputs");
  if (!fixtures || !outputs) return;  // One is of no use without the other.
  setFixtures_ = reinterpret_cast<decltype(setFixtures_)>(fixtures);
  outputs_ = reinterpret_cast<decltype(outputs_)>(outputs);
}

QFunctionPointer PulsewellNativeFfi::require(const char* symbol) {
  // QLibrary::resolve() would try to load the library again by itself, hence the test first.
  const QFunctionPointer function = library_.isLoaded() ? library_.resolve(symbol) : nullptr;
  if (function) return function;
  throw std::runtime_error(library_.isLoaded() ? std::string("it has no ") + symbol
                                               : library_.errorString().toStdString());
}
