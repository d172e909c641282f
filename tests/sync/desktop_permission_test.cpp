/*
 * Checks that Windows may capture from build 18362 on, and that a system other than Windows may
 * too.
 */
#include "desktop_permission.h"

#include <gtest/gtest.h>

TEST(DesktopPermission, ComesWithTheFirstWindowsThatCaptures) {
  const struct {
    const char* system;
    CapturePermissionStatus status;
  } cases[] = {
      {"Windows 10 Build 18362", CapturePermissionStatus::Granted},
      {"Windows 10 Build 18361", CapturePermissionStatus::Denied},
      {"Windows 10 Build 99999999999", CapturePermissionStatus::Denied},
      {"Debian GNU/Linux 12", CapturePermissionStatus::Granted},
  };
  // Build 99999999999 is too large for 32 bits and is to be denied, not taken for a new one.
  for (const auto& c : cases) EXPECT_EQ(capturePermissionOf(c.system), c.status) << c.system;
}
