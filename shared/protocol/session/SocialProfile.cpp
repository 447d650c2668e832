/*
 * Describes the player's platform profile, its display details and an extended form, each with
 * fields and a text. SocialProfileExt ends its text with that of SocialProfile.
 */
#include "shared/protocol/session/SocialProfile.h"

namespace zarn {

// AuthCode is a field of both profiles but has no placeholder in either template, so it must not
// be added to one. The extended record lists the inherited fields again under its own numbers:
// UserId is 4 in the base and 6 there.
RECORD(UserDetails, PlayerMessages, "com.holmvik.zarn.entities.social", 8045,
       {
           FIELD(1, UserAvatarUrl),
           FIELD(2, UserDisplayName),
           TEXT("UserDetails{userDisplayName='<UserDisplayName>', userAvatarUrl='<UserAvatarUrl>'}"),
       })

RECORD(SocialProfile, PlayerMessages, "com.holmvik.zarn.entities.social", 8035,
       {
           FIELD(1, AuthCode),
           FIELD(2, Source),
           FIELD(3, Type),
           FIELD(4, UserId),
           FIELD(5, UserDetails),
           TEXT("SocialProfile{type=<Type:enum>, userId='<UserId>', source=<Source:enum>, "
                "userDetails=<UserDetails>}"),
       })

RECORD(SocialProfileExt, PlayerMessages, "com.holmvik.zarn.entities.social", 8040,
       {
           FIELD(1, AuthCode),
           FIELD(2, Source),
           FIELD(3, Type),
           FIELD(4, UserAvatarUrl),
           FIELD(5, UserDisplayName),
           FIELD(6, UserId),
           FIELD(7, UserDetails),
           TEXT("SocialProfileExt{userDisplayName='<UserDisplayName>', "
                "userAvatarUrl='<UserAvatarUrl>'} <SocialProfile>"),
       })

}  // namespace zarn
