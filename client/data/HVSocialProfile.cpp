/*
 * Turns a social profile and its iOS metadata into one line of text; doubled braces in the formats
 * print as single ones.
 */
#include "client/data/HVSocialProfile.h"

namespace zarn {

std::string HViOsProfileMetadata::ToString() const {
    return fmt::format(
        "HViOsProfileMetadata{{IsScopedIdsArePersistent={}, GkPlayerIdNoLongerAvailableConst={}}}",
        ToText(IsScopedIdsArePersistent), GkPlayerIdNoLongerAvailableConst);
}

// AuthCode is left out because it must never be shown; keep it so when adding fields. Missing iOS
// metadata prints as nothing.
std::string HVSocialProfile::ToString() const {
    return fmt::format(
        "SocialProfile{{IsFake={}, IsAuthenticated={}, PlatformType={}, SocialProfileSource={}, UserId={}, "
        "UserIdExtra={}, UserDisplayName={}, UserAvatarUrl={}, IOSProfileMetadata={}}}",
        ToText(IsFake), ToText(IsAuthenticated), PlatformType, SocialProfileSource, UserId, UserIdExtra,
        UserDisplayName, UserAvatarUrl, IOSProfileMetadata ? IOSProfileMetadata->ToString() : "");
}

}  // namespace zarn
