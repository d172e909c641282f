import QtQuick
import Vantrel

// All whites, from warm above to cold below, with the pins of the lights that show one.
PickerArea {
  required property TemperaturePinModel pins

  board: pins
  disc.face: PickerDisc.White
}
