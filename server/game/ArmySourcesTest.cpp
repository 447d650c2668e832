#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>
#include <set>

#include "server/content/Loadout.h"
#include "server/game/Chests.h"
#include "server/game/Settling.h"
#include "server/testing/TestServer.h"
#include "shared/protocol/account/AccountArmy.h"
#include "shared/protocol/account/League.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/economy/Upgrade.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"
#include "shared/protocol/quests/QuestTypes.h"
#include "shared/protocol/rewards/Chests.h"
#include "shared/protocol/rewards/EntranceRewards.h"
#include "shared/protocol/rewards/ReactiveRewards.h"
#include "shared/protocol/rewards/RewardMessages.h"
#include "shared/protocol/shop/Sales.h"
#include "shared/protocol/talents/Talents.h"

// Whatever an army consists of can be had and improved, and where the game says that it comes from.
namespace zarn::server {
namespace {

using Good = std::pair<ProductItemTypeEnum, int>;
enum Source { Chest, Shop, Gift, Quest };

/// Leads both armies, and has climbed as high as there are divisions.
std::shared_ptr<DirectPlayer> EnterChampion(TestServer& server) {
    const auto player = server.Enter();
    const Content& rules = server.Game.Rules;
    server.Game.Step([&] {
        player->Account().ModeStatisticsByFaction.Add(FactionEnum::DARK, {Present});
        const int darkArmy = rules.IdOf<FeaturePackType>("DarkArmy");
        player->Purse().Grant(Products({New<ProductItem>(ProductItemTypeEnum::FEATURE_PACK, darkArmy, 1)}),
                              "a test");
        for (const Ref<Division>& division : rules.All<Division>()) {
            if (division->NextId != 0) continue;
            Account& account = player->Account();
            (division->Faction == FactionEnum::LIGHT ? account.AccountLightFactionInfo
                                                     : account.AccountDarkFactionInfo)
                ->Division = division;
        }
    });
    server.Game.BeginMainScene(*player);
    while (const auto waiting = player->Heard<NewReactiveRewardItems>()) {
        for (const Ref<ReactiveRewardItem>& item : waiting->Items)
            player->Ask(New<ReactiveRewardGiveRequest>(item));
    }
    return player;
}

/// Takes everything so often that chance has given whatever it can.
class Sources {
 public:
    explicit Sources(TestServer& server) : m_server(server), m_player(EnterChampion(server)) {
        const Content& rules = server.Game.Rules;
        for (const Ref<SalePreset>& sale : rules.All<SalePreset>()) Take(*sale->Products, Shop);
        for (const Ref<QuestType>& quest : rules.All<QuestType>()) Take(*quest->ProductsReward, Quest);
        for (const auto& quest : rules.All<MainScreenQuestType>()) Take(*quest->ProductsReward, Quest);
        for (const Ref<EntranceReward>& gift : rules.All<EntranceReward>()) {
            for (const Ref<UniversalRewardItem>& inLeague : rules.All<UniversalRewardItem>()) {
                if (inLeague->RewardId == gift->UniversalReward->Id) Take(*inLeague->Products, Gift);
            }
        }
    }
    const Account& Champion() const { return m_server.Game.Accounts.Get(m_player->AccountId); }
    std::set<Source> Of(const Good& good) const {
        const auto found = m_sources.find(good);
        return found == m_sources.end() ? std::set<Source>() : found->second;
    }

 private:
    static constexpr int kTimes = 400;

    void Take(const Products& products, Source source) {
        for (const Ref<ProductItem>& item : products.ProductItems) {
            if (!m_taken.emplace(source, Good(item->Type, item->TypeId)).second) continue;
            if (item->Type == ProductItemTypeEnum::CHEST) {
                Open(*m_server.Game.Rules.Find<ChestType>(item->TypeId), source);
            } else {
                for (int i = 0; i < kTimes; ++i)
                    Note(*Settle(m_server.Game, Champion(), Products({item})), {source});
            }
        }
    }
    void Open(const ChestType& chest, Source source) {
        for (int i = 0; i < kTimes; ++i)
            Note(*OpenChest(m_server.Game, Champion(), chest)->Products, {source, Chest});
    }
    void Note(const Products& got, const std::set<Source>& sources) {
        for (const Ref<ProductItem>& item : got.ProductItems)
            m_sources[{item->Type, item->TypeId}].insert(sources.begin(), sources.end());
    }

    TestServer& m_server;
    const std::shared_ptr<DirectPlayer> m_player;
    std::set<std::pair<Source, Good>> m_taken;
    std::map<Good, std::set<Source>> m_sources;
};

TEST(ArmySources, WhateverTheRulesKnowCanBeHadWhereTheTextsSay) {
    TestServer server;
    server.Game.Chance.seed(1);
    const Sources sources(server);
    const Content& rules = server.Game.Rules;
    const auto expect = [&](const Entity& what, const Good& good, const std::set<Source>& told) {
        EXPECT_THAT(sources.Of(good), testing::IsSupersetOf(told)) << what.ToString();
    };

    // YOU_NEED_MORE_CARDS_TO_UPGRADE_ITEM, and YOU_NEED_MORE_EXPERIENCE_TO_UPGRADE_ITEM of scrolls
    for (const Ref<UpgradeLevel>& level : rules.All<UpgradeLevel>()) {
        if (level->Level > 1) continue;
        EXPECT_GT(ReachedLevel(sources.Champion(), level->Type, level->OwnerId), 0) << level->ToString();
        if (level->Type == UpgradeTypeEnum::SCROLL)
            expect(*level, {ProductItemTypeEnum::SCROLL, level->OwnerId}, {Chest, Shop});
        else
            expect(*level, {ProductItemTypeEnum::CARD, level->Card->Id}, {Chest, Shop});
    }
    // LightChestAbout, DarkChestAbout, CHOOSE_ITEM_FROM_INVENTORY
    for (const Ref<EquipmentLevelType>& piece : rules.All<EquipmentLevelType>()) {
        if (piece->Level == 1) expect(*piece, {ProductItemTypeEnum::EQUIPMENT, piece->Id}, {Chest, Shop});
    }
    // RunesAbout
    for (const Ref<MilestoneElement>& talent : rules.All<MilestoneElement>()) {
        for (const auto& [currency, amount] : talent->CostMap)
            expect(*talent, {ProductItemTypeEnum::CURRENCY, currency->Id}, {Chest, Gift, Quest});
    }
    // YOU_NEED_MORE_BOOKS_TO_UPGRADE_ITEM, YOU_NEED_MORE_GOLD_TO_UPGRADE_ITEM
    expect(*rules.Find<Currency>(Currency::ID_SCROLL_BOOK),
           {ProductItemTypeEnum::CURRENCY, Currency::ID_SCROLL_BOOK}, {Shop, Gift});
    expect(*rules.Find<Currency>(Currency::ID_SOFT), {ProductItemTypeEnum::CURRENCY, Currency::ID_SOFT},
           {Chest, Quest});
}

}  // namespace
}  // namespace zarn::server
