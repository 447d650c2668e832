#include "client/app/HVSystemInfo.h"

#include <boost/algorithm/string/split.hpp>

#include "client/app/config/ClientConfiguration.h"
#include "client/app/config/ClientContext.h"
#include "client/app/config/ClientPrefs.h"
#include "client/app/shell/BuildUtils.h"
#include "core/app/CurrentBundleVersion.h"
#include "core/app/NativeUtils.h"
#include "core/tasks/TaskUtils.h"
#include "platform/device/Application.h"
#include "platform/values/Letters.h"

namespace zarn {
namespace {

const DeviceFacts& Device() { return Application::Current().Device; }

std::string KeptDeviceToken() {
    ClientPrefs& prefs = ClientPrefs::Instance();
    if (prefs.GetKey(PrefKeysS::DeviceToken).empty()) {
        prefs.SetKey(PrefKeysS::DeviceToken, ApplicationUtils::NewGuid());
        prefs.Save();
    }
    return prefs.GetKey(PrefKeysS::DeviceToken);
}

std::string ConfiguredDuid() {
    const Text prefix = HVSystemInfo::GetClientPrefix();
    return HVSystemInfo::GetCustomDuid() + (prefix ? "_" + prefix.Str() : "");
}

}  // namespace

HVSystemInfo::HVSystemInfo()
    : Platform(Device().Platform),
      DeviceModel(Device().Model),
      DeviceModelLowercase(ToLower(DeviceModel)),
      Country(Device().Country),
      OSVersion(NormalizeOSVersion(Device().OSVersion)),
      SdkLevel(Device().SdkLevel),
      DeviceToken(KeptDeviceToken()),
      InstallationDate(HVNativeUtils::GetInstallTime()),
      m_systemLanguage(EnumText(ClientConfiguration::Instance().SystemLanguage)),
      m_duid(ConfiguredDuid()) {
    TaskUtils::HVForgetWithCancelling(RequestAdvertising());
}

std::string HVSystemInfo::Duid() const {
    HVLogger::Info(
        fmt::format("HVSystemInfo.Duid. Duid {} ClientPrefix {}", GetCustomDuid(), GetClientPrefix()));
    const std::string duid = ConfiguredDuid();
    const std::lock_guard lock(m_lock);
    return m_duid = duid;
}

std::string HVSystemInfo::GetCustomDuid() {
    const Text& duid = ClientConfiguration::Instance().Duid;
    return duid.IsEmpty() ? Device().UniqueIdentifier : duid.Str();
}

Text HVSystemInfo::GetClientPrefix() {
    const Text& prefix = ClientConfiguration::Instance().ClientPrefix;
    return prefix.IsEmpty() ? Text() : prefix;
}

std::string HVSystemInfo::NormalizeOSVersion(std::string_view version) {
    const std::string whole(Trim(version));
    std::vector<std::string> numbers;
    boost::split(numbers, whole, [](char letter) { return letter == ' ' || letter == '_'; });
    std::erase_if(numbers, [](const std::string& piece) {
        return piece.empty() || piece.find_first_not_of("0123456789.") != std::string::npos;
    });
    return numbers.size() == 1 ? numbers.front() : whole;
}

HVSystemInfo::~HVSystemInfo() { m_life.Cancel(); }

Task<> HVSystemInfo::RequestAdvertising() {
    const AdvertisingInfo info =
        co_await WithCancellation(Phone::Current().System().RequestAdvertisingInfo(), m_life.Token());
    if (!info.Error.empty()) {
        HVLogger::Warning(
            fmt::format("HVSystemInfo.AdvertisingIdentifier::advertisingId={}, trackingEnabled={}, error={}",
                        info.Identifier, ToText(info.IsTrackingEnabled), info.Error));
        co_return;
    }
    const std::lock_guard lock(m_lock);
    m_advertising = info;
}

std::optional<AdvertisingInfo> HVSystemInfo::Advertising() const {
    const std::lock_guard lock(m_lock);
    return m_advertising;
}

ClientFacts HVSystemInfo::Facts() const {
    ClientFacts facts;
    ClientContext::AddFacts(facts);
    facts.CountryDevice = Country;
    facts.ClientBundleVersion = CurrentBundleVersion::BUNDLE_VERSION;
    facts.ClientBuildNumber = CurrentBundleVersion::BUILD_NUMBER;
    facts.CompatibilityVersion = CurrentBundleVersion::COMPATIBILITY_VERSION;
    facts.OSVersion = OSVersion;
    facts.DeviceToken = DeviceToken;
    facts.DeviceModel = DeviceModel;
    facts.GameSessionId = GameSessionId;
    facts.Platform = Platform;
    facts.ClientBuildType = EnumText(BuildUtils::BuildType);
    if (const auto advertising = Advertising()) facts.Adid = advertising->Identifier;
    facts.InstallationDate = InstallationDate;
    facts.SystemLanguage = m_systemLanguage;
    const std::lock_guard lock(m_lock);
    facts.Duid = m_duid;
    return facts;
}

}  // namespace zarn
