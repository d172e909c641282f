#pragma once

#include <unordered_map>

#include "hue_cpp_picker_mapper.h"

// The wheel of one palette, known to the colour library.
class NativeSpecialPaletteSession {
 public:
  NativeSpecialPaletteSession(HueCppPickerMapper& mapper, QString token,
                              QList<PaletteAnchor> anchors)
      : mapper_(mapper), token_(std::move(token)), anchors_(std::move(anchors)) {}

  const QString& token() const { return token_; }
  const QList<PaletteAnchor>& anchors() const { return anchors_; }

  // These throw where the library has no answer.
  QColor displayPointToColor(QPointF displayPoint) const;
  XyPoint displayPointToXy(QPointF displayPoint) const;
  QPointF xyToDisplayPoint(XyPoint xy) const;
  QPointF colorToDisplayPoint(const QColor& color) const;

 private:
  HueCppPickerMapper& mapper_;
  const QString token_;
  const QList<PaletteAnchor> anchors_;
};

// Gives each palette its wheel once and keeps it for the rest of the run.
class SpecialSessionRegistry {
 public:
  explicit SpecialSessionRegistry(HueCppPickerMapper& mapper) : mapper_(mapper) {}

  // The token stands for the anchors: other anchors need another one. Throws where the library
  // refuses; the next call tries again.
  const NativeSpecialPaletteSession& specialSessionFor(const QString& token,
                                                       const QList<PaletteAnchor>& anchors);

 private:
  HueCppPickerMapper& mapper_;
  std::unordered_map<QString, NativeSpecialPaletteSession> sessions_;
};
