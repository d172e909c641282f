#pragma once

#include <QString>

// The document that a web view shows around a piece of HTML.
QString wrapHtmlDocument(const QString& content);

// What remains to be read where no web view can be had.
QString htmlToPlainText(const QString& html);
