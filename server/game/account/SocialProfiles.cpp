/*
 * Links accounts to profiles of phone platforms and finds an account again by its profile.
 * BindProfile writes the link, AccountOf searches for it, and TryRestoreAccount uses that search
 * to answer a registration with an existing account.
 */
#include "server/game/account/SocialProfiles.h"

#include "server/Secrets.h"
#include "server/game/GoesWithAccount.h"
#include "shared/protocol/session/LoginMessages.h"
#include "shared/protocol/session/SocialProfile.h"

namespace zarn::server {
namespace {

/// Stands under the number of its account.
struct KeptProfile {
    static constexpr std::string_view kShelf = "profiles";

    SocialPlatformType Platform{};
    std::string UserId;
};
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(KeptProfile, Platform, UserId)
const GoesWithAccount<KeptProfile> kKeptProfile;

}  // namespace

int AccountOf(GameServer& server, const SocialProfile& profile) {
    // Records are filed by account and not by profile, so the search goes through them all. A
    // record counts only while its account exists.
    for (const int id : server.Kept.All<KeptProfile>()) {
        const KeptProfile& kept = *server.Kept.Find<KeptProfile>(id);
        if (kept.Platform == profile.Type && kept.UserId == profile.UserId.Str() &&
            server.Accounts.Exists(id))
            return id;
    }
    return 0;
}

void BindProfile(GameServer& server, int accountId, const SocialProfile& profile) {
    // An account has one profile, and a new one replaces it. Whether another account holds the
    // profile is for the caller to ask of AccountOf first.
    server.Kept.Edit<KeptProfile>(accountId) = {profile.Type, profile.UserId.Str()};
}

bool TryRestoreAccount(GameServer& server, Connection& connection, const RegistrationRequest& request) {
    // Wherever false is returned, nothing has been sent or changed, so the caller can still answer
    // the request.
    if (!server.HasTesters || !request.SocialProfileNew || request.SocialProfileNew->UserId.IsEmpty())
        return false;
    const int accountId = AccountOf(server, *request.SocialProfileNew);
    if (!accountId) return false;
    RegistrationAnswer answer;
    answer.Status = RegistrationAnswer::STATUS_CONFIRMED_RESTORED_ACCOUNT;
    const std::string token = RandomName();
    // Only the digest is kept, in place of the previous one; the token itself goes out in the
    // answer.
    server.Step([&] { server.Kept.Edit<KeptAccount>(accountId).TokenDigest = DigestOf(token); });
    answer.LoginToken = token;
    connection.Send(answer);
    return true;
}

}  // namespace zarn::server
