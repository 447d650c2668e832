/*
 * Answers requests to change a player's name or avatar, and hands out the avatar elements that are
 * free to all. The limits for names come from the balance and go both to the check here and to the
 * client's configuration, so the two agree. Changes are written straight into the player's
 * account, after the checks have passed.
 */
#include "platform/values/Letters.h"
#include "server/content/Balance.h"
#include "server/game/GameServer.h"
#include "server/game/Quests.h"
#include "shared/protocol/account/Avatar.h"
#include "shared/protocol/account/PlayerNameMessages.h"
#include "shared/protocol/account/UserConfiguration.h"
#include "shared/protocol/dictionaries/Configurations.h"
#include "shared/protocol/economy/Currency.h"

// The name and the avatar under which others know a player.

namespace zarn::server {
namespace {

// The length is counted in bytes. An empty text passes the test for letters, so only the shortest
// length keeps it out.
bool IsName(const std::string& text, const Balance::NameRules& rules) {
    return std::ssize(text) >= rules.Shortest && std::ssize(text) <= rules.Longest &&
           std::ranges::all_of(text, &IsLetterOrDigit);
}

/// In whatever letters. Players may write their own name anew.
bool IsTaken(const Player& player, const std::string& name) {
    // Goes through all accounts until one matches, so the cost grows with their number.
    return std::ranges::any_of(player.Server.Accounts.All(), [&](int id) {
        return id != player.AccountId && EqualsIgnoringCase(player.Server.Accounts.Get(id).Name.Str(), name);
    });
}

const AnswerTo<PlayerNameChangeRequest> kRename([](Player& player, PlayerNameChangeRequest& request) {
    using Answer = PlayerNameChangeAnswer;
    const Balance::NameRules& rules = player.Server.Rules.Balance().Names;
    // Both checks on the name come before the payment, so a refused name costs nothing.
    if (!IsName(request.Name.Str(), rules)) return Refusal<Answer>(Answer::STATUS_INVALID_NAME);
    if (IsTaken(player, request.Name.Str())) return Refusal<Answer>(Answer::STATUS_NAME_TAKEN);
    Account& account = player.Account();
    // A price of zero skips the purse altogether, which makes a free change possible.
    if (account.PriceNameChange > 0 &&
        !player.Purse().Pay(Currency::ID_HARD, account.PriceNameChange, "name/" + request.Name.Str()))
        return Refusal<Answer>(Answer::STATUS_NOT_ENOUGH_MONEY);
    account.Name = request.Name;
    // From now on the account pays the regular price; the answer tells the client the same number.
    account.PriceNameChange = rules.Price;
    AdvanceQuests(player.Server, player.AccountId, {QuestConditionEnum::CHANGE_NICKNAME});
    const auto answer = New<Answer>();
    answer->PriceNameChange = rules.Price;
    return answer;
});

const AnswerTo<ChangeAvatarElementRequest> kWear([](Player& player, ChangeAvatarElementRequest& request) {
    const Ref<AvatarElement> element = player.Known(request.AvatarElement);
    const auto& owned = player.Account().AvailableAvatars->AvailableAvatarElements;
    // An element that is not known and one that is not owned are refused alike.
    if (!element || std::ranges::find(owned, element) == owned.end())
        return Refusal<ChangeAvatarElementAnswer>(ChangeAvatarElementAnswer::STATUS_EXCEPTION);
    // A frame replaces the frame and anything else the image; the answer carries both, the
    // untouched one too.
    AccountAvatar& worn = *player.Account().AccountAvatar;
    (element->Type == AvatarTypeEnum::AVATAR_FRAME ? worn.AvatarFrame : worn.AvatarImage) = element;
    const auto answer = New<ChangeAvatarElementAnswer>();
    answer->AvatarImage = worn.AvatarImage;
    answer->AvatarFrame = worn.AvatarFrame;
    return answer;
});

/// What everybody may wear.
void GiveFreeElements(GameServer& server, Account& account) {
    // Runs at each logon, so elements that become free later reach old accounts as well. The
    // search keeps an element from being added twice.
    List<Ref<AvatarElement>>& owned = account.AvailableAvatars->AvailableAvatarElements;
    for (const Ref<AvatarElement>& element : server.Rules.All<AvatarElement>()) {
        if (element->AvailabilityType == AvatarAvailabilityEnum::AVAILABLE &&
            std::ranges::find(owned, element) == owned.end())
            owned.Add(element);
    }
}

const Feature kProfiles({
    .Packs = {FeaturePackEffectEnum::Profile},
    .OnLogon = &GiveFreeElements,
    .Configure =
        [](GameServer& server, UserConfiguration& configuration) {
            const Balance::NameRules& rules = server.Rules.Balance().Names;
            configuration.MetaConfiguration->NameMinLength = rules.Shortest;
            configuration.MetaConfiguration->NameMaxLength = rules.Longest;
        },
});

}  // namespace
}  // namespace zarn::server
