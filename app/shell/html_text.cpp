#include "html_text.h"

#include <QRegularExpression>

QString wrapHtmlDocument(const QString& content) {
  return QStringLiteral(R"(<!DOCTYPE html>
<html>
<head>
  <meta charset='UTF-8'>
  <meta name='viewport' content="width=device-width, initial-scale=1.0">
  <style>
    body { 
      font-family: -apple-system, BlinkMacSystemFont, sans-serif; 
      line-height: 1.6; 
      padding: 16px; 
      max-width: 800px; 
      margin: 0 auto;
    }
    img { max-width: 100%; height: auto; }
  </style>
</head>
<body>
  )") + content +
         QStringLiteral("\n</body>\n</html>\n  ");
}

QString htmlToPlainText(const QString& html) {
  const auto pattern = [](const char* text) {
    return QRegularExpression(QString::fromLatin1(text), QRegularExpression::CaseInsensitiveOption);
  };
  QString text = html;
  text.remove(pattern(R"(<style[^>]*>[\s\S]*?</style>)"));
  text.remove(pattern(R"(<script[^>]*>[\s\S]*?</script>)"));
  text.replace(pattern(R"(<br\s*/?>)"), QStringLiteral("\n"));
  text.replace(pattern(R"(</(p|div|li|h[1-6])>)"), QStringLiteral("\n"));
  text.remove(pattern("<[^>]*>"));
  // In this order: an escaped entity ends as its character.
  for (const auto& [entity, character] : {std::pair("&nbsp;", " "),
                                          {"&amp;", "&"},
                                          {"&lt;", "<"},
                                          {"&gt;", ">"},
                                          {"&quot;", "\""},
                                          {"&#39;", "'"}}) {
    text.replace(QLatin1StringView(entity), QLatin1StringView(character));
  }
  text.replace(pattern("\n{3,}"), QStringLiteral("\n\n"));
  return text.trimmed();
}
