#include "steady_list_model.h"

#include <gtest/gtest.h>

#include <QAbstractItemModelTester>

namespace {

// Each letter is a row. A capital one is the same row as the small one.
class Letters : public SteadyListModel {
 public:
  explicit Letters(const QString& letters) : rows_(letters.begin(), letters.end()) {
    const auto tell = [this](const char* what) {
      return [this, what](const QModelIndex&, int first, int last) {
        news << QStringLiteral("%1 %2-%3").arg(what).arg(first).arg(last);
      };
    };
    connect(this, &QAbstractItemModel::rowsInserted, tell("new"));
    connect(this, &QAbstractItemModel::rowsRemoved, tell("gone"));
    connect(this, &QAbstractItemModel::rowsMoved,
            [this](const QModelIndex&, int from, int, const QModelIndex&, int before) {
              news << QStringLiteral("from %1 before %2").arg(from).arg(before);
            });
    connect(this, &QAbstractItemModel::dataChanged,
            [this](const QModelIndex& row) { news << QStringLiteral("other %1").arg(row.row()); });
  }

  void show(const QString& letters) {
    bringInLine(rows_, QList<QChar>(letters.begin(), letters.end()),
                [](QChar letter) { return letter.toLower(); });
  }
  int rowCount(const QModelIndex& parent = {}) const override {
    return parent.isValid() ? 0 : int(rows_.size());
  }
  QVariant data(const QModelIndex& index, int role) const override {
    return role == Qt::DisplayRole ? QVariant(rows_.at(index.row())) : QVariant();
  }

  QStringList news;

 private:
  QList<QChar> rows_;
};

}  // namespace

TEST(SteadyListModel, AnnouncesOnlyWhatDiffers) {
  const struct {
    const char* what;
    QString before, after;
    QStringList news;
  } cases[] = {
      {"nothing", "abcd", "abcd", {}},
      {"one is carried to the end", "abcde", "bcdea", {"from 0 before 5"}},
      {"and back", "bcdea", "abcde", {"from 4 before 0"}},
      {"two change places", "abcde", "adcbe", {"from 1 before 4", "from 1 before 3"}},
      {"neighbours go", "abcde", "ade", {"gone 1-2"}},
      {"others go", "abcde", "bd", {"gone 4-4", "gone 2-2", "gone 0-0"}},
      {"all go", "abc", "", {"gone 0-2"}},
      {"the first ones come", "", "abc", {"new 0-2"}},
      {"some come between others", "ad", "xabcdy", {"new 0-0", "new 2-3", "new 5-5"}},
      {"one changes", "abc", "aBc", {"other 1"}},
      {"all of that",
       "abcd",
       "cxBa",
       {"gone 3-3", "from 0 before 3", "from 0 before 2", "new 1-1", "other 2"}},
  };
  for (const auto& c : cases) {
    Letters letters(c.before);
    const QAbstractItemModelTester tester(&letters,
                                          QAbstractItemModelTester::FailureReportingMode::Fatal);
    letters.show(c.after);
    EXPECT_EQ(letters.news, c.news) << c.what;
  }
}

TEST(SteadyListModel, EachRowStaysTheSameInEveryOrder) {
  const QString first = "abcde";
  QString order = first;
  do {
    Letters letters(first);
    QList<QPersistentModelIndex> rows;
    for (int i = 0; i < first.size(); ++i) rows << letters.index(i);
    letters.show(order);
    for (int i = 0; i < first.size(); ++i) EXPECT_EQ(rows[i].row(), order.indexOf(first[i]));
    for (int i = 0; i < first.size(); ++i) EXPECT_EQ(letters.index(i).data(), order[i]);
  } while (std::ranges::next_permutation(order).found);
}
