import QtQuick
import Vantrel

Page {}
