#pragma once

#include <QtQml/qqmlregistration.h>

#include "observable.h"
#include "sync_settings_store.h"
#include "tasks.h"

class DesktopCaptureClient;

// What the editor of palettes was closed with.
struct PaletteEdit {
  SyncPalette palette;
  bool isDeleted = false;
};

// The palettes that music can play with, and the selected one. It keeps those of one's own; which
// one is selected, its session keeps.
class PaletteChoice : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with a session")
  OBSERVABLE(PaletteChoice, QList<SyncPalette>, all, storeAll)
  OBSERVABLE(PaletteChoice, QString, selectedId, storeSelectedId, SyncPalette::presets().first().id)

 public:
  // Without a palette it makes a new one. No answer: the person has closed it.
  using Editor =
      std::function<QCoro::Task<std::optional<PaletteEdit>>(std::optional<SyncPalette> palette)>;

  PaletteChoice(Preferences& preferences, const DesktopCaptureClient& capture, Editor editor);

  Q_INVOKABLE void select(const QString& id);
  // Opens the editor, for a new one when there is none with this id.
  Q_INVOKABLE void edit(const QString& id);
  // Of a palette that is gone: some that look good.
  QList<QColor> selectedColors() const;
  // The capture makes its rhythm of them.
  void pushToCapture() const;

 signals:
  // Another one is selected, or the selected one may have changed. The capture knows it already.
  void selected();

 private:
  QCoro::Task<void> openEditor(std::optional<SyncPalette> palette);
  void deletePalette(const QString& id);
  void refresh();
  std::optional<SyncPalette> paletteWithId(const QString& id) const;

  SyncSettingsStore settings_;
  const DesktopCaptureClient& capture_;
  const Editor editor_;
};
