#include "reverse/run_configuration.h"

#include <algorithm>
#include <initializer_list>
#include <string_view>

#include "reverse/environment_texts.h"

namespace hue_reverse {
namespace {

enum class ModeClass {
  None,
  ProcessImage,
  ExtractAndWhite,
  Strict,
  SelectionOnly,
  PostsortOnly,
  Local
};

struct Mode {
  ModeClass kind;
  std::string_view label;
  std::initializer_list<std::string_view> spellings;
};

const Mode kModes[] = {
    {ModeClass::ProcessImage,
     "process_image_for_hue_app",
     {"process_image_for_hue_app", "PROCESS_IMAGE_FOR_HUE_APP", "ios_process", "IOS_PROCESS"}},
    {ModeClass::ExtractAndWhite,
     "extract_palette_and_white",
     {"", "extract_palette_and_white", "EXTRACT_PALETTE_AND_WHITE", "ios_extract", "IOS_EXTRACT"}},
    {ModeClass::Strict,
     "strict_so",
     {"strict_so", "STRICT_SO", "native_research", "NATIVE_RESEARCH"}},
    {ModeClass::SelectionOnly, "selection_only", {"selection_only", "SELECTION_ONLY"}},
    {ModeClass::PostsortOnly, "postsort_only", {"postsort_only", "POSTSORT_ONLY"}},
    {ModeClass::Local,
     "product_local",
     {"full_local", "FULL_LOCAL", "product_local", "PRODUCT_LOCAL"}},
};
const Mode kNoMode = {ModeClass::None, "baseline", {}};

bool IsOneOf(std::string_view text, std::initializer_list<std::string_view> spellings) {
  return std::find(spellings.begin(), spellings.end(), text) != spellings.end();
}

const Mode& ReadMode() {
  const std::string text = ReadEnvText("HUE_NATIVE_WRAPPER_MODE");
  for (const Mode& mode : kModes) {
    if (IsOneOf(text, mode.spellings)) return mode;
  }
  return kNoMode;
}

void ReadClustering(WrapperSettings& settings, ExtractorParams& params) {
  settings.salient = !settings.strictSo;
  settings.flatten = settings.strictSo || IsEnvFlagSet("HUE_NATIVE_REVERSE_CLUSTER_FLATTEN");
  settings.shvAxis = IsOneOf(ReadEnvText("HUE_NATIVE_REVERSE_CLUSTER_AXIS_MODE"),
                             {"shv", "SHV", "legacy_shv", "LEGACY_SHV"});
  settings.saturationGate = IsOneOf(ReadEnvText("HUE_NATIVE_REVERSE_CLUSTER_GATE"),
                                    {"saturation", "SATURATION", "sat", "SAT"});
  if (settings.strictSo || IsEnvFlagSet("HUE_NATIVE_REVERSE_CLUSTER_DIMS")) {
    params.hueBins = settings.shvAxis ? 4 : 64;
    params.saturationBins = 10;
    params.valueBins = 4;
  }
}

void ReadDisabledStages(WrapperSettings& settings, ModeClass kind) {
  const bool wrapped = kind == ModeClass::ProcessImage || kind == ModeClass::ExtractAndWhite;
  const bool noPostPasses = wrapped || kind == ModeClass::SelectionOnly;
  const bool noSelection = wrapped || kind == ModeClass::PostsortOnly;
  const struct {
    bool& disabled;
    bool byMode;
    const char* variable;
  } stages[] = {
      {settings.disableDominantFamilyRep, noPostPasses, "HUE_NATIVE_DISABLE_DOMINANT_FAMILY_REP"},
      {settings.disableSplitTailReorder, noPostPasses, "HUE_NATIVE_DISABLE_SPLIT_TAIL_REORDER"},
      {settings.disableRoleSourceRep, noPostPasses, "HUE_NATIVE_DISABLE_ROLE_SOURCE_REP"},
      {settings.disableCorridorCompletion, noPostPasses, "HUE_NATIVE_DISABLE_CORRIDOR_COMPLETION"},
      {settings.disableLightRemap, noPostPasses, "HUE_NATIVE_DISABLE_LIGHT_REMAP"},
      {settings.disablePathSelection, noSelection, "HUE_NATIVE_DISABLE_PATH_SELECTION"},
      {settings.disableStructuredSelection, noSelection, "HUE_NATIVE_DISABLE_STRUCTURED_SELECTION"},
      {settings.disableBridgeRefine, noSelection, "HUE_NATIVE_DISABLE_BRIDGE_REFINE"},
      {settings.disableSplitSourceSelection, noSelection,
       "HUE_NATIVE_DISABLE_SPLIT_SOURCE_SELECTION"},
  };
  for (const auto& stage : stages) stage.disabled = stage.byMode || IsEnvFlagSet(stage.variable);
}

void ReadNumbers(ExtractorParams& params) {
  ReadEnvNumber("HUE_NATIVE_DIFF_HUE_SCALE", params.diffHueScale);
  ReadEnvNumber("HUE_NATIVE_DIFF_HUE_EXP", params.diffHueExponent);
  ReadEnvNumber("HUE_NATIVE_DIFF_SV_EXP", params.diffSaturationExponent);
  ReadEnvNumber("HUE_NATIVE_DIFF_SAT_WEIGHT", params.diffSaturationWeight);
  ReadEnvNumber("HUE_NATIVE_DIFF_VAL_WEIGHT", params.diffValueWeight);
  ReadEnvNumber("HUE_NATIVE_OCCURRENCE_EXP", params.occurrenceExponent);
}

}  // namespace

WrapperSettings ReadWrapperSettings(ExtractorParams& params) {
  const Mode& mode = ReadMode();
  WrapperSettings settings;
  settings.mode = mode.label;
  settings.normaliseToWhite = mode.kind == ModeClass::ExtractAndWhite;
  settings.strictSo = settings.normaliseToWhite || mode.kind == ModeClass::ProcessImage ||
                      mode.kind == ModeClass::Strict;
  if (!settings.strictSo && IsEnvFlagSet("HUE_NATIVE_STRICT_SO_LOGIC")) {
    settings.strictSo = true;
    if (mode.kind == ModeClass::None) settings.mode = "strict_so_env";
  }
  ReadClustering(settings, params);
  ReadDisabledStages(settings, mode.kind);
  ReadNumbers(params);
  return settings;
}

}  // namespace hue_reverse
