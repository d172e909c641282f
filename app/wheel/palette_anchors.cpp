#include "palette_anchors.h"

#include <cmath>

#include "color_bridge.h"
#include "device_capabilities.h"
#include "log.h"

namespace {

QString cacheKey(const PaletteAnchor& anchor) {
  return QStringLiteral("%1,%2,%3,%4,%5")
      .arg(anchor.displayPoint.x(), 0, 'f', 4)
      .arg(anchor.displayPoint.y(), 0, 'f', 4)
      .arg(anchor.color.red())
      .arg(anchor.color.green())
      .arg(anchor.color.blue());
}

}  // namespace

PaletteAnchorSet PaletteAnchorSet::of(const QList<PaletteAnchor>& anchors) {
  QStringList keys;
  for (const PaletteAnchor& anchor : anchors) keys.append(cacheKey(anchor));
  return {QStringLiteral("special-session:v1:") + keys.join(u'|'), anchors};
}

PaletteAnchorSet newPaletteAnchorSet(ColorBridge& bridge, const QList<PaletteAnchor>& anchors,
                                     const QList<XyPoint>& xys) {
  const PaletteAnchorSet given = PaletteAnchorSet::of(anchors);
  if (anchors.isEmpty()) return given;
  try {
    const auto& wheel = bridge.sessions.specialSessionFor(given.key, anchors);
    QList<PaletteAnchor> placed = anchors;
    for (qsizetype i = 0; i < placed.size(); ++i) {
      placed[i].displayPoint = wheel.xyToDisplayPoint(xys.at(i));
    }
    const PaletteAnchorSet set = PaletteAnchorSet::of(placed);
    // Discs are painted by the key alone.
    bridge.sessions.specialSessionFor(set.key, set.anchors);
    return set;
  } catch (const std::exception& error) {
    appLog(QStringLiteral("[ColorWheel] colours stay in their places: ") +
           QString::fromUtf8(error.what()));
    return given;
  }
}

PaletteAnchorSet buildGradientAnchorSet(ColorBridge& bridge, const QList<PickedColor>& colors) {
  QList<PaletteAnchor> anchors;
  QList<XyPoint> xys;
  for (const PickedColor& color : colors.first(std::min<qsizetype>(colors.size(), kLightColors))) {
    anchors.append({color.displayPoint(), color.color()});
    xys.append(color.xy());
  }
  return newPaletteAnchorSet(bridge, anchors, xys);
}
