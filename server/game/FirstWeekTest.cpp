#include <gtest/gtest.h>

#include "platform/testing/SettingOr.h"
#include "server/testing/TestOutcome.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/economy/Upgrade.h"
#include "shared/protocol/economy/UpgradeMessages.h"
#include "shared/protocol/inbox/InboxMessages.h"
#include "shared/protocol/quests/AccountQuests.h"
#include "shared/protocol/quests/QuestRewardMessages.h"
#include "shared/protocol/quests/QuestTypes.h"
#include "shared/protocol/rewards/EntranceRewards.h"
#include "shared/protocol/rewards/Products.h"
#include "shared/protocol/rewards/ReactiveRewards.h"
#include "shared/protocol/rewards/RewardMessages.h"
#include "shared/protocol/shop/BillingMessages.h"
#include "shared/protocol/shop/Goods.h"
#include "shared/protocol/shop/Offers.h"
#include "shared/protocol/shop/Sales.h"

// What the content gives a new player in the first days. More players: ZARN_SEEDS=100.
namespace zarn::server {
namespace {

/// Comes every day, takes whatever is free, fights two duels of which one is won, and spends all at once on
/// the army that every player has. Where no cards suffice, he buys some of those that the day offers.
class NewPlayer {
 public:
    explicit NewPlayer(unsigned seed) {
        m_server.Game.Chance.seed(seed);
        m_player = m_server.Enter();
        m_server.Game.TakeOutcome(MakeOutcomeOfMission(*m_player, "tutorial", /*stars=*/3));
    }

    /// Gives the kinds of things that have become better.
    std::vector<UpgradeTypeEnum> SpendDay() {
        m_player = m_server.Enter(m_player->AccountId);
        TakeGifts();
        for (const bool hasWon : {true, false})
            m_server.Game.TakeOutcome(MakeOutcome<PvpBattleResult>(*m_player, "duel", hasWon));
        // A reward may bring the next one.
        for (int round = 0; round < 3; ++round) {
            TakeRewards();
            TakeQuests();
        }
        std::vector<UpgradeTypeEnum> improved = Improve();
        if (improved.empty()) {
            BuyOfDay(Currency::ID_SOFT);
            TakeRewards();
            improved = Improve();
        }
        m_server.Game.Calendar.MoveOn(std::chrono::hours(24));
        return improved;
    }

 private:
    const Account& Kept() { return m_server.Game.Accounts.Get(m_player->AccountId); }
    template <class Request>
    auto Ask(const Ref<Request>& request) {
        m_player->Inbox.clear();
        return m_player->Ask(request);
    }

    void TakeGifts() {
        const auto gift = New<EntranceRewardTakeRequest>();
        gift->EntranceEnum = EntranceEnum::ENTRANCE_7;
        Ask(gift);
        Ask(New<GetAllLettersRewardRequest>());
        EXPECT_TRUE(BuyOfDay(Currency::ID_FREE));
    }

    /// The first thing that has such a price. Says whether there was enough for it.
    bool BuyOfDay(int currencyId) {
        for (const Ref<DailyOffer>& offer : Kept().Sales->Dailies) {
            if (offer->Sale->CostType->Id != currencyId) continue;
            const auto buy = New<BuyGoodsRequest>();
            buy->SaleDaily = New<SaleDaily>();
            buy->SaleDaily->Id = offer->Id;
            buy->AmountInt = 1;
            return Ask(buy)->Confirm();
        }
        return false;
    }

    /// In the order in which they wait, with chests among them.
    void TakeRewards() {
        m_player->Inbox.clear();
        m_server.Game.BeginMainScene(*m_player);
        const auto waiting = m_player->Heard<NewReactiveRewardItems>();
        if (!waiting) return;
        for (const Ref<ReactiveRewardItem>& item : waiting->Items) Ask(New<ReactiveRewardGiveRequest>(item));
    }

    void TakeQuests() {
        const AccountQuests quests = *Kept().Quests;
        for (const auto& [id, quest] : quests.AccountMainScreenQuestsById) {
            Ask(New<QuestExecuteRequest>(id));
            Ask(New<MainScreenQuestRewardRequest>(id));
        }
        for (const auto& [id, quest] : quests.AccountUpgradeQuestsById)
            Ask(New<UpgradeQuestRewardRequest>(id));
    }

    std::vector<UpgradeTypeEnum> Improve() {
        std::vector<UpgradeTypeEnum> improved;
        for (const Ref<UpgradeLevel>& level : m_server.Game.Rules.All<UpgradeLevel>()) {
            const int cards = m_player->Purse().Amount(ProductItemTypeEnum::CARD, level->Card->Id);
            const bool isWanted = level->Card->Faction == FactionEnum::LIGHT && level->CostCards > 0;
            if (!isWanted || cards < level->CostCards) continue;
            const auto request = New<UpgradeRequest>();
            request->Level = level;
            if (Ask(request)->Confirm()) improved.push_back(level->Type);
        }
        return improved;
    }

    TestServer m_server;
    std::shared_ptr<DirectPlayer> m_player;
};

/// Chance may leave a day in twenty without.
TEST(FirstWeek, EachDayBringsAnImprovementAndTheSecondABuilding) {
    constexpr int kDays = 7;
    const int players = SettingOr("ZARN_SEEDS", 5);
    int idleDays = 0;
    for (int seed = 1; seed <= players; ++seed) {
        NewPlayer player(seed);
        int buildings = 0;
        for (int day = 1; day <= kDays; ++day) {
            const std::vector<UpgradeTypeEnum> improved = player.SpendDay();
            idleDays += improved.empty();
            buildings += static_cast<int>(std::ranges::count(improved, UpgradeTypeEnum::BUILDING));
            if (day == 2) EXPECT_GE(buildings, 1) << "player " << seed;
        }
    }
    fmt::print("{} of {} days brought no improvement\n", idleDays, players * kDays);
    EXPECT_LE(idleDays, players * kDays / 20);
}

}  // namespace
}  // namespace zarn::server
