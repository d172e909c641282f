/*
 * Copies the name to the clipboard, confirms it with a toast and sets copied, which a timer of 1.5
 * seconds takes back.
 */
#include "widget_guide_controller.h"

#include <QClipboard>
#include <QGuiApplication>

#include "translate.h"

using namespace std::chrono_literals;

void WidgetGuideController::copyWidgetGuideText() {
  QGuiApplication::clipboard()->setText(appName());
  notices_.toast(translate(QStringLiteral("widget_guide_copy_success")));
  storeCopied(true);
  copiedEnd_.start(1500ms, [this] { storeCopied(false); });
}

#include "moc_widget_guide_controller.cpp"
