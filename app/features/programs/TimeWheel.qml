pragma ComponentBehavior: Bound
import QtQuick
import Vantrel

// Hours or minutes: turns without end, and takes typed digits.
WheelPicker {
  id: wheel
  required property int values  // From 0.
  property int typed: -1  // A first digit that another may follow.
  property bool isNew: false  // Typing has led here, and nothing was done since.

  // No further digit fits: `next` belongs to what comes after, unless it is negative.
  signal completed(int next)

  // "7" is 7 o'clock at once, "1" may still become 12, and "24" is 2 o'clock and 4 minutes.
  function type(digit: int) {
    isNew = false
    const first = typed
    const value = first < 0 ? digit : 10 * first + digit
    typed = -1
    if (value >= count) return completed(digit)
    currentIndex = value
    if (first < 0 && 10 * digit < count) typed = digit
    else completed(-1)
  }

  // From the wheel before, which is complete.
  function takeOver(next: int) {
    forceActiveFocus(Qt.TabFocusReason)
    isNew = true
    if (next >= 0) type(next)
  }

  // Many type "07", Tab, "30", though the wheel before has led here by itself.
  Keys.onTabPressed: event => {
    event.accepted = isNew
    isNew = false
  }
  Keys.onPressed: event => {
    // Any keyboard's digits: 7, ٧ and ۷.
    if (!/^[0-9٠-٩۰-۹]$/.test(event.text)) return
    event.accepted = true
    type(event.text.charCodeAt(0) & 15)
  }
  inset: 0
  letterSize: 28
  rowHeight: 50
  texts: Array.from({ length: values }, (_, value) => String(value).padStart(2, "0"))
  wrap: true
  onActiveFocusChanged: typed = -1
  onCurrentIndexChanged: isNew = false

  contentItem: PathView {
    clip: true
    delegate: wheel.delegate
    dragMargin: width / 2
    highlightMoveDuration: Theme.scrollTime
    highlightRangeMode: PathView.StrictlyEnforceRange
    model: wheel.model
    pathItemCount: wheel.visibleItemCount + 1
    preferredHighlightBegin: 0.5
    preferredHighlightEnd: 0.5
    snapMode: PathView.SnapToItem

    path: Path {
      startX: wheel.width / 2
      startY: -wheel.rowHeight / 2

      PathLine {
        x: wheel.width / 2
        y: wheel.height + wheel.rowHeight / 2
      }
    }
  }
}
