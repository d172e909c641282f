import QtQuick
import Vantrel

// Something is under way. Stands still for people who want no motion.
Icon {
  id: spinner
  picture: "spinner"

  RotationAnimator on rotation {
    duration: 900
    from: 0
    loops: Animation.Infinite
    running: spinner.visible && !UiPrefs.reducedMotion
    to: 360
  }
}
