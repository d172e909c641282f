#include <gtest/gtest.h>

#include "html_text.h"

namespace {

TEST(HtmlToPlainText, LeavesWhatAPersonReads) {
  const struct {
    const char* what;
    const char* html;
    const char* text;
  } cases[] = {
      {"marks go, their text stays", "<p>Hello <b>you</b></p>", "Hello you"},
      {"signs are themselves again", "<p>Salt &amp; pepper</p>", "Salt & pepper"},
      {"programs are not read out", "<script>alert(1)</script><p>Hi</p>", "Hi"},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(htmlToPlainText(c.html).trimmed(), QString(c.text)) << c.what;
  }
}

}  // namespace
