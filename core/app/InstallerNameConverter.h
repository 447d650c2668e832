#pragma once
#include <string_view>

#include "platform/values/Enum.h"

namespace zarn {

/// The store or program that installed the application.
ENUM(InstallSource, Unknown = 0, APKInstaller = 1, GoogleAPKInstaller = 2, GoogleStore = 3, AmazonStore = 4,
     HuaweiStore = 5, XiaomiStore = 6, Samsung = 7, RuStore = 8)

namespace InstallerNameConverter {

/// Takes the name of the installer's package, letter for letter.
constexpr InstallSource ConvertToInstallSource(std::string_view installerName) {
    using enum InstallSource;
    if (installerName == "com.android.packageinstaller") return APKInstaller;
    if (installerName == "com.google.android.packageinstaller") return GoogleAPKInstaller;
    if (installerName == "com.android.vending") return GoogleStore;
    if (installerName == "com.amazon.venezia") return AmazonStore;
    if (installerName == "com.huawei.appmarket") return HuaweiStore;
    if (installerName == "com.xiaomi.market") return XiaomiStore;
    if (installerName == "com.sec.android.app.samsungapps") return Samsung;
    if (installerName == "ru.vk.store") return RuStore;
    return Unknown;
}

}  // namespace InstallerNameConverter
}  // namespace zarn
