#pragma once

class QObject;

// QML deletes what it is handed and what has no parent, unless told that it belongs to C++.
void keepFromQml(QObject* object);
