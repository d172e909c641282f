import QtQuick
import Vantrel

// A pane of glass. Over a calm backdrop it needs no blur, which would change nothing; where letters
// or pictures pass below it, name what lies there as `behind`: it is blurred at a small size, and
// only when it changes. With high contrast the pane is solid.
Item {
  id: panel
  property Item behind
  property color fill: Theme.white(0.1)
  property color line: Theme.white(UiPrefs.highContrast ? 0.25 : 0.1)
  property color solid: Qt.tint(Theme.page, fill)
  property real blur: 10
  property real radius: Theme.cardRadius
  property bool raised: true  // Casts a shadow.
  default property alias content: inner.data

  readonly property bool blurs: behind && blur > 0 && fill.a < 1 && !UiPrefs.highContrast
                                && GraphicsInfo.api !== GraphicsInfo.Software

  SoftRect {
    anchors.fill: parent
    blur: 24
    colors: [Qt.rgba(6 / 255, 7 / 255, 11 / 255, 0.4)]
    drop: 12
    radius: panel.radius
    visible: panel.raised
  }
  SoftRect {
    anchors.fill: parent
    blur: 6
    colors: [Qt.rgba(0, 0, 0, 0.16)]
    drop: 2
    radius: panel.radius
    visible: panel.raised
  }
  RoundPicture {
    anchors.fill: parent
    radius: panel.radius
    source: blurred
    visible: panel.blurs
  }
  ShaderEffect {
    id: blurred
    readonly property size pixel: Qt.size(1 / width, 1 / height)
    readonly property ShaderEffectSource source: ShaderEffectSource {
      sourceItem: panel.blurs ? panel.behind : null
      sourceRect: {
        if (!panel.parent) return Qt.rect(0, 0, 0, 0)  // The ground of a sheet that has just gone.
        const corner = panel.parent.mapToItem(panel.behind, panel.x, panel.y)  // Follows the pane.
        return Qt.rect(corner.x, corner.y, panel.width, panel.height)
      }
      textureSize.height: blurred.height
      textureSize.width: blurred.width
    }

    fragmentShader: "shaders/blur.frag.qsb"
    height: Math.ceil(panel.height * 2 / panel.blur)
    layer.enabled: panel.blurs
    layer.smooth: true
    visible: false
    width: Math.ceil(panel.width * 2 / panel.blur)
  }
  SoftRect {
    anchors.fill: parent
    colors: [UiPrefs.highContrast || GraphicsInfo.api === GraphicsInfo.Software ? panel.solid
                                                                                : panel.fill]
    radius: panel.radius
  }
  SoftRect {
    anchors.fill: parent
    colors: [panel.line]
    line: 1
    radius: panel.radius
  }
  Item {
    id: inner
    anchors.fill: parent
  }
}
