/*
 * Puts a series of edits through PaletteChoice and checks the list and the selection after each
 * one. The real editor is replaced by a coroutine that returns at once whatever answer holds. The
 * cases share one preferences file and build on each other, so their order matters.
 */
#include "palette_choice.h"

#include <gmock/gmock.h>

#include <QTemporaryDir>

#include "desktop_capture_client.h"

TEST(PaletteChoice, FollowsWhatTheEditorWasClosedWith) {
  const QTemporaryDir folder;
  Preferences preferences(folder.filePath("preferences.json"));
  PluginChannels plugins;
  const DesktopCaptureClient capture(plugins);
  std::optional<PaletteEdit> answer;
  const auto editor = [&answer](auto) -> QCoro::Task<std::optional<PaletteEdit>> {
    co_return answer;
  };
  const auto own = [](const char* id, Qt::GlobalColor color) {
    return SyncPalette{.id = id, .name = "Own", .colors = {QColor(color)}};
  };
  // greener has the id of mine and so replaces it in place, while copy has a new id and is added
  // at the end.
  const SyncPalette mine = own("mine", Qt::red), greener = own("mine", Qt::green),
                    copy = own("copy", Qt::blue);
  const struct {
    const char* what;
    QString opened;
    std::optional<PaletteEdit> answer;
    QList<SyncPalette> own;
    QString selected;
  } cases[] = {
      {"a new one is selected", "", PaletteEdit{mine}, {mine}, "mine"},
      {"one that came with the program is copied",
       "preset_cyber",
       PaletteEdit{copy},
       {mine, copy},
       "mine"},
      {"a changed one stays in its place", "mine", PaletteEdit{greener}, {greener, copy}, "mine"},
      {"nothing was done", "mine", {}, {greener, copy}, "mine"},
      {"another one is deleted", "copy", PaletteEdit{copy, true}, {greener}, "mine"},
      {"the selected one is deleted", "mine", PaletteEdit{greener, true}, {}, "preset_sunset"},
  };
  // Deleting copy leaves the selection on mine; deleting mine itself moves it to preset_sunset.
  PaletteChoice choice(preferences, capture, editor);
  for (const auto& c : cases) {
    answer = c.answer;
    choice.edit(c.opened);
    EXPECT_EQ(choice.all(), SyncPalette::presets() + c.own) << c.what;
    EXPECT_EQ(choice.selectedId(), c.selected) << c.what;
    // A second choice made from the same preferences sees the same list only if the edit was
    // stored.
    EXPECT_EQ(PaletteChoice(preferences, capture, editor).all(), choice.all()) << c.what;
  }
}
