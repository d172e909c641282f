#include "whole_file.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/resource.h>

#include <QDir>
#include <QFile>
#include <QTemporaryDir>

#include "preferences.h"

namespace {

// No file may grow beyond this many bytes, as when the disk is full.
class FullDisk {
 public:
  explicit FullDisk(rlim_t most) {
    getrlimit(RLIMIT_FSIZE, &before_);
    const rlimit now{most, before_.rlim_max};
    setrlimit(RLIMIT_FSIZE, &now);
  }
  ~FullDisk() {
    setrlimit(RLIMIT_FSIZE, &before_);
    signal(SIGXFSZ, handler_);
  }

 private:
  rlimit before_;
  void (*handler_)(int) = signal(SIGXFSZ, SIG_IGN);
};

QByteArray contentOf(const QString& path) {
  QFile file(path);
  return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray("(none)");
}

}  // namespace

TEST(WholeFile, KeepsTheOldOneWhenTheDiskIsFull) {
  const QTemporaryDir folder;
  const QString path = folder.filePath("list");
  ASSERT_TRUE(writeWholeFile(path, "old"));
  for (const int size : {1000, 100'000}) {  // Less and more than is written at a time.
    const FullDisk full(10);
    QString problem;
    EXPECT_FALSE(writeWholeFile(path, QByteArray(size, 'x'), &problem)) << size;
    EXPECT_FALSE(problem.isEmpty()) << size;
    EXPECT_EQ(contentOf(path), "old") << size;
  }
  EXPECT_EQ(QDir(folder.path()).entryList(QDir::Files), QStringList("list"));
}

TEST(Preferences, SurviveAFullDisk) {
  const QTemporaryDir folder;
  const QString path = folder.filePath("preferences.json");
  ASSERT_TRUE(Preferences(path).set("name", "desk"));
  Preferences preferences(path);
  {
    const FullDisk full(10);
    EXPECT_FALSE(preferences.set("count", 7));
  }
  EXPECT_EQ(preferences.integer("count"), 7) << "holds for this run";
  EXPECT_EQ(Preferences(path).text("name"), "desk");
  EXPECT_TRUE(preferences.set("count", 7)) << "there is room again";
  EXPECT_EQ(Preferences(path).integer("count"), 7);
}
