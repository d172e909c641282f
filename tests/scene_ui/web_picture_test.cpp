#include "web_picture.h"

#include <gtest/gtest.h>

TEST(RetryUrl, KeepsTheOtherParameters) {
  const struct {
    const char *address, *second;
  } cases[] = {{"https://a.example/b.png", "https://a.example/b.png?retry=2"},
               {"https://a.example/b.png?c=d", "https://a.example/b.png?c=d&retry=2"},
               {"https://a.example/b.png?retry=7&c=d", "https://a.example/b.png?c=d&retry=2"},
               {"http://[b", "http://[b?retry=2"}};
  for (const auto& c : cases) {
    EXPECT_EQ(retryUrl(c.address, 2), QString(c.second));
    EXPECT_EQ(retryUrl(c.address, 0), QString(c.address));
  }
}
