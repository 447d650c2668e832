/*
 * Asks the phone for the state of its games service and decides whether it can be used.
 * GetGooglePlayServicesStatus asks anew at each call, turns an unknown code into a status of its
 * own and wraps what is thrown. TryGetGooglePlayServicesStatus calls it on Android and iOS only,
 * keeps the first result and turns an exception into a status.
 */
#include "client/phone/PlayGameServicesChecker.h"

#include "core/app/ApplicationUtils.h"
#include "platform/device/Phone.h"

namespace zarn {

PlayGameServicesAvailabilityStatus PlayGameServicesChecker::TryGetGooglePlayServicesStatus() {
    static std::optional<PlayGameServicesAvailabilityStatus> cached;
    if (!ApplicationUtils::IsAndroid() && !ApplicationUtils::IsIOS())
        return {NOT_ANDROID_OR_MOBILE_APPLICATION};
    try {
        // An exception leaves the cache empty, so the next call asks the phone again. An unknown
        // code is an ordinary result and is kept.
        if (!cached) cached = GetGooglePlayServicesStatus();
        return *cached;
    } catch (...) {
        HVLogger::Exception(
            "PlayGameServicesChecker::TryGetGooglePlayServicesStatus::error while trying to check for Play "
            "Games services existing: ",
            std::current_exception());
        return {RECEIVE_GOOGLE_SERVICES_EXCEPTION_STATUS};
    }
}

PlayGameServicesAvailabilityStatus PlayGameServicesChecker::GetGooglePlayServicesStatus() try {
    const int code = Phone::Current().Games().Availability();
    const auto result = static_cast<PlayGameServicesConnectionResultEnum>(code);
    // The cast accepts numbers without an enumerator, so the name decides: 12 has none and gives
    // -1.
    if (EnumNames(result).NameOf(code).empty()) {
        HVLogger::ErrorFmt(
            "PlayGameServicesChecker::GetGooglePlayServicesStatus:: Returned unknown status {}", code);
        return {RECEIVE_GOOGLE_SERVICES_EXCEPTION_STATUS};
    }
    const bool isAvailable = IsServicesAvailable(result);
    HVLogger::InfoFmt(
        "PlayGameServicesChecker::GetGooglePlayServicesStatus:: servicesAvailable: {} status: {}",
        isAvailable, code);
    return {code, isAvailable};
} catch (...) {
    throw HVException(
        "PlayGameServicesChecker::GetGooglePlayServicesStatus:: error while trying to check for Play Games "
        "services status: ",
        std::current_exception());
}

bool PlayGameServicesChecker::IsServicesAvailable(PlayGameServicesConnectionResultEnum code) {
    using enum PlayGameServicesConnectionResultEnum;
    constexpr std::array kHopeless{SERVICE_MISSING, SERVICE_DISABLED, SERVICE_INVALID,    DEVELOPER_ERROR,
                                   NOT_LICENSED,    API_UNAVAILABLE,  RESTRICTED_PROFILE, API_DISABLED};
    // Codes outside the list count as usable, so a new enumerator does too until it is added
    // above.
    return std::ranges::count(kHopeless, code) == 0;
}

}  // namespace zarn
