/*
 * Finds a text by binary search, which needs `keys` sorted and `texts` in the same order.
 */
#include "text_table.h"

#include <algorithm>

QString TextTable::find(QStringView key) const {
  const auto found = std::ranges::lower_bound(keys, key);
  if (found == keys.end() || *found != key) return {};
  const QStringView text = texts[found - keys.begin()];
  if (text.isEmpty()) return {};
  // Copies nothing, so the characters must outlive the string.
  return QString::fromRawData(text.data(), text.size());
}
