#include "navigator.h"

#include <gtest/gtest.h>

#include <QCoreApplication>
#include <QStringList>

namespace {

void settle() {
  for (int i = 0; i < 3; ++i) {
    QCoreApplication::processEvents();
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
  }
}

class Diary : public PageController {
 public:
  Diary(QString name, QStringList& events) : name_(std::move(name)), events_(events) {}
  ~Diary() override { events_ << name_ + " destroyed"; }

 protected:
  void onInit() override { events_ << name_ + " init"; }
  void onReady() override { events_ << name_ + " ready"; }
  void onClose() override { events_ << name_ + (isClosed() ? " close" : " too early"); }

 private:
  QString name_;
  QStringList& events_;
};

Navigator::Route page(const QString& name, QStringList& events, bool keepFactory = false) {
  return {
      .name = name,
      .page = QUrl("qrc:/" + name),
      .binding =
          [name, &events, keepFactory](Container& container, const RouteArguments&) {
            container.lazy<Diary>([name, &events] { return makeController<Diary>(name, events); },
                                  keepFactory);
          },
      .properties =
          [](Container& container, const RouteArguments&) {
            return QVariantMap{{"controller", QVariant::fromValue(container.find<Diary>().get())}};
          }};
}

TEST(Navigator, AControllerLivesAsLongAsItsPage) {
  QStringList events;
  Container container;
  Navigator navigator(container);
  navigator.define(page("/a", events));
  navigator.push("/a");
  settle();
  const QFuture<QVariant> result =
      navigator.show({.name = "sheet", .page = QUrl("qrc:/sheet"), .kind = Navigator::Kind::Sheet});
  EXPECT_TRUE(container.isRegistered<Diary>());
  navigator.pop("done");
  EXPECT_EQ(result.result(), "done");
  navigator.pop();
  EXPECT_EQ(navigator.topName(), "/a") << "the first page stays";
  navigator.reset("/b");
  settle();
  EXPECT_EQ(events, QStringList({"/a init", "/a ready", "/a close", "/a destroyed"}));
}

// Two pages, the second one opened from the first, which show the same controller.
class SharedController : public testing::Test {
 protected:
  SharedController() {
    navigator.define(page("/settings", events));
    navigator.define(page("/power", events));
    navigator.push("/home");
    navigator.push("/settings");
    navigator.push("/power");
  }

  QStringList events;
  Container container;
  Navigator navigator{container};
};

TEST_F(SharedController, BelongsToThePageBelow) {
  navigator.pop();
  settle();
  EXPECT_TRUE(container.findIf<Diary>());
  navigator.pop();
  settle();
  EXPECT_FALSE(container.isRegistered<Diary>());
}

TEST_F(SharedController, StaysWhileAPageThatLeavesStillShowsIt) {
  const quint64 power = navigator.topId();
  navigator.setHasView(true);
  navigator.pop();
  const quint64 settings = navigator.topId();
  navigator.pop();
  navigator.left(settings);
  settle();
  EXPECT_TRUE(container.isRegistered<Diary>());
  navigator.left(power);
  settle();
  EXPECT_FALSE(container.isRegistered<Diary>());
}

TEST(Navigator, AKeptBuilderBuildsAfresh) {
  QStringList events;
  Container container;
  Navigator navigator(container);
  navigator.define(page("/a", events, true));
  navigator.push("/home");
  navigator.push("/a");
  const QObject* first = container.find<Diary>().get();
  const auto kept = container.find<Diary>();  // A coroutine that still waits.
  navigator.pop();
  settle();
  EXPECT_FALSE(container.findIf<Diary>());
  EXPECT_NE(container.find<Diary>().get(), first);
}

TEST(Navigator, PushingThePageOnTopDoesNothing) {
  Container container;
  Navigator navigator(container);
  navigator.push("/scan");
  navigator.push("/scan");
  EXPECT_EQ(navigator.rowCount(), 1);
}

TEST(Navigator, AViewLetsAPageSlideOutBeforeItGoes) {
  QStringList events;
  Container container;
  Navigator navigator(container);
  navigator.setHasView(true);
  navigator.define(page("/a", events));
  navigator.push("/home");
  navigator.push("/a");
  const quint64 top = navigator.topId();
  const auto covered = [&] {
    return navigator.data(navigator.index(0), Navigator::CoveredRole).toBool();
  };
  EXPECT_FALSE(covered()) << "still sliding in";
  navigator.entered(top);
  EXPECT_TRUE(covered());
  navigator.pop();
  EXPECT_FALSE(covered()) << "visible again while the page slides out";
  EXPECT_EQ(navigator.topName(), "/home");
  settle();
  EXPECT_TRUE(container.findIf<Diary>()) << "the page still shows it";
  navigator.left(top);
  settle();
  EXPECT_FALSE(container.isRegistered<Diary>());
}

// Who is quick presses Escape and Enter before the page is out of sight.
TEST(Navigator, APageShowsNothingOfOneThatIsStillLeaving) {
  for (const bool isRemoved : {false, true}) {
    QStringList events;
    Container container;
    Navigator navigator(container);
    navigator.setHasView(true);
    navigator.define(page("/a", events));
    navigator.define(page("/b", events));
    navigator.push("/home");
    navigator.push("/a");
    settle();
    const quint64 leaving = navigator.topId();
    navigator.pop();
    if (isRemoved) container.remove<Diary>();
    navigator.push("/b");
    settle();
    EXPECT_EQ(events, QStringList({"/a init", "/a ready", "/a close", "/b init", "/b ready"}));
    navigator.left(leaving);
    settle();
    EXPECT_EQ(events.mid(5), QStringList("/a destroyed")) << "its page went on reading it";
    EXPECT_TRUE(container.findIf<Diary>());
  }
}

// Holds another, as a page's controller does that was made with it.
class Journal : public Diary {
 public:
  Journal(QString name, QStringList& events, std::shared_ptr<Diary> other)
      : Diary(std::move(name), events), other_(std::move(other)) {}

 private:
  const std::shared_ptr<Diary> other_;
};

TEST(Container, TheLastOneBuiltGoesFirst) {
  QStringList events;
  Container container;
  std::shared_ptr<Diary> last;
  for (const QString name : {"a", "c", "b"}) {
    container.lazy<Diary>([&, name] { return makeController<Journal>(name, events, last); }, false,
                          name);
    last = container.find<Diary>(name);
  }
  last.reset();
  events.clear();
  container.clear();
  EXPECT_EQ(events, QStringList({"b close", "c close", "a close", "b destroyed", "c destroyed",
                                 "a destroyed"}));
}

TEST(Container, RemoveFreesTheKeyAtOnce) {
  QStringList events;
  Container container;
  container.put(makeController<Diary>("old", events));
  container.put(makeController<Diary>("ignored", events));
  container.remove<Diary>();
  container.put(makeController<Diary>("new", events));
  settle();
  EXPECT_EQ(events, QStringList({"old init", "old close", "new init", "new ready",
                                 "ignored destroyed", "old destroyed"}));
  EXPECT_THROW(container.find<QObject>(), std::logic_error);
}

}  // namespace
