#pragma once

#include "image_picker.h"

class QWindow;

// The system's own window for choosing files, above the application's.
QFuture<QStringList> pickImageFiles(QWindow& above, int most);
