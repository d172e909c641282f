#include "app_package_info.h"

AppPackageInfo appPackageInfo() { return {QStringLiteral(VANTREL_VERSION), VANTREL_BUILD_NUMBER}; }
