import QtQuick

Rectangle {}
