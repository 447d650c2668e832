#include "server/trials/testing/OrdinaryPlayer.h"

#include "server/content/Loadout.h"
#include "server/content/reading/Catalog.h"
#include "server/game/GoesWithAccount.h"
#include "server/game/Ladder.h"
#include "server/game/account/Campaign.h"
#include "server/testing/TestOutcome.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/protocol/account/AccountArmy.h"
#include "shared/protocol/account/AccountBalance.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/account/League.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/economy/Upgrade.h"
#include "shared/protocol/economy/UpgradeMessages.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"
#include "shared/protocol/equipment/EquipmentMessages.h"
#include "shared/protocol/inbox/InboxMessages.h"
#include "shared/protocol/missions/BattleType.h"
#include "shared/protocol/quests/AccountQuests.h"
#include "shared/protocol/quests/QuestRewardMessages.h"
#include "shared/protocol/quests/QuestTypes.h"
#include "shared/protocol/rewards/EntranceRewards.h"
#include "shared/protocol/rewards/Products.h"
#include "shared/protocol/rewards/RewardMessages.h"
#include "shared/protocol/shop/BillingMessages.h"
#include "shared/protocol/shop/Offers.h"
#include "shared/protocol/shop/Sales.h"
#include "shared/protocol/talents/Talents.h"
#include "shared/wire/records/ProxyEntity.h"

namespace zarn::server {
namespace {

using namespace std::chrono_literals;
using enum QuestConditionEnum;

/// What a battle of ten minutes brings those quests that count in battles.
const std::map<QuestConditionEnum, int> kDoneInBattle{
    {TRAIN_LAND_UNIT, 20}, {DESTROY_LAND_UNIT, 20}, {DESTROY_PRODUCTION_BUILDING, 2}, {SPEND_SCROLL, 3}};
constexpr int kScrollsInBattle = 3, kDuelsADay = 3;
/// For what comes tomorrow, before he buys cards that he does not need at once.
constexpr int kReserve = 1000;
constexpr int kDaysOfMonth = 30;

struct KeptGains {
    static constexpr std::string_view kShelf = "gains";
    std::map<Good, int> All;
};
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(KeptGains, All)
const GoesWithAccount<KeptGains> kKeptGains;

const Feature kCountGains({.OnGrant = [](GameServer& server, int accountId, const Products& products) {
    auto& gains = server.Kept.Edit<KeptGains>(accountId).All;
    for (const Ref<ProductItem>& item : products.ProductItems)
        gains[{item->Type, item->TypeId}] += item->Amount;
}});

bool IsForPlayers(const MissionDescription& mission, FactionEnum army) {
    const bool isTest = mission.BattleType->SinglePlayerMissionType == SinglePlayerMissionTypeEnum::TEST_FPS;
    return mission.MissionType == MissionTypeEnum::SINGLE_PLAYER && mission.FactionEnum == army && !isTest &&
           !IsArenaTutorial(mission);
}

}  // namespace

OrdinaryPlayer::OrdinaryPlayer(unsigned seed, FactionEnum army) : m_army(army) {
    m_server.Game.Chance.seed(seed);
    m_player = m_server.Enter();
    if (army == FactionEnum::LIGHT) return;
    const int pack = Rules().IdOf<FeaturePackType>("DarkArmy");
    m_server.Game.Step([&] {
        m_player->Purse().Grant(Products({New<ProductItem>(ProductItemTypeEnum::FEATURE_PACK, pack, 1)}),
                                "army");
    });
}

Evening OrdinaryPlayer::SpendDay() {
    ++m_day;
    m_player = m_server.Enter(m_player->AccountId);
    const std::vector<std::string> before = Belongings();
    TakeGifts();
    PlayMission();
    for (int i = 0; i < kDuelsADay; ++i) PlayDuel();
    Collect();
    Spend();

    Evening evening;
    const auto amount = [this](int currency) { return m_player->Purse().Amount(currency); };
    evening.Crowns = amount(Currency::ID_SOFT);
    evening.Gems = amount(Currency::ID_HARD);
    evening.CommonRunes = amount(Currency::ID_COMMON_RUNES);
    evening.RareRunes = amount(Currency::ID_RARE_RUNES);
    evening.EpicRunes = amount(Currency::ID_EPIC_RUNES);
    evening.Rating = StandingOf(Kept(), m_army).Rating;
    for (const auto* levels : {&Kept().Units->Units, &Kept().Buildings->Buildings, &Kept().Scrolls->Scrolls})
        evening.Levels +=
            std::ranges::count_if(*levels, [](const Ref<UpgradeLevel>& level) { return level->Level > 1; });
    for (const auto& [id, scale] : Kept().Quests->PrizeScaleById) {
        if (scale->ScaleType->Type != PrizeScaleTypeEnum::BATTLEPASS) continue;
        evening.StepsOfPass = std::ranges::count_if(scale->Quests, [](const Ref<AccountPrizeStep>& step) {
            return !step->PrizeReward->Premium && step->State != QuestStateEnum::STATE_IN_PROGRESS;
        });
    }
    std::ranges::set_difference(Belongings(), before, std::back_inserter(evening.News));
    evening.QuestsLeft = QuestsLeft();
    LookAtPrices(evening);
    m_server.Game.Calendar.MoveOn(24h);
    return evening;
}

template <class T>
std::string OrdinaryPlayer::NameOf(const T& thing) {
    return Rules().Names().NameOf(thing.recordType().Name, thing.Id).value_or(thing.ToString());
}

// Battles

void OrdinaryPlayer::Fight(const Outcome& outcome) {
    Outcome mine = outcome;
    mine.Faction = m_army;
    mine.Result->BaseResult->SideStatistics[0]->Faction = m_army;
    mine.Statistics->RewardSideStatistics->HeroSlotsActivated[0] = true;
    int played = 0;
    for (const auto& [scroll, owned] : Kept().Scrolls->ScrollAmount) {
        const int count = std::min(owned, kScrollsInBattle - played);
        if (count <= 0) continue;
        played += count;
        mine.Statistics->ScrollsSpent.Set(scroll->Id, count);
        mine.OwnScrollsSpent.Set(scroll->Id, count);
    }
    for (const auto& [id, group] : Kept().Quests->QuestGroupsById) {
        for (const Ref<AccountQuest>& quest : group->Quests) {
            const auto done = kDoneInBattle.find(quest->Quest->ConditionType);
            if (done != kDoneInBattle.end())
                mine.QuestAmounts.Set(quest->Quest->Id, quest->Amount + done->second);
        }
    }
    m_server.Game.TakeOutcome(mine);
}

void OrdinaryPlayer::PlayDuel() {
    Fight(MakeOutcome<PvpBattleResult>(*m_player, "duel", /*hasWon=*/m_duels++ % 2 == 0));
}

/// The next one that he has not won, or else the last one again.
void OrdinaryPlayer::PlayMission() {
    const int rating = StandingOf(Kept(), m_army).Rating;
    const auto isClosed = [&](const Ref<MissionDescription>& mission) {
        return std::ranges::any_of(Rules().All<Chapter>(), [&](const Ref<Chapter>& chapter) {
            return chapter->Missions.Contains(mission) &&
                   rating < Rules().Find<Division>(chapter->DivisionProxy->EntityId)->Rating;
        });
    };
    Ref<MissionDescription> next;
    for (const Ref<MissionDescription>& mission : Rules().All<MissionDescription>()) {
        if (!IsForPlayers(*mission, m_army) || !IsOpenTo(Kept(), *mission) || isClosed(mission)) continue;
        next = mission;
        if (!HasWon(Kept(), *mission)) break;
    }
    if (next) Fight(MakeOutcomeOfMission(*m_player, NameOf(*next).c_str(), /*stars=*/2));
}

// What is free

void OrdinaryPlayer::TakeGifts() {
    for (const EntranceEnum calendar : {EntranceEnum::ENTRANCE_7, EntranceEnum::ENTRANCE_30}) {
        const auto gift = New<EntranceRewardTakeRequest>();
        gift->EntranceEnum = calendar;
        Ask(gift);
    }
    for (const Ref<EntranceReward>& reward : Rules().All<EntranceReward>()) {
        if (reward->EntranceEnum != EntranceEnum::ENTRANCE_BOX_1) continue;
        const auto box = New<EntranceRewardTakeBoxRequest>();
        box->Day = reward->Day;
        Ask(box);
    }
    Ask(New<GetAllLettersRewardRequest>());
    BuyOfDay(Currency::ID_FREE, 0);
}

/// A reward may bring the next one.
void OrdinaryPlayer::Collect() {
    for (int round = 0; round < 3; ++round) {
        TakeRewards();
        TakeQuests();
        TakePass();
    }
}

/// In the order in which they wait, with chests among them.
void OrdinaryPlayer::TakeRewards() {
    m_player->Inbox.clear();
    m_server.Game.BeginMainScene(*m_player);
    const auto waiting = m_player->Heard<NewReactiveRewardItems>();
    if (!waiting) return;
    for (const Ref<ReactiveRewardItem>& item : waiting->Items) Ask(New<ReactiveRewardGiveRequest>(item));
}

void OrdinaryPlayer::TakeQuests() {
    const AccountQuests quests = *Kept().Quests;
    const auto isDone = [](const auto& quest) { return quest->State == QuestStateEnum::STATE_COMPLETE; };
    for (const auto& [id, quest] : quests.AccountMainScreenQuestsById) {
        if (isDone(quest) || (quest->QuestType->ConditionType == EXECUTE_ON_REQUEST &&
                              Ask(New<QuestExecuteRequest>(id))->Confirm()))
            Ask(New<MainScreenQuestRewardRequest>(id));
    }
    for (const auto& [id, quest] : quests.AccountUpgradeQuestsById) {
        if (isDone(quest)) Ask(New<UpgradeQuestRewardRequest>(id));
    }
}

void OrdinaryPlayer::TakePass() {
    const auto request = New<QuestAllRewardRequest>();
    request->QuestIds.Clear();
    for (const auto& [id, group] : Kept().Quests->QuestGroupsById) {
        for (const Ref<AccountQuest>& quest : group->Quests) {
            if (quest->State == QuestStateEnum::STATE_COMPLETE) request->QuestIds.Add(quest->Quest->Id);
        }
    }
    for (const auto& [id, scale] : Kept().Quests->PrizeScaleById) {
        for (const Ref<AccountPrizeStep>& step : scale->Quests) {
            if (step->State == QuestStateEnum::STATE_COMPLETE && !step->PrizeReward->Premium)
                request->QuestIds.Add(step->PrizeReward->Id);
        }
    }
    if (!request->QuestIds.IsEmpty()) Ask(request);
}

// What he buys

void OrdinaryPlayer::Spend() {
    LearnTalents();
    if (!ImproveArmy() && !ImproveEquipment()) BuyCards(/*reserve=*/0);
    while (BuyCards(kReserve)) {
    }
    Collect();
}

bool OrdinaryPlayer::ImproveArmy() {
    bool hasImproved = false;
    for (const Ref<UpgradeLevel>& level : Rules().All<UpgradeLevel>()) {
        const bool isOfArmy = level->Card->Faction == m_army || level->Type == UpgradeTypeEnum::SCROLL;
        if (!isOfArmy || level->Level < 2 ||
            ReachedLevel(Kept(), level->Type, level->OwnerId) != level->Level - 1 ||
            m_player->Purse().Amount(ProductItemTypeEnum::CARD, level->Card->Id) < level->CostCards)
            continue;
        const auto request = New<UpgradeRequest>();
        request->Level = level;
        hasImproved |= Ask(request)->Confirm();
    }
    return hasImproved;
}

/// One piece is enough for a day.
bool OrdinaryPlayer::ImproveEquipment() {
    const auto owned = Kept().Equipment->Equipments;
    return std::ranges::any_of(owned, [this](const auto& piece) {
        const auto request = New<EquipmentUpgradeRequest>();
        request->Equipment = piece.first;
        return Ask(request)->Confirm();
    });
}

void OrdinaryPlayer::LearnTalents() {
    for (const auto& cell : Rules().All<MilestoneElement>()) {
        const bool isPayable = std::ranges::all_of(cell->CostMap, [this](const auto& part) {
            return m_player->Purse().Amount(part.first->Id) >= part.second;
        });
        if (!isPayable || Kept().AccountTalents->FinishedElements.Contains(cell->Id)) continue;
        const auto request = New<TalentUpgradeRequest>();
        request->MilestoneElementId = cell->Id;
        Ask(request);
    }
}

bool OrdinaryPlayer::BuyCards(int reserve) {
    if (!BuyOfDay(Currency::ID_SOFT, reserve)) return false;
    TakeRewards();
    ImproveArmy();
    return true;
}

bool OrdinaryPlayer::BuyOfDay(int currencyId, int reserve) {
    for (const Ref<DailyOffer>& offer : Kept().Sales->Dailies) {
        if (offer->Sale->CostType->Id != currencyId || offer->PurchaseCount == 0 ||
            (currencyId != Currency::ID_FREE &&
             m_player->Purse().Amount(currencyId) < offer->Sale->CostValue + reserve))
            continue;
        const auto buy = New<BuyGoodsRequest>();
        buy->SaleDaily = New<SaleDaily>();
        buy->SaleDaily->Id = offer->Id;
        buy->AmountInt = 1;
        if (Ask(buy)->Confirm()) return true;
    }
    return false;
}

// What he looks at

std::vector<std::string> OrdinaryPlayer::Belongings() {
    std::vector<std::string> names;
    for (const auto* levels :
         {&Kept().Units->Units, &Kept().Buildings->Buildings, &Kept().Scrolls->Scrolls}) {
        for (const Ref<UpgradeLevel>& level : *levels) names.push_back(NameOf(*level));
    }
    for (const auto& [piece, count] : Kept().Equipment->Equipments) names.push_back(NameOf(*piece));
    for (const int id : Kept().AccountTalents->FinishedElements)
        names.push_back(NameOf(*Rules().Find<MilestoneElement>(id)));
    for (const auto& [mission, stars] : Kept().Missions->PveMissionsResult) names.push_back(NameOf(*mission));
    names.push_back(NameOf(*StandingOf(Kept(), m_army).Division));
    std::ranges::sort(names);
    return names;
}

std::vector<std::string> OrdinaryPlayer::QuestsLeft() {
    std::vector<std::string> left;
    for (const auto& [id, group] : Kept().Quests->QuestGroupsById) {
        if (group->QuestGroup->Type == QuestGroupEnum::WEEKLY) continue;
        for (const Ref<AccountQuest>& quest : group->Quests) {
            if (quest->State == QuestStateEnum::STATE_IN_PROGRESS && !quest->Quest->Premium)
                left.push_back(NameOf(*quest->Quest));
        }
    }
    return left;
}

/// A price is in reach once he has gained as much since it stands open, whatever he spends it on. Cards are a
/// matter of luck: of these only those for second levels count, on a list of their own.
void OrdinaryPlayer::LookAtPrices(Evening& evening) {
    const KeptGains* const kept = m_server.Kept.Find<KeptGains>(m_player->AccountId);
    const std::map<Good, int> gained = kept ? kept->All : std::map<Good, int>();
    const auto gainedOf = [](const std::map<Good, int>& gains, const Good& good) {
        const auto found = gains.find(good);
        return found == gains.end() ? 0 : found->second;
    };
    const auto look = [&](std::vector<std::string>& late, const std::string& what,
                          const std::map<Good, int>& price) {
        auto [found, isNew] = m_offers.try_emplace(what, OpenOffer{m_day, {}});
        OpenOffer& offer = found->second;
        for (const auto& [good, cost] : price) {
            if (isNew)
                offer.Gained[good] =
                    gainedOf(gained, good) - m_player->Purse().Amount(good.first, good.second);
        }
        offer.IsPayable |= std::ranges::all_of(price, [&](const auto& part) {
            return gainedOf(gained, part.first) - offer.Gained[part.first] >= part.second;
        });
        if (!offer.IsPayable && m_day - offer.Day == kDaysOfMonth) late.push_back(what);
    };
    for (const auto& cell : Rules().All<MilestoneElement>()) {
        const List<int>& learnt = Kept().AccountTalents->FinishedElements;
        const auto isLearnt = [&](int id) { return learnt.Contains(id); };
        if (isLearnt(cell->Id) ||
            !HasReachedMilestone(Kept(), m_army, *Rules().Find<Milestone>(cell->MilestoneId)) ||
            (!cell->Contrib.IsEmpty() && std::ranges::none_of(cell->Contrib, isLearnt)))
            continue;
        std::map<Good, int> price;
        for (const auto& [currency, amount] : cell->CostMap)
            price[{ProductItemTypeEnum::CURRENCY, currency->Id}] = amount;
        look(evening.TooDear, NameOf(*cell), price);
    }
    for (const Ref<UpgradeLevel>& level : Rules().All<UpgradeLevel>()) {
        const int league = StandingOf(Kept(), m_army).League->LeagueNumber;
        if (level->Card->Faction != m_army || level->Type == UpgradeTypeEnum::SCROLL ||
            level->ReqLeague > league ||
            ReachedLevel(Kept(), level->Type, level->OwnerId) != level->Level - 1 || level->Level < 2)
            continue;
        look(evening.TooDear, NameOf(*level),
             {{{ProductItemTypeEnum::CURRENCY, Currency::ID_SOFT}, level->CostSoft}});
        if (level->Level == 2)
            look(evening.TooRare, NameOf(*level->Card),
                 {{{ProductItemTypeEnum::CARD, level->Card->Id}, level->CostCards}});
    }
}

}  // namespace zarn::server
