/*
 * Captures what the trace writes to stderr and checks its prefix, its greatest length and the
 * joining of path indices.
 */
#include "reverse/trace.h"

#include <gtest/gtest.h>

#include <string>

using hue_reverse::JoinPathIndices;
using hue_reverse::PrintExtractorTrace;

TEST(Trace, LinesAreCutBeforeTheyAreTooLong) {
  const struct {
    const char* what;
    std::string text, line;
  } cases[] = {
      {"signs that printf knows", "100%s %n", "[HueExtractor] 100%s %n\n"},
      {"a long text", std::string(2000, 'x'), "[HueExtractor] " + std::string(1023, 'x') + "\n"},
  };
  for (const auto& c : cases) {
    testing::internal::CaptureStderr();
    PrintExtractorTrace("%s", c.text.c_str());
    EXPECT_EQ(testing::internal::GetCapturedStderr(), c.line) << c.what;
  }
  EXPECT_EQ(JoinPathIndices({3, 0, 4}), "3->0->4");
  EXPECT_EQ(JoinPathIndices({}), "");
}
