#pragma once
#include "shared/wire/records/Record.h"

namespace zarn {

ENUM(SocialPlatformType, GameCenter = 1, PlayGames = 2)

/// Whether the platform's sign-in has just delivered a profile or remembered it.
ENUM(SocialProfileSource, Callback = 1, Cache = 2)

struct UserDetails : IObject {
    RECORD_CLASS(UserDetails)
    Text UserDisplayName;
    Text UserAvatarUrl;
};

/// The player's profile at the games service of the phone's platform.
struct SocialProfile : IObject {
    RECORD_CLASS(SocialProfile)
    SocialPlatformType Type{};
    Text UserId;
    SocialProfileSource Source{};
    Text AuthCode;  // lets the server ask the platform about the player: never shown
    Ref<zarn::UserDetails> UserDetails;
};

struct SocialProfileExt : SocialProfile {
    RECORD_CLASS(SocialProfileExt)
    Text UserDisplayName;
    Text UserAvatarUrl;
};

}  // namespace zarn
