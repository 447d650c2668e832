/*
 * Works out how each kind of medal stands after a battle and how its gain reads as text. A fixed
 * table gives what holds for a kind before any is won, and two lists say which kinds are shown and
 * in what order. The factory looks a medal up in the results, lets the rules of its kind judge it,
 * and falls back to a locked or not issued entry when those rules yield nothing. It reads the
 * results through the repository, so these must have been set for the current battle first.
 */
#include "client/meta/results/Medals.h"

#include <cmath>

#include "client/app/config/FeatureToggles.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "client/texts/TimeAndNumberTexts.h"
#include "shared/protocol/economy/FeaturePacks.h"

namespace zarn::results {
namespace {

using enum MedalTypeEnum;
using Ids = LocalizationStringIds;
using Grade = MedalGradeEnum;
using Pack = FeaturePackEffectEnum;

// The values follow the order of the fields in MedalInfo: type, lowest grade, name, hint,
// IsPremium, IsGoldShown. Each kind in the two lists below needs a row here, or MedalInfo::Of
// throws for it.
constexpr MedalInfo kInfos[] = {
    {GAME_DURATION, Grade::BRONZE, Ids::STAT_DURATION, Ids::MEDAL_GAME_DURATION, false, true},
    {SCROLLS_USED, Grade::BRONZE, Ids::SCROLLS, Ids::MEDAL_SCROLLS_USED, false, true},
    {HEROES_USED, Grade::BRONZE, Ids::HEROES, Ids::MEDAL_HEROES_USED, false, true},
    {BATTLE_ACTIVITY, Grade::BRONZE, Ids::ACTIVITY, Ids::ACTIVITY_AFTER_PVP_HINT, false, true},
    {BP_MULTIPLIER, Grade::GOLD, Ids::MEDAL_FOR_VICTORY, Ids::MEDAL_BP_MULTIPLIER, false, true},
    {BP_BONUS, Grade::GOLD, Ids::MEDAL_BP_BONUS, Ids::MEDAL_BP_BONUS, true, false},
    {BATTLE_ACTIVITY_ARENA, Grade::SILVER, Ids::PLACE_POINTS_FFA, Ids::PLACE_POINTS_FFA, false, false},
    {BATTLE_REWARD_MULTIPLIER, Grade::GOLD, Ids::MEDAL_BATTLE_REWARD_MULTIPLIER,
     Ids::MEDAL_BATTLE_REWARD_MULTIPLIER, true, true},
    {ARENA_POINTS_BONUS, Grade::GOLD, Ids::MEDAL_ARENA_POINTS_BONUS, Ids::MEDAL_ARENA_POINTS_BONUS, true,
     false},
};

constexpr MedalTypeEnum kPvpMedalTypes[] = {GAME_DURATION,   SCROLLS_USED,  HEROES_USED,
                                            BATTLE_ACTIVITY, BP_MULTIPLIER, BATTLE_REWARD_MULTIPLIER,
                                            BP_BONUS};
constexpr MedalTypeEnum kArenaMedalTypes[] = {HEROES_USED, BATTLE_ACTIVITY, BP_MULTIPLIER,
                                              BATTLE_ACTIVITY_ARENA, ARENA_POINTS_BONUS};

// A factor below 1 takes something away and is shown in red, so 0.5 is red and 1 is not.
std::string FactorText(float factor) {
    const double exact = std::round(factor * 100) / 100;  // with two digits where it takes them
    const std::string text = GUIUtils::WithDecimalMark(fmt::format("x{}", exact));
    return factor < 1 ? fmt::format("<color=#FF4A32>{}</color>", text) : text;
}
// Only a gain needs its sign added: 5 gives "+5", 0 gives "0", and a negative number brings its
// own minus.
std::string AmountText(int amount) { return fmt::format("{}{}", amount > 0 ? "+" : "", amount); }

}  // namespace

// The two multiplier kinds read as factors and the rest as amounts. The first text is about coins
// in both cases; the second is about arena points for the two arena kinds and battle pass points
// otherwise.
MedalTexts MedalTexts::Of(MedalTypeEnum type, const MedalData& medal) {
    constexpr const char *kGold = " <sprite name=\"icon_gold\">",
                         *kPoints = " <sprite name=\"icon_battle_pass_points_outline\">",
                         *kArenaPoints = " <sprite name=\"icon_arena_postcombat_coin\">";
    if (type == BP_MULTIPLIER || type == BATTLE_REWARD_MULTIPLIER)
        return {FactorText(medal.CoinsModifier) + kGold, FactorText(medal.BpPointsModifier) + kPoints};
    const bool isForArena = type == BATTLE_ACTIVITY_ARENA || type == ARENA_POINTS_BONUS;
    return {AmountText(medal.CoinsCount) + kGold, isForArena ? AmountText(medal.ArenaPoints) + kArenaPoints
                                                             : AmountText(medal.BpPointsCount) + kPoints};
}

// The reference points into the constant table, so it stays valid for as long as the program runs.
const MedalInfo& MedalInfo::Of(MedalTypeEnum type) {
    const auto* const info = std::ranges::find(kInfos, type, &MedalInfo::Type);
    if (info == std::end(kInfos)) throw ArgumentOutOfRangeException("type");
    return *info;
}

// The spans refer to constant arrays and own nothing. Two returns are needed because a conditional
// expression would turn the arrays into plain pointers and lose their lengths.
std::span<const MedalTypeEnum> MedalTypesOf(bool isArena) {
    if (isArena) return kArenaMedalTypes;
    return kPvpMedalTypes;
}

// A medal that is absent and one that its rules reject end alike, in OfMissingMedal. The grade is
// still taken from the medal where it has one, and from the table otherwise.
MedalData MedalDataFactory::GetMedalData(MedalTypeEnum type) const {
    const MedalInfo& info = MedalInfo::Of(type);
    const Medal* const medal = m.Results->Data().FindMedal(type);
    MedalData data = (medal ? OfWonMedal(*medal) : std::nullopt).value_or(OfMissingMedal(info));
    data.Grade = medal && medal->MedalGrade != Grade::NONE ? medal->MedalGrade : info.MinGrade;
    // Who has lost may still get more for his league.
    const bool isOfVictory = m.Results->Data().IsWin || data.State != MedalState::Open;
    data.NameStringId = type == BP_MULTIPLIER && !isOfVictory ? Ids::BONUS : info.NameStringId;
    return data;
}

// Empty means that the medal counts as missing. The order of the checks matters: the daily bonus
// and the boost are judged before the grade, so they count even with the grade NONE, while the
// kinds after that check need a real grade.
std::optional<MedalData> MedalDataFactory::OfWonMedal(const Medal& medal) const {
    MedalData data{.Hint = Localized(medal.Hint),
                   .CoinsCount = medal.Coins,
                   .BpPointsCount = medal.BattlePassPoints,
                   .ArenaPoints = medal.ArenaPoints};
    if (medal.MedalTypeEnum == BP_BONUS) return OfDailyBonus(std::move(data), medal);
    if (medal.MedalTypeEnum == BATTLE_REWARD_MULTIPLIER) return OfBoost(std::move(data), medal);
    if (medal.MedalGrade == Grade::NONE) return std::nullopt;
    if (medal.MedalTypeEnum == ARENA_POINTS_BONUS) return OfArenaBonus(std::move(data), medal);
    if (medal.MedalTypeEnum == BP_MULTIPLIER) {
        // With no currency to multiply, the factors would say nothing, so the medal is shown as
        // not issued.
        if (m.Results->Data().HasNoCurrencyReward()) return std::nullopt;
        data.CoinsModifier = medal.CoinsMultiplierFloat;
        data.BpPointsModifier = medal.BattlePassPointsMultiplierFloat;
    }
    return data;
}

// The missing pack is checked first, so a player without it sees the lock even when the medal also
// has 0 points.
MedalData MedalDataFactory::OfArenaBonus(MedalData data, const Medal& medal) const {
    if (!m.Packs->IsFeaturePackEnabled(Pack::Premium)) {
        data.State = MedalState::Lock;
        data.Hint = Localized(Ids::NEED_PREMIUM_FOR_ARENA_POINTS_BONUS);
    } else if (medal.ArenaPoints == 0) {
        data.State = MedalState::NotIssued;
    }
    return data;
}

// It pays only for a victory, and only for the first wins of a day, as many as the pack has effect
// values. With 3 values the third win still pays and the fourth gets the timer and the hint that
// the bonus is used. MultipliedSoftAndBp in PostCombatData.cpp applies the same limit, so the two
// must change together.
std::optional<MedalData> MedalDataFactory::OfDailyBonus(MedalData data, const Medal& medal) const {
    if (!m.Results->Data().IsWin) return std::nullopt;
    const auto* const pack = m.Packs->FeaturePacks().Find(Pack::BPVictoriesBonus);
    if (!pack) {
        data.State = MedalState::Lock;
        data.Hint =
            Localized(m.Features->IsFeatureEnabled(CommonFeature::PREMIUM_BASE) ? Ids::NEED_BATTLE_PASS
                                                                                : Ids::NEED_PREMIUM);
    } else if (const int winsThatPay = (*pack)->EffectValue.Count(); winsThatPay < medal.WinsPerDayBP) {
        // The state stays Open here: the player has the bonus, and the timer alone tells that it
        // is used up for now.
        data.ExpiredTimer = medal.RefreshDateWinBattlesBP;
        data.Hint = Localized(Ids::DAILY_BONUS_USED);
    } else {
        data.Hint = Localized(Ids::BP_BONUS_POINT, medal.BattlePassPoints) + " " +
                    Localized(Ids::BP_VICTORIES_BONUS_SUB_TITLE, medal.WinsPerDayBP, winsThatPay);
    }
    return data;
}

// A multiplier of 0 means that there is no boost. Otherwise both factors are filled in even for a
// locked boost, so State has to be read to know whether it has counted.
std::optional<MedalData> MedalDataFactory::OfBoost(MedalData data, const Medal& medal) const {
    if (medal.BattleRewardMultiplier == 0) return std::nullopt;
    data.CoinsModifier = data.BpPointsModifier = static_cast<float>(medal.BattleRewardMultiplier);
    if (m.Results->HasPremium()) {
        data.Hint = Localized(Ids::BP_COINS_BOOSTER, medal.BattleRewardMultiplier);
    } else {
        data.State = MedalState::Lock;
        data.Hint =
            m.Features->IsFeatureEnabled(CommonFeature::PREMIUM_BASE)
                ? Localized(Ids::NEED_PREMIUM_FOR_MULTIPLIER_BATTLE_REWARD)
                : Localized(Ids::BATTLE_REWARD_MULTIPLIER) + " " + Localized(Ids::PURCHASED_AS_PART_OF_PACK);
    }
    return data;
}

// Amounts and factors stay 0. A premium kind is locked for a player without premium, with a hint
// on what to get; all else is not issued and keeps the hint from the table.
MedalData MedalDataFactory::OfMissingMedal(const MedalInfo& info) const {
    const bool isLocked = info.IsPremium && !m.Results->HasPremium();
    MedalData data{.State = isLocked ? MedalState::Lock : MedalState::NotIssued};
    if (isLocked) {
        data.Hint =
            Localized(info.Type == ARENA_POINTS_BONUS         ? Ids::NEED_PREMIUM_FOR_ARENA_POINTS_BONUS
                      : info.Type == BATTLE_REWARD_MULTIPLIER ? Ids::NEED_PREMIUM_FOR_MULTIPLIER_BATTLE_REWARD
                                                              : Ids::NEED_PREMIUM);
    } else {
        // The texts of bonuses tell how much they are.
        data.Hint = info.IsPremium ? Localized(info.HintStringID, 0, 0, 0) : Localized(info.HintStringID);
    }
    return data;
}

}  // namespace zarn::results
