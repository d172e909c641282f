import QtQuick

// Names as people give them and sentences as they get long, in the language of the gallery.
QtObject {
  readonly property string language: Qt.locale().name.slice(0, 2)
  readonly property var own: ({
    de: {
      name: "Küche", longName: "Stehleuchte im Arbeitszimmer neben dem Fenster",
      scene: "Nordlicht über den Bergen", action: "Wiederherstellen",
      setting: "Einstellungen für die Wiederherstellung nach einem Stromausfall",
      value: "Zuletzt verwendet",
      note: "Gilt für alle Leuchten dieses Raums, die gerade verbunden sind."
    },
    ar: {
      name: "المطبخ", longName: "المصباح الأرضي في غرفة المكتب بجانب النافذة الكبيرة",
      scene: "أضواء الشمال فوق الجبال", action: "استعادة",
      setting: "إعدادات الاستعادة بعد انقطاع التيار الكهربائي عن المنزل",
      value: "آخر ما استُخدم",
      note: "ينطبق على جميع المصابيح المتصلة الآن في هذه الغرفة."
    }
  })[language] ?? {
    name: "Kitchen", longName: "Floor lamp by the window of the study",
    scene: "Northern lights over the mountains", action: "Restore",
    setting: "Restore after a power cut", value: "Last used",
    note: "For all lights of this room that are connected."
  }

  readonly property string name: own.name
  readonly property string longName: own.longName
  readonly property string scene: own.scene
  readonly property string action: own.action
  readonly property string setting: own.setting
  readonly property string value: own.value
  readonly property string note: own.note

  readonly property var sunset: ["#FF9F0A", "#FF2D55", "#BF5AF2", "#0B6CFF"]
  readonly property var sea: ["#30D158", "#0B6CFF", "#BF5AF2"]
}
