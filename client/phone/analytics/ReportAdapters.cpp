/*
 * Passes ids and application events on to the phone's analytics and crash services. Each adapter
 * starts with an asynchronous request: one fetches the device's analytics id, the other asks
 * whether crash reporting can be used. Until that second answer is good, the crash adapter drops
 * what it is given, because its setters and its trail all test one static flag; nothing dropped is
 * sent again later. Disposal clears the stored id on one side, and the trail and the flag on the
 * other.
 */
#include "client/phone/analytics/ReportAdapters.h"

#include "client/app/HVSystemInfo.h"
#include "client/app/config/ClientContext.h"
#include "client/app/utils/Crc32.h"
#include "core/app/ApplicationUtils.h"
#include "core/parameters/ParamNames.h"
#include "core/tasks/TaskUtils.h"
#include "platform/device/Phone.h"
#include "platform/scene/Scenes.h"

namespace zarn {
namespace {

// The CRC32 of the id's bytes is written as at least eight lowercase hex digits, padded with
// zeros, so a checksum of 0x1a2b reads "00001a2b". Equal ids give equal texts, so reports of one
// session can still be matched.
std::string ChecksumOf(const std::string& sessionId) {
    return fmt::format("{:08x}",
                       Crc32::Compute(std::vector<std::uint8_t>(sessionId.begin(), sessionId.end())));
}

void SetErrorEnvironment(const std::string& key, const std::string& value) {
    if (!ApplicationUtils::IsNativeAndroidOrIOS()) return;
    Phone::Current().Analytics().SetErrorEnvironment(key, value);
    HVLogger::InfoFmt("AppAnalyticsAdapter::Update{} with {}", key, value);
}

// The device is judged first: a model with "huawei" in its name gets a plain warning even when an
// exception is at hand. Elsewhere an exception is logged with the message as a parameter, and a
// bad status alone is logged as an expected error.
void LogUnavailable(int status, const std::exception_ptr& failure) {
    const std::string message =
        fmt::format("CrashReportAdapter: The service is not available, status {}", status);
    if (HVSystemInfo::Current().DeviceModelLowercase.contains("huawei")) {
        HVLogger::Warning(message);
    } else if (failure) {
        HVLogger::Exception("CrashReportAdapter: The check failed", {{CEParamNameS::Message, message}},
                            failure);
    } else {
        HVLogger::Error(message, ParamsPairList(), DebugOptions::IsExpected);
    }
}

}  // namespace

void AppAnalyticsAdapter::Initialize() {
    // The platform is tested before the exchange, so a call elsewhere leaves the flag alone. The
    // exchange gives the old value: false for the first call, which goes on, and true for later
    // ones, which return without a second request.
    if (!ApplicationUtils::IsNativeAndroidOrIOS() || std::exchange(m_isInitialized, true)) return;
    HVLogger::Info("AppAnalyticsAdapter::Initialize asks for the device's id");
    TaskUtils::HVForget(RequestDeviceId());
}

Task<> AppAnalyticsAdapter::RequestDeviceId() {
    try {
        // The wait is bound to the adapter's own token. A cancelled wait ends in the empty handler
        // below and is not logged as a failure.
        const std::string id =
            co_await WithCancellation(Phone::Current().Analytics().RequestDeviceId(), Cts.Token());
        HVLogger::InfoFmt("AppAnalyticsAdapter::RequestDeviceId received {}", id);
        ClientContext::SetAnalyticsDeviceId(id);
    } catch (const OperationCanceledException&) {
    } catch (const std::exception& failure) {
        HVLogger::Warning("AppAnalyticsAdapter::RequestDeviceId failed",
                          {{CEParamNameS::Error, failure.what()}});
    }
}

// The id is kept in ClientContext, outside the adapter, so it has to be emptied here or it would
// outlast it.
void AppAnalyticsAdapter::DisposeInternal() { ClientContext::SetAnalyticsDeviceId({}); }

void AppAnalyticsAdapter::UpdateSessionId(const std::string& sessionId) {
    SetErrorEnvironment("SessionId", ChecksumOf(sessionId));
}

void AppAnalyticsAdapter::UpdateAccountId(int accountId) {
    SetErrorEnvironment("AccountId", std::to_string(accountId));
}

void AppAnalyticsAdapter::UpdateBattleId(const std::string& battleId) {
    SetErrorEnvironment("BattleId", battleId);
}

void CrashReportAdapter::Initialize() {
    if (!ApplicationUtils::IsNativeAndroidOrIOS()) return;
    // The trail does not wait for the check. Its handlers look at the flag at each event, so they
    // can be subscribed while the answer is still on its way.
    TaskUtils::HVForgetWithCancelling(CheckDependencies());
    LeaveTrail();
}

Task<> CrashReportAdapter::CheckDependencies() {
    constexpr int kAvailable = 0, kNoAnswer = -1;
    try {
        const int status =
            co_await WithCancellation(Phone::Current().CrashReports().CheckDependencies(), Cts.Token());
        if (status != kAvailable) co_return LogUnavailable(status, nullptr);
    } catch (const std::exception&) {
        // An exception brings no status, so -1 stands in for it in the message and the exception
        // itself goes along to the log.
        co_return LogUnavailable(kNoAnswer, std::current_exception());
    }
    // The flag has to be raised before the three calls below, since both setters do nothing while
    // it is false.
    s_isInitialized = true;
    SetUserId(ClientContext::AccountIdLast());
    SetCustomKey("DeviceUniqueIdentifier", HVSystemInfo::Current().Duid());
    SetCustomKey("SystemCountry", HVSystemInfo::Current().Country);
}

void CrashReportAdapter::LeaveTrail() {
    // Being static, the lambda can be named by the handlers without a capture, and since the flag
    // is static too, none of them holds the adapter.
    static constexpr auto leave = [](const std::string& line) {
        if (s_isInitialized) Phone::Current().CrashReports().Log(line);
    };
    ApplicationEventDispatcher& application = *m_applicationEventDispatcher;
    m_trail += application.OnApplicationFocusEvent.Subscribe(
        [](bool hasFocus) { leave("Application focus changed: " + ToText(hasFocus).Str()); });
    m_trail += application.OnApplicationQuitEvent.Subscribe([] { leave("Application quitting."); });
    m_trail += application.OnLowMemoryEvent.Subscribe([] { leave("ApplicationOnLowMemory received."); });
    Scenes& scenes = Scenes::Current();
    m_trail += scenes.SceneLoaded.Subscribe([](Scene& scene) { leave("Scene " + scene.Name + " loaded."); });
    m_trail += scenes.Unloaded.Subscribe([](Scene& scene) { leave("Scene " + scene.Name + " unloaded."); });
    m_trail += scenes.ActiveChanged.Subscribe([](const std::string& former, Scene& scene) {
        leave("Scene " + former + " changed to " + scene.Name);
    });
}

void CrashReportAdapter::DisposeInternal() {
    // The flag is static and outlasts the adapter. Left raised, it would let the static setters go
    // on sending after disposal.
    m_trail.Clear();
    s_isInitialized = false;
}

void CrashReportAdapter::SetUserId(int userId) {
    if (s_isInitialized) Phone::Current().CrashReports().SetUserId(std::to_string(userId));
}

void CrashReportAdapter::SetCustomKey(const std::string& key, const std::string& value) {
    if (s_isInitialized) Phone::Current().CrashReports().SetCustomKey(key, value);
}

void CrashReportAdapter::UpdateSessionId(const std::string& sessionId) {
    // SetCustomKey would drop the key anyway; returning here also keeps the log from telling of an
    // update that was not sent.
    if (!s_isInitialized) return;
    SetCustomKey("SessionId", ChecksumOf(sessionId));
    HVLogger::InfoFmt("CrashReportAdapter::UpdateSessionId with {}", ChecksumOf(sessionId));
}

void CrashReportAdapter::UpdateBattleId(const std::string& battleId) {
    if (!s_isInitialized) return;
    SetCustomKey("BattleId", battleId);
    HVLogger::InfoFmt("CrashReportAdapter::UpdateBattleId with {}", battleId);
}

}  // namespace zarn
