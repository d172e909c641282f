import QtQuick
import Vantrel

Grid {
  id: page
  columns: 2

  Samples { id: samples }
  Backdrop { changeTime: 0; colors: samples.sunset; height: page.height / 3; width: page.width / 2 }
  Backdrop { changeTime: 0; height: page.height / 3; width: page.width / 2 }
  Atmosphere { height: page.height / 3; width: page.width / 2 }
  Atmosphere { colors: samples.sunset; height: page.height / 3; width: page.width / 2 }
  Aurora {
    height: page.height / 3
    levels: [0.6, 0.6, 0.42, 0.27, 0.5, 0.4]
    palette: samples.sunset
    width: page.width / 2
  }
  Aurora { active: false; height: page.height / 3; palette: samples.sea; width: page.width / 2 }
}
