#include "app_update_check.h"

#include <QDesktopServices>
#include <QHash>
#include <QJsonObject>
#include <QRegularExpression>
#include <QSysInfo>
#include <QVariant>
#include <stdexcept>

namespace {

// Whatever type the server has chosen for it.
QString textOf(const QJsonObject& object, const char* key) {
  return object.value(QLatin1String(key)).toVariant().toString();
}

std::optional<AppUpdatePackage> packageOf(const QJsonValue& value) {
  if (!value.isObject()) return std::nullopt;
  const QJsonObject package = value.toObject();
  return AppUpdatePackage{.platform = textOf(package, "platform"),
                          .channel = textOf(package, "channel"),
                          .version = textOf(package, "version"),
                          .fileUrl = textOf(package, "file_url"),
                          .changelog = textOf(package, "changelog")};
}

}  // namespace

QString AppUpdateCheckResult::releaseKey() const {
  return QStringLiteral("%1+%2").arg(latestVersion).arg(latestVersionCode);
}

AppUpdateCheckResult parseAppUpdateResponse(const QJsonValue& answer) {
  const QJsonValue data = answer[QLatin1String("data")];
  if (answer[QLatin1String("code")].toDouble() != 1 || !data.isObject()) {
    throw std::runtime_error("App update request failed");
  }
  const QJsonValue hasUpdate = data[QLatin1String("has_update")];
  if (!hasUpdate.isBool() || !data[QLatin1String("is_force")].isBool()) {
    throw std::runtime_error("Invalid app update flags");
  }
  const auto package = packageOf(data[QLatin1String("package")]);
  if (hasUpdate.toBool() && !package) throw std::runtime_error("Missing app update package");
  return {.hasUpdate = hasUpdate.toBool(),
          .latestVersion = textOf(data.toObject(), "latest_version"),
          .latestVersionCode = textOf(data.toObject(), "latest_version_code").toInt(),
          .package = package};
}

QString desktopAbiArch(const QString& system) {
  static const QRegularExpression known(
      QStringLiteral(R"(\b(?:macos|windows|linux)_(arm64|x64|ia32)\b)"));
  const QRegularExpressionMatch match = known.match(system);
  if (!match.hasMatch()) {
    throw std::runtime_error("Unsupported desktop ABI: " + system.toStdString());
  }
  const QString processor = match.captured(1);
  return processor == QLatin1String("ia32") ? QStringLiteral("x86") : processor;
}

QString desktopSystem() {
  static const QHash<QString, QString> names = {{QStringLiteral("x86_64"), QStringLiteral("x64")},
                                                {QStringLiteral("i386"), QStringLiteral("ia32")}};
  const QString processor = QSysInfo::buildCpuArchitecture();
  return QStringLiteral("windows_") + names.value(processor, processor);
}

bool openDownloadUrl(const QUrl& url) {
  // The system would start a program for "file:".
  const bool isWeb =
      url.scheme() == QLatin1String("https") || url.scheme() == QLatin1String("http");
  return isWeb && !url.host().isEmpty() && QDesktopServices::openUrl(url);
}
