#include <QtQml/QQmlExtensionPlugin>

// A static QML module is only there when its plug-in is named once.
Q_IMPORT_QML_PLUGIN(VantrelPlugin)
