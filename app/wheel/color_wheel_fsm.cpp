#include "color_wheel_fsm.h"

#include "log.h"

void ColorWheelFSM::log(const QString& transition) const {
  appLog(
      QStringLiteral("[ColorWheelFSM] %1 mode=%2")
          .arg(transition, isSplitting() ? QStringLiteral("splitting") : QStringLiteral("edit")));
}

void ColorWheelFSM::onDragStart(int bubble) {
  ColorWheelFSMState next = state();
  next.draggedBubble = bubble;
  store(next);
  log(QStringLiteral("onDragStart bubble=%1").arg(bubble));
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

void ColorWheelFSM::onDragEnd(int bubble) {
  ColorWheelFSMState next = state();
  next.draggedBubble.reset();
  store(next);
  log(QStringLiteral("onDragEnd bubble=%1").arg(bubble));
}

void ColorWheelFSM::onSplitEnter(int bubble) {
  store({.mode = WheelInteractionMode::Splitting,
         .draggedBubble = state().draggedBubble,
         .splitBubble = bubble});
  log(QStringLiteral("onSplitEnter bubble=%1").arg(bubble));
}

void ColorWheelFSM::onSplitExit() {
  store({.draggedBubble = state().draggedBubble});
  log(QStringLiteral("onSplitExit"));
}

void ColorWheelFSM::cancelInteraction() {
  store({});
  appLog(QStringLiteral("[ColorWheelFSM] cancelInteraction"));
}

#include "moc_color_wheel_fsm.cpp"
