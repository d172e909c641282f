#include "color_wheel_fsm.h"

#include "log.h"

void ColorWheelFSM::log(const QString& transition) const {
  appLog(
      QStringLiteral("[ColorWheelFSM] %1 mode=%2")
          .arg(transition, isSplitting() ? QStringLiteral("splitting") : QStringLiteral("edit")));
}

void ColorWheelFSM::onDragStart(int slot) {
  ColorWheelFSMState next = state();
  next.draggedSlot = slot;
  store(next);
  log(QStringLiteral("onDragStart bubble=%1").arg(slot));
}

void ColorWheelFSM::onMergeCandidate(int dragged, int target) {
  ColorWheelFSMState next = state();
  if (next.mergeCandidate == target) return;
  next.mergeCandidate = target;
  store(next);
  log(QStringLiteral("onMergeCandidate dragged=%1 target=%2").arg(dragged).arg(target));
}

void ColorWheelFSM::clearMergeCandidate() {
  ColorWheelFSMState next = state();
  next.mergeCandidate.reset();
  store(next);
}

void ColorWheelFSM::onMergeCommit(int dragged, int target) {
  clearMergeCandidate();
  log(QStringLiteral("onMergeCommit dragged=%1 target=%2").arg(dragged).arg(target));
}

void ColorWheelFSM::onDragEnd(int slot) {
  ColorWheelFSMState next = state();
  next.draggedSlot.reset();
  store(next);
  log(QStringLiteral("onDragEnd bubble=%1").arg(slot));
}

void ColorWheelFSM::onSplitEnter(int slot) {
  store({.mode = WheelInteractionMode::Splitting,
         .draggedSlot = state().draggedSlot,
         .splitSlot = slot});
  log(QStringLiteral("onSplitEnter bubble=%1").arg(slot));
}

void ColorWheelFSM::onSplitExit() {
  store({.draggedSlot = state().draggedSlot});
  log(QStringLiteral("onSplitExit"));
}

void ColorWheelFSM::cancelInteraction() {
  store({});
  appLog(QStringLiteral("[ColorWheelFSM] cancelInteraction"));
}

#include "moc_color_wheel_fsm.cpp"
