/*
 * Turns a PhotoReport into one JSON text and works out the remap forecast that stands beside each
 * bin. ToJson opens the document and hands a single JsonWriter down through the helpers, so the
 * order of the calls is the order of the sections. The helpers only read the report. Pick
 * diagnostics and pool counters depend on diagnostics.filled, while the other sections are written
 * every time. The forecast is not read from the report: WriteBins has PredictRemap compute it from
 * each bin as it goes.
 */
#include "recovered/debug_document.h"

#include <algorithm>

#include "color/rgb.h"
#include "recovered/color_scores.h"
#include "recovered/json_writer.h"

namespace hue_recovered {
namespace {

// The names are read by the tools that tune the palettes.

int32_t Code(PaletteRole role) { return static_cast<int32_t>(role); }

// Gives every list of PaletteEntry the same shape, the top-level palette as well as the six in the
// output flow, so a key changed here changes in all seven places. The colour sits in a nested
// "rgb" object, with weight and role beside it.
void WritePalette(JsonWriter& json, std::string_view name, const Palette& palette) {
  json.Array(name, palette, [&](const PaletteEntry& entry) {
    json.Object("rgb", [&] {
      json.Fields({{"r", entry.red}, {"g", entry.green}, {"b", entry.blue}});
    });
    // The role goes out as the number of its enumerator. Reordering PaletteRole would therefore
    // change the meaning of the output without changing any key.
    json.Fields({{"weight", entry.weight}, {"role", Code(entry.role)}});
  });
}

// Four palettes fill six keys: picked also serves as beforeSetMax, and afterRemap as finalPalette.
// Within each of those pairs the colours are equal by construction, so changes can only show up
// between beforeSetMax, afterSetMax, afterSort and afterRemap.
void WriteOutputFlow(JsonWriter& json, const PhotoReport& report) {
  json.Object("outputFlow", [&] {
    WritePalette(json, "picked", report.picked);
    WritePalette(json, "beforeSetMax", report.picked);
    WritePalette(json, "afterSetMax", report.afterSetMax);
    WritePalette(json, "afterSort", report.afterSort);
    WritePalette(json, "afterRemap", report.afterRemap);
    WritePalette(json, "finalPalette", report.afterRemap);
    // These entries are WeightedXyb with other fields, so they cannot go through WritePalette. The
    // colour's b is written as "brightness".
    json.Array("xybPalette", report.xybPalette, [&](const WeightedXyb& color) {
      json.Fields(
          {{"x", color.x}, {"y", color.y}, {"brightness", color.b}, {"weight", color.weight}});
    });
    json.Object("white", [&] {
      json.Fields({{"kelvin", report.white.kelvin},
                   {"mired", report.white.mired},
                   {"brightness", report.white.brightness}});
    });
  });
}

// Each step carries its own list of candidates. The values of a candidate's bin are lifted to the
// same level as its terms, without a nested bin object. The candidate keys are a subset of those
// WriteCandidatePool uses for the same type, so a key renamed in one of the two should be renamed
// in the other.
void WritePickSteps(JsonWriter& json, const std::vector<PickStepDebug>& steps) {
  json.Array("pickSteps", steps, [&](const PickStepDebug& step) {
    json.Fields({{"pickNumber", step.pickNumber},
                 {"bestIndex", step.bestIndex},
                 {"bestScore", step.bestScore}});
    json.Array("topCandidates", step.topCandidates, [&](const CandidateDebug& c) {
      json.Fields({{"index", c.index},
                   {"score", c.score},
                   {"difference", c.difference},
                   {"h", c.bin.h},
                   {"s", c.bin.s},
                   {"v", c.bin.v},
                   {"baseScore", c.bin.baseScore},
                   {"importance", c.bin.importance},
                   {"occurrenceScore", c.bin.occurrenceScore},
                   {"bblPenalty", c.bin.bblPenalty},
                   {"closestPickIndex", c.closestPickIndex},
                   {"satTerm", c.satTerm},
                   {"hueTerm", c.hueTerm},
                   {"valueTerm", c.valueTerm}});
    });
  });
}

// Raw and filtered bins share this writer and differ only in the two gradient keys, which ToJson
// asks for with the raw ones.
void WriteBins(JsonWriter& json, std::string_view name, const Bins& bins, bool withGradients) {
  json.Array(name, bins, [&](const Bin& bin) {
    // Computed afresh for each bin from its h, s, v and baseScore, so the output follows any
    // change to PredictRemap at once.
    const RemapPrediction remap = PredictRemap(bin);
    json.Fields({{"h", bin.h},
                 {"s", bin.s},
                 {"v", bin.v},
                 {"count", bin.count},
                 {"continuitySupport", bin.continuitySupport}});
    // The field list is cut here so that the gradients can be left out. For filtered bins the keys
    // are then absent rather than zero, and nobody can take a zero for a measured value.
    if (withGradients) {
      json.Fields({{"gradientMean", bin.gradientMean}, {"lowGradientShare", bin.lowGradientShare}});
    }
    // The four remap keys come from the forecast, the others from the bin. The last two keys are
    // both read from forcedRetention, once as a comparison with kNone and once as the enumerator's
    // number, so the flag and the reason cannot contradict each other.
    json.Fields({{"occurrenceNorm", bin.occurrenceNorm},
                 {"importance", bin.importance},
                 {"importanceValueTerm", bin.importanceValueTerm},
                 {"importanceSatTerm", bin.importanceSatTerm},
                 {"occurrenceScore", bin.occurrenceScore},
                 {"bblPenalty", bin.bblPenalty},
                 {"baseScore", bin.baseScore},
                 {"remapCoolLiftWeight", remap.coolLiftWeight},
                 {"remapTargetMax", remap.targetMax},
                 {"remapTargetGain", remap.targetGain},
                 {"remapProxyScore", remap.proxyScore},
                 {"highContrastForceRetained", bin.forcedRetention != ForcedRetention::kNone},
                 {"highContrastForceRetentionReason", static_cast<int32_t>(bin.forcedRetention)}});
  });
}

// Uses the enumerator's number as an index, so the values have to be 0, 1 and 2 in the order of
// kNames. A new enumerator needs its word in the matching place, or the read goes past the end of
// the array.
const char* Name(SplitRegime regime) {
  constexpr const char* kNames[] = {"STABLE", "MID", "BROKEN"};
  return kNames[static_cast<int32_t>(regime)];
}

// The same scheme and the same condition on the enumerator values. As an overload it lets both
// arrays in WriteHueSlots call Name(s.regime), and the type of the slot decides which words are
// used.
const char* Name(ComponentRegime regime) {
  constexpr const char* kNames[] = {"COHERENT", "MIXED", "FRAGMENTED"};
  return kNames[static_cast<int32_t>(regime)];
}

void WriteHueSlots(JsonWriter& json, const BinsResult& bins) {
  // Both callbacks capture this counter by reference and raise it once for each element, so
  // slotIndex is the element's position: the third slot gets 2.
  int32_t slot = 0;
  json.Array("splitPressureSlots", bins.splitPressureSlots, [&](const SplitPressureSlot& s) {
    json.Fields({{"slotIndex", slot++},
                 {"rawBoundaryScore", s.rawBoundaryScore},
                 {"rawVariationScore", s.rawVariationScore},
                 {"slotPressureIndex", s.slotPressureIndex},
                 {"activeRegime", Name(s.regime)}});
  });
  // The second array needs its own count from 0. Without the reset its first slot would carry on
  // from the length of the first array, and the two lists could no longer be matched by slotIndex.
  slot = 0;
  json.Array("componentStructureSlots", bins.componentStructureSlots,
             [&](const ComponentStructureSlot& s) {
               json.Fields({{"slotIndex", slot++},
                            {"componentCount", s.componentCount},
                            {"largestComponentBins", s.largestComponentBins},
                            {"occupiedSubBins", s.occupiedSubBins},
                            {"largestComponentShare", s.largestComponentShare},
                            {"fragmentedShare", s.fragmentedShare},
                            {"activeRegime", Name(s.regime)}});
             });
}

// Copies ready values and derives none, so a coverage or ratio that looks odd in the output has to
// be traced to where PathOwnership is filled. Unlike the pick diagnostics, this object is written
// whether or not diagnostics.filled is set.
void WritePathOwnership(JsonWriter& json, const PathOwnership& p) {
  json.Object("pathOwnership", [&] {
    json.Fields(
        {{"acceptedPixelCount", p.acceptedPixelCount},
         {"componentCount", p.componentCount},
         {"significantComponentCount", p.significantComponentCount},
         {"dominantComponentPixels", p.dominantComponentPixels},
         {"dominantComponentCoverage", p.dominantComponentCoverage},
         {"ownedComponentMatchesDominant", p.ownedComponentMatchesDominant},
         {"ownedComponentPixels", p.ownedComponentPixels},
         {"ownedComponentCoverage", p.ownedComponentCoverage},
         {"ownedComponentEndpointCount", p.ownedComponentEndpointCount},
         {"ownedComponentJunctionCount", p.ownedComponentJunctionCount},
         {"ownedComponentSpan", p.ownedComponentSpan},
         {"ownedComponentAspectRatio", p.ownedComponentAspectRatio},
         {"ownedComponentExtent", p.ownedComponentExtent},
         {"ownedComponentEndpointDistance", p.ownedComponentEndpointDistance},
         {"ownedComponentSatellitePixels", p.ownedComponentSatellitePixels},
         {"ownedComponentSignificantSatelliteCount", p.ownedComponentSignificantSatelliteCount},
         {"jumpComponentCount", p.jumpComponentCount},
         {"jumpSignificantComponentCount", p.jumpSignificantComponentCount},
         {"jumpMergePermissionGranted", p.jumpMergePermissionGranted},
         {"jumpOwnedComponentPixels", p.jumpOwnedComponentPixels},
         {"jumpOwnedComponentCoverage", p.jumpOwnedComponentCoverage},
         {"jumpOwnedComponentAspectRatio", p.jumpOwnedComponentAspectRatio},
         {"jumpOwnedComponentExtent", p.jumpOwnedComponentExtent},
         {"jumpOwnedComponentEndpointDistance", p.jumpOwnedComponentEndpointDistance},
         {"jumpOwnedComponentSatellitePixels", p.jumpOwnedComponentSatellitePixels},
         {"mergePermissionLocalClustersMerged", p.mergePermissionLocalClustersMerged},
         {"mergePermissionThresholdPreservedBins", p.mergePermissionThresholdPreservedBins},
         {"fragmentStartCount", p.fragmentStartCount},
         {"isolatedPixelCount", p.isolatedPixelCount},
         {"dominantComponentSeamEdges", p.dominantComponentSeamEdges},
         {"dominantComponentSmoothEdges", p.dominantComponentSmoothEdges},
         {"dominantComponentSeamRatio", p.dominantComponentSeamRatio},
         {"ownedComponentSeamEdges", p.ownedComponentSeamEdges},
         {"ownedComponentSmoothEdges", p.ownedComponentSmoothEdges},
         {"ownedComponentSeamRatio", p.ownedComponentSeamRatio}});
  });
}

// Called only when d.filled is set, so a reader has to cope with the whole object being absent.
// Each key is spelled like the field it reads, but as a separate string: renaming a field leaves
// the output as it was.
void WritePickDiagnostics(JsonWriter& json, const PickDiagnostics& d) {
  json.Object("pickDiagnostics", [&] {
    json.Fields(
        {{"totalSampledPixels", d.totalSampledPixels},
         {"rejectedValueGatePixels", d.rejectedValueGatePixels},
         {"rejectedSaturationGatePixels", d.rejectedSaturationGatePixels},
         {"acceptedPixels", d.acceptedPixels},
         {"fallbackRerunTriggered", d.fallbackRerunTriggered},
         {"fallbackRerunSuppressedByRegionGrowing", d.fallbackRerunSuppressedByRegionGrowing}});
    // The two per-slot lists are arrays of plain values and need Values instead of Fields. That is
    // why the counters are split into a part before them and a part after them.
    json.Values("rawHueSlotAcceptedPixels", d.rawHueSlotAcceptedPixels);
    json.Values("rawHueSlotRawSubBins", d.rawHueSlotRawSubBins);
    json.Fields(
        {{"continuityWeightingEnabled", d.continuityWeightingEnabled},
         {"regionGrowingBinsEnabled", d.regionGrowingBinsEnabled},
         {"regionGrowingMergeThreshold", d.regionGrowingMergeThreshold},
         {"regionGrowingComponentCount", d.regionGrowingComponentCount},
         {"continuityBoostedPixels", d.continuityBoostedPixels},
         {"continuityBinsTouched", d.continuityBinsTouched},
         {"continuityLeftMatches", d.continuityLeftMatches},
         {"continuityUpMatches", d.continuityUpMatches},
         {"continuityDiagMatches", d.continuityDiagMatches},
         {"continuitySupportSum", d.continuitySupportSum},
         {"rawNonEmptyBins", d.rawNonEmptyBins},
         {"hueBinCount", d.hueBinCount},
         {"filteredBinCount", d.filteredBinCount},
         {"filteredBinsRemovedByThreshold", d.filteredBinsRemovedByThreshold},
         {"rawHueNonEmptySlots", d.rawHueNonEmptySlots},
         {"rawHueMaxRunLength", d.rawHueMaxRunLength},
         {"filteredHueNonEmptySlots", d.filteredHueNonEmptySlots},
         {"filteredHueMaxRunLength", d.filteredHueMaxRunLength},
         {"candidatePoolInputSize", d.candidatePoolInputSize},
         {"candidatePoolLimit", d.candidatePoolLimit},
         {"baseKeepTarget", d.baseKeepTarget},
         {"baseKeepRetained", d.baseKeepRetained},
         {"coverageRepresentativesKept", d.coverageRepresentativesKept},
         {"warmSeedKept", d.warmSeedKept},
         {"coolSeedKept", d.coolSeedKept},
         {"bridgeSeedKept", d.bridgeSeedKept},
         {"candidatePoolDiversityKept", d.candidatePoolDiversityKept},
         {"candidatePoolJumpStructureExpansionKept", d.candidatePoolJumpStructureExpansionKept},
         {"candidatePoolDuplicateRejects", d.candidatePoolDuplicateRejects},
         {"candidatePoolHueDistanceRejects", d.candidatePoolHueDistanceRejects},
         {"keepForStructureKept", d.keepForStructureKept},
         {"bridgeBiasHits", d.bridgeBiasHits},
         {"familyBiasHits", d.familyBiasHits},
         {"lowSatHits", d.lowSatHits},
         {"tailCandidatesBlockedByFullPool", d.tailCandidatesBlockedByFullPool},
         {"tailCandidatesStructureFalse", d.tailCandidatesStructureFalse},
         {"candidatePoolWarmCount", d.candidatePoolWarmCount},
         {"candidatePoolWarmBaseKeepCount", d.candidatePoolWarmBaseKeepCount},
         {"candidatePoolWarmDiversityKeepCount", d.candidatePoolWarmDiversityKeepCount},
         {"candidatePoolWarmStructureKeepCount", d.candidatePoolWarmStructureKeepCount},
         {"candidatePoolWarmSeedCount", d.candidatePoolWarmSeedCount},
         {"candidatePoolWarmCoverageCount", d.candidatePoolWarmCoverageCount},
         {"candidatePoolWarmSmallGapPairs", d.candidatePoolWarmSmallGapPairs}});
  });
}

// Opens no object of its own: the keys land in the "structuredSelection" object that the caller
// has open. Calling it anywhere else would put them at that other level.
void WritePoolCounters(JsonWriter& json, const StructuredSelectionDebug& selection,
                       const PickDiagnostics& d) {
  // The input size is taken from the selection, the remaining counters from the diagnostics. These
  // also appear under "pickDiagnostics", some with another key: baseKeepTarget is "baseKeep" here,
  // and keepForStructureKept is "candidatePoolKeepForStructure". A new name for one does not carry
  // over to the other.
  json.Fields(
      {{"candidatePoolInputSize", selection.candidatePoolInputSize},
       {"candidatePoolLimit", d.candidatePoolLimit},
       {"baseKeep", d.baseKeepTarget},
       {"baseKeepRetained", d.baseKeepRetained},
       {"candidatePoolDuplicateRejects", d.candidatePoolDuplicateRejects},
       {"candidatePoolHueDistanceRejects", d.candidatePoolHueDistanceRejects},
       {"candidatePoolKeepForStructure", d.keepForStructureKept},
       {"candidatePoolBridgeBiasHits", d.bridgeBiasHits},
       {"candidatePoolFamilyBiasHits", d.familyBiasHits},
       {"candidatePoolLowSatHits", d.lowSatHits},
       {"candidatePoolCoverageRepresentatives", d.coverageRepresentativesKept},
       {"candidatePoolWarmSeedKept", d.warmSeedKept},
       {"candidatePoolCoolSeedKept", d.coolSeedKept},
       {"candidatePoolBridgeSeedKept", d.bridgeSeedKept},
       {"candidatePoolDiversityKept", d.candidatePoolDiversityKept},
       {"candidatePoolJumpStructureExpansionKept", d.candidatePoolJumpStructureExpansionKept}});
}

// Mixes three sources on one level: the candidate's own terms, the values of its bin, and the pool
// flags.
void WriteCandidatePool(JsonWriter& json, const std::vector<CandidateDebug>& pool) {
  json.Array("candidatePool", pool, [&](const CandidateDebug& c) {
    // The seven pool flags at the end are separate booleans, not one reason code, so the format
    // lets a candidate carry several at once or none.
    json.Fields({{"index", c.index},
                 {"score", c.score},
                 {"difference", c.difference},
                 {"h", c.bin.h},
                 {"s", c.bin.s},
                 {"v", c.bin.v},
                 {"baseScore", c.bin.baseScore},
                 {"structuredInputScore", c.structuredInputScore},
                 {"structuredInputDelta", c.structuredInputDelta},
                 {"spatialPeakEnergy", c.spatialPeakEnergy},
                 {"gradientMean", c.bin.gradientMean},
                 {"lowGradientShare", c.bin.lowGradientShare},
                 {"selectiveSaturationDampener", c.selectiveSaturationDampener},
                 {"importance", c.bin.importance},
                 {"occurrenceScore", c.bin.occurrenceScore},
                 {"bblPenalty", c.bin.bblPenalty},
                 {"closestPickIndex", c.closestPickIndex},
                 {"satTerm", c.satTerm},
                 {"hueTerm", c.hueTerm},
                 {"valueTerm", c.valueTerm},
                 {"candidatePoolSourceIndex", c.candidatePoolSourceIndex},
                 {"candidatePoolBaseKeep", c.poolFlags.baseKeep},
                 {"candidatePoolCoverageRepresentative", c.poolFlags.coverageRepresentative},
                 {"candidatePoolWarmSeed", c.poolFlags.warmSeed},
                 {"candidatePoolCoolSeed", c.poolFlags.coolSeed},
                 {"candidatePoolBridgeSeed", c.poolFlags.bridgeSeed},
                 {"candidatePoolDiversityKeep", c.poolFlags.diversityKeep},
                 {"candidatePoolStructureKeep", c.poolFlags.structureKeep}});
  });
}

// Makes one column out of the bins: read picks a number from each bin, and the order of the bins
// is kept. An empty selection hands an empty list to the writer, so the key is still asked for.
template <typename Read>
void WriteSelected(JsonWriter& json, std::string_view name, const Bins& bins, Read read) {
  std::vector<double> values;
  for (const Bin& bin : bins) values.push_back(read(bin));
  json.Values(name, values);
}

// The score and its bonuses and penalties arrive ready and are written side by side. Nothing is
// added up again here, so a new term in the scoring stays invisible until it gets a key of its
// own.
void WriteCombos(JsonWriter& json, const std::vector<StructuredComboDebug>& combos) {
  json.Array("topStructuredCombos", combos, [&](const StructuredComboDebug& c) {
    json.Fields({{"score", c.score},
                 {"sumBase", c.sumBase},
                 {"remapPredictiveBonus", c.remapPredictiveBonus},
                 {"remapPredictiveBlueSum", c.remapPredictiveBlueSum},
                 {"remapPredictiveBestBlue", c.remapPredictiveBestBlue},
                 {"selectiveSaturationPenalty", c.selectiveSaturationPenalty},
                 {"coolLadderRedundancyPenalty", c.coolLadderRedundancyPenalty},
                 {"maxPairDistance", c.maxPairDistance},
                 {"avgMinNeighbor", c.avgMinNeighbor},
                 {"bridgeBonus", c.bridgeBonus},
                 {"mixedBonus", c.mixedBonus},
                 {"jumpContinuityBonus", c.jumpContinuityBonus},
                 {"jumpContinuityReconnectGain", c.jumpContinuityReconnectGain},
                 {"jumpContinuityExtentGate", c.jumpContinuityExtentGate},
                 {"jumpContinuitySeamGate", c.jumpContinuitySeamGate},
                 {"jumpContinuityComboAlignment", c.jumpContinuityComboAlignment},
                 {"dustyBridgePenalty", c.dustyBridgePenalty},
                 {"duplicatePenalty", c.duplicatePenalty},
                 {"olivePenalty", c.olivePenalty}});
    // The indices are a list and cannot join the fields above, but they belong to the same combo
    // object.
    json.Values("candidateIndices", c.candidateIndices);
  });
}

// Everything except the pool counters is written even when "used" is false, so readers should look
// at that flag before they rely on the selection.
void WriteStructuredSelection(JsonWriter& json, const StructuredSelectionDebug& selection,
                              const PickDiagnostics& diagnostics) {
  json.Object("structuredSelection", [&] {
    // The size is given explicitly although the pool follows in full. The cast turns the unsigned
    // size of the vector into the int32_t used for the other counts.
    json.Fields({{"used", selection.used},
                 {"candidatePoolSize", static_cast<int32_t>(selection.candidatePool.size())}});
    // With unfilled diagnostics the counters are left out, so that they are not mistaken for real
    // counts. The pool itself comes from the selection and does not depend on them.
    if (diagnostics.filled) WritePoolCounters(json, selection, diagnostics);
    WriteCandidatePool(json, selection.candidatePool);

    const Bins& bins = selection.selected.bins;
    std::vector<int32_t> roles;
    // Roles become numbers through Code, as in WritePalette, so a role reads the same in both
    // places.
    for (const PaletteRole role : selection.selected.roles) roles.push_back(Code(role));
    json.Values("selectedIndices", selection.selectedIndices);
    json.Values("selectedRoles", roles);
    // The chosen colours are written as columns, not as objects. The four calls walk the same bins
    // in the same order, so position i in selectedH, selectedS, selectedV and selectedBaseScores
    // is the same colour. Filtering or sorting just one of them would break that.
    WriteSelected(json, "selectedH", bins, [](const Bin& bin) { return bin.h; });
    WriteSelected(json, "selectedS", bins, [](const Bin& bin) { return bin.s; });
    WriteSelected(json, "selectedV", bins, [](const Bin& bin) { return bin.v; });
    WriteSelected(json, "selectedBaseScores", bins, [](const Bin& bin) { return bin.baseScore; });

    WriteCombos(json, selection.topStructuredCombos);
    json.Array("familyCoveragePicks", selection.familyCoveragePicks,
               [&](const FamilyCoveragePickDebug& pick) {
                 json.Fields({{"pickedIndex", pick.pickedIndex},
                              {"pickedScore", pick.pickedScore},
                              {"selectorStage", pick.selectorStage},
                              {"skippedForDuplicateHue", pick.skippedForDuplicateHue}});
               });
  });
}

}  // namespace

// The callback captures the report and the extraction by reference. That holds because Document
// returns the finished text, so the writing is done while the caller's report is still alive.
std::string ToJson(const PhotoReport& report) {
  const ExtractionDebug& extraction = report.extraction;
  return JsonWriter::Document([&](JsonWriter& json) {
    // "recovered" is a constant and says nothing about this particular report; only the metric is
    // read from it.
    json.Fields({{"recovered", true}, {"extractorMetric", report.extractorMetric}});
    // The same colours as "picked" in the output flow, not the final ones. Whoever wants the
    // result after the remap has to read "finalPalette".
    WritePalette(json, "palette", report.picked);
    WriteOutputFlow(json, report);
    WritePickSteps(json, extraction.pickSteps);
    WriteBins(json, "rawBins", extraction.bins.rawBins, true);
    WriteBins(json, "filteredBins", extraction.bins.filteredBins, false);
    WriteHueSlots(json, extraction.bins);
    WritePathOwnership(json, extraction.bins.pathOwnership);
    if (extraction.diagnostics.filled) WritePickDiagnostics(json, extraction.diagnostics);
    // The diagnostics go along even when they are not filled, since WriteStructuredSelection makes
    // its own check before it writes the pool counters.
    WriteStructuredSelection(json, extraction.selection, extraction.diagnostics);
  });
}

// Estimates how far a remap would brighten a colour, and what that would do to its score. For
// example, hue 228 degrees, saturation 0.8 and value 0.5 give a cool weight of about 0.99, a
// target of 0.98, a gain of 0.48 and a score of 1.96 times baseScore.
RemapPrediction PredictRemap(const Bin& bin) {
  // Takes the turn as it is, without the wrap in HueDegrees, so bin.h has to lie in 0..1 for the
  // bells below to find it.
  const double hue = bin.h * 360;
  const double value = Clamp01(bin.v);
  RemapPrediction remap;
  // The blue and the violet bell overlap, and their sum can pass 1: at 250 degrees it is about
  // 0.61 + 0.45 = 1.06. The clamp keeps the weight in 0..1.
  remap.coolLiftWeight = Clamp01(0.92 * HueBell(hue, 228, 34) + 0.84 * HueBell(hue, 272, 28));
  // Starts at 0.82 and can only rise: cool hues add up to 0.13, saturation up to 0.03, and
  // darkness up to 0.05, reached at value 0.5. Together that would be 1.03, so the upper limit of
  // 0.98 does take effect for dark, saturated blues.
  remap.targetMax =
      std::clamp(0.82 + 0.13 * remap.coolLiftWeight + 0.03 * Clamp01((bin.s - 0.35) / 0.45) +
                     0.05 * Clamp01((0.78 - bin.v) / 0.28),
                 0.82, 0.98);
  // A colour already above its target gets 0, not a negative gain: value 0.9 against a target of
  // 0.82, for instance.
  remap.targetGain = std::max(0.0, remap.targetMax - value);
  // The ratio stays within 1 and 2.5, so a bright colour keeps its baseScore and a very dark one
  // is not blown up. The 0.12 only keeps the division away from zero: below a value of about 0.35
  // the ratio has already reached 2.5.
  remap.proxyScore = bin.baseScore * std::clamp(remap.targetMax / std::max(value, 0.12), 1.0, 2.5);
  return remap;
}

}  // namespace hue_recovered
