/*
 * Adds up what an account has and what it could still collect, so that a test can compare the sums
 * before and after some change. Inventory walks through the purse, pending rewards, quests, the
 * season, entrance boxes and letters, and passes all it finds to its Add overloads, which unfold
 * rewards into single items and sum them by name. Opened chests need a counter of their own in the
 * store, raised by a hook whenever a chest is taken. Lost then names whatever has become less.
 */
#include "server/testing/Belongings.h"

#include <set>

#include "server/content/QuestConditions.h"
#include "server/game/GameServer.h"
#include "server/game/GoesWithAccount.h"
#include "server/game/Letters.h"
#include "server/game/Quests.h"
#include "server/game/Rewards.h"
#include "server/game/Settling.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/protocol/account/AccountArmy.h"
#include "shared/protocol/account/AccountBalance.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/account/League.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"
#include "shared/protocol/inbox/Letter.h"
#include "shared/protocol/quests/AccountQuests.h"
#include "shared/protocol/quests/QuestTypes.h"
#include "shared/protocol/rewards/EntranceRewards.h"
#include "shared/utils/CalcCommon.h"

namespace zarn::server {
namespace {

using Type = ProductItemTypeEnum;

// Without this count a chest would vanish from the sums on being opened. With two pending and none
// opened the sum is 2; after opening one it is 1 + 1.
struct OpenedChests {
    static constexpr std::string_view kShelf = "opened chests";
    int Count = 0;
};
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(OpenedChests, Count)
const GoesWithAccount<OpenedChests> kOpenedChests;

const Feature kCountChests({.OnRewardTaken = [](Player& player, const PendingReward& reward) {
    if (reward.Type == ReactiveRewardTypes::CHEST)
        ++player.Server.Kept.Edit<OpenedChests>(player.AccountId).Count;
}});

/// These are worth something only in their season.
const std::set<int> kFleeting{Currency::ID_BATTLE_PASS_POINT, Currency::ID_PREMIUM_BATTLE_PASS,
                              Currency::ID_ARENA_POINTS, Currency::ID_ARENA_POINTS_LIGHT,
                              Currency::ID_ARENA_POINTS_DARK};

// Good for a single Take, which moves the sums out.
class Inventory {
 public:
    Inventory(GameServer& server, const Account& account) : m_server(server), m_account(account) {}

    Belongings Take() {
        AddPurse();
        AddPendingRewards();
        AddQuests();
        AddSeason();
        AddBoxes();
        for (const Ref<Letter>& letter : LettersOf(m_server, m_account.Id)) {
            // Letters that were consumed are passed over, so their products are not added on top
            // of the purse.
            if (letter->ConsumeStatus == LetterConsumeStatusEnum::NOT_CONSUMED) Add(*letter->Products);
        }
        return std::move(m_sums);
    }

 private:
    void Add(const ProductItem& item) {
        if (item.Type == Type::CURRENCY && kFleeting.contains(item.TypeId)) return;
        const bool isOfAnyKind =
            item.Type == Type::CARD || item.Type == Type::SCROLL || item.Type == Type::CHEST;
        // Cards, scrolls and chests are pooled by type, so 3 cards of one kind and 2 of another
        // make 5 under one name. Other items are kept apart by their TypeId.
        int& sum = m_sums[isOfAnyKind ? EnumText(item.Type) : fmt::format("{} {}", item.Type, item.TypeId)];
        // An avatar element is either there or not, so finding it in two rewards still makes 1.
        sum = item.Type == Type::AVATAR_ELEMENT ? 1 : sum + item.Amount;
    }
    void Add(const Products& products) {
        for (const Ref<ProductItem>& item : products.ProductItems) {
            // A reward that the rules know is replaced by its products, which come back through
            // this overload, so rewards within rewards unfold too. One they do not know is counted
            // as an item under its own name.
            const auto reward = item->Type == Type::UNIVERSAL_REWARD
                                    ? m_server.Rules.Find<UniversalReward>(item->TypeId)
                                    : nullptr;
            reward ? Add(*reward) : Add(*item);
        }
    }
    void Add(const UniversalReward& reward) {
        const int league = LeagueForReward(m_account, reward.Faction).LeagueNumber;
        // What a reward brings depends on the account's league for its faction. Where there is
        // nothing for that league, nothing is added.
        if (const Products* const products = RewardInLeague(m_server.Rules, reward.Id, league))
            Add(*products);
    }

    void AddPurse() {
        const auto add = [this](Type type, const auto& amounts) {
            for (const auto& [good, amount] : amounts) Add(ProductItem(type, good->Id, amount));
        };
        add(Type::CURRENCY, m_account.Balance->Currency);
        add(Type::CARD, m_account.Balance->CardAmounts);
        add(Type::SCROLL, m_account.Scrolls->ScrollAmount);
        add(Type::EQUIPMENT, m_account.Equipment->Equipments);
    }
    void AddPendingRewards() {
        const auto* const opened = m_server.Kept.Find<OpenedChests>(m_account.Id);
        // Starts from the chests already opened; the pending ones are added in the loop.
        int chests = opened ? opened->Count : 0;
        const auto* const rewards = m_server.Kept.Find<KeptRewards>(m_account.Id);
        for (const PendingReward& reward : rewards ? rewards->Items : std::vector<PendingReward>()) {
            if (reward.Type == ReactiveRewardTypes::CHEST)
                ++chests;
            else if (reward.Brings)
                Add(*reward.Brings);
        }
        // Added even when it is 0. The id does not matter, as all chests share one name.
        Add(ProductItem(Type::CHEST, 0, chests));
    }
    void AddQuests() {
        for (const auto& [id, group] : m_account.Quests->QuestGroupsById) {
            for (const Ref<AccountQuest>& quest : group->Quests) {
                if (quest->State == QuestStateEnum::STATE_COMPLETE) Add(*quest->Quest->ProductsReward);
            }
        }
    }
    void AddSeason() {
        for (const auto& [id, scale] : m_account.Quests->PrizeScaleById) {
            for (const Ref<AccountPrizeStep>& step : scale->Quests) {
                const PrizeStepType& rule = *step->PrizeReward;
                // A premium step counts only if the account has the premium scale, even when the
                // step itself is complete.
                if (step->State != QuestStateEnum::STATE_COMPLETE || (rule.Premium && !scale->Premium))
                    continue;
                // Where the player chooses, one item can be had, and the first stands for it.
                // Adding them all would promise too much. The list must not be empty.
                rule.RewardOnChoice ? Add(*rule.ProductsReward->ProductItems[0]) : Add(*rule.ProductsReward);
            }
        }
    }
    void AddBoxes() {
        const auto month = m_account.AccountEntrance ? m_account.AccountEntrance->AccountEntrance30 : nullptr;
        for (const auto& box :
             month ? m_server.Rules.All<EntranceReward>() : std::vector<Ref<EntranceReward>>()) {
            if (box->EntranceEnum == month->EntranceEnum && box->ScaleId == month->ScaleId &&
                CalcCommon::countIntBits(month->ItemTaken) >= box->Day &&
                !CalcCommon::isRewardTaken(month->BoxesTaken, box->Day))
                Add(*box->UniversalReward);
        }
    }

    GameServer& m_server;
    const Account& m_account;
    Belongings m_sums;
};

}  // namespace

Belongings BelongingsOf(GameServer& server, int accountId) {
    // Each call makes a new Inventory, so no sums carry over from an earlier one.
    return Inventory(server, server.Accounts.Get(accountId)).Take();
}

void EarnWithoutCollecting(Player& player) {
    // The points themselves are in kFleeting and never show up in the sums. The ticks give calls
    // at different times different reasons.
    player.Purse().Grant(Currency::ID_BATTLE_PASS_POINT, 400,
                         fmt::format("test/{}", player.Server.Calendar.Now().Ticks));
    for (const Ref<QuestType>& quest : player.Server.Rules.All<QuestType>()) {
        if (IsDeed(quest->ConditionType))
            AdvanceQuests(player.Server, player.AccountId,
                          {quest->ConditionType, quest->ConditionParam, quest->ConditionAmount});
    }
}

std::string Lost(const Belongings& before, const Belongings& after) {
    std::string lost;
    // Only what was there before is looked at, so gains go unmentioned. With 5 before and 3 after,
    // the line says "3 of" the thing, "not 5".
    for (const auto& [what, amount] : before) {
        const auto now = after.find(what);
        // What is missing altogether counts as 0, so an entry that was 0 before is not reported as
        // lost.
        const int left = now == after.end() ? 0 : now->second;
        if (left < amount) lost += fmt::format("{} of {}, not {}\n", left, what, amount);
    }
    return lost;
}

}  // namespace zarn::server
