#include <gtest/gtest.h>

#include <QGuiApplication>
#include <QStandardPaths>

// Every test program has an event loop, and keeps its files apart from the user's.
int main(int argc, char** argv) {
  testing::InitGoogleTest(&argc, argv);
  QStandardPaths::setTestModeEnabled(true);
  QGuiApplication application(argc, argv);
  QGuiApplication::setApplicationName(QStringLiteral("vantrel"));
  return RUN_ALL_TESTS();
}
