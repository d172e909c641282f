// A window that nobody sees draws nothing, and so its items stay: also those of what has gone.
#include <gmock/gmock.h>

#include <QPointer>

#include "full_home.h"
#include "scene_device_scope.h"

TEST(HiddenWindow, HasNothingToComplainOfWhenALightHasGone) {
  FullHome home;
  home.pushFor(home.strip, "/color-picker");  // Above the home page: both have a strip of lights.
  ASSERT_TRUE(home.app.find("color_picker.mode.standard"));
  AppContext& context = home.app.context;
  const QAbstractItemModel& lights = *context.container.find<SceneDeviceScope>()->lights();
  const QPointer card = lights.index(3, 0).data(PairedLightList::LightRole).value<PairedLight*>();

  context.devices.removeDevice(home.wallSwitch);
  home.app.view.hide();
  QTest::qWait(1500);  // Longer than anybody would have guessed.
  EXPECT_TRUE(card);
  home.app.view.show();
  EXPECT_TRUE(QTest::qWaitFor([&] { return !card; }));
  EXPECT_THAT(home.takeWarnings(), testing::IsEmpty());
}
