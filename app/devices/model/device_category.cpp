#include "device_category.h"

#include <algorithm>

DeviceCategory classifyDeviceCategory(int iconCode, const QString& name) {
  using enum DeviceCategory;
  struct Rule {
    DeviceCategory category;
    QList<int> icons;
    QStringList words;
  };
  // The first that fits counts.
  static const Rule rules[] = {
      {SwitchDevice, {7}, {"switch", "dimmer", "tap", "dial", "button", "开关", "旋钮", "按键"}},
      {Sensor, {8}, {"sensor", "motion", "传感器", "感应"}},
      {SmartPlug, {6}, {"plug", "socket", "outlet", "插座"}},
      {LightStrip, {2}, {"strip", "灯带", "幻彩"}},
      {CeilingLight, {3}, {"ceiling", "pendant", "吸顶", "吊灯"}},
      {PortableLight,
       {4, 5},
       {"portable", "go", "iris", "table", "column", "便携", "台灯", "光柱"}},
  };
  const QString lower = name.toLower();
  for (const Rule& rule : rules) {
    const bool isNamed = std::any_of(rule.words.begin(), rule.words.end(),
                                     [&](const QString& word) { return lower.contains(word); });
    if (isNamed || rule.icons.contains(iconCode)) return rule.category;
  }
  return Bulb;
}
