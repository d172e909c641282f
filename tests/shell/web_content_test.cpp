/*
 * Checks how HTML turns into plain text, first through the converter alone and then through the
 * page that shows that text in place of a browser. The second test empties the search paths for
 * Qt's plug-ins before it opens the page, and puts them back at its end.
 */
#include <gtest/gtest.h>

#include <QTemporaryDir>

#include "app_in_window.h"
#include "html_text.h"

namespace {

TEST(HtmlToPlainText, LeavesWhatAPersonReads) {
  const struct {
    const char* what;
    const char* html;
    const char* text;
  } cases[] = {
      {"marks go, their text stays", "<p>Hello <b>you</b></p>", "Hello you"},
      {"signs are themselves again", "<p>Salt &amp; pepper</p>", "Salt & pepper"},
      {"programs are not read out", "<script>alert(1)</script><p>Hi</p>", "Hi"},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(htmlToPlainText(c.html).trimmed(), QString(c.text)) << c.what;
  }
}

TEST(WebContentPage, ShowsTheBareTextWhereQtHasNoBrowser) {
  const QTemporaryDir home;
  AppInWindow app{QDir(home.path())};
  const QStringList plugins = QCoreApplication::libraryPaths();
  // The constructor of `app` has opened the window by now, so the empty paths touch just what is
  // loaded from here on.
  QCoreApplication::setLibraryPaths({});
  app.context.navigator.push("/web-view",
                             {.value = {}, .parameters = {{"htmlContent", "<p>Our policy</p>"}}});
  ASSERT_TRUE(app.find("web.plainText"));
  EXPECT_EQ(app.find("web.plainText")->property("text"), "Our policy");
  EXPECT_EQ(
      QAccessible::queryAccessibleInterface(app.find("web.plainText"))->text(QAccessible::Name),
      "Our policy");
  EXPECT_TRUE(app.shows("web.retry"));
  EXPECT_FALSE(app.shows("web.download")) << "of Microsoft's browser, which would not help";
  QCoreApplication::setLibraryPaths(plugins);
}

}  // namespace
