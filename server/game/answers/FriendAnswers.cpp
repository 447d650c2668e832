#include "core/text/StringUtils.h"
#include "server/game/GameServer.h"
#include "server/game/Relations.h"
#include "server/game/account/Profile.h"
#include "shared/protocol/account/UserConfiguration.h"
#include "shared/protocol/friends/AccountLookupMessages.h"
#include "shared/protocol/friends/FriendMessages.h"

namespace zarn::server {
namespace {

constexpr int kMostFound = 30;
/// In bytes; no name is as long. Each of them is compared with what is looked for.
constexpr std::size_t kLongestSearch = 100;
/// A message has no room for many more.
constexpr int kMostDescribed = 1000;

template <std::derived_from<Message> Request>
Ref<typename Request::Answer> AnswerWithNumberOf(const Request& request) {
    const auto answer = New<typename Request::Answer>();
    answer->RequestId = request.RequestId;
    return answer;
}

const AnswerTo<FindAccountsRequest> kFind([](Player& player, FindAccountsRequest& request) {
    const auto answer = New<FindAccountsAnswer>(List<int>(Present));
    const std::string_view name = Trim(request.Name);
    if (name.empty() || name.size() > kLongestSearch) return answer;
    std::vector<std::pair<bool, int>> found;  // whole names first
    for (const int id : player.Server.Accounts.All()) {
        const std::string_view other = player.Server.Accounts.Get(id).Name;
        if (id != player.AccountId && StringUtils::Contains(other, name, true))
            found.emplace_back(!EqualsIgnoringCase(other, name), id);
    }
    std::ranges::sort(found);
    for (const auto& [isPart, id] : found | std::views::take(kMostFound)) answer->Accounts.Add(id);
    return answer;
});

const AnswerTo<GetPublicAccountsRequest> kDescribe([](Player& player, GetPublicAccountsRequest& request) {
    const auto answer = AnswerWithNumberOf(request);
    answer->Accounts.Clear();
    Set<int> described;
    for (const int id : request.PublicAccountIds) {
        if (answer->Accounts.Count() == kMostDescribed) break;
        if (player.Server.Accounts.Exists(id) && described.Add(id))
            answer->Accounts.Add(PublicAccountOf(player.Server, id));
    }
    return answer;
});

const AnswerTo<AccountsOnlineRequest> kWhoIsOnline([](Player& player, AccountsOnlineRequest& request) {
    const auto answer = AnswerWithNumberOf(request);
    answer->OnlineFriendsAccounts.Clear();
    for (const int id : request.Accounts) {
        answer->OnlineFriendsAccounts.Add(
            id, player.Server.IsOnline(id) ? OnlineFriendsEnum::ONLINE : OnlineFriendsEnum::OFFLINE);
    }
    return answer;
});

const AnswerTo<FriendRelationRequest> kChangeRelation([](Player& player, FriendRelationRequest& request) {
    return New<FriendRelationsAnswer>(
        ChangeRelation(player.Server, player.AccountId, request.AccountId, request.FriendsRequestType));
});

const Feature kFriends({
    .Packs = {FeaturePackEffectEnum::Friends},
    .Configure =
        [](GameServer& server, UserConfiguration& configuration) {
            configuration.FriendsConfiguration = FriendsOf(server, configuration.Account->Id);
        },
    .OnDelete = &ForgetRelations,
    .OnBeat = &AnswerForResidents,
});

}  // namespace
}  // namespace zarn::server
