#pragma once
#include <optional>
#include <string>

#include "platform/values/Enum.h"

namespace zarn {

ENUM(HVClientSocialPlatformType, Undefined = -2, Unknown = -1, GameCenter = 1, PlayGames = 2, AppGallery = 3)
/// Just now from the platform, or from the preferences.
ENUM(HVClientSocialProfileSource, Callback = 1, Cache = 2)

struct HViOsProfileMetadata {
    bool IsScopedIdsArePersistent = false;
    std::string GkPlayerIdNoLongerAvailableConst = "";

    std::string ToString() const;
};

/// The player's account on the social platform of the phone.
struct HVSocialProfile {
    HVClientSocialPlatformType PlatformType{};
    std::string UserId = "", UserDisplayName = "", UserAvatarUrl = "";
    std::string UserIdExtra = "";
    HVClientSocialProfileSource SocialProfileSource{};
    std::string AuthCode = "";  // with it a server can check the player, once; never shown or stored
    bool IsAuthenticated = false;
    bool IsFake = false;  // made up, not by a platform
    std::optional<HViOsProfileMetadata> IOSProfileMetadata = {};

    std::string ToString() const;
};

/// The profile that has signed in during this run.
class IPersistentSocialProfileRepository {
 public:
    virtual ~IPersistentSocialProfileRepository() = default;
    virtual bool IsDataReady() const = 0;
    /// Throws as long as the data is not ready.
    virtual HVSocialProfile GetSocialProfile() const = 0;
};

}  // namespace zarn
