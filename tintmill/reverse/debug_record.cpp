/*
 * Appends one line of JSON for each recorded extraction to a file whose path is shared by all
 * threads; an empty path turns this off. The document is put together in memory from the record,
 * section by section, and only the finished line is written under the lock. JsonLine is driven by
 * hand: each Open needs its Close, and the order of the calls is the order of the keys. Most
 * helpers write one complete member into the object that their caller has open.
 */
#include "reverse/debug_record.h"

#include <filesystem>
#include <fstream>
#include <mutex>

#include "color/rgb.h"
#include "reverse/json_line.h"
#include "reverse/palette_order.h"
#include "reverse/trace.h"

namespace hue_reverse {
namespace {

// Never destroyed: a thread may still extract while the process ends.
struct DebugPath {
  // Guards the text and also the writing to the file.
  std::mutex mutex;
  std::string text;

  static DebugPath& Get() {
    // The language runs this initialisation once, even if several threads arrive together.
    static DebugPath& path = *new DebugPath;
    return path;
  }
};

// Returns a copy made under the lock, so the caller can go on using it while another thread sets a
// new path.
std::string CurrentPath() {
  DebugPath& path = DebugPath::Get();
  const std::lock_guard lock(path.mutex);
  return path.text;
}

// Opens no object of its own: the fields land in the one the caller has open. Hue, saturation and
// value are worked out from the stored RGB colour, not taken from the bin it came from.
void WriteColor(JsonLine& json, const WeightedRgb& color) {
  const Hsv hsv = hue_recovered::RgbToHsv(color);
  json.Field("r", color.red).Field("g", color.green).Field("b", color.blue);
  json.Field("weight", color.weight).Field("h", hsv.h).Field("s", hsv.s).Field("v", hsv.v);
}

void WriteXy(JsonLine& json, const char* key, const hue_recovered::Xy& xy) {
  json.Key(key).Open('{').Field("x", xy.x).Field("y", xy.y).Close('}');
}

// An empty range still gives its key, with an empty array.
void WriteList(JsonLine& json, const char* key, const auto& values) {
  json.Key(key).Open('[');
  for (const auto& value : values) json.Value(value);
  json.Close(']');
}

// One inner array for each row; a palette that was not measured gives an empty outer one.
void WriteMatrix(JsonLine& json, const char* key, const hue_palette::CostMatrix& matrix) {
  json.Key(key).Open('[');
  for (const auto& row : matrix) {
    json.Open('[');
    for (const double value : row) json.Value(value);
    json.Close(']');
  }
  json.Close(']');
}

// `placeKey` names the position within this list, while `rawIndex` travels with the bin. Together
// they let a reader follow a bin from list to list, though a bright part shares the raw index of
// the bin it was split from.
void WriteBins(JsonLine& json, const char* key, const char* placeKey, const Bins& bins) {
  json.Key(key).Open('[');
  for (size_t i = 0; i < bins.size(); ++i) {
    const Bin& bin = bins[i];
    json.Open('{').Field(placeKey, static_cast<int64_t>(i)).Field("rawIndex", bin.rawIndex);
    json.Field("h", bin.h).Field("s", bin.s).Field("v", bin.v);
    json.Field("meanH", bin.meanH).Field("meanS", bin.meanS).Field("meanV", bin.meanV);
    json.Field("anchorH", bin.anchorH).Field("anchorS", bin.anchorS).Field("anchorV", bin.anchorV);
    json.Field("exemplarH", bin.exemplarH).Field("exemplarS", bin.exemplarS);
    json.Field("exemplarV", bin.exemplarV);
    json.Field("peakH", bin.peakH).Field("peakS", bin.peakS).Field("peakV", bin.peakV);
    json.Field("count", bin.count).Field("occurrence", bin.occurrence);
    json.Field("weightedOccurrence", bin.weightedOccurrence);
    json.Field("salientOccurrence", bin.salientOccurrence);
    json.Field("importance", bin.importance);
    json.Field("importanceValueTerm", bin.importanceValueTerm);
    json.Field("importanceSatTerm", bin.importanceSatTerm);
    json.Field("salientImportance", bin.salientImportance);
    json.Field("salientImportanceValueTerm", bin.salientImportanceValueTerm);
    json.Field("salientImportanceSatTerm", bin.salientImportanceSatTerm);
    json.Field("anchorPresence", bin.anchorPresence).Field("anchorMix", bin.anchorMix);
    json.Field("brightnessGain", bin.brightnessGain).Field("saturationGain", bin.saturationGain);
    json.Field("hueShift", bin.hueShift).Field("splitSignal", bin.splitSignal);
    json.Field("splitFraction", bin.splitFraction).Field("splitGateVGap", bin.splitGateVGap);
    json.Field("brightSplitTriggered", bin.brightSplitTriggered).Field("penalty", bin.penalty);
    // Not a field of the bin: worked out here from its present values.
    json.Field("baseScore", BaseBinScore(bin));
    const hue_recovered::Rgb rgb = hue_recovered::HsvToRgb(bin.Color());
    json.Key("rgb").Open('{').Field("r", rgb.red).Field("g", rgb.green).Field("b", rgb.blue);
    json.Close('}').Close('}');
  }
  json.Close(']');
}

// The switches are listed by hand, so a new one shows up in the file only after it gets a line
// here.
void WriteSettings(JsonLine& json, const WrapperSettings& settings) {
  json.Key("wrapper").Open('{').Field("mode", std::string_view(settings.mode));
  json.Field("strictSo", settings.strictSo);
  json.Field("disableDominantFamilyRep", settings.disableDominantFamilyRep);
  json.Field("disableSplitTailReorder", settings.disableSplitTailReorder);
  json.Field("disableRoleSourceRep", settings.disableRoleSourceRep);
  json.Field("disableCorridorCompletion", settings.disableCorridorCompletion);
  json.Field("disableLightRemap", settings.disableLightRemap);
  json.Field("disablePathSelection", settings.disablePathSelection);
  json.Field("disableStructuredSelection", settings.disableStructuredSelection);
  json.Field("disableBridgeRefine", settings.disableBridgeRefine);
  json.Field("disableSplitSourceSelection", settings.disableSplitSourceSelection);
  json.Close('}');
}

// How the sorter is set up, for readers who compare with other sorters.
void WriteSorterConfig(JsonLine& json) {
  // These values come from the constants of the sorter, not from the record, and are the same in
  // every line.
  json.Key("config").Open('{').Field("closeLoop", kPathOptions.closeLoop);
  // Written as a number, so reordering the enumerators would change the meaning of files already
  // written.
  json.Field("distanceMode", static_cast<int>(kPathOptions.distance)).Field("whitePenalty", true);
  json.Field("directionMode", static_cast<int>(kPathOptions.turnsByLikeness));
  json.Field("luminanceWeight", kPathOptions.lightnessWeight);
  json.Field("exactSortMaxColors", static_cast<int>(kPathOptions.mostSearched));
  WriteList(json, "regionPenalties", kPathOptions.whiteFactors);
  json.Close('}');
}

// The chromaticities and the lightness exist only for palettes that the sorter measured.
void WriteInputColors(JsonLine& json, const Palette& colors, const hue_palette::PathOrder& path) {
  json.Key("inputColors").Open('[');
  for (size_t i = 0; i < colors.size(); ++i) {
    json.Open('{').Field("index", static_cast<int64_t>(i));
    WriteColor(json, colors[i]);
    // The three lists are read with the index of the colour, so once `xy` is filled each must be
    // as long as the palette.
    if (!path.xy.empty()) {
      json.Field("lstar", path.lightness[i]);
      WriteXy(json, "xy", path.xy[i]);
      WriteXy(json, "warpXy", path.lightXy[i]);
    }
    json.Close('}');
  }
  json.Close(']');
}

void WriteEdges(JsonLine& json, const hue_palette::PathOrder& path) {
  json.Key("edges").Open('[');
  // Edges join neighbours on the path, so n colours give n - 1 of them: the order 3, 0, 2 gives 3
  // to 0 and 0 to 2. The numbers are places in `inputColors`. Without costs the loop never starts
  // and the array stays empty; a way back from the last to the first is not listed.
  for (size_t i = 1; i < path.order.size() && !path.cost.empty(); ++i) {
    const int from = path.order[i - 1];
    const int to = path.order[i];
    json.Open('{').Field("order", static_cast<int64_t>(i - 1)).Field("from", from).Field("to", to);
    json.Field("baseDistance", path.distance[from][to]);
    json.Field("whitePenalty", path.whiteFactor[from][to]);
    json.Field("dx", path.dx[from][to]).Field("dy", path.dy[from][to]);
    json.Field("dl", path.dLightness[from][to]).Field("cost", path.cost[from][to]).Close('}');
  }
  json.Close(']');
}

void WriteSorter(JsonLine& json, const ExtractionRecord& record) {
  // The order is worked out anew from the input colours, whether or not the extraction used it;
  // `applied` tells which. A path in the file is therefore no proof that the palette was sorted.
  const PaletteOrder order = OrderPalette(record.inputColors);
  const hue_palette::PathOrder& path = order.path;
  json.Key("sorter").Open('{').Field("applied", record.sorted);
  json.Field("preservePickedOrder", record.keptPickedOrder);
  WriteSorterConfig(json);
  // Three stages of the same order follow: as the search found it, as the path finally runs, and
  // as OrderPalette leaves it.
  WriteList(json, "pathBeforeDirection", path.found);
  WriteList(json, "path", path.order);
  WriteList(json, "finalPath", order.finalPath);
  json.Field("totalCost", order.totalCost).Field("endpointCost", order.endpointCost);
  json.Field("maxEdgeCost", order.maxEdgeCost).Field("minEdgeCost", order.minEdgeCost);
  json.Field("directionForwardScore", path.weightNearFirst);
  json.Field("directionReverseScore", path.weightNearLast);
  json.Field("directionReversed", order.directionReversed);
  json.Field("warmCount", order.warmCount).Field("coolCount", order.coolCount);
  json.Field("hasYellowGreenBridge", order.hasYellowGreenBridge);
  json.Field("frontWarmBeforeTailCheck", order.frontWarm);
  json.Field("backWarmBeforeTailCheck", order.backWarm)
      .Field("warmCoolReversed", order.warmCoolReversed);
  WriteInputColors(json, record.inputColors, path);
  WriteMatrix(json, "costMatrix", path.cost);
  WriteMatrix(json, "baseDistanceMatrix", path.distance);
  WriteMatrix(json, "whitePenaltyMatrix", path.whiteFactor);
  WriteMatrix(json, "dxMatrix", path.dx);
  WriteMatrix(json, "dyMatrix", path.dy);
  WriteMatrix(json, "dlMatrix", path.dLightness);
  WriteEdges(json, path);
  json.Close('}');
}

void WritePickSteps(JsonLine& json, const std::vector<PickStepDebug>& steps) {
  json.Key("pickSteps").Open('[');
  for (const PickStepDebug& step : steps) {
    json.Open('{').Field("pickNumber", step.pickNumber).Field("bestIndex", step.bestIndex);
    // Leaves the array of candidates open for the loop below; it is closed together with the step
    // after the last candidate.
    json.Field("bestScore", step.bestScore).Key("topCandidates").Open('[');
    for (const CandidateDebug& candidate : step.topCandidates) {
      const DifferenceDebug& difference = candidate.difference;
      json.Open('{').Field("index", candidate.index).Field("score", candidate.score);
      json.Field("diff", candidate.diff).Field("familyMass", candidate.familyMass);
      json.Field("familyBoost", candidate.familyBoost);
      json.Field("warmChainPenalty", candidate.warmChainPenalty);
      json.Field("closestPickIndex", difference.closestPickIndex);
      json.Field("hueDistance", difference.hueDistance).Field("satDelta", difference.satDelta);
      json.Field("valueDelta", difference.valueDelta).Field("hueTerm", difference.hueTerm);
      json.Field("satTerm", difference.satTerm).Close('}');
    }
    json.Close(']').Close('}');
  }
  json.Close(']');
}

void WritePalette(JsonLine& json, const Palette& palette) {
  json.Key("palette").Open('[');
  for (size_t i = 0; i < palette.size(); ++i) {
    // The position in the final palette, which need not be the place of the same colour in
    // `inputColors`.
    json.Open('{').Field("order", static_cast<int64_t>(i));
    WriteColor(json, palette[i]);
    json.Close('}');
  }
  json.Close(']');
}

std::string DocumentOf(const ExtractionRecord& record) {
  const hue_palette::ImageView& image = record.image;
  JsonLine json;
  // Two objects are open after this line. The image is closed two lines further down, the document
  // itself only at the very end.
  json.Open('{').Field("version", std::string_view(kExtractorVersion)).Key("image").Open('{');
  json.Field("width", image.width).Field("height", image.height).Field("stride", image.stride);
  json.Field("pixelFormat", static_cast<int32_t>(image.pixelFormat)).Close('}');
  json.Field("paletteSize", record.paletteSize);
  json.Field("darkThreshold", record.params.darkThreshold).Field("avgV", record.avgV);
  json.Field("minOccurrenceThreshold", record.params.minOccurrenceThreshold);
  WriteSettings(json, record.settings);
  WriteSorter(json, record);
  // The same writer serves three stages of the bins: raw, as sources and as picked. Only the
  // picked ones call their position `order`.
  WriteBins(json, "rawBins", "index", record.rawBins);
  WriteBins(json, "bins", "index", record.sourceBins);
  WritePickSteps(json, record.pickSteps);
  WriteBins(json, "pickedBins", "order", record.pickedBins);
  WritePalette(json, record.palette);
  return json.Close('}').Text();
}

}  // namespace

// Takes effect for records that start afterwards: a thread that has already copied the old path
// still writes there. Nothing is opened or checked here, so a bad path shows only at the first
// record.
void SetDebugJsonlPath(const std::string& text) {
  DebugPath& path = DebugPath::Get();
  const std::lock_guard lock(path.mutex);
  path.text = text;
}

// The answer may be outdated as soon as it is given, which is why WriteExtractionDebugRecord looks
// at the path again for itself.
bool IsRecording() { return !CurrentPath().empty(); }

void WriteExtractionDebugRecord(const ExtractionRecord& record) {
  // The lock is let go again after this copy. Building the document can take a while, and other
  // threads need not wait for it.
  const std::string path = CurrentPath();
  if (path.empty()) return;
  // The line break is part of the same text, so that one write under the lock covers the whole
  // line.
  const std::string line = DocumentOf(record) + "\n";
  // Windows cuts long texts into several writes: the lines of several threads would mix.
  const std::lock_guard lock(DebugPath::Get().mutex);
  // The bytes of the path are read as UTF-8; a plain string would be taken in the local code page
  // on Windows. Appending creates a missing file, but not a missing folder.
  std::ofstream file(std::filesystem::path(std::u8string(path.begin(), path.end())), std::ios::app);
  if (!file) {
    // The record is dropped and the caller hears nothing of it; only the trace does. The mutex is
    // still held here and cannot be locked twice, so nothing called from this point on may ask for
    // the path.
    PrintExtractorTrace("failed to open debug jsonl path: %s", path.c_str());
    return;
  }
  // `file` was declared after `lock` and is destroyed before it, so the text is flushed and the
  // file closed while other threads still wait. Swapping the two declarations would lose that.
  file << line;
}

}  // namespace hue_reverse
