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
/// configuration is there; any thread may read it.
class HVSystemInfo : public Ambient<HVSystemInfo> {
 public:
    static constexpr const char* AmbientName = "system information";
    HVSystemInfo();
    ~HVSystemInfo();

    const std::string GameSessionId = ApplicationUtils::NewGuid();
    const std::string Platform, DeviceModel, DeviceModelLowercase, Country, OSVersion;
    const int SdkLevel;
    /// Made up once and kept on the device; not the address for push messages.
    const std::string DeviceToken;
    const DateTime InstallationDate;

    /// Stays the same when the application is installed again, but follows a tester's prefix. Main thread
    /// only, like the next two.
    std::string Duid() const;
    static std::string GetCustomDuid();
    static Text GetClientPrefix();

    /// The one number in the text, as in "REL_9"; else the whole text.
    static std::string NormalizeOSVersion(std::string_view version);

    /// None until the phone has answered, and where it knows nothing.
    std::optional<AdvertisingInfo> Advertising() const;
    /// Whether this build may track at all; what the player allows is in Advertising.
    static constexpr bool IsAdvertisingTrackingEnabled = true;
    /// The phone is not asked, so there is no answer.
    static Text IsDebuggable() { return {}; }

    /// What reports and events tell of the client and its session.
    ClientFacts Facts() const;

 private:
    Task<> RequestAdvertising();

    const std::string m_systemLanguage;
    mutable std::mutex m_lock;
    std::optional<AdvertisingInfo> m_advertising;
    mutable std::string m_duid;  // as it was last asked for
    CancellationTokenSource m_life;
};

}  // namespace zarn
