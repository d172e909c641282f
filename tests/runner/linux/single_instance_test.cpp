/*
 * Tests how a program claims a folder for itself, is called by a later start and gives its claim
 * up. The objects of a test share folder_, so they contend for one claim within one process. Claim
 * comes before Listen, and Call reaches a first one that listens.
 */
#include "linux/single_instance.h"

#include <gtest/gtest.h>

#include <fstream>
#include <future>

namespace {

using namespace std::chrono_literals;

class SingleInstanceTest : public testing::Test {
 protected:
  ~SingleInstanceTest() override { std::filesystem::remove_all(home_); }

  const std::filesystem::path home_ =
      std::filesystem::path(testing::TempDir()) / std::to_string(getpid());
  // Longer than the name of a socket may be.
  const std::filesystem::path folder_ = home_ / std::string(150, 'x') / "vantrel";
};

TEST_F(SingleInstanceTest, TheSecondCallsTheFirst) {
  SingleInstance first(folder_), second(folder_);
  ASSERT_TRUE(first.Claim());
  ASSERT_FALSE(second.Claim());
  second.Call();  // Nobody listens yet.

  // A plain file in the socket's place must not keep Listen from taking calls.
  std::ofstream(folder_ / "vantrel.socket") << "left by a program that crashed";
  std::promise<void> called;
  first.Listen([&] { called.set_value(); });
  second.Call();
  EXPECT_EQ(called.get_future().wait_for(60s), std::future_status::ready);
}

TEST_F(SingleInstanceTest, TheNextOneStartsOnceTheFirstHasEnded) {
  SingleInstance next(folder_);
  {
    SingleInstance first(folder_);
    ASSERT_TRUE(first.Claim());
    first.Listen([] {});
    ASSERT_FALSE(next.Claim());
    // next holds no claim here; releasing anyway must not spoil its later one.
    next.Release();
  }
  EXPECT_TRUE(next.Claim());
}

TEST_F(SingleInstanceTest, WhoStartsAgainAtOnceWaitsForTheEnd) {
  SingleInstance first(folder_), next(folder_);
  ASSERT_TRUE(first.Claim());
  auto claimed = std::async([&] { return next.Claim(60s); });
  EXPECT_EQ(claimed.wait_for(100ms), std::future_status::timeout);
  first.Release();
  EXPECT_TRUE(claimed.get());
}

TEST_F(SingleInstanceTest, AFolderThatCannotBeWrittenStopsNobody) {
  // With a file as its parent the folder cannot be made, yet both claims must succeed.
  std::ofstream(home_) << "a file where the folder should be";
  EXPECT_TRUE(SingleInstance(folder_).Claim());
  EXPECT_TRUE(SingleInstance(folder_).Claim());
}

}  // namespace
