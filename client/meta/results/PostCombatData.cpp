/*
 * Turns a battle result message into the one set of data that the result window and the medals
 * read. SetDataForWindow clears the old data, fills the part common to both kinds of battle, and
 * then takes the path for a mission or for a battle against players. The first arena battle comes
 * as a mission but is converted, so that it takes the second path. Much of the work there is to
 * split the received sums into battle, medals, trophy and bonuses, which the message gives only as
 * a whole. The order of steps matters throughout, since later ones read fields that earlier ones
 * have set.
 */
#include "client/meta/results/PostCombatData.h"

#include <cmath>

#include "client/app/sources/DictionaryDataSources.h"
#include "client/app/sources/SessionDataSources.h"
#include "client/data/leagues/ArenaTutorialRepository.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/time/TimeUtils.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/battle/BattleResultMessages.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/quests/AccountQuests.h"
#include "shared/protocol/quests/QuestTypes.h"

namespace zarn::results {
namespace {

using Ids = LocalizationStringIds;
using PostCombatUtils::SoftAndBp;

constexpr const char* GOLD_SPRITE_TAG = "<sprite name=\"icon_gold\"> ";
constexpr const char* BATTLE_PASS_SPRITE_TAG = "<space=6><sprite name=\"icon_battle_pass_points_outline\">";
// In percent, like the share that SetCommonData works out and that this replaces.
constexpr int kActivityOfArenaTutorial = 70;

/// How much was spent, and how much may be without a loss.
constexpr std::pair<Ids, Ids> kBonusHints[] = {
    {Ids::POST_COMBAT_PVE_BONUS_COMPLETION_TIME, Ids::POST_COMBAT_PVE_BONUS_MAX_COMPLETION_TIME},
    {Ids::POST_COMBAT_PVE_BONUS_LOST_BUILDINGS, Ids::POST_COMBAT_PVE_BONUS_MAX_LOST_BUILDINGS},
    {Ids::POST_COMBAT_PVE_BONUS_LOST_UNITS, Ids::POST_COMBAT_PVE_BONUS_MAX_LOST_UNITS},
};

// The item type is checked along with the id, so that an item of another type with the same number
// is not counted as currency. No match gives 0.
int SumOf(const Products& products, std::initializer_list<int> currencies) {
    int sum = 0;
    for (const Ref<ProductItem>& item : products.ProductItems) {
        if (item->Type == ProductItemTypeEnum::CURRENCY && std::ranges::count(currencies, item->TypeId) > 0)
            sum += item->Amount;
    }
    return sum;
}

int Ceiling(float value) { return static_cast<int>(std::ceil(value)); }

std::string CoinsText(int coins) { return fmt::format("{}{}", coins, GOLD_SPRITE_TAG); }
// The gold tag ends with a space, which parts the coins from the points that follow.
std::string AmountText(int coins, int points) {
    return fmt::format("{}{}{}", CoinsText(coins), points, BATTLE_PASS_SPRITE_TAG);
}

/// As no server gives medals for a mission.
List<Ref<Medal>> MedalsOfArenaTutorial() {
    const Ref<Medal> activity = New<Medal>(2, 2, MedalTypeEnum::BATTLE_ACTIVITY),
                     multiplier = New<Medal>(MedalTypeEnum::BP_MULTIPLIER, 6.f, 3.f),
                     place = New<Medal>(20, MedalTypeEnum::BATTLE_ACTIVITY_ARENA);
    // The priorities keep the three medals in this order when SetPvpData sorts them. The grades
    // must not be NONE, or MedalDataFactory would treat the first two as missing.
    const auto complete = [](Medal& medal, const char* icon, Ids hint, MedalGradeEnum grade, int priority) {
        medal.Icon = icon;
        medal.Hint = static_cast<int>(hint);
        medal.MedalGrade = grade;
        medal.Priority = priority;
    };
    complete(*activity, "image_postcombat_medal_activity", Ids::ACTIVITY_AFTER_PVP_HINT,
             MedalGradeEnum::SILVER, 4);
    complete(*multiplier, "image_postcombat_medal_bp", Ids::MEDAL_BP_MULTIPLIER, MedalGradeEnum::BRONZE, 5);
    complete(*place, "image_postcombat_medal_arena", Ids::PLACE_POINTS_FFA, MedalGradeEnum::GOLD, 6);
    return {activity, multiplier, place};
}

}  // namespace

// Returns the first medal of the kind by priority, or null. The pointer belongs to this data and
// must not be kept past the next SetDataForWindow.
const Medal* PostCombatData::FindMedal(MedalTypeEnum type) const {
    const auto medal = std::ranges::find(MedalsOrderedByPriority, type,
                                         [](const Ref<Medal>& one) { return one->MedalTypeEnum; });
    return medal == MedalsOrderedByPriority.end() ? nullptr : medal->get();
}

namespace PostCombatUtils {

int GetSoftCurrency(const Products& products) { return SumOf(products, {Currency::ID_SOFT}); }
int GetBattlePassPoints(const Products& products) {
    return SumOf(products, {Currency::ID_BATTLE_PASS_POINT});
}
// The arena has three currencies, and they are added up as one amount.
int GetArenaPoints(const Products& products) {
    return SumOf(products, {Currency::ID_ARENA_POINTS, Currency::ID_ARENA_POINTS_LIGHT,
                            Currency::ID_ARENA_POINTS_DARK});
}

// The first item that is not battle pass points, so the order of the products matters: points
// followed by coins give the coins. Null when there is nothing else.
Ref<ProductItem> GetMainReward(const Products& products) {
    for (const Ref<ProductItem>& item : products.ProductItems) {
        if (item->Type != ProductItemTypeEnum::CURRENCY || item->TypeId != Currency::ID_BATTLE_PASS_POINT)
            return item;
    }
    return nullptr;
}

// Multipliers and the victory bonus are left out, because they act on this sum or are added after
// it. The callers deal with them one by one.
SoftAndBp GetSoftAndBpFromMedals(const std::vector<Ref<Medal>>& medals) {
    SoftAndBp sums;
    for (const Ref<Medal>& medal : medals) {
        using enum MedalTypeEnum;
        const MedalTypeEnum type = medal->MedalTypeEnum;
        if (type == BP_MULTIPLIER || type == BATTLE_REWARD_MULTIPLIER || type == BP_BONUS) continue;
        sums.Soft += medal->Coins;
        sums.BattlePassPoints += medal->BattlePassPoints;
    }
    return sums;
}

}  // namespace PostCombatUtils

bool PostCombatRepository::IsDataSourcesReady() const {
    return DataSourcesUtils::AreReady(m.Account, m.ArenaTutorial, m.Missions, m.Packs);
}

void PostCombatRepository::ThrowIfSourcesNotReady() const {
    DataSourcesUtils::ThrowIfDataNotReady(m.Account, m.ArenaTutorial);
}

// The reference is to the repository's own data, which the next SetDataForWindow overwrites.
const PostCombatData& PostCombatRepository::Data() const {
    ThrowIfDataNotReady();
    return m_data;
}

// Either pack is enough.
bool PostCombatRepository::HasPremium() const {
    return m.Packs->IsFeaturePackEnabled(FeaturePackEffectEnum::BattleRewardMultiplier) ||
           m.Packs->IsFeaturePackEnabled(FeaturePackEffectEnum::Premium);
}

void PostCombatRepository::SetDataForWindow(const Message& message) {
    // Without this reset, values of the last battle would remain where the new one sets none, and
    // the bonus hint, which is built by appending, would grow.
    m_data = {};
    if (const auto* const mission = dynamic_cast<const PveBattleResultMessage*>(&message)) {
        // Must come first on each path: both SetPveData and the conversion use IsWin, and
        // SetPvpData reads the battle result stored here.
        SetCommonData(mission->PveBattleResult);
        if (IsArenaTutorial(*mission->Description)) {
            SetPvpData(*ConvertToPvpResult(*mission, m_data.IsWin));
            // Set last, to replace the share that SetCommonData worked out from the battle itself.
            m_data.CurrentActivity = kActivityOfArenaTutorial;
        } else {
            SetPveData(*mission);
        }
    } else if (const auto* const duel = dynamic_cast<const PvpBattleResultMessage*>(&message)) {
        SetCommonData(duel->PvpBattleResult);
        SetPvpData(*duel);
    } else {
        throw ArgumentOutOfRangeException("message");
    }
    // For a lobby result SetPvpData returns early and most fields are unset, so the data is not
    // declared ready.
    if (!m_data.IsLobby) SetDataReady();
}

void PostCombatRepository::SetCommonData(const Ref<ExtendedBattleResult>& result) {
    const int accountId = m.Account->Account()->Id;
    m_data.ExtendedBattleResult = result;
    m_data.BattleSideStatistics = result->BaseResult->getSideStatisticsByAccountId(accountId);
    // A player who is on no side of the result has no statistics and counts as not having won.
    m_data.IsWin = m_data.BattleSideStatistics && m_data.BattleSideStatistics->AliveState == AliveEnum::WIN;
    float all = 0;
    for (const Ref<ExtendedSideStatistics>& side : result->ExtendedStatistics)
        all += static_cast<float>(side->HistorySideStatistics->Activity);
    const Ref<ExtendedSideStatistics> own = result->getExtendedStatisticsByAccountId(accountId);
    // Own activity as a percentage of all sides together: 30 out of 30 + 45 + 25 gives 30. When
    // nobody was active the share is left alone, which avoids a division by zero. In the default
    // rounding mode a half goes to the even number, so 1 of 8, or 12.5, gives 12.
    if (own && all != 0)
        m_data.CurrentActivity = static_cast<int>(
            std::nearbyint(static_cast<float>(own->HistorySideStatistics->Activity) / all * 100));
}

// Against players

void PostCombatRepository::SetPvpData(const PvpBattleResultMessage& message) {
    m_data.IsLobby = message.Lobby;
    if (message.Lobby) return;
    m_data.MissionDescription = message.Description;
    m_data.ReceivedProducts = message.Products;
    m_data.RatingAdd = message.RatingAdd;
    const List<Ref<ProductItem>>& shown = message.ProductsToView->ProductItems;
    // Only the first of the products to view is kept; ReceivedTrophy later checks whether the
    // player really got it.
    if (!shown.IsEmpty()) m_data.ProductToView = shown[0];
    m_data.AdsRewards = message.AdsItemsByType;
    m_data.MedalsOrderedByPriority.assign(message.Medals.begin(), message.Medals.end());
    // Lowest priority number first. The sort is stable, so medals of equal priority stay in the
    // order of the message.
    std::ranges::stable_sort(m_data.MedalsOrderedByPriority, {},
                             [](const Ref<Medal>& medal) { return medal->Priority; });
    m_data.IsTrophyAvailable = message.TrophyAvailable;
    m_data.IsArena =
        message.Description->BattleType->MultiplayerMissionType == MultiplayerMissionTypeEnum::ADVENTURE;

    // Gold from talents comes on top of the products, so it is added here and taken off again in
    // SetAmounts.
    m_data.EarnedCoins = PostCombatUtils::GetSoftCurrency(*message.Products) + message.GoldBonusFromTalents;
    m_data.EarnedBattlePassPoints = PostCombatUtils::GetBattlePassPoints(*message.Products);
    m_data.EarnedArenaPoints = PostCombatUtils::GetArenaPoints(*message.Products);
    // Needs the products and the sorted medals from above, but not the talent gold, since it
    // starts from the products alone.
    const SoftAndBp base = GetBaseSoftAndBpPointsCount();
    m_data.BaseCoinsCount = base.Soft;
    m_data.BaseBattlePassPointsCount = base.BattlePassPoints;
    // Has to run after the earned amounts are set and before the hint below, which quotes the
    // totals.
    SetAmounts(message.GoldBonusFromTalents);

    const Ref<ExtendedSideStatistics> own =
        m_data.ExtendedBattleResult->getExtendedStatisticsByAccountId(m.Account->Account()->Id);
    // The base bonus is one number, which the hint shows both as coins and as points; it is 0 if
    // the player has no side in the result.
    const int baseBonus = own ? own->BaseBonus : 0;
    const SoftAndBp medals = PostCombatUtils::GetSoftAndBpFromMedals(m_data.MedalsOrderedByPriority);
    // The tutorial of the arena is a mission, which has its own rewards.
    const bool hasCounted =
        baseBonus > 0 || message.Description->MissionType == MissionTypeEnum::SINGLE_PLAYER;
    m_data.TotalScoresHintText =
        hasCounted ? Localized(Ids::POST_COMBAT_TOTAL_SCORES_HINT, AmountText(baseBonus, baseBonus),
                               AmountText(medals.Soft, medals.BattlePassPoints),
                               AmountText(m_data.TotalCoinsAmount, m_data.TotalBattlePassPointsAmount),
                               CoinsText(message.GoldBonusFromTalents))
                   : Localized(Ids::BATTLE_BROUGHT_NOTHING);
}

/// Here the medals count by what the player has now, such as premium, and for SetAmounts by what was
/// received.
SoftAndBp PostCombatRepository::GetBaseSoftAndBpPointsCount() const {
    const SoftAndBp medals =
        MultipliedSoftAndBp(PostCombatUtils::GetSoftAndBpFromMedals(m_data.MedalsOrderedByPriority));
    // What is left of the products once the medals are off. With 100 coins received and medals of
    // 10 at a factor of 1.5, the medals make 15 and the base is 85.
    return {PostCombatUtils::GetSoftCurrency(*m_data.ReceivedProducts) - medals.Soft,
            PostCombatUtils::GetBattlePassPoints(*m_data.ReceivedProducts) - medals.BattlePassPoints};
}

// Applies the boost first, then the factors with rounding up, and adds the victory bonus last so
// that nothing multiplies it. Medals of 3 points with a boost of 2, a factor of 1.5 and a bonus of
// 10 give 6, then 9, then 19.
SoftAndBp PostCombatRepository::MultipliedSoftAndBp(SoftAndBp sums) const {
    const Medal* const boost = m_data.FindMedal(MedalTypeEnum::BATTLE_REWARD_MULTIPLIER);
    if (boost && boost->BattleRewardMultiplier > 0 && HasPremium()) {
        sums.Soft *= boost->BattleRewardMultiplier;
        sums.BattlePassPoints *= boost->BattleRewardMultiplier;
    }
    if (const Medal* const factors = m_data.FindMedal(MedalTypeEnum::BP_MULTIPLIER)) {
        // A factor of 0 means that none is set, so the sum stays as it is.
        if (factors->CoinsMultiplierFloat > 0)
            sums.Soft = Ceiling(factors->CoinsMultiplierFloat * static_cast<float>(sums.Soft));
        if (factors->BattlePassPointsMultiplierFloat > 0)
            sums.BattlePassPoints =
                Ceiling(factors->BattlePassPointsMultiplierFloat * static_cast<float>(sums.BattlePassPoints));
    }
    const Medal* const bonus = m_data.FindMedal(MedalTypeEnum::BP_BONUS);
    const auto* const pack = m.Packs->FeaturePacks().Find(FeaturePackEffectEnum::BPVictoriesBonus);
    // The bonus counts only up to the number of wins that the pack pays for, the same limit as in
    // MedalDataFactory::OfDailyBonus.
    if (bonus && bonus->BattlePassPoints > 0 && pack && *pack &&
        (*pack)->EffectValue.Count() >= bonus->WinsPerDayBP)
        sums.BattlePassPoints += bonus->BattlePassPoints;
    return sums;
}

namespace {

/// Empty where the player has not got it.
Products ReceivedTrophy(const PostCombatData& data) {
    const Ref<ProductItem>& shown = data.ProductToView;
    // The shown prize and the received item can be different objects, so they are compared by
    // type, id and amount. All three must match.
    const bool isReceived =
        shown && std::ranges::any_of(data.ReceivedProducts->ProductItems, [&](const Ref<ProductItem>& item) {
            return item->Type == shown->Type && item->TypeId == shown->TypeId &&
                   item->Amount == shown->Amount;
        });
    // An empty set of products sums to 0 in every currency, so SetAmounts can subtract it without
    // asking whether there was a trophy.
    return Products(isReceived ? List{shown} : List<Ref<ProductItem>>{});
}

int ArenaPointsOfMedals(const PostCombatData& data) {
    int sum = 0;
    for (const Ref<Medal>& medal : data.MedalsOrderedByPriority) {
        // Other kinds are passed over, even if they should carry arena points.
        if (medal->MedalTypeEnum == MedalTypeEnum::ARENA_POINTS_BONUS ||
            medal->MedalTypeEnum == MedalTypeEnum::BATTLE_ACTIVITY_ARENA)
            sum += medal->ArenaPoints;
    }
    return sum;
}

/// What some medals have added, after others have multiplied it.
SoftAndBp MultipliedPartOfMedals(const PostCombatData& data) {
    SoftAndBp sums = PostCombatUtils::GetSoftAndBpFromMedals(data.MedalsOrderedByPriority);
    if (const Medal* const factors = data.FindMedal(MedalTypeEnum::BP_MULTIPLIER)) {
        sums.Soft = Ceiling(factors->CoinsMultiplierFloat * static_cast<float>(sums.Soft));
        sums.BattlePassPoints =
            Ceiling(factors->BattlePassPointsMultiplierFloat * static_cast<float>(sums.BattlePassPoints));
    }
    if (const Medal* const boost = data.FindMedal(MedalTypeEnum::BATTLE_REWARD_MULTIPLIER)) {
        sums.Soft *= boost->BattleRewardMultiplier;
        sums.BattlePassPoints *= boost->BattleRewardMultiplier;
    }
    return sums;
}

/// The same factors, taken out again.
SoftAndBp BeforeMultiplying(SoftAndBp sums, const PostCombatData& data) {
    if (const Medal* const factors = data.FindMedal(MedalTypeEnum::BP_MULTIPLIER)) {
        if (factors->CoinsMultiplierFloat > 0)
            sums.Soft = Ceiling(static_cast<float>(sums.Soft) / factors->CoinsMultiplierFloat);
        if (factors->BattlePassPointsMultiplierFloat > 0)
            sums.BattlePassPoints =
                Ceiling(static_cast<float>(sums.BattlePassPoints) / factors->BattlePassPointsMultiplierFloat);
    }
    const Medal* const boost = data.FindMedal(MedalTypeEnum::BATTLE_REWARD_MULTIPLIER);
    if (boost && boost->BattleRewardMultiplier > 0) {
        sums.Soft /= boost->BattleRewardMultiplier;
        sums.BattlePassPoints /= boost->BattleRewardMultiplier;
    }
    return sums;
}

}  // namespace

// Works backwards from what was received to what the battle itself brought. With 130 coins, 10 of
// them from talents and 20 from the trophy, and no coins from medals, 100 remain; a coin factor of
// 2 makes that 50.
void PostCombatRepository::SetAmounts(int bonusFromTalents) {
    const Products trophy = ReceivedTrophy(m_data);
    m_data.TotalCoinsAmount = m_data.EarnedCoins;
    m_data.TotalBattlePassPointsAmount = m_data.EarnedBattlePassPoints;
    // Built from medals and trophy, unlike EarnedArenaPoints, which is the sum over the products.
    m_data.TotalArenaPointsAmount = ArenaPointsOfMedals(m_data) + PostCombatUtils::GetArenaPoints(trophy);

    // What was added since the battle comes off first, and then what was multiplied.
    const SoftAndBp medals = MultipliedPartOfMedals(m_data);
    const Medal* const victories = m_data.FindMedal(MedalTypeEnum::BP_BONUS);
    // The victory bonus is subtracted before the division because it was never multiplied.
    const SoftAndBp battle = BeforeMultiplying(
        {m_data.TotalCoinsAmount - bonusFromTalents - medals.Soft - PostCombatUtils::GetSoftCurrency(trophy),
         m_data.TotalBattlePassPointsAmount - medals.BattlePassPoints -
             PostCombatUtils::GetBattlePassPoints(trophy) - (victories ? victories->BattlePassPoints : 0)},
        m_data);
    // Rounding and fixed amounts can push the rest below 0, which would make no sense as an
    // amount.
    m_data.CoinsAmountFromBattle = std::max(0, battle.Soft);
    m_data.BattlePassPointsAmountFromBattle = std::max(0, battle.BattlePassPoints);
}

// Missions

void PostCombatRepository::SetPveData(const PveBattleResultMessage& message) {
    m_data.IsPve = true;
    m_data.MissionDescription = message.Description;
    m_data.ReceivedProducts = message.Products;
    m_data.RatingAdd = message.RatingAdd;
    m_data.GoalsComplete = message.GoalsComplete;
    // Only the number is kept. PostcombatMissionView compares it with a star's index, so that many
    // rewards from the left count as received.
    m_data.AlreadyReceivedRewardsCount = message.GoalsAlreadyComplete.Count();
    m_data.TotalPointsAmount = message.EarnedPoints;
    m_data.IsSurvival =
        message.Description->BattleType->SinglePlayerMissionType == SinglePlayerMissionTypeEnum::SURVIVAL;
    m_data.EarnedBattlePassPoints = PostCombatUtils::GetBattlePassPoints(*message.Products);
    m_data.IsTrophyAvailable = m_data.IsWin;
    // The message gives percent, so 150 becomes 1.5.
    m_data.BonusMultiplier = static_cast<float>(message.PointsMultiplierPercent) / 100;

    Ref<PointsParams> rules;
    // The loop does not stop at a match, so with a repeated id the last one is used.
    for (const Ref<PointsParams>& one : m.Missions->PointsParams()) {
        if (one->Id == message.Description->PointsParamsId) rules = one;
    }
    if (!rules) {
        HVLogger::Error("PostCombatRepository.SetPointsParams::Cant find PointsParams for PVE mission",
                        {{"MissionId", message.Description->Id}}, EnumText(DomainEnum::POSTCOMBAT));
        // Default rules let the window open all the same, and the error log is then the only sign
        // that the real ones were not found.
        rules = New<PointsParams>();
    }
    // In the order of the stars, as the view reads them by index.
    m_data.StarPointsAmounts = {rules->Star1RequiredPoints, rules->Star2RequiredPoints,
                                rules->Star3RequiredPoints};

    // Begun minutes count as whole ones: 60 seconds are 1 minute and 61 are 2. Time spent and time
    // allowed are rounded alike.
    const auto minutes = [](int seconds) { return TimeUtils::DivCeiling(seconds, 60); };
    // Each pair belongs to the pair of texts at the same place in kBonusHints, so the two lists
    // must keep the same order and length.
    const std::pair<int, int> values[] = {
        {minutes(TimeUtils::ConvertTicksToSeconds(message.PveBattleResult->BaseResult->Duration)),
         minutes(rules->TimeSpentMultiplierStart)},
        {message.PveBattleResult->BuildingsLost, rules->BldLostMultiplierStart},
        {message.PveBattleResult->FoodLost, rules->FoodLostMultiplierStart},
    };
    for (std::size_t i = 0; i < std::size(kBonusHints); ++i) {
        // A blank line parts the hints, with none before the first.
        m_data.BonusMultiplierHintText +=
            fmt::format("{}{} {}", i == 0 ? "" : "\n\n", Localized(kBonusHints[i].first, values[i].first),
                        Localized(kBonusHints[i].second, values[i].second));
    }
}

// The first battle in the arena is a mission, and looks like a battle against players.

bool PostCombatRepository::IsArenaTutorial(const MissionDescription& mission) const {
    // Compares addresses, not contents: the description must be the very object that the tutorial
    // repository holds, and an equal copy would not be recognised.
    return &mission == m.ArenaTutorial->ArenaLightTutorialMission().get() ||
           &mission == m.ArenaTutorial->ArenaDarkTutorialMission().get();
}

// Builds a message that SetPvpData can read. The faction test has only two outcomes, so it relies
// on IsArenaTutorial having been true for this mission.
Ref<PvpBattleResultMessage> PostCombatRepository::ConvertToPvpResult(const PveBattleResultMessage& message,
                                                                     bool isWin) const {
    const FactionEnum faction = message.Description == m.ArenaTutorial->ArenaLightTutorialMission()
                                    ? FactionEnum::LIGHT
                                    : FactionEnum::DARK;
    Ref<Products> firstPrize;
    for (const auto& [id, scale] : m.Quests->Quests()->PrizeScaleById) {
        // The first arena scale of the faction wins, and the rest are passed over once a prize is
        // found.
        if (firstPrize || scale->ScaleType->Type != PrizeScaleTypeEnum::ARENA ||
            scale->ScaleType->Faction != faction)
            continue;
        // The scale must have at least one quest, as its first entry is read directly.
        firstPrize = scale->Quests[0]->PrizeReward->ProductsReward;
    }
    // The exception leaves SetDataForWindow before SetDataReady is reached.
    if (!firstPrize) throw HVException("The player has no prizes of the arena");

    // The battle result itself is not filled in here: SetPvpData takes that from the data that
    // SetCommonData stored.
    const Ref<PvpBattleResultMessage> duel = New<PvpBattleResultMessage>();
    duel->Description = message.Description;
    duel->Products = message.Products;
    duel->ProductsToView = firstPrize;
    duel->RatingAdd = message.RatingAdd;
    // After a defeat the list stays empty, so the medal sums are 0 and the multipliers are not
    // found.
    if (isWin) duel->Medals = MedalsOfArenaTutorial();
    duel->TrophyAvailable = isWin;
    return duel;
}

}  // namespace zarn::results
