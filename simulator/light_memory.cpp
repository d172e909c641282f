/*
 * Restores every light when constructed and saves all of them together, soon after any has sent or
 * received something. The file holds a format number, a checksum and a map from address to the
 * bytes that each light writes and reads by itself. Saving hangs on traffic, not on changes, so a
 * mere question to a light also leads to a save.
 */
#include "light_memory.h"

#include <QDataStream>
#include <QFile>
#include <QMap>

#include "log.h"
#include "simulated_ble_plugin.h"
#include "whole_file.h"

using namespace std::chrono_literals;

namespace {
constexpr quint16 kFormat = 5;  // Another one whenever lights remember more, or less.
}

LightMemory::LightMemory(const QString& path, Clock& clock, SimulatedBlePlugin& lights)
    : path_(path), lights_(lights), saving_(clock) {
  load();
  for (const auto& light : lights_.lights()) {
    connect(light.get(), &SimulatedLight::bytesTravelled, this, [this](bool, auto& bytes) {
      // Thirty times a second, and nothing that a light remembers.
      const auto frame = LightFrame::open(bytes);
      if (frame && frame->command == light_command::MusicFrame) return;
      // A running timer is not started again, so steady traffic cannot put off the save: it comes
      // one second after the first packet.
      if (!saving_.isActive()) saving_.start(1s, [this] { save(); });
    });
  }
}

// Saves what the timer had yet to write. The lights must still exist at this point.
LightMemory::~LightMemory() { save(); }

// The lights under their addresses: the roster may change from version to version.
void LightMemory::load() {
  QFile file(path_);
  if (!file.open(QIODevice::ReadOnly)) return;
  QDataStream in(&file);
  quint16 format = 0;
  quint16 checksum = 0;
  QByteArray content;
  in >> format >> checksum >> content;
  // An empty file leaves the format at 0 and fails here too. The lights then keep their initial
  // state.
  if (format != kFormat || checksum != qChecksum(content)) {
    return appLog(QStringLiteral("[LightMemory] Unreadable: ") + path_);
  }
  QMap<QString, QByteArray> memories;
  QDataStream memoriesIn(content);
  memoriesIn >> memories;
  for (const auto& light : lights_.lights()) {
    QDataStream memory(memories.value(light->address()));
    // A light that the file doesn't know has no bytes, and stays as it was made.
    if (!memory.atEnd()) light->read(memory);
  }
}

void LightMemory::save() {
  QMap<QString, QByteArray> memories;
  for (const auto& light : lights_.lights()) {
    QDataStream memory(&memories[light->address()], QIODevice::WriteOnly);
    light->write(memory);
  }
  QByteArray content;
  QDataStream memoriesOut(&content, QIODevice::WriteOnly);
  memoriesOut << memories;
  QByteArray file;
  QDataStream out(&file, QIODevice::WriteOnly);
  out << kFormat << qChecksum(content) << content;
  QString problem;
  if (!writeWholeFile(path_, file, &problem)) {
    appLog(QStringLiteral("[LightMemory] %1: %2").arg(path_, problem));
  }
}

#include "moc_light_memory.cpp"
