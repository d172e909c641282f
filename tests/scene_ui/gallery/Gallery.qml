import QtQuick
import Vantrel

// Shows one page as the program's window would. Page Up and Page Down turn to the others.
Rectangle {
  id: gallery
  property string page: "Controls"
  property string shown  // What the page opens at once.

  readonly property var pages: ["Controls", "Rows", "Cards", "Faces", "Scenes", "Tiles", "Glyphs", "Pins",
                                "Backdrops", "Sheets"]

  function turn(step: int) {
    const next = (pages.indexOf(page) + step + pages.length) % pages.length
    page = pages[next]
  }

  LayoutMirroring.childrenInherit: true
  LayoutMirroring.enabled: Theme.rightToLeft
  color: Theme.page

  Shortcut { sequence: "PgDown"; onActivated: gallery.turn(1) }
  Shortcut { sequence: "PgUp"; onActivated: gallery.turn(-1) }
  Loader {
    anchors.fill: parent
    focus: true
    source: gallery.page ? gallery.page + ".qml" : ""
    onLoaded: if (gallery.shown) item.shown = gallery.shown
  }
}
