// A page as anybody would write it, with 16 cards that have a name and a switch: what the first
// page of vantrel is measured against.
#include <QGuiApplication>
#include <QQmlComponent>
#include <QQuickItem>
#include <QQuickView>
#include <cstdio>

// The handler sits in the small inner Rectangle, so only a tap on those 44 by 24 pixels flips the
// card; its gradient and the color of the switch are bound to card.on and follow by themselves.
// Four cards of 88 and three gaps of 12 make 388, which fits into the window's width of 420.
constexpr char kPage[] = R"(
import QtQuick

Rectangle {
  color: "#181b1f"

  Grid {
    anchors.centerIn: parent
    columns: 4
    spacing: 12

    Repeater {
      model: 16

      Rectangle {
        id: card
        property bool on: true
        height: 160
        radius: 16
        width: 88
        gradient: Gradient {
          GradientStop { position: 0; color: card.on ? "#e0a050" : "#303438" }
          GradientStop { position: 1; color: card.on ? "#805020" : "#202428" }
        }

        Text {
          anchors.horizontalCenter: parent.horizontalCenter
          color: "white"
          font.pixelSize: 12
          text: "Light " + index
          y: 60
        }
        Rectangle {
          anchors.horizontalCenter: parent.horizontalCenter
          color: card.on ? "white" : "#606468"
          height: 24
          radius: 12
          width: 44
          y: 120

          TapHandler { onTapped: card.on = !card.on }
        }
      }
    }
  }
}
)";

int main(int argc, char** argv) {
  QGuiApplication application(argc, argv);
  QQuickView window;
  window.setResizeMode(QQuickView::SizeRootObjectToView);
  window.resize(420, 780);
  // Connected before show(), so that the first frame is not missed. The connection ends after one
  // call, so later frames print nothing.
  QObject::connect(
      &window, &QQuickWindow::frameSwapped, &window,
      [] {
        std::puts("first_frame_rendered");
        // Into a pipe stdout is buffered, and the line would not get out while the event loop
        // runs.
        std::fflush(stdout);
      },
      Qt::SingleShotConnection);
  QQmlComponent page(window.engine());
  page.setData(kPage, {});
  window.setContent({}, &page, page.create());
  window.show();
  return QGuiApplication::exec();
}
