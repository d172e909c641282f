#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "tintmill.h"

namespace hue_reverse {

// What is wrong with a request; null when it can be drawn.
const char* ProblemOf(const WheelImageRequest& request);

// Draws a wheel, cuts it to a disc and encodes it. On failure `png` keeps its bytes.
bool RenderWheelImagePng(const WheelImageRequest& request, std::vector<uint8_t>* png,
                         std::string* error = nullptr);

// Makes all transparent that lies outside a disc in the middle of a square of RGBA pixels. Its edge
// is one pixel soft.
void ApplyCircularAlphaMask(int size, int wheelRadius, std::span<uint8_t> pixels);

}  // namespace hue_reverse
