#pragma once

#include <QFuture>
#include <QStringList>
#include <functional>

// Lets a person choose pictures of this computer, `most` at the most, and answers with their paths.
// No path: they have changed their mind.
using ImagePicker = std::function<QFuture<QStringList>(int most)>;
