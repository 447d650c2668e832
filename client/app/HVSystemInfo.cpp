#include "client/app/HVSystemInfo.h"

#include "core/app/CurrentBundleVersion.h"
#include "core/app/NativeUtils.h"
#include "core/tasks/TaskUtils.h"
#include "platform/device/Application.h"
#include "platform/device/Preferences.h"

namespace zarn {
namespace {

const DeviceFacts& Device() { return Application::Current().Device; }

std::string KeptDeviceToken() {
    static constexpr const char* kKey = "DeviceToken";
    Preferences& preferences = Preferences::Current();
    if (!preferences.Has(kKey)) preferences.SetText(kKey, ApplicationUtils::NewGuid());
    return preferences.GetText(kKey);
}

}  // namespace

HVSystemInfo::HVSystemInfo()
    : Platform(Device().Platform),
      DeviceModel(Device().Model),
      Country(Device().Country),
      OSVersion(Device().OSVersion),
      SystemLanguage(Device().Language),
      AndroidSdkLevel(Device().SdkLevel),
      DeviceToken(KeptDeviceToken()),
      Duid(Device().UniqueIdentifier),
      InstallationDate(HVNativeUtils::GetInstallTime()),
      m_accountIdLast(Preferences::Current().GetInt("AccountIdLast")) {
    TaskUtils::HVForgetWithCancelling(RequestAdvertising());
}

HVSystemInfo::~HVSystemInfo() { m_life.Cancel(); }

Task<> HVSystemInfo::RequestAdvertising() {
    const AdvertisingInfo info =
        co_await WithCancellation(Phone::Current().System().RequestAdvertisingInfo(), m_life.Token());
    if (!info.Error.empty()) co_return;
    const std::lock_guard lock(m_lock);
    m_advertising = info;
}

std::optional<AdvertisingInfo> HVSystemInfo::Advertising() const {
    const std::lock_guard lock(m_lock);
    return m_advertising;
}

ClientFacts HVSystemInfo::Facts() const {
    ClientFacts facts;
    facts.AccountIdLast = m_accountIdLast;
    facts.CountryDevice = Country;
    facts.ClientBundleVersion = CurrentBundleVersion::BUNDLE_VERSION;
    facts.ClientBuildNumber = CurrentBundleVersion::BUILD_NUMBER;
    facts.CompatibilityVersion = CurrentBundleVersion::COMPATIBILITY_VERSION;
    facts.OSVersion = OSVersion;
    facts.DeviceToken = DeviceToken;
    facts.DeviceModel = DeviceModel;
    facts.Duid = Duid;
    facts.GameSessionId = GameSessionId;
    facts.Platform = Platform;
    facts.ClientBuildType = ApplicationUtils::IsProduction() ? "RELEASE" : "DEVELOP";
    if (const auto advertising = Advertising()) facts.Adid = advertising->Identifier;
    facts.InstallationDate = InstallationDate;
    facts.SystemLanguage = SystemLanguage;
    return facts;
}

}  // namespace zarn
