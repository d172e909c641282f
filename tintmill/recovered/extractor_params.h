#pragma once

#include <cstdint>

namespace hue_recovered {

// How a picture is turned into a palette.
struct ExtractorParams {
  // Divisions of the histogram. The usual way (strict) has its own: 64, 10 and 4.
  int32_t hueBins = 18;
  int32_t satBins = 5;
  int32_t valBins = 5;
  double satGate = 0.3;  // The usual way asks for this brightness, others for this saturation.
  double valueGate = 0.3;
  double minOccurrence = 0.002;  // Of the most frequent colour; rarer ones are dropped.

  // What makes a colour important.
  double impValExp = 1.5;
  double impSatExp = 0.8;
  double impValBias = 0.0001;
  double impSatBias = 0.001;
  double occurrenceExp = 0.3;

  // How much two colours differ.
  double diffHueScale = 3.0;
  double diffHueExp = 2.0;
  double diffSvExp = 1.0;
  double diffSatWeight = 0.5;
  double diffValWeight = 0.0;

  // How much less a colour counts that is almost white.
  double bbMinKelvin = 2400;
  double bbMaxKelvin = 6500;
  double bbMinPenalty = 0.1;
  double bbMaxPenalty = 1.0;
  double bbDistanceLimit = 0.05;  // In xy.
  double bbDistanceExp = 0.8;

  double weightExp = 0.4;  // From a colour's frequency to its weight in the palette.

  int32_t hueBinsOverride = 0;  // Replaces `hueBins` from 1 on.

  // A colour that goes on smoothly from pixel to pixel counts more.
  bool continuity = false;
  double contWeightScale = 0.35;
  double contHueDist = 0.045;
  double contSatDist = 0.18;
  double contValDist = 0.18;

  // Areas of the picture instead of a histogram.
  bool regionGrowing = false;
  double regionMergeThreshold = 0.08;

  int32_t poolLimit = 12;
  double minHueDist = 0.08;

  // The defaults, changed by what the environment says.
  static ExtractorParams FromEnvironment();
};

}  // namespace hue_recovered
