#pragma once

#include <QString>
#include <QStringView>
#include <span>

// The texts of one language. They are part of the program, so a text costs no memory of its own.
struct TextTable {
  std::span<const QStringView> keys;   // Sorted.
  std::span<const QStringView> texts;  // As many; an empty one says that this language lacks it.

  // Null when the table lacks the key.
  QString find(QStringView key) const;
};

// The texts of the screens. The build makes these tables, and those below, from the folder texts/.
namespace ui_texts {
extern const TextTable english, german, french, spanish, russian, arabic, japanese, korean,
    simplifiedChinese, traditionalChinese;
}

// The names of the built-in scenes, by their English name.
namespace scene_names {
extern const TextTable czech, danish, german, britishEnglish, americanEnglish, spanish, finnish,
    french, italian, japanese, korean, norwegian, dutch, polish, brazilianPortuguese, russian,
    swedish, turkish, simplifiedChinese, traditionalChinese;
}
