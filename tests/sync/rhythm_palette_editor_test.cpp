/*
 * Works the palette editor as a pointer would, with taps, presses and moves on a color wheel, and
 * reads back its colors, its pins and the palette it would save. Pins come from the model's data
 * by row, and the palette comes from saved(). The clock is never advanced, so an id made from the
 * time can be compared exactly.
 */
#include "rhythm_palette_editor.h"

#include <gtest/gtest.h>

#include "color_bridge.h"

namespace {

class RhythmPaletteEditorTest : public testing::Test {
 protected:
  std::unique_ptr<RhythmPaletteEditor> open(const std::optional<SyncPalette>& palette) {
    auto editor = std::make_unique<RhythmPaletteEditor>(palette, colors.mapper, clock);
    // The disc has its middle at (160, 160) and a radius of 150; the points in the tests are
    // chosen from that.
    editor->setDisc({10, 10, 300, 300});
    return editor;
  }
  static PinLook pin(const RhythmPaletteEditor& editor, int row) {
    return editor.data(editor.index(row), Qt::UserRole).value<PinLook>();
  }
  static SyncPalette saved(const RhythmPaletteEditor& editor) {
    return editor.saved().value<PaletteEdit>().palette;
  }

  ColorBridge colors;
  SteppedClock clock;
};

TEST_F(RhythmPaletteEditorTest, EachTapAddsAColorUntilThereAreFive) {
  const auto editor = open(std::nullopt);
  EXPECT_FALSE(editor->canDelete());
  // The taps run from x = 60 to 240 at the height of the middle, so all seven hit the wheel and
  // only the limit of five can turn the last two away.
  for (int i = 0; i < 7; ++i) editor->addColor({60.0 + 30 * i, 160});
  EXPECT_EQ(editor->colors().size(), 5);
  EXPECT_EQ(pin(*editor, 4).rim, 3) << "The newest is selected";
  EXPECT_EQ(saved(*editor).id, QString("custom_%1").arg(clock.now().toMSecsSinceEpoch()));
  EXPECT_TRUE(saved(*editor).isCustom);
}

TEST_F(RhythmPaletteEditorTest, APinFollowsThePointerAndStaysOnTheWheel) {
  const auto editor = open(std::nullopt);
  editor->addColor({160, 160});
  const QColor before = editor->colors().first();
  // A pin is grabbed by its head, 36 above the place it marks.
  const QPointF head = pin(*editor, 0).place - QPointF(0, 36);
  ASSERT_TRUE(editor->press(head));
  editor->move(head + QPointF(0, 2000));
  // The pointer is far below the wheel, so the pin stops at the rim: 160 + 150 = 310.
  EXPECT_EQ(pin(*editor, 0).place, QPointF(160, 310));
  EXPECT_NE(editor->colors().first(), before);
  editor->cancel();
  EXPECT_EQ(editor->colors().first(), before);
}

TEST_F(RhythmPaletteEditorTest, ThePresetsStayAsTheyAre) {
  const SyncPalette& preset = SyncPalette::presets().first();
  const auto copy = open(preset);
  EXPECT_FALSE(copy->canDelete());
  EXPECT_EQ(copy->rowCount(), 5);
  EXPECT_EQ(saved(*copy).colors, preset.colors);
  // A preset is opened as a copy with an id of its own, whereas an own palette below keeps its id,
  // so that saving replaces it.
  EXPECT_FALSE(SyncPalette::isPresetId(saved(*copy).id));

  const SyncPalette own{.id = "custom_1", .name = "Mine", .colors = {Qt::red}};
  const auto editor = open(own);
  EXPECT_TRUE(editor->canDelete());
  editor->addColor({200, 200});
  EXPECT_EQ(saved(*editor).id, own.id);
  EXPECT_EQ(saved(*editor).name, own.name);
}

}  // namespace
