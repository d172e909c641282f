pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import Vantrel

// For the support: what the capture of screen and sound delivers, without any light.
Page {
  id: page
  required property CaptureDiagnostics controller

  title: "vantrel 桌面抓取与权限调试"
  actions: [
    RoundButton {
      objectName: "debug.room"
      picture: "room"
      text: "2.5D 空间灯具布局"
      onClicked: Navigator.open("/entertainment-space")
    },
    RoundButton {
      objectName: "debug.refresh"
      picture: "refresh"
      text: "刷新系统源与权限"
      onClicked: page.controller.refresh()
    }
  ]

  Connections {
    function onRelaunchWanted() { relaunch.open() }
    function onTold(message) { Notices.notify("", message, true, 4000) }
    target: page.controller
  }
  RelaunchDialog {
    id: relaunch
    onRelaunchRequested: page.controller.relaunchApp()
  }

  component Heading: AppText {
    Accessible.name: text
    Accessible.role: Accessible.Heading
    Layout.fillWidth: true
    font.weight: Font.DemiBold
    wrapMode: Text.Wrap
  }
  component Words: AppText {
    Layout.fillWidth: true
    color: Theme.text70
    size: 12
    wrapMode: Text.Wrap
  }
  component Figure: ColumnLayout {
    id: figure
    property string label
    property string value
    property color color: Theme.text

    Layout.fillWidth: true
    Layout.preferredWidth: 1
    spacing: 2

    Words { text: figure.label }
    AppText {
      Accessible.name: text
      color: figure.color
      font.weight: Font.Bold
      text: figure.value
    }
  }
  component Swatch: RowLayout {
    id: swatch
    property color color
    property string text

    spacing: 12

    Rectangle {
      border.color: Theme.line
      color: swatch.color
      implicitHeight: 36
      implicitWidth: 36
      radius: Theme.fieldRadius
    }
    Words { text: swatch.text }
  }
  component Glow: Item {
    id: strip
    property color color

    SoftRect {
      anchors.fill: parent
      blur: 16
      colors: [Qt.alpha(strip.color, 0.85)]
      radius: 4
    }
    Rectangle {
      anchors.fill: parent
      color: strip.color
      radius: 4
    }
    Behavior on color { ColorAnimation { duration: Theme.moving(100) } }
  }

  Scroller {
    anchors.fill: parent

    ColumnLayout {
      id: column
      spacing: 16
      width: parent.width - 2 * Theme.edge
      x: Theme.edge

      SyncPanel {
        RowLayout {
          spacing: 8

          Icon {
            color: page.controller.isGranted ? Theme.green : Theme.amber
            picture: page.controller.isGranted ? "success" : "warning"
          }
          Heading {
            text: "系统权限状态: " + (page.controller.isGranted ? "已授权 (Screen & Audio Recording)" : "未完全授权")
          }
        }
        Words {
          text: page.controller.isGranted
                ? "macOS TCC / Windows 抓取授权成功，可正常捕获画面纹理与声卡音频。"
                : "macOS 13+ 需要在系统隐私与安全性中授予【屏幕与系统音频录制】权限。"
        }
        Flow {
          Layout.fillWidth: true
          spacing: 8
          visible: !page.controller.isGranted

          PillButton {
            accent: Theme.blue
            picture: "shield"
            text: "申请录屏权限"
            onClicked: page.controller.requestPermission()
          }
          PillButton {
            picture: "gear"
            text: "打开系统设置"
            onClicked: page.controller.openSystemPermissionSettings()
          }
        }
      }
      SyncPanel {
        Heading { text: "采集目标源选择" }
        PillButton {
          Layout.maximumWidth: parent.width
          maxScale: 1.1
          picture: "window"
          text: "呼起 macOS 系统原生窗口选择器"
          onClicked: page.controller.presentSystemPicker()
        }
        DropDown {
          Accessible.name: "采集目标源选择 " + displayText
          Layout.fillWidth: true
          currentIndex: page.controller.sourceIndex
          enabled: !page.controller.isCapturing
          model: page.controller.sourceTexts
          objectName: "debug.source"
          onActivated: index => page.controller.selectSource(index)
        }
      }
      PillButton {
        Layout.fillWidth: true
        accent: page.controller.isCapturing ? Theme.red : "#1F9D45"
        implicitHeight: 48
        objectName: "debug.start"
        picture: page.controller.isCapturing ? "stop" : "play"
        text: page.controller.isCapturing ? "停止音频与画面采集" : "启动画面与声卡抓取 (30 FPS)"
        onClicked: page.controller.toggleCapture()
      }
      SyncPanel {
        Heading { text: "实时性能与采样指标" }
        RowLayout {
          Figure {
            label: "抓取帧率"
            value: page.controller.fps.toFixed(1) + " FPS"
          }
          Figure {
            label: "已处理帧"
            value: page.controller.frameCount + " 帧"
          }
          Figure {
            color: page.controller.isCapturing ? Theme.green : Theme.text
            label: "状态"
            value: page.controller.isCapturing ? "运行中" : "空闲"
          }
        }
        Words { text: "声卡 Loopback 音频 Level:" }
        Rectangle {
          Layout.fillWidth: true
          color: Theme.white(0.12)
          implicitHeight: 6
          radius: 3

          Rectangle {
            color: Theme.green
            height: parent.height
            radius: 3
            width: parent.width * page.controller.loudness
          }
        }
      }
      SyncPanel {
        Heading { text: "🖥️ 模拟显示器【上、左、右】真实采样边缘光晕渲染" }
        Item {
          Layout.fillWidth: true
          implicitHeight: 190

          Glow {
            color: page.controller.edges[0]
            height: 8
            width: screen.width
            x: screen.x
            y: 8
          }
          Glow {
            color: page.controller.edges[2]
            height: screen.height
            width: 8
            x: screen.x - 20
            y: screen.y
          }
          Glow {
            color: page.controller.edges[3]
            height: screen.height
            width: 8
            x: screen.x + screen.width + 12
            y: screen.y
          }
          Rectangle {
            id: screen
            border.color: "black"
            border.width: 6
            color: Qt.tint("#101216", Qt.alpha(page.controller.edges[4], 0.3))
            height: 148
            radius: 8
            width: Math.min(parent.width - 64, 264)
            x: (parent.width - width) / 2
            y: 30

            AppText {
              anchors.centerIn: parent
              color: Theme.text70
              horizontalAlignment: Text.AlignHCenter
              size: 12
              text: "3D 空间屏幕区域采样中..."
              width: parent.width - 32
              wrapMode: Text.Wrap
            }
            Repeater {
              model: 4

              Rectangle {  // Top, bottom, left, right.
                required property int index
                readonly property bool lies: index < 2

                color: page.controller.edges[index]
                height: lies ? 4 : 48
                radius: 2
                width: lies ? 72 : 4
                x: lies ? (screen.width - width) / 2 : index === 2 ? 10 : screen.width - 14
                y: !lies ? (screen.height - height) / 2 : index === 0 ? 10 : screen.height - 14
              }
            }
          }
        }
        Heading { text: "🎵 音乐律动 - 底部 5-Color 动态 Shader 渐变条" }
        Item {
          id: bar
          property real loudness: page.controller.loudness

          Layout.fillWidth: true
          implicitHeight: 48

          Behavior on loudness { NumberAnimation { duration: Theme.moving(100) } }

          SoftRect {
            anchors.fill: parent
            blur: 14
            colors: [Qt.alpha(page.controller.gradient(bar.loudness)[2], 0.7)]
            radius: 14
          }
          SoftRect {
            anchors.fill: parent
            colors: [...page.controller.gradient(bar.loudness)]
            direction: SoftRect.Along
            radius: 14
          }
          AppText {
            anchors.centerIn: parent
            font.weight: Font.DemiBold
            horizontalAlignment: Text.AlignHCenter
            size: 12
            text: "音乐律动 5-Color 渐变流动 (音频 Level: " + Math.trunc(page.controller.loudness * 100) + "%)"
            width: parent.width - 16
          }
        }
      }
      SyncPanel {
        Heading { text: "逆向算法计算引擎 (CIE 1931 xy & 3D 空间衰减)" }
        Swatch {
          color: page.controller.edges[0]
          text: page.controller.sampleText
        }
        Swatch {
          color: page.controller.edges[0]
          text: "3D 灯光坐标 (0.5, 0.5, 0) | 欧氏距离: 0.71m\nEaseInQuad 衰减 Alpha: 100.0% | 混合后色彩"
        }
      }
    }
  }
}
