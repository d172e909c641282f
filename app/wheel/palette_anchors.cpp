#include "palette_anchors.h"

#include <algorithm>

#include "color_bridge.h"
#include "device_capabilities.h"
#include "log.h"
#include "wheel_ring.h"

PaletteAnchorSet PaletteAnchorSet::of(const QList<PaletteAnchor>& anchors) {
  return {QStringLiteral("special-session:v1:") + cacheKey(anchors), anchors};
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
