#include "server/battle/Outcome.h"
#include "server/game/Clans.h"
#include "server/game/GoesWithAccount.h"
#include "server/game/Rewards.h"
#include "server/game/account/SocialProfiles.h"
#include "shared/protocol/account/AccountMessages.h"
#include "shared/protocol/rewards/RewardMessages.h"
#include "shared/protocol/session/LoginMessages.h"
#include "shared/protocol/session/SocialProfile.h"

// What players do with their accounts in the settings, and what they think of the game.

namespace zarn::server {

struct KeptOpinion {
    static constexpr std::string_view kShelf = "opinions";

    int Victories = 0;
    bool HasStars = false;
};
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(KeptOpinion, Victories, HasStars)
const GoesWithAccount<KeptOpinion> kKeptOpinion;

namespace {

/// The client stays connected, so that the player can read what has happened; but nothing is answered any
/// more.
const AnswerTo<DeleteAccountRequest> kDelete([](Player& player, DeleteAccountRequest&) {
    GameServer& server = player.Server;
    const int id = player.AccountId;
    if (std::optional<Clan> clan = Clan::Of(server, id)) {
        if (clan->Leader() == id)
            return Refusal<DeleteAccountAnswer>(DeleteAccountAnswer::STATUS_CLAN_LEADER);
        clan->Remove(id);
    }
    for (const Clan& clan : Clan::All(server)) {
        if (clan.Kept().Calls.contains(id)) clan.DropCall(id);
    }
    for (const FeatureParts& feature : Feature::All()) {
        if (feature.OnLeave) feature.OnLeave(server, id);
    }
    for (const FeatureParts& feature : Feature::All()) {
        if (feature.OnDelete) feature.OnDelete(server, id);
    }
    server.Kept.Remove<KeptAccount>(id);
    server.Afterwards([&server, client = player.shared_from_this()] {
        server.Matching.Cancel(*client);
        client->AccountId = 0;
    });
    return New<DeleteAccountAnswer>();
});

const AnswerTo<BindSocialProfileRequest> kBind([](Player& player, BindSocialProfileRequest& request) {
    using Answer = BindSocialProfileAnswer;
    if (!request.SocialProfile || request.SocialProfile->UserId.IsEmpty())
        throw ArgumentException("The profile has no user");
    const int owner = AccountOf(player.Server, *request.SocialProfile);
    // With the other two answers clients go over to the profile's account, which only testers get back.
    if (owner && !player.Server.HasTesters)
        return owner == player.AccountId ? New<Answer>() : Refusal<Answer>(Answer::STATUS_EXCEPTION);
    if (owner == player.AccountId) return Refusal<Answer>(Answer::STATUS_SOCIAL_PROFILE_ALREADY_BINDED);
    if (owner) return Refusal<Answer>(Answer::STATUS_SOCIAL_PROFILE_ALREADY_USE);
    BindProfile(player.Server, player.AccountId, *request.SocialProfile);
    return New<Answer>();
});

const AnswerTo<CloseRateUsWindowRequest> kRate([](Player& player, CloseRateUsWindowRequest& request) {
    player.Server.Kept.Edit<KeptOpinion>(player.AccountId).HasStars = request.PlayerRateUs;
    return New<CloseRateUsWindowAnswer>();
});

/// Once in an account's life, when its player has had some good battles.
const Feature kOpinion({.OnOutcome = [](GameServer& server, const Outcome& outcome) {
    if (!outcome.HasWon || server.Accounts.IsResident(outcome.AccountId)) return;
    const Balance::BeginningRules& rules = server.Rules.Balance().Beginning;
    if (++server.Kept.Edit<KeptOpinion>(outcome.AccountId).Victories != rules.VictoriesBeforeQuestion) return;
    const auto question = New<RateUsNotification>();
    question->Url = rules.StorePage;
    question->ShowNativeWindow = true;
    Promise(server, outcome.AccountId, {.Type = ReactiveRewardTypes::RATE_US, .Content = question});
}});

}  // namespace
}  // namespace zarn::server
