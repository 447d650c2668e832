#pragma once
#include <mutex>
#include <optional>
#include <string>

#include "core/app/ApplicationUtils.h"
#include "core/reports/ContextInfo.h"
#include "platform/device/Phone.h"
#include "platform/values/Ambient.h"

namespace zarn {

/// The device and this run, as servers, reports and events know them. It is made at the start, when the
/// platform is there; any thread may read it.
class HVSystemInfo : public Ambient<HVSystemInfo> {
 public:
    static constexpr const char* AmbientName = "system information";
    HVSystemInfo();
    ~HVSystemInfo();

    const std::string GameSessionId = ApplicationUtils::NewGuid();
    const std::string Platform, DeviceModel, Country, OSVersion, SystemLanguage;
    const int AndroidSdkLevel;
    /// Made up once and kept on the device; not the address for push messages.
    const std::string DeviceToken;
    /// Stays the same when the application is installed again.
    const std::string Duid;
    const DateTime InstallationDate;

    /// None until the phone has answered, and where it knows nothing.
    std::optional<AdvertisingInfo> Advertising() const;

    /// What reports and events tell of the client while nobody is logged in.
    ClientFacts Facts() const;

 private:
    Task<> RequestAdvertising();

    const int m_accountIdLast;
    mutable std::mutex m_lock;
    std::optional<AdvertisingInfo> m_advertising;
    CancellationTokenSource m_life;
};

}  // namespace zarn
