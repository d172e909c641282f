import QtQuick
import Vantrel

Grid {
  columns: 2
  rows: 2
  Backdrop { width: parent.width / 2; height: parent.height / 2; changeTime: 0; colors: ["#FF9F0A", "#FF2D55", "#BF5AF2", "#0B6CFF"] }
  Atmosphere { width: parent.width / 2; height: parent.height / 2 }
  Atmosphere { width: parent.width / 2; height: parent.height / 2; colors: ["#FF9F0A", "#FF2D55", "#BF5AF2"]; }
  Aurora { width: parent.width / 2; height: parent.height / 2; palette: ["#FF9F0A", "#FF2D55", "#BF5AF2", "#0B6CFF"]; levels: [0.6, 0.6, 0.42, 0.27, 0.5, 0.4] }
}
