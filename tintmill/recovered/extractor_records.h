#pragma once

#include <cstdint>
#include <vector>

#include "color/values.h"
#include "palette/image_view.h"
#include "palette/palette_role.h"

// What the steps of the palette extractor hand to one another, and what they write down for whoever
// asks why a palette came out as it did.
namespace hue_recovered {

using hue_palette::ImageView;
using hue_palette::PaletteRole;
using hue_palette::PixelFormat;

struct PaletteEntry : WeightedRgb {
  PaletteRole role = PaletteRole::None;
};
using Palette = std::vector<PaletteEntry>;

enum class ForcedRetention : int32_t { kNone = 0, kTopValue = 1, kLocalCluster = 2 };

// A colour of the picture: one cell of the histogram, later a candidate for the palette.
struct Bin {
  double h = 0, s = 0, v = 0;

  // Of its pixels.
  double hueSum = 0, hueCosSum = 0, hueSinSum = 0;
  double saturationSum = 0, valueSum = 0;
  int32_t count = 0;

  double occurrenceNorm = 0;  // Its weight as a share of the heaviest bin's.
  double importance = 0, importanceValueTerm = 0, importanceSatTerm = 0;
  double occurrenceScore = 0;
  double bblPenalty = 1;  // Small for whites and their tints.
  double baseScore = 0;   // By which all later steps rank it.

  double continuitySupport = 0;  // Weight from neighbours of the same colour.
  // How sharp the steps to neighbouring pixels are.
  double gradientSum = 0;
  int32_t gradientSamples = 0, lowGradientSamples = 0;
  double gradientMean = 1, lowGradientShare = 0;

  ForcedRetention forcedRetention = ForcedRetention::kNone;

  Hsv Color() const { return {h, s, v}; }
};
using Bins = std::vector<Bin>;

// How sharp the steps are between pixels that share a hue.
enum class SplitRegime : int32_t { kStable = 0, kMid = 1, kBroken = 2 };
struct SplitPressureSlot {
  double rawBoundaryScore = 0, rawVariationScore = 0, slotPressureIndex = 0;
  SplitRegime regime = SplitRegime::kStable;
};

// Whether the shades of a hue hang together.
enum class ComponentRegime : int32_t { kCoherent = 0, kMixed = 1, kFragmented = 2 };
struct ComponentStructureSlot {
  int32_t componentCount = 0, largestComponentBins = 0, occupiedSubBins = 0;
  double largestComponentShare = 0, fragmentedShare = 0;
  ComponentRegime regime = ComponentRegime::kCoherent;
};

// The shapes that the coloured pixels form. The owned component is the one that looks most like a
// path; jump components may have gaps of one pixel.
struct PathOwnership {
  int32_t acceptedPixelCount = 0, componentCount = 0, significantComponentCount = 0;
  int32_t dominantComponentPixels = 0;
  double dominantComponentCoverage = 0;
  bool ownedComponentMatchesDominant = false;
  int32_t ownedComponentPixels = 0;
  double ownedComponentCoverage = 0;
  int32_t ownedComponentEndpointCount = 0, ownedComponentJunctionCount = 0;
  double ownedComponentSpan = 0, ownedComponentAspectRatio = 0, ownedComponentExtent = 0;
  double ownedComponentEndpointDistance = 0;
  int32_t ownedComponentSatellitePixels = 0, ownedComponentSignificantSatelliteCount = 0;
  int32_t jumpComponentCount = 0, jumpSignificantComponentCount = 0;
  bool jumpMergePermissionGranted = false;
  int32_t jumpOwnedComponentPixels = 0;
  double jumpOwnedComponentCoverage = 0, jumpOwnedComponentAspectRatio = 0;
  double jumpOwnedComponentExtent = 0, jumpOwnedComponentEndpointDistance = 0;
  int32_t jumpOwnedComponentSatellitePixels = 0;
  int32_t mergePermissionLocalClustersMerged = 0, mergePermissionThresholdPreservedBins = 0;
  int32_t fragmentStartCount = 0, isolatedPixelCount = 0;
  int32_t dominantComponentSeamEdges = 0, dominantComponentSmoothEdges = 0;
  double dominantComponentSeamRatio = 0;
  int32_t ownedComponentSeamEdges = 0, ownedComponentSmoothEdges = 0;
  double ownedComponentSeamRatio = 0;
};

// Counted along the way. Those of single hues only when `filled`.
struct PickDiagnostics {
  bool filled = false;  // Somebody asked for them.
  bool continuityWeightingEnabled = false, regionGrowingBinsEnabled = false;
  bool fallbackRerunTriggered = false, fallbackRerunSuppressedByRegionGrowing = false;
  uint64_t totalSampledPixels = 0, rejectedValueGatePixels = 0, rejectedSaturationGatePixels = 0;
  uint64_t acceptedPixels = 0;
  std::vector<uint64_t> rawHueSlotAcceptedPixels, rawHueSlotRawSubBins;
  double regionGrowingMergeThreshold = 0;
  int32_t regionGrowingComponentCount = 0;
  int32_t hueBinCount = 0, rawNonEmptyBins = 0, filteredBinCount = 0;
  int32_t filteredBinsRemovedByThreshold = 0;
  int32_t rawHueNonEmptySlots = 0, rawHueMaxRunLength = 0;
  int32_t filteredHueNonEmptySlots = 0, filteredHueMaxRunLength = 0;
  int32_t continuityBoostedPixels = 0, continuityBinsTouched = 0;
  int32_t continuityLeftMatches = 0, continuityUpMatches = 0, continuityDiagMatches = 0;
  double continuitySupportSum = 0;

  // Of the candidate pool.
  int32_t candidatePoolInputSize = 0, candidatePoolLimit = 0;
  int32_t baseKeepTarget = 0, baseKeepRetained = 0;
  int32_t coverageRepresentativesKept = 0;
  int32_t warmSeedKept = 0, coolSeedKept = 0, bridgeSeedKept = 0;
  int32_t candidatePoolDiversityKept = 0, candidatePoolJumpStructureExpansionKept = 0;
  int32_t candidatePoolDuplicateRejects = 0, candidatePoolHueDistanceRejects = 0;
  int32_t keepForStructureKept = 0;
  int32_t bridgeBiasHits = 0, familyBiasHits = 0, lowSatHits = 0;
  int32_t tailCandidatesBlockedByFullPool = 0, tailCandidatesStructureFalse = 0;
  int32_t candidatePoolWarmCount = 0, candidatePoolWarmBaseKeepCount = 0;
  int32_t candidatePoolWarmDiversityKeepCount = 0, candidatePoolWarmStructureKeepCount = 0;
  int32_t candidatePoolWarmSeedCount = 0, candidatePoolWarmCoverageCount = 0;
  int32_t candidatePoolWarmSmallGapPairs = 0;
};

// The colours of a picture, before any is picked.
struct BinsResult {
  Bins rawBins;
  Bins filteredBins;     // Without the rare ones.
  double meanValue = 0;  // Of all pixels.
  std::vector<SplitPressureSlot> splitPressureSlots;
  std::vector<ComponentStructureSlot> componentStructureSlots;
  PathOwnership pathOwnership;
  PickDiagnostics diagnostics;
};

// Why a candidate is in the pool.
struct PoolFlags {
  bool baseKeep = false;
  bool coverageRepresentative = false;
  bool warmSeed = false;
  bool coolSeed = false;
  bool bridgeSeed = false;
  bool diversityKeep = false;
  bool structureKeep = false;

  PoolFlags& operator|=(const PoolFlags& other);
};

struct CandidatePoolEntry {
  Bin bin;
  int32_t sourceIndex = -1;
  PoolFlags flags;
};

// Colours picked as a whole; empty when there is nothing to pick.
struct Selection {
  Bins bins;
  std::vector<PaletteRole> roles;  // One for each bin.
};

// The rest is written down only for the debug file.

struct CandidateDebug {
  int32_t index = -1;
  Bin bin;
  double score = 0;
  double difference = 1;  // To the nearest colour picked before.
  int32_t closestPickIndex = -1;
  double satTerm = 0, hueTerm = 0, valueTerm = 0;
  double structuredInputScore = 0, structuredInputDelta = 0, spatialPeakEnergy = 0;
  double selectiveSaturationDampener = 1;
  int32_t candidatePoolSourceIndex = -1;
  PoolFlags poolFlags;
};

struct PickStepDebug {
  int32_t pickNumber = 0;
  int32_t bestIndex = -1;  // Among the candidates that were left.
  double bestScore = 0;
  std::vector<CandidateDebug> topCandidates;  // At most five, best first.
};

struct StructuredComboDebug {
  double score = 0, sumBase = 0;
  double remapPredictiveBonus = 0, remapPredictiveBlueSum = 0, remapPredictiveBestBlue = 0;
  double selectiveSaturationPenalty = 0, coolLadderRedundancyPenalty = 0;
  double maxPairDistance = 0, avgMinNeighbor = 0;
  double bridgeBonus = 0, mixedBonus = 0;
  double jumpContinuityBonus = 0, jumpContinuityReconnectGain = 0, jumpContinuityExtentGate = 0;
  double jumpContinuitySeamGate = 0, jumpContinuityComboAlignment = 0;
  double dustyBridgePenalty = 0, duplicatePenalty = 0, olivePenalty = 0;
  std::vector<int32_t> candidateIndices;
};

struct FamilyCoveragePickDebug {
  int32_t pickedIndex = -1;
  double pickedScore = 0;
  int32_t selectorStage = 0;
  bool skippedForDuplicateHue = false;
};

struct StructuredSelectionDebug {
  bool used = false;  // The palette was picked as a whole.
  int32_t candidatePoolInputSize = 0;
  std::vector<CandidateDebug> candidatePool;
  std::vector<StructuredComboDebug> topStructuredCombos;
  std::vector<FamilyCoveragePickDebug> familyCoveragePicks;
  std::vector<int32_t> selectedIndices;
  Selection selected;
};

struct ExtractionDebug {
  BinsResult bins;
  PickDiagnostics diagnostics;  // Those of the bins and of the candidate pool.
  std::vector<PickStepDebug> pickSteps;
  StructuredSelectionDebug selection;
};

}  // namespace hue_recovered
