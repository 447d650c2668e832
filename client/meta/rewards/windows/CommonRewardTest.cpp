#include <nlohmann/json.hpp>

#include "client/meta/queue/testing/TestQueue.h"
#include "client/meta/rewards/FeatureEntityVisuals.h"
#include "client/meta/rewards/Installer.h"
#include "client/meta/rewards/windows/CommonRewardWindow.h"
#include "client/meta/rewards/windows/RewardHint.h"
#include "client/meta/testing/TestSessionScreen.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/scene/DataFields.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/UiTree.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/rewards/RewardMessages.h"

namespace zarn::rewards {
namespace {

using enum ProductItemTypeEnum;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

using Items = List<Ref<ProductItem>>;

const Ref<ProductItem> kCrowns = New<ProductItem>(CURRENCY, int{Currency::ID_SOFT}, 250),
                       kGems = New<ProductItem>(CURRENCY, int{Currency::ID_HARD}, 12),
                       kCards = New<ProductItem>(CARD, 2, 5), kSunCrown = New<ProductItem>(EQUIPMENT, 71, 1),
                       kChest = New<ProductItem>(CHEST, 1, 1),
                       kReplays = New<ProductItem>(FEATURE_PACK, 100, 1);

class CommonRewardTest : public SessionGuiTest {
 protected:
    CommonRewardTest() {
        UseRewards(Scene);
        UseRewardWindows(Scene);
        FeaturePackType& pack = *Session.Meta->FeaturePackTypes.Add(New<FeaturePackType>());
        pack.Id = kReplays->TypeId;
        pack.EffectType = FeaturePackEffectEnum::Replays;
        LogOn();
        Start();
        DataFields::Convert(
            DataFields::Json::parse(
                R"({"Effects": {"Replays": {"ShowMethod": "Text", "Description": "SHOWING_REPLAY"}}})"),
            Get<FeatureEntitiesVisualDataConfig>());
    }

    void Announce(Items items) {
        const auto type = New<ReactiveRewardTypes>(ReactiveRewardTypes::PURCHASE, "Found in the woods", "");
        m_queue.Server->Announce(type->Type,
                                 New<CommonRewardNotification>(type, New<Products>(std::move(items))));
    }
    const std::vector<int>& Given() const { return m_queue.Server->Given; }
    Task<> ShowWindow(Items items) {
        return Get<CommonRewardWindowUIService>().ShowCommonRewardWindow(std::move(items), false, {});
    }
    void Continue() {
        Tap("Continue");
        Wait(3);
    }

    const queue::TestQueue m_queue{Scene};
};

TEST_F(CommonRewardTest, SeveralThingsArePlayersOnceTheyHaveClosedTheWindow) {
    Announce({kCrowns, kReplays, kGems, kCards, kSunCrown});
    Wait(0.5);
    EXPECT_FALSE(Find("Continue"));
    Wait(3);
    GuiTest::LookAt("rewards");  // what has no card but a line keeps its language
    EXPECT_THAT(ShownTexts(), Contains(Localized(LocalizationStringIds::CONGRATS_WITH_BUY)));
    EXPECT_THAT(Given(), IsEmpty());
    Continue();
    EXPECT_FALSE(Find("Continue"));
    EXPECT_THAT(Given(), ElementsAre(0));
}

TEST_F(CommonRewardTest, ManyThingsScroll) {
    const Task<> shown = ShowWindow({kCrowns, kGems, kCards, kCards, kCards, kCards, kCards, kCards, kCards});
    Wait(4);
    LookAt("many rewards");
    EXPECT_TRUE(Find("Unseen"));
    PressBack();
    Wait(3);
    EXPECT_TRUE(shown.IsDone());
}

TEST_F(CommonRewardTest, OneSetOfRewardsFollowsTheOther) {
    const Task<> first = ShowWindow({kCrowns, kGems}), second = ShowWindow({kCards, kCrowns}),
                 nothing = ShowWindow({});
    Wait(3);
    Continue();
    EXPECT_TRUE(first.IsDone());
    EXPECT_FALSE(second.IsDone());
    Wait(1);
    Continue();
    EXPECT_TRUE(second.IsDone());
    EXPECT_TRUE(nothing.IsDone());
}

TEST_F(CommonRewardTest, ASingleThingIsPresentedInPassing) {
    Announce({kSunCrown});
    Wait(2);
    LookAt("hint");
    EXPECT_THAT(Given(), ElementsAre(0));
    EXPECT_TRUE(Find("RewardPlace"));
    Wait(3);
    EXPECT_FALSE(Find("RewardPlace"));
}

TEST_F(CommonRewardTest, AHintGivesWayToTheNextOneAndToAnotherPlace) {
    auto& hint = Get<RewardHintUIService>();
    hint.ShowRewardHint({kChest, kCrowns, kGems});
    Wait(1);
    EXPECT_TRUE(Find("CurrencyEffect"));
    hint.ShowRewardHint(Items{kChest});
    EXPECT_FALSE(Find("RewardPlace"));

    hint.ShowRewardHint({kCrowns, kGems});
    Wait(1);
    const Task<> window = ShowWindow({kCrowns, kGems});
    Wait(0.5);
    EXPECT_FALSE(Find("CurrencyEffect"));
}

TEST_F(CommonRewardTest, WhoTapsHintsAwayPressesNothingBelowThem) {
    Get<RewardHintUIService>().ShowRewardHint({kCrowns, kGems});
    Wait(1.5);
    const Vector2 place =
        Canvas::LocalToScreen(RectOf(*Find("Info")), RectOf(*Find("Info")).LocalRect().Center());
    Tap("Info");
    for (int i = 0; i < 15; ++i) {
        EXPECT_TRUE(TopmostAt(place)) << i;
        Wait(0.1);
    }
    Tap("Info");
    Wait(1);
    EXPECT_FALSE(TopmostAt(place));
}

TEST_F(CommonRewardTest, WhatWaitsIsPresentedAlsoWhereMoreComesMeanwhile) {
    auto& hint = Get<RewardHintUIService>();
    hint.ShowRewardHint(Items{kCrowns, kGems});
    Wait(1);
    hint.ShowRewardHint(Items{kSunCrown});
    std::set<std::string> told;
    for (int i = 0; i < 16; ++i) {
        Wait(0.5);
        if (Find("RewardPlace")) std::ranges::copy(ShownTexts(), std::inserter(told, told.end()));
    }
    EXPECT_THAT(told, testing::IsSupersetOf({"Gems", "Sun Crown"}));
}

}  // namespace
}  // namespace zarn::rewards
