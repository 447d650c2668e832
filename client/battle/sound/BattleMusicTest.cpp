#include <gmock/gmock.h>

#include "client/battle/combat/BattleFightDetector.h"
#include "client/battle/combat/ClientWeapons.h"
#include "client/battle/entities/EventBuses.h"
#include "client/battle/entry/scene/BattleEvents.h"
#include "client/battle/sound/BattleMusic.h"
#include "client/battle/sound/MusicIntensity.h"
#include "client/battle/testing/UnitViewTest.h"
#include "shared/protocol/missions/BattleType.h"
#include "shared/protocol/missions/MissionDescription.h"

namespace zarn::view {
namespace {

using enum MusicState;

class FightIntensityTest : public UnitViewTest {
 protected:
    /// Slow ticks, so that the mission's own fight has not begun when the battle is held.
    FightIntensityTest() : UnitViewTest(100) {}

    /// All on one cell, in sight; they have just fired.
    ClientUnit& AddFighters(std::string_view model, int count) {
        ClientUnit& unit = Make(model);
        unit.SetFogVisible(ClientUnitVisibleState::Visible);
        unit.Weapon(0)->LastShootTick = ClientBattleContext::CurrentTick();
        return count > 1 ? AddFighters(model, count - 1) : unit;
    }

    const Subscription m_held = HoldBattle();
};

TEST_F(FightIntensityTest, TheMusicRisesStepByStepWithThePlayersFight) {
    MusicIntensity intensity;
    EXPECT_EQ(intensity.DueTransition(Exploration), std::nullopt);
    EXPECT_EQ(intensity.DueTransition(Suspense), Exploration);

    AddFighters("Footman", 4);
    EXPECT_EQ(intensity.DueTransition(Exploration), Suspense);
    EXPECT_EQ(intensity.DueTransition(Suspense), std::nullopt);
    EXPECT_EQ(intensity.DueTransition(Combat), Suspense);

    AddFighters("ShieldOrc", 1);
    EXPECT_EQ(intensity.DueTransition(Exploration), Suspense);
    EXPECT_EQ(intensity.DueTransition(Suspense), Combat);
    EXPECT_EQ(intensity.DueTransition(Combat), std::nullopt);
    intensity.SkipSuspenseIfCombatExist = true;
    EXPECT_EQ(intensity.DueTransition(Exploration), Combat);
    EXPECT_EQ(intensity.TransitionDelay(Suspense, Combat), 130);
}

TEST_F(FightIntensityTest, NobodyHearsThatOthersFightInTheFog) {
    const MusicIntensity intensity;
    ClientUnit& unit = AddFighters("ShieldOrc", 1);
    unit.Weapon(0)->Targeting(unit.AsVictim());
    EXPECT_EQ(intensity.DueTransition(Exploration), Suspense);
    unit.SetFogVisible(ClientUnitVisibleState::Invisible);
    EXPECT_EQ(intensity.DueTransition(Exploration), std::nullopt);
}

TEST_F(FightIntensityTest, NobodyComplainsOfAWoundUntilTheCombatHasEbbed) {
    const AudioEngine& audio = Client.Platform.Audio;
    Client.RunUntil([&] { return std::ranges::count(audio.Playing(), "event:/music/tension") > 0; });
    ClientUnit& unit = AddFighters("Footman", 5);
    const auto complainsAfter = [&](int seconds) {
        for (int i = 0; i < seconds; ++i) Client.Platform.Loop.RunFrame(Seconds(1));
        const std::size_t before = audio.Playing().size();
        Buses::Unit.UnitDamaged.Raise(unit);
        return audio.Playing().size() > before;
    };

    EXPECT_FALSE(complainsAfter(30));
    unit.Weapon(0)->LastShootTick = 0;
    EXPECT_TRUE(complainsAfter(20));
    EXPECT_THAT(audio.Playing(), testing::Contains("event:/music/tension"));
    EXPECT_THAT(Client.Errors(), testing::IsEmpty());
}

TEST_F(FightIntensityTest, TheCallToBattleComesOnceItsSoundsAreLoaded) {
    const auto mission = New<MissionDescription>();
    mission->BattleType = New<BattleType>();
    mission->BattleType->MultiplayerMissionType = MultiplayerMissionTypeEnum::PVP;
    ClientBattleContext::Session.Description.emplace().Mission = mission;
    const auto events = std::make_shared<BattleEventsRepository>();
    SoundStudioEventByBattleTypeEmitter emitter(events);
    emitter.Initialize();
    const auto isCalled = [this] {
        return std::ranges::count(Client.Platform.Audio.Playing(), "event:/news/gong") > 0;
    };

    events->BattleInitializedInvoke();
    Client.RunUntil(isCalled);
    emitter.Dispose();
}

TEST_F(FightIntensityTest, AFightTakesTenOfTwoAlliances) {
    const BattleFightDetector detector;
    ClientUnit& unit = AddFighters("Footman", 8);
    AddFighters("ShieldOrc", 1);
    Make("ShieldOrc");  // it has never fought, though the battle is young
    EXPECT_FALSE(detector.IsSingleUnitInBattle(unit));
    AddFighters("ShieldOrc", 1);
    EXPECT_TRUE(detector.IsSingleUnitInBattle(unit));
}

}  // namespace
}  // namespace zarn::view
