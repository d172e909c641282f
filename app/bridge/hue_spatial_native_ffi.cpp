/*
 * Turns a frame of the screen into one colour per light by way of the colour library. Films and
 * games share one routine, which first asks whether the library can be used, then calls the
 * variant with sound or else the plain one. A refusal there comes back as an empty list.
 */
#include "hue_spatial_native_ffi.h"

#include "log.h"

std::vector<RenderFixtureColor> HueSpatialNativeFfi::renderVideo(
    const BgraFrame& frame, const std::vector<RenderFixture>& lights,
    const GraphicsAudioLevels* levels) {
  return render(video_, videoWithAudio_, frame, lights, levels);
}

std::vector<RenderFixtureColor> HueSpatialNativeFfi::renderGame(
    const BgraFrame& frame, const std::vector<RenderFixture>& lights,
    const GraphicsAudioLevels* levels) {
  return render(game_, gameWithAudio_, frame, lights, levels);
}

std::vector<RenderFixtureColor> HueSpatialNativeFfi::render(
    Render& plain, RenderWithAudio& withAudio, const BgraFrame& frame,
    const std::vector<RenderFixture>& lights, const GraphicsAudioLevels* levels) {
  // The cached answer knows nothing of the game function, so `plain` is asked as well.
  if (!isAvailable() || !plain.isAvailable() || lights.empty()) return {};
  std::vector<RenderFixtureColor> colors(lights.size());
  const auto count = int32_t(lights.size());
  // The variant with sound is preferred even when `levels` is null, which is then passed on as it
  // is.
  const int32_t status = withAudio.isAvailable()
                             ? withAudio.status(&frame, lights.data(), count, levels, colors.data())
                             : plain.status(&frame, lights.data(), count, colors.data());
  if (status != 0) colors.clear();
  return colors;
}

// Looked for once, for this is asked thirty times a second.
bool HueSpatialNativeFfi::isAvailable() {
  if (isAvailable_) return *isAvailable_;
  try {
    isAvailable_ = library_.find("hue_recovered_spatial_render") && video_.isAvailable();
    if (*isAvailable_) {
      appLog(QStringLiteral("[HueSpatialNativeFfi] 🚀 成功加载 Hue 官方 C++ 空间混色与色彩管线！"));
      return true;
    }
    appLog(QStringLiteral(
        "[HueSpatialNativeFfi] ℹ️ 未能直接加载 hue_recovered_spatial_render: the "
        "library has no such function"));
  } catch (const std::invalid_argument& error) {
    // A failed search is kept too, so it is neither repeated nor logged again for each frame.
    isAvailable_ = false;
    appLog(QStringLiteral(
               "[HueSpatialNativeFfi] ℹ️ 未能直接加载 hue_recovered_spatial_render: ") +
           QString::fromUtf8(error.what()));
  }
  return false;
}
