/*
 * Tests the models that serve a session around its battles: tips, language, minimaps, viewed
 * academy missions and the line-up of players. They run against the app of TestAppWithData, whose
 * LogOn brings the data to the repositories, so a test that needs its own maps sets them before
 * it. The tests of the line-up call the static factory directly.
 */
#include <gmock/gmock.h>

#include "client/app/config/ClientContext.h"
#include "client/app/utils/MissionUtils.h"
#include "client/data/ClientBattleDescription.h"
#include "client/data/LoadingScreenTips.h"
#include "client/data/PersistentMinimapsRepository.h"
#include "client/data/SmallModels.h"
#include "client/data/testing/TestAppWithData.h"
#include "client/texts/ClientConfigurationHelper.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/testing/TestLog.h"
#include "platform/device/Files.h"
#include "platform/ui/graphics/Sprite.h"
#include "shared/battle/rules/Fraction.h"
#include "shared/protocol/account/PublicAccount.h"
#include "shared/protocol/battle/BattleInfo.h"
#include "shared/protocol/lobby/Lobby.h"
#include "shared/protocol/missions/MapDescription.h"
#include "shared/protocol/session/Locale.h"

namespace zarn {
namespace {

using testing::ElementsAre;

class SessionModelsTest : public testing::Test {
 protected:
    /// Makes them the texts of the game, from id 9001 on.
    void SetTips(Text header, const std::vector<Text>& tips) {
        Map<int, Text> texts{{static_cast<int>(LocalizationStringIds::TIP_HEADER_STRING), header}};
        // The header is already in the map, so Count is 1 for the first tip and its id is 9001.
        for (const Text& tip : tips) texts.Add(9000 + texts.Count(), tip);
        Localization::Instance().SetCurrentLocale(nullptr, m_app.Profile->Locale, texts);
        // Drops the tips that the loader may have cached from earlier texts, so the next request
        // parses these.
        m_app.Get<TipLoader>().Localize();
    }
    std::string NextTip(FactionEnum faction, int league) {
        auto& model = m_app.Get<PersistentTipModel>();
        model.SetNewTip(faction, league);
        // "none" covers both a lack of suitable tips and a failed load, as SetNewTip leaves the
        // model empty in either case.
        return model.CurrentTip() ? model.CurrentTip()->Text : "none";
    }

    // Declared before the app, so it is built first and destroyed last.
    TestLog m_log;
    TestAppWithData m_app;
};

TEST_F(SessionModelsTest, ATipSuitsTheFactionAndTheLeague) {
    m_app.LogOn();
    // The range names nine ids but only three have texts. Ids 9004 to 9009 are passed over, and
    // the damaged tip at 9002 must not cost its neighbours.
    SetTips("range:9001-9009", {"fr=LIGHT;lvl=3;txt=Scout early", "damaged", "fr=DARK;lvl=1;txt=Swarm"});
    EXPECT_EQ(NextTip(FactionEnum::LIGHT, 3), "Scout early");
    // The only LIGHT tip asks for level 3, and the DARK one must not stand in for it.
    EXPECT_EQ(NextTip(FactionEnum::LIGHT, 2), "none");
    EXPECT_EQ(NextTip(FactionEnum::DARK, 20), "Swarm");
    // The first two headers fail in ReadRange, for want of a title and of a second end. The others
    // fail the check in LoadTips: one runs backwards, one spans two billion ids. The tip itself is
    // valid, so only the header can cause "none".
    for (const char* header : {"", "range:9001", "range:9001-1", "range:1-2000000000"}) {
        SetTips(header, {"fr=DARK;lvl=1;txt=Swarm"});
        EXPECT_EQ(NextTip(FactionEnum::DARK, 20), "none") << header;
    }
}

TEST_F(SessionModelsTest, ALanguageThatIsNotBuiltInFallsBackToEnglish) {
    m_app.LogOn();
    const Ref<HolmvikLocale> german = New<HolmvikLocale>();
    // The locale carries the number of the SystemLanguage, so both enums have to agree on it.
    german->Language = static_cast<LocaleEngineEnum>(SystemLanguage::German);
    Localization::Instance().SetCurrentLocale(nullptr, german, Present);
    EXPECT_EQ(HVSystemInfo::Current().Facts().GameLanguage, "German");

    ClientConfigurationHelper::SetLocalizationStringsLanguage(SystemLanguage::Thai);
    EXPECT_EQ(HVSystemInfo::Current().Facts().GameLanguage, "English");
    EXPECT_FALSE(Localization::Instance().CurrentStrings().empty());
}

TEST_F(SessionModelsTest, MinimapsAreReadyAlsoWhereOneIsMissing) {
    m_app.Missions->Maps.Clear();
    for (const char* file : {"ford", "lost"}) {
        MapDescription& map = *m_app.Missions->Maps.Add(New<MapDescription>());
        // Count is read after the Add, so "ford" gets id 1 and "lost" gets id 2.
        map.Id = m_app.Missions->Maps.Count();
        map.File = file;
    }
    const auto picture =
        BuiltInResources::Asset("Ford", [] { return std::make_shared<Sprite>(nullptr, Rect(), "Ford"); });
    // The catalog names only the key of "ford", which makes the load for "lost" fail. Doubled
    // braces are how fmt writes a single one.
    WriteFile(m_app.Folder.Path / "catalog.json",
              fmt::format(R"({{"assets": [{{"key": "{}", "resource": "Ford"}}]}})",
                          MissionUtils::GetMinimapAssetKey("ford")));
    m_app.Platform.Assets.AddCatalog(m_app.Folder.Path / "catalog.json");
    m_app.LogOn();
    const auto& minimaps = m_app.Get<PersistentMinimapsRepository>();
    // No frame has run since the logon, so the loads are still pending and reading must throw.
    EXPECT_THROW(minimaps.GetMinimapAsSprite(1), DataSourceNotReadyException);
    for (int frame = 0; frame < 10; ++frame) m_app.Platform.Loop.RunFrame();
    EXPECT_EQ(minimaps.GetMinimapAsSprite(1)->Name, "Ford");
    // Null rather than an exception shows that the repository became ready despite the failed
    // load.
    EXPECT_EQ(minimaps.GetMinimapAsTexture(2), nullptr);
}

TEST_F(SessionModelsTest, ViewedMissionsOutlastTheRunAndDamageCostsOnlyThem) {
    // A second repository over the same preferences stands for a new run: it knows what was
    // stored, not what the app's own repository holds in memory.
    const auto isNewAfterRestart = [](int missionId) {
        PersistentAcademyNewSystemRepository academy(ClientPrefs::SharedInstance());
        academy.Initialize();
        return academy.IsMissionIdNew(missionId);
    };
    m_app.LogOn();
    for (const int id : {4, 6}) m_app.Get<PersistentAcademyNewSystemRepository>().MarkMissionAsViewed(id);
    EXPECT_EQ(ClientPrefs::Instance().GetKey(PrefKeysS::ViewedAcademyMissions),
              "<ArrayOfInt><int>4</int><int>6</int></ArrayOfInt>");
    EXPECT_FALSE(isNewAfterRestart(6));
    EXPECT_TRUE(isNewAfterRestart(5));
    // Cut-off XML must be caught in Initialize, which still makes the repository ready but with no
    // viewed missions, so 6 is new again.
    ClientPrefs::Instance().SetKey(PrefKeysS::ViewedAcademyMissions, "<Array");
    EXPECT_TRUE(isNewAfterRestart(6));
}

TEST_F(SessionModelsTest, OurPlayerAndHisAllianceComeFirstOnTheLoadingScreen) {
    List<Ref<BattlePlayerInfo>> players;
    // Pairs of alliance and account, mixed on purpose. The first is spelled out as std::pair so
    // that the type of the list can be deduced. Account 0 is to come out as an unknown player.
    for (const auto& [alliance, accountId] : {std::pair(1, 5), {2, 6}, {1, 0}, {2, 7}}) {
        BattlePlayerInfo& player = *players.Add(New<BattlePlayerInfo>());
        player.AllianceNumber = alliance;
        player.Account = New<PublicAccount>(accountId);
        player.Faction = m_app.BattleRules->Fractions[0];
    }
    ClientContext::SetAccountId(7);
    auto alliances = ClientBattleDescriptionFactory::GetAlliancesInfo(players);
    ClientBattleDescriptionFactory::SetPlayerAccountOnFirstPlace(alliances);
    std::vector<int> order;
    for (const ClientBattleAllianceDescription& alliance : alliances) {
        for (const ClientBattlePlayer& player : alliance.Players)
            order.push_back(player.IsUnknownPlayer ? -1 : player.Account->Id);
    }
    // Account 7 belongs to alliance 2, so that alliance moves ahead and 7 passes 6 within it.
    // Alliance 1 keeps its order, with -1 for the unknown player.
    EXPECT_THAT(order, ElementsAre(7, 6, 5, -1));
}

TEST_F(SessionModelsTest, AnEmptySeatOfALobbyLeavesTheOthersTheirNames) {
    const Map<int, Ref<PublicAccount>> known{{5, New<PublicAccount>(5)}};
    const List<Ref<LobbySlot>> seats{
        New<LobbySlot>(1, 0),
        New<LobbySlot>(New<LobbyPlayerInfo>(5, FactionEnum::LIGHT, PingLevelEnum()), 1, 1)};
    const auto alliances = ClientBattleDescriptionFactory::GetAlliancesInfo(seats, known);
    // An assertion that ends the test, because the next line reads the first element.
    ASSERT_EQ(alliances.size(), 1);
    EXPECT_EQ(alliances[0].Players.size(), 1);
}

}  // namespace
}  // namespace zarn
