/*
 * Drives the badge on the real main screen and checks the texts a player sees. The fixture opens
 * the screen with the badge controller, and each grant hands a new set of feature packs to the
 * repository, to which the controller reacts. The test goes from a hidden badge through the stages
 * of one day to the next day and to an empty bonus. Its steps build on each other: the last ones
 * use the packs of the final case.
 */
#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/SessionDataSources.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/layers/ViewLoader.h"
#include "client/layout/ManualLayout.h"
#include "client/meta/frame/UIMainContext.h"
#include "client/meta/main_screen/MainSection.h"
#include "client/meta/main_screen/tiles/ModeTiles.h"
#include "client/meta/testing/EmptySection.h"
#include "client/meta/testing/MetaTest.h"
#include "core/scene/InjectionBindExtensions.h"

namespace zarn::main_screen {
namespace {

using enum FeaturePackEffectEnum;
using testing::Contains;
using testing::HasSubstr;

class BpBonusTest : public MetaTest {
 protected:
    BpBonusTest() {
        UIMainScreenView& screen = BindInstantiateTemplateAsSingle<UIMainScreenView>(
            Scene, ViewTemplate("Main/Screen"), frame::UIMainContext::Create().BottomLayerRoot);
        Scene.Bind<EmptySection<LocationType::MainScreen>>().NonLazy();
        UseBpBonus(Scene);
        Start();
        // The controllers that show the mode tiles are not bound in this fixture, so the tile
        // holding the badge is switched on by hand.
        SceneObject& tile = *PartsNamed<SceneObject>(screen, "Pvp").at(0);
        tile.SetActive(true);
        RecalculateLayoutsAround(tile);
        Get<ScreenDispatcher>().GoTo({LocationType::MainScreen});
        Wait(0.5);
    }

    /// With the bonuses of 30, 20 and 10 points, where there are any.
    void Grant(bool canBuyPass, std::optional<int> winsToday) {
        // No value for winsToday means no bonus pack at all, while 0 means a bonus with no win
        // yet.
        PersistentFeaturePacksRepository::Packs packs;
        const auto add = [&packs](FeaturePackEffectEnum effect) {
            const auto& pack = packs.Add(effect, New<FeaturePackData>());
            pack->EffectType = effect;
            pack->ExpireType = FeaturePackExpireEnum::Infinite;
            return pack;
        };
        if (canBuyPass) add(BuyBPPremium);
        if (winsToday) {
            const auto& bonus = add(BPVictoriesBonus);
            bonus->EffectValue = {30, 20, 10};
            // Given in seconds, the unit in which DayOf reads the expiry date.
            const std::int64_t end = (Now() + std::chrono::hours(2)).ToUnixMilliseconds() / 1000;
            bonus->CustomData = {{FeaturePackCustomDataType::WinsPerDayBP, std::to_string(*winsToday)},
                                 {FeaturePackCustomDataType::ExpireDate, std::to_string(end)}};
        }
        Get<PersistentFeaturePacksRepository>().SetData(packs);
        Wait(0.1);
    }
};

TEST_F(BpBonusTest, ATileSaysWhatTheNextVictoryOfTheDayBrings) {
    // The bonus is there with one win, but without the pack for buying the pass the badge stays
    // hidden.
    Grant(false, 1);
    EXPECT_FALSE(Find("BpBonus"));

    // With all three wins used the badge counts down: slightly less than two hours are left by
    // then, hence "1h".
    const struct {
        std::optional<int> Wins;
        const char *Badge, *Hint;
    } cases[] = {{std::nullopt, "", "With Premium your"},
                 {0, "+30", "Today: 0/3"},
                 {1, "+20", "+30, +20, +10"},
                 {3, "1h", "all of today"}};
    for (const auto& [wins, badge, hint] : cases) {
        SCOPED_TRACE(hint);
        Grant(true, wins);
        ASSERT_TRUE(Find("BpBonus"));
        // This asks whether there is a count, not whether it is zero: with 0 wins the bonus is
        // active.
        EXPECT_EQ(Find("Inactive") != nullptr, !wins);
        // Without a bonus the controller writes no text to the badge, so there is none to check.
        if (wins) EXPECT_THAT(ShownTexts(), Contains(HasSubstr(badge)));
        Tap("BpBonus");
        Wait(0.2);
        EXPECT_THAT(ShownTexts(), Contains(HasSubstr(hint)));
        LookAt(fmt::format("victory-bonus-{}", wins.value_or(-1)));
        Tap(Vector2(5, 5));
    }

    // The packs still say 3 wins, but their day ends two hours after the last grant. Once that has
    // passed, the count is ignored and the first value is due again.
    MoveOn(std::chrono::hours(2));
    Get<PersistentFeaturePacksRepository>().SetDataReady();
    EXPECT_THAT(ShownTexts(), Contains("+30")) << "a new day";

    // The pack itself stays enabled; only its list of values is emptied, which alone must turn the
    // badge inactive.
    Get<PersistentFeaturePacksRepository>().FeaturePacks()[BPVictoriesBonus]->EffectValue.Clear();
    Get<PersistentFeaturePacksRepository>().SetDataReady();
    EXPECT_TRUE(Find("Inactive")) << "no victory brings anything";
}

}  // namespace
}  // namespace zarn::main_screen
