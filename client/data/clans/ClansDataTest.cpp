#include <gmock/gmock.h>

#include "client/app/config/ClientContext.h"
#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/SessionDataSources.h"
#include "client/data/clans/ClanPermissionsService.h"
#include "client/data/clans/ClanRules.h"
#include "client/data/clans/PlayerClanRepository.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/data/testing/TestAppWithData.h"
#include "core/testing/TestLog.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/economy/FeaturePacks.h"

namespace zarn {
namespace {

using enum FactionEnum;
using testing::ElementsAre;

Ref<PublicClanInfo> Clan(int id, const char* name) {
    const auto clan = New<PublicClanInfo>();
    clan->Id = id;
    clan->Name = name;
    clan->Emblem = New<ClanIcon>();
    clan->Emblem->BackgroundId = id;
    return clan;
}

Ref<PublicClanDetailedInfo> Details(const Ref<PublicClanInfo>& clan, int leaderId, FactionEnum faction) {
    const auto details = New<PublicClanDetailedInfo>();
    details->Description = "We are many";
    details->ModeStatisticsByFaction = {{faction, {New<PlateStatistics>()}}};
    details->PublicClanInfo = New<PublicClanSettingsInfo>();
    details->PublicClanInfo->PublicClanInfo = clan;
    details->PublicClanInfo->Leader = New<PublicAccount>(leaderId);
    details->PublicClanInfo->ParticipantsAmount = 9;
    details->PublicClanInfo->MaxParticipantsNumber = 10;
    return details;
}

class ClansDataTest : public testing::Test {
 protected:
    ClansDataTest() {
        const auto pack = New<FeaturePackData>();
        m_app.Profile->Account->EnabledFeatures.Set(FeaturePackEffectEnum::Clans, pack);
        pack->EffectType = FeaturePackEffectEnum::Clans;
        pack->ExpireType = FeaturePackExpireEnum::Infinite;
    }
    ClansAvailableState Availability() {
        return m_app.Get<PersistentClansAvailableRepository>().GetClansAvailableState();
    }
    void SetClan(Ref<PublicClanInfo> clan) { m_app.Get<PublicClanDataSource>().SetData(std::move(clan)); }

    TestLog m_log;
    TestAppWithData m_app;
    PersistentPlayerClanRepository& m_clan = m_app.Get<PersistentPlayerClanRepository>();
    ClanPermissionsService& m_permissions = m_app.Get<ClanPermissionsService>();
};

TEST_F(ClansDataTest, TheClanIsKnownInShortAtFirstAndInDetailWhenAScreenHasAsked) {
    m_app.Profile->Account->Clan = Clan(3, "Wardens");
    m_app.LogOn();
    const auto clan = m_clan.GetClientPlayerClan();
    EXPECT_TRUE(clan->IsClanFull());
    EXPECT_FALSE(m_clan.IsClientClanContainsExtendedInfo());
    EXPECT_FALSE(m_permissions.CanDoClanAction(ClanActionEnum::EDIT));  // nobody knows the leader yet
    EXPECT_THAT(m_log.Entries, testing::Contains(testing::HasSubstr("Leader is null")));

    m_clan.UpdatePlayerClan(*Details(Clan(3, "Wardens of the North"), m_app.Player->AccountId, LIGHT));
    EXPECT_TRUE(m_clan.IsClientClanContainsExtendedInfo());
    EXPECT_FALSE(clan->IsClanFull());
    EXPECT_EQ(clan->Name.Value(), "Wardens of the North");
    EXPECT_TRUE(m_permissions.CanDoClanAction(ClanActionEnum::DISMISS));
    EXPECT_FALSE(m_permissions.CanDoClanAction(static_cast<ClanActionEnum>(6)));

    m_clan.UpdatePlayerClan(*Details(Clan(3, "Wardens"), 8, DARK));
    EXPECT_EQ(clan->Leader->Id, m_app.Player->AccountId);
    const auto renamed = Details(Clan(3, "Wardens"), m_app.Player->AccountId, DARK);
    renamed->PublicClanInfo->Leader->Name = "Greta";
    m_clan.UpdatePlayerClan(*renamed);
    EXPECT_EQ(clan->Leader->Name, "Greta");
    EXPECT_EQ(clan->Statistics.Count(), 2);
    m_clan.ReduceParticipantsAmount(1);
    EXPECT_EQ(clan->ParticipantsAmount.Value(), 8);
}

TEST_F(ClansDataTest, EachLogonBringsTheClanThatTheServerNamesThen) {
    for (const int id : {3, 4}) {
        m_app.Profile->Account = New<Account>(*m_app.Profile->Account);
        m_app.Profile->Account->Clan = Clan(id, "Wardens");
        ClientContext::SetAccount(m_app.Profile->Account);
        m_app.LogOn();
        EXPECT_EQ(m_clan.GetClientPlayerClan()->Id, id);
        EXPECT_EQ(m_app.Profile->Account->Clan->Id, id);
    }
}

TEST_F(ClansDataTest, NobodyJoinsASecondClan) {
    m_app.LogOn();
    m_clan.JoinClan(*Clan(3, "Wardens"));
    EXPECT_THROW(m_clan.JoinClan(*Clan(4, "Others")), HVException);
    EXPECT_EQ(m_clan.GetClientPlayerClan()->Id, 3);
}

TEST_F(ClansDataTest, LeavingIsToldOnceAlsoWhereClansAreClosedToThePlayer) {
    m_app.LogOn();
    int left = 0, ready = 0;
    const Subscription leaving = m_clan.ClanLeft.Subscribe([&left] { ++left; });
    const Subscription readiness = SubscribeToAllDataReady([&ready] { ++ready; }, &m_clan);
    ClientContext::SetAccount(m_app.Profile->Account);
    SetClan(Clan(1, "First"));
    EXPECT_EQ(m_app.Profile->Account->Clan->Name, "First");
    SetClan(nullptr);
    SetClan(nullptr);
    EXPECT_EQ(left, 1);
    EXPECT_EQ(ready, 4);
    EXPECT_FALSE(m_clan.IsPlayerInClan());
    EXPECT_THROW(m_clan.UpdateClanName("None"), ClanUpdateException);

    SetClan(Clan(1, "First"));
    m_app.Get<PersistentFeaturePacksRepository>().SetData({});
    EXPECT_EQ(Availability(), ClansAvailableState::NotEnoughLeague);
    EXPECT_TRUE(m_clan.IsPlayerInClan());
    SetClan(Clan(2, "Another account's"));
    EXPECT_FALSE(m_clan.IsPlayerInClan());
    EXPECT_EQ(left, 2);
}

TEST_F(ClansDataTest, UnderTheOldLeaguesADivisionOpensThem) {
    auto& features = m_app.Get<FeatureToggleDataSource>();
    for (const auto& [division, state] :
         {std::pair{1, ClansAvailableState::Available}, std::pair{2, ClansAvailableState::NotEnoughLeague}}) {
        m_app.Profile->ClanConfiguration->ClanJoinDivision = division;
        m_app.LogOn();
        features.SetCommonFeatures({CommonFeature::CLAN_CORE});
        EXPECT_EQ(Availability(), state);
    }
    features.SetCommonFeatures({CommonFeature::DEFAULT});
    EXPECT_EQ(Availability(), ClansAvailableState::NotAvailable);
}

TEST_F(ClansDataTest, AnEmblemThatIsResetLeavesItsFollowersBehind) {
    ClientClanEmblem emblem(*Clan(4, "")->Emblem);
    std::vector<int> seen;
    const Subscription following = emblem.FlagId.Subscribe([&seen](int id) { seen.push_back(id); });
    emblem.Reset();
    emblem.FlagId = 5;
    EXPECT_THAT(seen, ElementsAre(4));
    EXPECT_EQ(emblem.FlagId.Value(), 5);
}

TEST_F(ClansDataTest, TheServersRulesAndTheirStandIn) {
    EXPECT_THROW(m_app.Get<PersistentClanConfigurationModel>().Rules(), DataSourceNotReadyException);
    m_app.Profile->ClanConfiguration->CurrentCallCount = 3;
    m_app.LogOn();
    auto& rules = m_app.Get<PersistentClanConfigurationModel>();
    EXPECT_EQ(rules.CurrentCallCount.Value(), 3);
    EXPECT_THAT(rules.ClanNameRegexPattern(), testing::StartsWith("^(?="));

    auto& block = m_app.Get<PlayerClanCallBlockedTimeModel>();
    EXPECT_EQ(block.GetLeftBlockedTime(), TimeSpan(0));
    block.SetCallsBlockedUntil(m_app.Time->Now + std::chrono::hours(2));
    EXPECT_EQ(block.GetLeftBlockedTime(), std::chrono::hours(2));
}

}  // namespace
}  // namespace zarn
