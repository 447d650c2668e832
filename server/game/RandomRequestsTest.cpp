#include <gmock/gmock.h>

#include "server/game/Clans.h"
#include "server/game/account/Profile.h"
#include "server/game/testing/RandomRequests.h"
#include "server/testing/TestOutcome.h"
#include "server/trials/testing/Trial.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/protocol/account/AccountArmy.h"
#include "shared/protocol/account/AccountBalance.h"
#include "shared/protocol/account/AccountMessages.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/clans/Clan.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"
#include "shared/wire/records/RecordGraph.h"

namespace zarn::server {
namespace {

class RandomRequestsTest : public testing::Test {
 protected:
    std::shared_ptr<DirectPlayer> Enter() {
        const auto player = m_server.Enter();
        m_server.Game.Step([&] {
            for (const int currency : {Currency::ID_SOFT, Currency::ID_HARD})
                player->Purse().Grant(currency, 100'000, fmt::format("test/{}", currency));
        });
        return player;
    }

    void FoundClan(const Player& leader) {
        const auto info = New<PublicClanDetailedInfo>();
        info->PublicClanInfo = New<PublicClanSettingsInfo>();
        info->PublicClanInfo->AvailableToJoin = true;
        info->PublicClanInfo->PublicClanInfo = New<PublicClanInfo>();
        m_server.Game.Step([&] { Clan::Found(m_server.Game, leader.AccountId, info); });
    }

    /// What else happens to a player now and then.
    void Live(DirectPlayer& player, int what) {
        switch (what) {
            case 0:
                return m_server.Game.TakeOutcome(MakeOutcome<PvpBattleResult>(player, "duel", true));
            case 1:
                return m_server.Game.TakeOutcome(MakeOutcomeOfMission(player, "reckoning", /*stars=*/2));
            case 2:
                return m_server.Game.Calendar.MoveOn(std::chrono::hours(5));
            case 3:
                return m_server.Game.BeginMainScene(player);
            case 4:
                for (const FeatureParts& feature : Feature::All()) {
                    if (feature.OnBeat) m_server.Game.Step([&] { feature.OnBeat(m_server.Game); });
                }
        }
    }

    /// What an account has is what the ledger says, and never less than nothing.
    template <class T>
    void CheckAmounts(int accountId, const Map<Ref<T>, int>& amounts) {
        for (const auto& [good, amount] : amounts) {
            const std::string name = fmt::format("{} {}", T::Record.Name, good->Id);
            if (good->Id == Currency::VPR_LIGHT || good->Id == Currency::VPR_DARK) continue;  // ratings
            EXPECT_GE(amount, 0) << name;
            EXPECT_EQ(m_server.Kept.Balance(accountId, name), amount) << name << " of " << accountId;
        }
    }
    void CheckAccount(int id) {
        const Account& account = m_server.Game.Accounts.Get(id);
        CheckAmounts(id, account.Balance->Currency);
        CheckAmounts(id, account.Balance->CardAmounts);
        CheckAmounts(id, account.Scrolls->ScrollAmount);
        Map<Ref<EquipmentLevelType>, int> items = account.Equipment->Equipments;
        for (const auto& [type, wearers] : account.Equipment->EquipmentsOnByTypeAndEntityId) {
            for (const auto& [wearer, slots] : wearers) {
                for (const Ref<EquipmentLevelType>& item : slots) {
                    if (item) items.Set(item, items.GetOr(item, 0) + 1);
                }
            }
        }
        CheckAmounts(id, items);
        EXPECT_NO_THROW(m_server.Game.Step([&] { ConfigurationOf(m_server.Game, id); }))
            << "account " << id << " cannot log on";
    }
    /// Nobody changes anything of another one but his clan, for which he has asked.
    void CheckUntouched(const Account& before) {
        const Ref<Account> now = LoadoutOf(m_server.Game.Accounts.Get(before.Id));
        now->Clan = before.Clan;
        EXPECT_EQ(FindDifference(before, *now), "") << "account " << before.Id;
    }
    void CheckClans() {
        for (const Clan& clan : Clan::All(m_server.Game)) {
            for (const int member : clan.Kept().Members)
                EXPECT_EQ(Clan::Of(m_server.Game, member)->Id(), clan.Id()) << "clan of " << member;
        }
    }

    TestServer m_server;
};

/// A longer hunt: ZARN_FIRST=1 ZARN_REQUESTS=100000.
TEST_F(RandomRequestsTest, NoneHarmsTheServersOrAnAccount) {
    RandomRequests requests(SettingOr("ZARN_FIRST", 1));
    std::vector<std::shared_ptr<DirectPlayer>> players;
    for (int i = 0; i < 3; ++i) players.push_back(Enter());
    for (int i = 0; i < 2; ++i) FoundClan(*players[i]);
    for (int i = 0, count = SettingOr("ZARN_REQUESTS", 1000); i < count && !HasFailure(); ++i) {
        std::shared_ptr<DirectPlayer>& player = players[requests.Below(3)];
        if (player->AccountId == 0) player = Enter();  // it was deleted
        requests.Accounts = {1, 2};
        for (const auto& other : players) requests.Accounts.push_back(other->AccountId);
        requests.Learn(*player);
        const Ref<Message> request = requests.Next();
        if (dynamic_cast<DeleteAccountRequest*>(request.get()) && requests.Below(50) > 0) continue;
        SCOPED_TRACE(fmt::format("request {}: {}", i, request->recordType().Name));
        player->Inbox.clear();
        Live(*player, requests.Below(100));
        const DirectPlayer& other = *players[requests.Below(3)];
        const Ref<Account> others = &other == player.get() || !other.AccountId
                                        ? nullptr
                                        : LoadoutOf(m_server.Game.Accounts.Get(other.AccountId));
        m_server.Game.Answer(*player, *request);
        if (player->AccountId) CheckAccount(player->AccountId);
        if (others) CheckUntouched(*others);
        CheckClans();
    }
}

}  // namespace
}  // namespace zarn::server
