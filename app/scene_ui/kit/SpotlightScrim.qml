import QtQuick
import Vantrel

// Darkens everything but one control that is being explained.
Item {
  id: scrim
  property rect target

  // Kept inside, at its full size.
  readonly property real holeX: Math.max(0, Math.min(target.x, width - target.width))
  readonly property real holeY: Math.max(0, Math.min(target.y, height - target.height))
  readonly property real reach: width + height

  clip: true
  opacity: 0.85

  SoftRect {
    colors: ["#000000"]
    height: scrim.target.height
    line: scrim.reach
    outset: scrim.reach
    radius: Theme.cardRadius + scrim.reach
    width: scrim.target.width
    x: scrim.holeX
    y: scrim.holeY
  }
}
