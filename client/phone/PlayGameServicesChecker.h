#pragma once
#include "platform/values/Enum.h"

namespace zarn {

/// What the phone says of its games service.
ENUM(PlayGameServicesConnectionResultEnum, SUCCESS, SERVICE_MISSING, SERVICE_VERSION_UPDATE_REQUIRED,
     SERVICE_DISABLED, SIGN_IN_REQUIRED, INVALID_ACCOUNT, RESOLUTION_REQUIRED, NETWORK_ERROR, INTERNAL_ERROR,
     SERVICE_INVALID, DEVELOPER_ERROR, NOT_LICENSED, CANCELED = 13, TIMEOUT, INTERRUPTED, API_UNAVAILABLE,
     SIGN_IN_FAILED, SERVICE_UPDATING, SERVICE_MISSING_PERMISSION, RESTRICTED_PROFILE,
     RESOLUTION_ACTIVITY_NOT_FOUND = 22, API_DISABLED, API_DISABLED_FOR_CONNECTION)

struct PlayGameServicesAvailabilityStatus {
    int Status = 0;  // one of the above, or one of the checker's own
    bool IsPlayGamesServicesAvailable = false;
};

/// Whether the phone's games service can be used. The phone is asked once in a run.
namespace PlayGameServicesChecker {

inline constexpr int RECEIVE_GOOGLE_SERVICES_EXCEPTION_STATUS = -1;
inline constexpr int NOT_ANDROID_OR_MOBILE_APPLICATION = -2;

/// A failure is logged, and counts as not available.
PlayGameServicesAvailabilityStatus TryGetGooglePlayServicesStatus();
/// Asks the phone anew; throws HVException.
PlayGameServicesAvailabilityStatus GetGooglePlayServicesStatus();
bool IsServicesAvailable(PlayGameServicesConnectionResultEnum code);

}  // namespace PlayGameServicesChecker
}  // namespace zarn
