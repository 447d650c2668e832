#include "server/game/Rewards.h"

#include "server/content/Loadout.h"
#include "server/game/GoesWithAccount.h"
#include "shared/protocol/account/AccountBalance.h"
#include "shared/protocol/account/League.h"
#include "shared/protocol/economy/Ads.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/rewards/Chests.h"
#include "shared/protocol/rewards/RewardMessages.h"
#include "shared/protocol/talents/Talents.h"
#include "shared/utils/CalcCommon.h"

namespace zarn::server {
namespace {

const GoesWithAccount<KeptRewards> kKeptRewards;

/// A reward whose content was asked for so often without being taken has a window that keeps failing.
constexpr int kMostTimesAsked = 3;

Ref<ReactiveRewardItem> Listed(const PendingReward& reward) {
    return New<ReactiveRewardItem>(reward.Id, New<ReactiveRewardTypes>(reward.Type, "", ""), reward.Made);
}

List<Ref<ReactiveRewardItem>> ListOf(const KeptRewards& rewards) {
    List<Ref<ReactiveRewardItem>> items{Present};
    for (const PendingReward& reward : rewards.Items) items.Add(Listed(reward));
    return items;
}

void Credit(Player& player, const PendingReward& reward) {
    if (reward.Brings) player.Purse().Grant(*reward.Brings, reward.Reason);
    for (const FeatureParts& feature : Feature::All()) {
        if (feature.OnRewardTaken) feature.OnRewardTaken(player, reward);
    }
}

const AnswerTo<ReactiveRewardInfoRequest> kContent([](Player& player, ReactiveRewardInfoRequest& request) {
    const int id = request.Item ? request.Item->Id : 0;
    KeptRewards& rewards = player.Server.Kept.Edit<KeptRewards>(player.AccountId);
    const auto found = std::ranges::find(rewards.Items, id, &PendingReward::Id);
    if (found == rewards.Items.end())
        return Refusal<ReactiveRewardInfoAnswer>(ConfirmationMessage::STATUS_EXCEPTION);
    ++found->TimesAsked;
    rewards.ShownId = id;
    player.Tell(found->Content);
    return New<ReactiveRewardInfoAnswer>();
});

const AnswerTo<ReactiveRewardGiveRequest> kGive([](Player& player, ReactiveRewardGiveRequest& request) {
    const int id = request.Item ? request.Item->Id : 0;
    KeptRewards& rewards = player.Server.Kept.Edit<KeptRewards>(player.AccountId);
    const auto found = std::ranges::find(rewards.Items, id, &PendingReward::Id);
    // What has been given already is confirmed again.
    if (found == rewards.Items.end() && (id <= 0 || id > rewards.LastId))
        return Refusal<ReactiveRewardGiveAnswer>(ConfirmationMessage::STATUS_EXCEPTION);
    if (found != rewards.Items.end()) {
        const PendingReward reward = *found;
        rewards.Items.erase(found);
        Credit(player, reward);
    }
    const Ref<ReactiveRewardGiveAnswer> answer = New<ReactiveRewardGiveAnswer>();
    answer->NextReactiveRewardItems = ListOf(rewards);
    return answer;
});

const Feature kRewards({.OnMainScene = AnnounceRewards});

/// The servers have changed to the other system of leagues since.
bool HasNoWindow(const GameServer& server, const PendingReward& reward) {
    return reward.Type == (server.HasNewLeagues ? int{ReactiveRewardTypes::LEAGUE_REWARD}
                                                : int{ReactiveRewardTypes::VPR_STEP_REWARD});
}

/// The members of a range, each as often as its weight says.
template <class T, class Weight>
const T& Draw(std::mt19937& chance, const std::vector<T>& among, const Weight& weight) {
    std::vector<double> weights;
    for (const T& one : among) weights.push_back(std::max(0, weight(one)));
    if (std::ranges::all_of(weights, [](double one) { return one == 0; })) std::ranges::fill(weights, 1);
    return among[std::discrete_distribution<std::size_t>(weights.begin(), weights.end())(chance)];
}

bool IsRandomCard(const CardType& card) { return card.EntityId <= CardType::ENTITY_ID_RANDOM_ANY; }

/// A card that a random one turns out to be.
Ref<CardType> DrawCard(GameServer& server, const Account& account, const CardType& random) {
    const auto hasAny = [&](const Ref<CardType>& card) {
        const int* const amount = account.Balance->CardAmounts.Find(card);
        return amount && *amount > 0;
    };
    std::vector<Ref<CardType>> fitting, preferred;
    for (const Ref<CardType>& card : server.Rules.All<CardType>()) {
        const bool fits = !IsRandomCard(*card) && card->Type == random.Type &&
                          card->Rarity == random.Rarity &&
                          (random.Faction == FactionEnum::NONE || card->Faction == random.Faction);
        if (!fits) continue;
        fitting.push_back(card);
        if (random.EntityId == CardType::ENTITY_ID_RANDOM_ALREADY_GIVEN ? hasAny(card)
            : random.EntityId == CardType::ENTITY_ID_RANDOM_NEW_ONLY    ? !hasAny(card)
                                                                        : true)
            preferred.push_back(card);
    }
    const auto& among = preferred.empty() ? fitting : preferred;
    if (among.empty()) throw ArgumentException(fmt::format("No card is like the random card {}", random.Id));
    return Draw(server.Chance, among, [](const Ref<CardType>&) { return 1; });
}

int LevelOf(const League& league) { return league.LeagueNumber; }

}  // namespace

void Promise(GameServer& server, int accountId, PendingReward reward) {
    KeptRewards& rewards = server.Kept.Edit<KeptRewards>(accountId);
    reward.Id = ++rewards.LastId;
    reward.Made = server.Calendar.Now();
    rewards.Items.push_back(std::move(reward));
    if (Player* const player = server.PlayerOf(accountId))
        player->TellIfThere(New<NewReactiveRewardItems>(List{Listed(rewards.Items.back())}));
}

void PromiseChest(GameServer& server, int accountId, const ChestType& chest, std::string reason) {
    const Ref<ChestRewardNotification> content = OpenChest(server, server.Accounts.Get(accountId), chest);
    const Ref<Products> all = New<Products>(*content->Products);
    for (const Ref<ProductItem>& item : content->ProductsFromTalents->ProductItems)
        all->ProductItems.Add(item);
    Promise(
        server, accountId,
        {.Type = ReactiveRewardTypes::CHEST, .Content = content, .Brings = all, .Reason = std::move(reason)});
}

void PromiseProducts(GameServer& server, int accountId, const Products& products, int type,
                     const std::string& reason) {
    const Ref<Products> brings = New<Products>();
    for (const Ref<ProductItem>& item :
         Settle(server, server.Accounts.Get(accountId), products)->ProductItems) {
        if (item->Type != ProductItemTypeEnum::CHEST) {
            brings->ProductItems.Add(item);
            continue;
        }
        for (int i = 0; i < item->Amount; ++i)
            PromiseChest(server, accountId, *server.Rules.Find<ChestType>(item->TypeId),
                         fmt::format("{}/chest{}.{}", reason, item->TypeId, i));
    }
    if (brings->ProductItems.IsEmpty()) return;
    const auto content = New<CommonRewardNotification>(New<ReactiveRewardTypes>(type, "", ""), brings);
    Promise(server, accountId, {.Type = type, .Content = content, .Brings = brings, .Reason = reason});
}

PendingReward* ShownReward(Player& player) {
    KeptRewards& rewards = player.Server.Kept.Edit<KeptRewards>(player.AccountId);
    const auto found = std::ranges::find(rewards.Items, rewards.ShownId, &PendingReward::Id);
    return found == rewards.Items.end() ? nullptr : &*found;
}

void AnnounceRewards(Player& player) {
    if (!player.Server.Kept.Find<KeptRewards>(player.AccountId)) return;
    KeptRewards& rewards = player.Server.Kept.Edit<KeptRewards>(player.AccountId);
    const auto isHopeless = [&](const PendingReward& reward) {
        return reward.TimesAsked >= kMostTimesAsked || HasNoWindow(player.Server, reward);
    };
    const auto hopeless = std::ranges::stable_partition(rewards.Items, std::not_fn(isHopeless));
    const std::vector<PendingReward> unseen(hopeless.begin(), hopeless.end());
    rewards.Items.erase(hopeless.begin(), hopeless.end());
    for (const PendingReward& reward : unseen) Credit(player, reward);
    if (!rewards.Items.empty()) player.Tell(New<NewReactiveRewardItems>(ListOf(rewards)));
}

const League& LeagueForReward(const Account& account, FactionEnum faction) {
    const League& light = *account.AccountLightFactionInfo->League;
    const League& dark = *account.AccountDarkFactionInfo->League;
    if (faction == FactionEnum::LIGHT) return light;
    return faction == FactionEnum::DARK || LevelOf(dark) < LevelOf(light) ? dark : light;
}

const Products* RewardInLeague(const Content& rules, int universalRewardId, int leagueLevel) {
    for (const Ref<UniversalRewardItem>& row : rules.All<UniversalRewardItem>()) {
        if (row->RewardId == universalRewardId && row->LeagueId == leagueLevel) return row->Products.get();
    }
    return nullptr;
}

Ref<Products> Settle(GameServer& server, const Account& account, const Products& products) {
    const Ref<Products> settled = New<Products>();
    for (const Ref<ProductItem>& item : products.ProductItems) {
        const auto random =
            item->Type == ProductItemTypeEnum::CARD ? server.Rules.Find<CardType>(item->TypeId) : nullptr;
        if (random && IsRandomCard(*random)) {
            const Ref<CardType> card = DrawCard(server, account, *random);
            settled->ProductItems.Add(New<ProductItem>(ProductItemTypeEnum::CARD, card->Id, item->Amount));
        } else if (item->Type == ProductItemTypeEnum::UNIVERSAL_REWARD) {
            const auto reward = server.Rules.Find<UniversalReward>(item->TypeId);
            if (!reward)
                throw ArgumentException(fmt::format("There is no universal reward {}", item->TypeId));
            const int level = LevelOf(LeagueForReward(account, reward->Faction));
            const Products* const inLeague = RewardInLeague(server.Rules, reward->Id, level);
            if (!inLeague) continue;
            for (const Ref<ProductItem>& inner : Settle(server, account, *inLeague)->ProductItems)
                settled->ProductItems.Add(
                    New<ProductItem>(inner->Type, inner->TypeId, inner->Amount * std::max(1, item->Amount)));
        } else {
            settled->ProductItems.Add(item);
        }
    }
    return settled;
}

std::vector<Ref<ChestItem>> LinesOfChest(GameServer& server, const Account& account, const ChestType& chest) {
    const int level = LevelOf(LeagueForReward(account, chest.Faction));
    std::vector<Ref<ChestItem>> lines;
    for (const Ref<ChestItem>& line : server.Rules.All<ChestItem>()) {
        if (line->ChestId == chest.Id && (line->League == 0 || line->League == level)) lines.push_back(line);
    }
    return lines;
}

namespace {

/// What a player's talents put into a chest: a share of its crowns, and gems by chance.
Ref<Products> FromTalents(GameServer& server, const Account& account, const ChestType& chest,
                          const Products& drawn, const Ref<ProductItem>& gems) {
    const auto effect = [&](int talent) {
        return TalentEffect(account, talent, chest.Faction, server.Rules);
    };
    const Ref<Products> added = New<Products>();
    const auto add = [&added](const ProductItem& like, int amount) {
        if (amount > 0) added->ProductItems.Add(New<ProductItem>(like.Type, like.TypeId, amount));
    };
    const int share = effect(TalentType::MORE_GOLD_IN_CHEST);
    for (const Ref<ProductItem>& item : drawn.ProductItems) {
        if (share > 0 && item->Type == ProductItemTypeEnum::CURRENCY && item->TypeId == Currency::ID_SOFT)
            add(*item, CalcCommon::calculateBonus(item->Amount, share));
    }
    const bool isLucky = std::uniform_int_distribution(0, 99)(server.Chance) <
                         effect(TalentType::SLOT_WITH_CRYSTALS_FOR_CHEST);
    if (gems && isLucky) add(*gems, gems->Amount);
    return added;
}

}  // namespace

Ref<ChestRewardNotification> OpenChest(GameServer& server, const Account& account, const ChestType& chest) {
    std::map<int, std::vector<Ref<ChestItem>>> slots;
    const Ref<ChestRewardNotification> opened = New<ChestRewardNotification>();
    opened->ChestType = server.Rules.Find<ChestType>(chest.Id);
    opened->AdsItemsByType.Clear();
    const auto itemOf = [&](const ChestItem& line) {
        const int amount = std::uniform_int_distribution(
            line.ValueMin, std::max(line.ValueMin, line.ValueMax))(server.Chance);
        return New<ProductItem>(ProductTypeOf(line.Type), line.TypeId, amount);
    };
    Ref<ProductItem> gems;
    for (const Ref<ChestItem>& line : LinesOfChest(server, account, chest)) {
        if (line->AdsSource == AdsSourceEnum::NONE && line->Prob == 0)
            gems = itemOf(*line);  // only a talent brings them
        else if (line->AdsSource == AdsSourceEnum::NONE)
            slots[line->Slot].push_back(line);
        else
            opened->AdsItemsByType.Set(
                static_cast<AdsType>(line->AdsSource),
                Settle(server, account, Products(List{itemOf(*line)}))->ProductItems[0]);
    }
    Products drawn;
    for (const auto& [slot, lines] : slots)
        drawn.ProductItems.Add(
            itemOf(*Draw(server.Chance, lines, [](const Ref<ChestItem>& line) { return line->Prob; })));
    opened->Products = Settle(server, account, drawn);
    opened->ProductsFromTalents = FromTalents(server, account, chest, *opened->Products, gems);
    return opened;
}

}  // namespace zarn::server
