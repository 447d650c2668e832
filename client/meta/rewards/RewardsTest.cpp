/*
 * Tests that turn product items into reward data and cards inside a test session, checking the
 * data, the log and the views, and drawing pages of cards to look at. The fixture registers the
 * rewards services in its constructor; tests that need extra rules or account records add them to
 * Session and then call LogOn, which starts the screen. Show asks NextPlace for a free spot, so
 * the layout state runs on through a whole test. TakeErrors empties the log, which keeps the
 * failures of one item apart from those of the next.
 */
#include "client/app/sources/DictionaryDataSources.h"
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/meta/rewards/CommonRewardsPool.h"
#include "client/meta/rewards/CommonRewardsPrepareUtility.h"
#include "client/meta/rewards/Installer.h"
#include "client/meta/rewards/card/RewardSets.h"
#include "client/meta/testing/TestSessionScreen.h"
#include "platform/ui/text/TextLabel.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountBalance.h"
#include "shared/protocol/account/Avatar.h"
#include "shared/protocol/account/League.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/economy/FeaturePacks.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"

namespace zarn::rewards {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using enum CommonRewardFlags;
using Type = ProductItemTypeEnum;
using Effect = FeaturePackEffectEnum;
using Lock = UIMainCommonRewardLockView;

constexpr int kFootmanCard = 2, kArcherCard = 3, kPaladinCard = 41;

Ref<ProductItem> Item(Type type, int id, int amount = 1) { return New<ProductItem>(type, id, amount); }

class RewardsTest : public SessionGuiTest {
 protected:
    using Card = UIMainCommonRewardView;

    RewardsTest() { UseRewards(Scene); }
    // Hides the base LogOn and adds Start. Tests that alter the rules or the account do so before
    // this call.
    void LogOn() {
        SessionGuiTest::LogOn();
        Start();
    }

    template <class T>
    static void AddAll(List<Ref<ProductItem>>& items, Type type, const List<Ref<T>>& records) {
        // The amount grows with the position in the list, 1, 11, 21 and so on, and runs on from
        // one type to the next, so no two cards have the same count.
        for (const Ref<T>& record : records) items.Add(Item(type, record->Id, 10 * items.Count() + 1));
    }
    /// One of everything that the content knows and that can be given.
    List<Ref<ProductItem>> Everything() const {
        List<Ref<ProductItem>> items{Present};
        AddAll(items, Type::CURRENCY, Session.Shop->Currencies);
        AddAll(items, Type::CARD, Session.Meta->CardTypes);
        AddAll(items, Type::EQUIPMENT, Session.Equipment->EquipmentLevelTypes);
        AddAll(items, Type::SCROLL, Session.BattleRules->Scrolls);
        AddAll(items, Type::AVATAR_ELEMENT, Session.Meta->AvatarElements);
        AddAll(items, Type::FEATURE_PACK, Session.Meta->FeaturePackTypes);
        AddAll(items, Type::CHEST, Session.Meta->ChestTypes);
        AddAll(items, Type::UNIVERSAL_REWARD, Session.Meta->UniversalRewards);
        const std::set<int> onlyForPrices{Currency::ID_REAL, Currency::ID_FREE, Currency::ID_ADS};
        // Goes from the end, because RemoveAt shifts the later items down: going forward would
        // skip the item after each removed one.
        for (int i = items.Count() - 1; i >= 0; --i) {
            if (items[i]->Type == Type::CURRENCY && onlyForPrices.contains(items[i]->TypeId))
                items.RemoveAt(i);
        }
        return items;
    }
    // Adds a pack to the rules and returns its id. The count is read after Add, so the ids start
    // above 1000 and differ from call to call: the thirteenth pack in the list gets 1013. Zero
    // days means a pack without end.
    int AddPack(Effect effect, int days = 0) {
        const Ref<FeaturePackType> pack = Session.Meta->FeaturePackTypes.Add(New<FeaturePackType>());
        pack->Id = 1000 + Session.Meta->FeaturePackTypes.Count();
        pack->EffectType = effect;
        pack->EffectValue = {2, 3};
        pack->ExpireType = days == 0 ? FeaturePackExpireEnum::Infinite : FeaturePackExpireEnum::ByDays;
        pack->ExpireDuration = days;
        return pack->Id;
    }
    /// What the account has already.
    void GivePack(Effect effect, FeaturePackExpireEnum expires, double daysLeft) {
        const Ref<FeaturePackData> pack =
            Session.Profile->Account->EnabledFeatures.Set(effect, New<FeaturePackData>());
        pack->EffectType = effect;
        pack->ExpireType = expires;
        const auto now = DateTime::UtcNow().ToUnixMilliseconds() / 1000;
        // ExpireDate is in whole Unix seconds, so parts of a day count and the cast cuts off the
        // rest: 2.9999 days is 259191 seconds from now. A negative number of days puts the date in
        // the past.
        pack->ExpireDate = static_cast<int>(now + static_cast<std::int64_t>(daysLeft * 24 * 60 * 60));
    }

    /// A place of that size in a row of such, from the left; a row that is full is followed by the next, and
    /// a page that is full is looked at and covered by another one.
    Transform& NextPlace(float size) {
        // With places of 150 and gaps of 16, x runs 16, 182 and on to 1676. That makes eleven in a
        // row, since a twelfth would start at 1842 and end beyond 1900; it goes to the next row,
        // at y = 16 + 150 + 16 = 182.
        if (m_next.x + size > kPage.x) m_next = {kGap, m_next.y + m_rowHeight + kGap};
        // Checked after the row wrap, because the wrap is what moves y down. Clearing m_page makes
        // the code below build a fresh backdrop, and the layout starts again at the top left.
        if (m_next.y + size > kPage.y) {
            LookAt(fmt::format("rewards{}", ++m_fullPages));
            m_page = nullptr;
            m_next = Vector2(kGap);
        }
        if (!m_page)
            m_page = &MakeFrom(R"({"Use": "Picture", "Margin": 0, "Sprite": "Backdrop"})").GetTransform();
        // x equals kGap just for the first place of a row, which therefore resets the height;
        // later places can only raise it. The exact comparison of floats holds because x is
        // assigned kGap itself.
        m_rowHeight = m_next.x == kGap ? size : std::max(m_rowHeight, size);
        SceneObject& place = SceneObject::Create("Place", m_page);
        RectOf(place).SetSize(Vector2(size));
        // m_next counts from the top left corner of the page with y downward, the position from
        // its centre with y upward; half the size then leads from the corner of the place to its
        // middle. The first place of 150 lands at (16 - 950 + 75, 530 - 16 - 75) = (-859, 439).
        RectOf(place).SetAnchoredPosition(Vector2(m_next.x - kPage.x / 2, kPage.y / 2 - m_next.y) +
                                          Vector2(size, -size) / 2.0f);
        m_next.x += size + kGap;
        return place.GetTransform();
    }
    Card& Show(const Ref<ProductItem>& item, CommonRewardFlags flags = StateComponents,
               RewardSize size = RewardSize::Normal) {
        // The number behind the RewardSize, times three, is the side of the square place.
        return Pool().SpawnReward(NextPlace(3 * static_cast<float>(size)), item, CommonRewardSource::Other,
                                  {size, flags});
    }
    CommonRewardsPool& Pool() { return Get<CommonRewardsPool>(); }
    RewardItemData DataOf(Type type, int id, int amount = 1) {
        return Get<RewardItemDataFactory>().GetRewardDataByProductItem(Item(type, id, amount));
    }
    const std::string& HintTitle() { return Get<UIHintRich>().TitleText(); }

 private:
    static constexpr Vector2 kPage{1900, 1060};
    static constexpr float kGap = 16;
    // Null until the first place is asked for, and again once a page is full.
    Transform* m_page = nullptr;
    int m_fullPages = 0;
    Vector2 m_next{kGap};
    float m_rowHeight = 0;
};

// Puts each reward that Everything lists through the factory and shows those drawn as cards. A
// missing method is read as Card, as the visualization filter does.
TEST_F(RewardsTest, WhateverThePlayerCanGetHasACard) {
    for (const char* icon : {"RandomUnit", "RandomBuilding", "RandomHero"}) {
        const Ref<CardType> random = Session.Meta->CardTypes.Add(New<CardType>());
        // The count is read after Add, so the three ids differ.
        random->Id = 990 + Session.Meta->CardTypes.Count();
        random->Type = CardTypeEnum::RANDOM;
        random->Rarity = RarityEnum::RARE;
        random->Name = random->Icon = icon;
    }
    LogOn();
    for (const Ref<ProductItem>& item : Everything()) {
        const RewardItemData data = Get<RewardItemDataFactory>().GetRewardDataByProductItem(item);
        if (data.VisualizeMethod.value_or(RewardVisualizeMethod::Card) == RewardVisualizeMethod::Card) {
            EXPECT_TRUE(data.Sprite) << data.ToString();
            EXPECT_NE(data.TextTitle, "") << data.ToString();
            Show(item, StateComponents | NewSystemComponents | ShowCurrencyPrefix, RewardSize::Small);
        }
        // Checked inside the loop, so that an error is reported with the item that caused it, also
        // for rewards that are not drawn as cards.
        EXPECT_THAT(TakeErrors(), IsEmpty()) << EnumText(item->Type) << " " << item->TypeId;
    }
    // This is the page still being filled; full ones were looked at in NextPlace.
    LookAt("rewards");
}

// Each of the five bad items must give the placeholder and exactly one log entry, wherever its
// lookup fails. The last is a universal reward that holds itself, which must end in an error and
// not in an endless loop.
TEST_F(RewardsTest, BadDataIsLoggedAndShowsAsSuch) {
    const Ref<UniversalReward> circle = Session.Meta->UniversalRewards.Add(New<UniversalReward>());
    circle->Id = 987;
    const Ref<UniversalRewardItem> itself =
        Session.Meta->UniversalRewardItems.Add(New<UniversalRewardItem>());
    itself->RewardId = circle->Id;
    // Level 1 is what applies where no league is given, so this entry is found and the lookup gets
    // as far as the circle.
    itself->LeagueId = 1;
    itself->Products = New<Products>(List{Item(Type::UNIVERSAL_REWARD, circle->Id)});
    LogOn();
    for (const auto& item : {Item(Type::CARD, 9876), Item(Type::BATTERY, 1), Item(Type::CURRENCY, 9876),
                             Item(Type::UNIVERSAL_REWARD, 9876), Item(Type::UNIVERSAL_REWARD, circle->Id)}) {
        const RewardItemData data = Get<RewardItemDataFactory>().GetRewardDataByProductItem(item);
        EXPECT_EQ(data.TextTitle, "Invalid data");
        EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Can not create RewardItemData"))) << item->TypeId;
        Show(item);
        // Show looks up the same bad data and may log again; this empties the log for the next
        // item.
        TakeErrors();
    }
    // An unknown feature pack is no failure: it gets a title of its own, so the placeholder of the
    // factory is not used.
    EXPECT_EQ(DataOf(Type::FEATURE_PACK, 9876).TextTitle, "UnknownFeaturePack");
    TakeErrors();
}

// The reward has 10 for level 1 and 20 for level 2. Without league ids the first applies, and the
// state says that the reward's faction will still decide the league. With a dark league, matching
// the faction of the reward, the second applies and the league counts as defined.
TEST_F(RewardsTest, AUniversalRewardIsWhatThePlayersLeagueHas) {
    const Ref<UniversalReward> reward = Session.Meta->UniversalRewards.Add(New<UniversalReward>());
    reward->Id = 987;
    reward->Faction = FactionEnum::DARK;
    for (const auto& [level, amount] : {std::pair(1, 10), {2, 20}}) {
        const Ref<UniversalRewardItem> entry =
            Session.Meta->UniversalRewardItems.Add(New<UniversalRewardItem>());
        entry->RewardId = reward->Id;
        entry->LeagueId = level;
        entry->Products = New<Products>(List{Item(Type::CURRENCY, Currency::ID_SOFT, amount)});
    }
    LogOn();
    const auto& rewards = Get<UniversalRewardsRepository>();
    const Ref<ProductItem> item = Item(Type::UNIVERSAL_REWARD, reward->Id);
    const auto info = [&](LeagueIds leagues) {
        return rewards.GetSpecificRewardByUniversalRewardWithFullInformation(item, leagues);
    };
    EXPECT_EQ(info({}).ProductItem->Amount, 10);
    EXPECT_EQ(info({}).LeagueDefinitionState, LeagueDefinitionState::LeagueWillBeDefinedBySpecificFaction);
    // Entries are matched by the level of the league, not by its id: 1002 is a league of level 2.
    EXPECT_EQ(info({.Dark = 1002}).ProductItem->Amount, 20);
    EXPECT_EQ(info({.Dark = 1002}).LeagueDefinitionState, LeagueDefinitionState::LeagueDefined);
    // The strict lookup refuses an item that is not universal, while TryGetSpecificReward hands it
    // back.
    EXPECT_THROW(rewards.GetSpecificRewardByUniversalReward(Item(Type::CHEST, 1)), HVException);
    EXPECT_EQ(rewards.TryGetSpecificReward(Item(Type::CHEST, 1))->Type, Type::CHEST);
}

// Days that are left are added to those of the pack, in whole days: 2.9999 left counts as 2, so
// two packs of 7 give 14 + 2 = 16 days, and packs of 30 and 31 give 32 and 33.
TEST_F(RewardsTest, APackTellsHowLongThePlayerWillHaveIt) {
    const int week = AddPack(Effect::Premium, 7), month = AddPack(Effect::Premium, 30),
              longer = AddPack(Effect::Premium, 31), replays = AddPack(Effect::Replays, 7),
              forEver = AddPack(Effect::Replays), bonus = AddPack(Effect::BPVictoriesBonus);
    GivePack(Effect::Premium, FeaturePackExpireEnum::ByDays, 2.9999);
    // An end date 20000 days back must not eat into the result: the replays pack of 7 days still
    // reads "7 days".
    GivePack(Effect::Replays, FeaturePackExpireEnum::Infinite, -20000);
    LogOn();
    struct {
        int Pack, Amount;
        RarityEnum Rarity;
        const char *Count, *WillHave;
    } const packs[] = {{week, 2, RarityEnum::NORMAL, "14d", "16 days"},
                       {month, 1, RarityEnum::RARE, "30d", "32 days"},
                       {longer, 1, RarityEnum::UNIQUE, "31d", "33 days"},
                       {replays, 1, RarityEnum::LEGENDARY, "7d", "7 days"},
                       {forEver, 1, RarityEnum::LEGENDARY, "1", "Replays"}};
    for (const auto& [pack, amount, rarity, count, willHave] : packs) {
        const RewardItemData data = DataOf(Type::FEATURE_PACK, pack, amount);
        EXPECT_EQ(data.Rarity, rarity) << pack;
        EXPECT_EQ(data.Count, count);
        EXPECT_EQ(data.TextHasOrAvailableFor, willHave);
    }
    // The +2 and +3 come from the EffectValue that AddPack sets.
    EXPECT_EQ(
        DataOf(Type::FEATURE_PACK, bonus).TextDescription,
        "Your first 2 victories of each day in duels and team battles bring extra points: +2, +3. They count "
        "towards the daily limit.");
}

// The result has an order of its own, and amounts add up along that order: from 10 in the account
// the Footman lines read 10 + 5 = 15 and then 15 + 3 = 18. The Chat pack is left out, and the
// additional product comes first, marked as a talent slot.
TEST_F(RewardsTest, AWindowTellsWhatThePlayerWillHoldThen) {
    const int hidden = AddPack(Effect::Chat);
    const Ref<CardType>& footman = *std::ranges::find(Session.Meta->CardTypes, kFootmanCard, &CardType::Id);
    Session.Profile->Account->Balance->CardAmounts = {{footman, 10}};
    LogOn();
    const auto& utility = Get<CommonRewardsPrepareUtility>();
    const Ref<Products> extra = New<Products>(List{Item(Type::CURRENCY, Currency::ID_HARD, 5)});
    const std::vector<CommonRewardData> rewards = utility.FillCommonRewardsData(
        {Item(Type::CARD, kArcherCard), Item(Type::CARD, kFootmanCard, 3), Item(Type::FEATURE_PACK, hidden),
         Item(Type::CARD, kPaladinCard), Item(Type::CURRENCY, Currency::ID_SOFT, 9),
         Item(Type::CARD, kFootmanCard, 5)},
        NoneVisualizationFilter(), {{extra, AdditionalProductsType::Talents}});
    std::vector<std::string> order;
    for (const CommonRewardData& reward : rewards)
        order.push_back(fmt::format("{} {}", reward.RewardItemData.TextTitle, reward.CurrentAmount));
    EXPECT_THAT(order, ElementsAre(HasSubstr("Gems"), HasSubstr("Crowns"), "Paladin 1", "Archer 1",
                                   "Footman 15", "Footman 18"));
    EXPECT_TRUE(rewards[0].IsTalentSlot);
    EXPECT_FALSE(rewards[1].IsTalentSlot);

    // The rewards passed along count as already received: 10 + 5 + 3 + 1 = 19.
    CommonRewardData reward =
        utility.GetCommonRewardConsideringExistingAmounts(Item(Type::CARD, kFootmanCard), rewards);
    EXPECT_EQ(reward.CurrentAmount, 19);
    // 19 of 20 is below the maximum, so there is no upgrade yet. A maximum of 0 means that there
    // is none, which drops the second number and rules out an upgrade too.
    reward.RewardItemData.HasMaxValue = 20;
    EXPECT_EQ(reward.GetAmountString(), "19/20");
    EXPECT_FALSE(reward.CanUpgrade());
    reward.RewardItemData.HasMaxValue = 0;
    EXPECT_EQ(reward.GetAmountString(), "19");
    EXPECT_FALSE(reward.CanUpgrade());
}

// Puts several states and a tap hint on a card, then fills the same card without them. The size,
// the number of children and the missing checkmark show that the states are gone.
TEST_F(RewardsTest, ACardThatIsUsedAgainHasForgottenTheLastReward) {
    LogOn();
    Card& card = Show(Item(Type::CARD, kFootmanCard, 7), StateComponents | ShowHintOnSingleTap);
    card.SetGlow(true).SetShadeActive(true, true).SetLock(true);
    card.SetIsGray(true);
    Tap("Background");
    EXPECT_EQ(HintTitle(), "Footman");

    // A view keeps its card and fills it anew.
    const Ref<ProductItem> archer = Item(Type::CARD, kArcherCard, 3);
    Pool().SetupCommonRewardView(card, archer, CommonRewardSource::Other,
                                 {RewardSize::Normal, StateComponents});
    EXPECT_EQ(RectOf(card).Size(), Vector2(150));
    EXPECT_EQ(card.GetTransform().ChildCount(), 10);
    EXPECT_FALSE(Find("Checkmark"));
    EXPECT_THAT(ShownTexts(), Contains("3"));
    // The second setup lacks ShowHintOnSingleTap, so this tap must do nothing and the title from
    // the first tap stays. A handler still at work for the new reward would have changed it to the
    // archer's.
    Tap("Background");
    EXPECT_EQ(HintTitle(), "Footman");

    // DeSpawnRewards clears the vector and takes the children off the card, but the card can still
    // be called, as SetCount does below.
    std::vector<Live<Card>> cards{&card};
    Pool().DeSpawnRewards(cards, false);
    EXPECT_THAT(cards, IsEmpty());
    EXPECT_EQ(card.GetTransform().ChildCount(), 0);
    card.SetCount("9");  // does nothing
    Pool().DeSpawnReward(card);
    // Compares addresses: the pool must hand out the card it got back, not a new one.
    EXPECT_EQ(&Show(archer), &card);
}

// The action runs somewhat later than the 500 ms passed in: not yet at 0.6 seconds, but by 0.85.
// Cancelling doesn't drop the action but brings it forward.
TEST_F(RewardsTest, TheActionComesALittleAfterTheLightAlsoWhereTheWaitIsCancelled) {
    LogOn();
    Card& card = Show(Item(Type::CARD, kFootmanCard));
    CancellationTokenSource stop;
    int openings = 0;
    const auto open = [&] { Forget(card.PlayOpenGlowAsync(500, [&] { ++openings; }, stop.Token())); };
    card.SetOpenGlow(true);
    open();
    Wait(0.6);
    EXPECT_TRUE(Find("Particles"));
    EXPECT_EQ(openings, 0);
    Wait(0.25);
    EXPECT_EQ(openings, 1);
    open();
    // No Wait follows, so the action must run with the cancellation and not after the delay.
    stop.Cancel();
    EXPECT_EQ(openings, 2);
}

// Has no expectations of its own: it lays out cards in many states to be looked at.
TEST_F(RewardsTest, ACardShowsItsStates) {
    for (const Effect effect :
         {Effect::Premium, Effect::Replays, Effect::OpponentInfo, Effect::OftenFreeChestUpdate,
          Effect::BattleRewardMultiplier, Effect::ScrollsExperienceMultuplier, Effect::BPVictoriesBonus,
          Effect::ShowMapBeforeBattle, Effect::PremiumQuests, Effect::PremiumNickname,
          Effect::ArenaPointsBonus, Effect::BattleChestsMultiplier}) {
        AddPack(effect, effect == Effect::Premium ? 30 : 0);
    }
    LogOn();
    for (const Ref<FeaturePackType>& pack : Session.Meta->FeaturePackTypes) {
        // AddPack's ids start above 1000, so this leaves out packs of the content with lower ids.
        if (pack->Id > 1000) Show(Item(Type::FEATURE_PACK, pack->Id), StateComponents, RewardSize::Medium45);
    }
    const Ref<ProductItem> footman = Item(Type::CARD, kFootmanCard, 120);
    Show(footman).SetShadeActive(true, true);
    Show(footman).SetGlow(true);
    Show(footman).SetPulsatingGlow(true);
    Show(footman).SetIsGray(true);
    Show(footman).SetDarkToning(true);
    Show(footman).SetLock(true, Lock::LockType::Silver, Lock::LockPositionType::Right);
    Show(footman).SetLock(true, Lock::LockType::Gold, Lock::LockPositionType::Middle);
    Show(footman).SetLock(true, Lock::LockType::Premium, Lock::LockPositionType::Left);
    Show(footman, TalentSlot).SetTalentBonusVisible(true);
    const Ref<ProductItem> crowns = Item(Type::CURRENCY, Currency::ID_SOFT, 12500);
    Show(crowns, SelectionComponents).SelectionView->Toggle().SetToggle(true);

    auto& director = Get<UIMainCommonRewardDirector>();
    const SpritePtr archer = DataOf(Type::CARD, kArcherCard).Sprite;
    // One unit has enough cards, 25 of 20, and the other too few, 5 of 20. The two resource panels
    // get opposite flags, so each unit has one of them switched on.
    for (const bool isReady : {true, false}) {
        Card& unit = director.BuildArmyUnitOrBuildingCard(NextPlace(300));
        unit.SetRewardIcon(archer);
        unit.SetRewardRarityAndAlignment(RarityEnum::RARE, CountAlignment::Center);
        unit.SetRewardLevel(true, "7", isReady ? 3 : 1, FactionEnum::LIGHT, RarityEnum::RARE);
        unit.SetResourceEnoughPanel(isReady, ResourceType::Cards, "25/20", true);
        unit.SetBottomResourcePanel(!isReady, RarityEnum::RARE, "5/20", ResourceType::Cards);
        unit.SetNewIcon(isReady);
    }
    Card& locked = director.BuildArmyUnitOrBuildingCard(NextPlace(300));
    locked.SetRewardIcon(archer);
    locked.SetArmyLock(true, FactionEnum::DARK, false, RarityEnum::UNIQUE, false);
    Card& scroll = director.BuildArmyScrollCard(NextPlace(300));
    scroll.SetRewardIcon(DataOf(Type::SCROLL, 1).Sprite);
    scroll.SetRewardRarityAndAlignment(RarityEnum::UNIQUE, CountAlignment::Center);
    scroll.SetScrollLevel(true, "2", FactionEnum::DARK, RarityEnum::UNIQUE);
    // The bar is not worked out from the text: 35/60 is about 0.58 and is passed as 0.6.
    scroll.SetScrollProgress("35/60", 0.6f, false);
    scroll.SetCount("14");

    for (const int chance : {12, 100}) {
        Card& line = director.BuildPreviewRewardCard(false, NextPlace(150));
        line.SetRewardIcon(archer);
        line.SetRewardRarityAndAlignment(RarityEnum::NORMAL, CountAlignment::Right);
        line.SetChance(chance);
        line.SetCount("10-20");
    }
    Pool().SpawnEntityCard(NextPlace(150), archer, true, "lvl 4", {}).ResizeByParent();
    Pool().SpawnCardForLeagues(NextPlace(108), {Session.Meta->CardTypes[0], 2}, archer);
    auto& set = Get<UIMainCommonRewardPools>().Spawn<CommonRewardSetViewPopUp>(NextPlace(400));
    for (const Ref<ProductItem>& item : {footman, crowns}) {
        // The cards are spawned at the set's own location and entered in its RewardViews by hand,
        // before the set is told that it offers a choice.
        set.SetView().RewardViews.push_back(&Pool().SpawnReward(
            set.SetView().RewardSpawnLocation(), item, CommonRewardSource::Other, {RewardSize::Normal}));
    }
    set.SetIsChoiceReward(true);
    Wait(1);
    // Looks at the last page; pages that filled up on the way were named "rewards1" and so on.
    LookAt("cards");
}

}  // namespace
}  // namespace zarn::rewards
