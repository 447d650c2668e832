#pragma once
#include <optional>

#include "client/data/HVSocialProfile.h"
#include "core/logging/HVException.h"

namespace zarn::net {

/// Who asks: the logon, or the player in the main scene.
ENUM(HVSignInScope, BeforeLogin, SettingsButton)

ENUM(HVSignInStatus, Success, Fail, CanceledByUser, Timeout, AutoSignInDisabled, AuthSkipped,
     AutoSignInSkipped, LoadedFromCacheAfterFailed, LoadedFromCacheAfterTimeout,
     LoadedFromCacheAfterAuthSkipped, AlreadyAuthenticated)

ENUM(HVSignInEventType, AuthSkippedByUser, AuthSkipped, StartAuth, AlreadyAuthenticated, CallbackAuthSuccess,
     LoadFromCacheAfterCallbackAuthFailed, LoadFromCacheAfterCallbackAuthTimeout,
     LoadFromCacheAfterAuthSkipped, Failed)

struct HVSignInResult {
    HVSignInStatus Status = HVSignInStatus::Success;
    std::optional<HVSocialProfile> Profile = {};
    std::string ErrorMessage = "";
    std::optional<int> ErrorCode = {};
};

class HVSocialPlatformException : public HVException {
 public:
    TYPE_NAME("HVSocialPlatformException")
    HVSocialPlatformException(const std::string& message, HVClientSocialPlatformType socialPlatformType,
                              ParamsPairList parameters, bool isFake = false)
        : HVException(message, std::move(parameters)),
          SocialPlatformType(socialPlatformType),
          IsFake(isFake) {}

    const HVClientSocialPlatformType SocialPlatformType;
    /// Such a failure ends a sign-in without a word to the player.
    const bool IsFake;
};

/// The codes that the player sees with a sign-in that went wrong.
namespace SignInErrorIds {

inline constexpr std::uint16_t kPlatformFailed = 1, kServiceUnavailable = 2, kUnknown = 3;

}  // namespace SignInErrorIds
}  // namespace zarn::net
