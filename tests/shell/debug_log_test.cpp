/*
 * Checks when the debug log writes, what it drops and how it copes with files it can't use. Each
 * test works in its own temporary folder and on a stepped clock, so a waiting batch is written
 * when the test advances the time, flushes, fills the batch or destroys the log. The checks read
 * the file from disk and so see only what was really written.
 */
#include "debug_log.h"

#include <gtest/gtest.h>

#include <QTemporaryDir>

using namespace std::chrono_literals;

namespace {

class DebugLogTest : public testing::Test {
 protected:
  // A file that can't be opened gives an empty list too, the same as a file without lines.
  QStringList lines(const DebugLog& log) const {
    QFile file(log.filePath());
    if (!file.open(QIODevice::ReadOnly)) return {};
    return QString::fromUtf8(file.readAll()).split('\n', Qt::SkipEmptyParts);
  }

  void oldFile(const QString& name, QDateTime modified) {
    const QDir folder(data_.filePath("logs"));
    folder.mkpath(".");
    QFile file(folder.filePath(name));
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    // Qt sets the time only on an open file. Nothing is written to it, so no later write can make
    // it young again.
    ASSERT_TRUE(file.setFileTime(modified, QFileDevice::FileModificationTime));
  }

  QTemporaryDir data_;
  Storage storage_{data_.path(), data_.path()};
  SteppedClock clock_;
};

TEST_F(DebugLogTest, WritesInBatchesAndLosesNothing) {
  auto log = std::make_unique<DebugLog>(clock_);
  log->add("before there is a file");
  log->openFile(storage_);
  EXPECT_TRUE(QFile::exists(log->filePath()));

  log->add("first  \n");
  log->add(" \t");
  EXPECT_TRUE(lines(*log).isEmpty()) << "a write for every line would make music stutter";
  clock_.advance(1s);
  // One line is left of four calls' worth of input: what came before openFile() and the blank line
  // are gone, and the spaces at the end are cut. The time is that of add(), not of the write a
  // second later.
  EXPECT_EQ(lines(*log), QStringList("2026-05-04 12:00:00.000 [debugPrint] first"));

  for (int i = 0; i < 40; ++i) log->add("busy");
  // The clock stands still here, so only the size of the batch can have caused the write: 1
  // earlier line and 40 new ones.
  EXPECT_EQ(lines(*log).size(), 41) << "a full batch does not wait";

  log->add("the last word");
  const QString path = log->filePath();
  log.reset();
  QFile file(path);
  ASSERT_TRUE(file.open(QIODevice::ReadOnly));
  EXPECT_TRUE(file.readAll().endsWith("the last word\n"));
}

TEST_F(DebugLogTest, ABusyDayKeepsItsNewestLines) {
  DebugLog log(clock_);
  log.openFile(storage_);
  const QString former = QString(log.filePath()).replace(".log", ".former.log");
  for (int line = 0; line < 25; ++line) {
    // Each line is about a megabyte, 25 in all. Staying under 22 means that the oldest were
    // dropped, while the former file must still hold more than 9.
    log.add(QString::number(line) + ' ' + QString(1'000'000, 'x'));
    log.flush();
  }
  EXPECT_LT(QFileInfo(log.filePath()).size() + QFileInfo(former).size(), 22'000'000);
  EXPECT_TRUE(lines(log).last().contains("[debugPrint] 24 "));
  EXPECT_GT(QFileInfo(former).size(), 9'000'000) << "what came before stays for a while";
}

TEST_F(DebugLogTest, IsKeptShortWhateverItsFolderIsCalled) {
  DebugLog log(clock_);
  // The folder has ".log" in its own name, so a former name made by replacing that text in the
  // whole path would point into another folder.
  log.openFile({data_.filePath("my.logbook"), data_.path()});
  for (int i = 0; i < 3; ++i) {
    log.add(QString::number(i) + ' ' + QString(10'000'000, 'x'));
    log.flush();
  }
  EXPECT_EQ(lines(log).size(), 1);
  EXPECT_EQ(QFileInfo(log.filePath()).dir().entryList(QDir::Files).size(), 2);
}

TEST_F(DebugLogTest, AFullDiskIsToldToTheConsole) {
  DebugLog log(clock_);
  log.openFile(storage_);
  // On Linux a write to /dev/full fails as on a full disk. The real file must go first to free its
  // name for the link.
  ASSERT_TRUE(QFile::remove(log.filePath()));
  if (!QFile::exists("/dev/full") || !QFile::link("/dev/full", log.filePath())) GTEST_SKIP();
  testing::internal::CaptureStderr();
  log.add("lost");
  log.flush();
  EXPECT_NE(testing::internal::GetCapturedStderr().find("Failed to append"), std::string::npos);
}

TEST_F(DebugLogTest, AFileThatOthersHeldAtTheStartIsWrittenLater) {
  const QString path = data_.filePath("logs/2026-05-04.log");
  ASSERT_TRUE(QDir().mkpath(path)) << "nobody can open a folder, whoever the test runs as";
  DebugLog log(clock_);
  log.openFile(storage_);
  // This line comes due while a folder blocks the path and is not kept for later. Once the folder
  // is gone, the next line creates the file.
  log.add("lost");
  clock_.advance(1s);
  ASSERT_TRUE(QDir().rmdir(path));
  log.add("kept");
  clock_.advance(1s);
  EXPECT_EQ(lines(log), QStringList("2026-05-04 12:00:01.000 [debugPrint] kept"));
}

TEST_F(DebugLogTest, ForgetsAfterAWeek) {
  // The limit itself still belongs to the week: exactly seven days stays, one second more goes.
  // Files that don't end in .log stay at whatever age.
  oldFile("a-week-old.log", clock_.now().addDays(-7));
  oldFile("older.log", clock_.now().addDays(-7).addSecs(-1));
  oldFile("older.txt", clock_.now().addDays(-30));
  DebugLog log(clock_);
  log.openFile(storage_);
  EXPECT_EQ(QDir(data_.filePath("logs")).entryList(QDir::Files),
            QStringList({"2026-05-04.log", "a-week-old.log", "older.txt"}));
}

}  // namespace
