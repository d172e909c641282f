#pragma once

#include <gtest/gtest.h>

#include <QString>

class QQuickWindow;

// Whether a window looks as in the picture that is stored under this path, apart from what differs
// between computers: the edges of letters, the noise in soft colours. A place that differs is named
// in the message, and what the window showed is saved to look at.
//
// After a change of the looks, run the test with VANTREL_RENEW_PICTURES=1 and look at the new
// pictures before you commit them.
testing::AssertionResult looksLike(QQuickWindow& window, const QString& file);
