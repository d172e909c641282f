import QtQuick

// Tells those who hear the program what others see happen:
//   Announcer { text: page.progress }  each new text
//   announcer.say("Copied")            also the same one again
Item {
  id: announcer
  property string text
  property bool isThere: false  // In a window: nobody would hear it before.

  function say(words: string) {
    if (!words) return
    // qmllint disable
    if (Accessible.announce) return Accessible.announce(words)  // Since Qt 6.8.
    // qmllint enable
    // Before, a notification that comes into sight is read out.
    notification.Accessible.name = words
    notification.visible = true
    notification.visible = false
  }

  Accessible.role: Accessible.Notification
  visible: false
  Component.onCompleted: {
    isThere = true
    say(text)
  }
  onTextChanged: if (isThere) say(text)

  Item {
    id: notification
    Accessible.role: Accessible.Notification
    parent: announcer.Window.contentItem ?? announcer
    visible: false
  }
}
