#pragma once

#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>
#include <random>

// Calls `trial` with random numbers that are the same in every run. VANTREL_FUZZ_SECONDS goes on
// with further ones for so long. A failure names the seed, which is all that repeats it.
template <typename Trial>
void Fuzz(unsigned usualTrials, Trial trial) {
  const char* seconds = std::getenv("VANTREL_FUZZ_SECONDS");
  const auto end = std::chrono::steady_clock::now() +
                   std::chrono::seconds(seconds == nullptr ? 0 : std::atoi(seconds));
  for (unsigned seed = 0; seed < usualTrials || std::chrono::steady_clock::now() < end; ++seed) {
    SCOPED_TRACE("seed " + std::to_string(seed));
    std::mt19937 random(seed);
    trial(random);
    if (testing::Test::HasFailure()) return;
  }
}
