/*
 * Answers whether the player can pay for the next level of an entity or an item and is allowed to
 * take it, and builds the texts that explain a refusal. The checks read balances, divisions and
 * talents on each call and store nothing, so an answer holds only until those repositories change.
 * Gold passes through the talent discount before it is compared, while books and cards are
 * compared at their listed cost. For equipment, one formula over the wearer's level and the item's
 * rarity decides, and both the search for the required level and the locked text build on it, so
 * they agree with the check.
 */
#include "client/data/army/EntityInfoUtils.h"

#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/SessionDataSources.h"
#include "client/app/utils/EntityUtils.h"
#include "client/data/ParamNames.h"
#include "client/data/account/PersistentCardsRepository.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/data/account/SelectedFactionRepository.h"
#include "client/data/army/ClientUpgradesUtils.h"
#include "client/data/talents/TalentsRepository.h"
#include "client/sound/ParamNames.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/collections/DictionaryUtils.h"
#include "core/logging/HVLogger.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"
#include "shared/protocol/equipment/EquipmentUtils.h"
#include "shared/utils/CalcCommon.h"

namespace zarn {
namespace {

// The runtime type picks the talent. Heroes are UnitType as well, so only Hero() separates them
// from units. Whatever is neither a unit nor a building takes the scroll talent, so a further kind
// of prototype needs a branch of its own.
int DiscountFor(const Prototype& prototype) {
    if (const auto* unit = dynamic_cast<const UnitType*>(&prototype))
        return unit->Hero() ? TalentType::LOWER_COST_GOLD_FOR_HEROES : TalentType::LOWER_COST_GOLD_FOR_UNITS;
    return dynamic_cast<const BuildingType*>(&prototype) ? TalentType::LOWER_COST_GOLD_FOR_BUILDINGS
                                                         : TalentType::LOWER_COST_GOLD_FOR_SCROLLS;
}

// Gives the normalized id, which lets the leagues of the two factions be compared with each other.
// The division is dereferenced unchecked, so the league data has to be there before a caller asks.
int LeagueOf(const auto& divisionInfo) {
    return LeagueExtension::GetNormalizedId(*divisionInfo.Value()->Division->League);
}

}  // namespace

bool EntityInfoUtils::HasEnoughSoftToUpgrade(const Prototype& prototype, const UpgradeLevel& next) const {
    const int soft = m.Currencies->SoftCurrency().Value();
    HVLogger::InfoFmt("{0}::{1}:: current soft currency={2}", "EntityInfoUtils", "HasEnoughSoftToUpgrade",
                      soft);
    // Compared with the discounted price, so a player who holds less than CostSoft can still pass
    // when a talent lowers it.
    return soft >= CalculateDiscountedGoldCost(prototype, next.CostSoft);
}

bool EntityInfoUtils::HasEnoughBooksToUpgrade(const UpgradeLevel& next) const {
    const int books = m.Currencies->BooksCurrency().Value();
    HVLogger::InfoFmt("{0}::{1}:: current books count={2}", "EntityInfoUtils", "HasEnoughBooksToUpgrade",
                      books);
    return books >= next.CostBooks;
}

bool EntityInfoUtils::HasEnoughCardsToUpgrade(const UpgradeLevel& next) const {
    // A level without a card cost passes before the card repository is asked.
    if (next.CostCards < 1) return true;
    const int cards = m.Cards->GetCardsCountForUpgrade(next);
    HVLogger::InfoFmt("{0}::{1}:: current cards count={2}", "EntityInfoUtils", "HasEnoughCardsToUpgrade",
                      cards);
    return cards >= next.CostCards;
}

bool EntityInfoUtils::HasRequiredLeagueToUpgrade(const UpgradeLevel& next) const {
    const int light = LeagueOf(m.Leagues->LightDivisionInfo()),
              dark = LeagueOf(m.Leagues->DarkDivisionInfo());
    // The weaker league counts for a scroll. With light at 5 and dark at 3, a scroll that needs 4
    // is refused, while a light card that needs 4 passes.
    const int reached = next.Card->Type == CardTypeEnum::SCROLL    ? std::min(light, dark)
                        : next.Card->Faction == FactionEnum::LIGHT ? light
                                                                   : dark;
    // The requirement is normalized too, because the reached league is a normalized id.
    return reached >= EntityUtils::NormalizeFactlessPrototypeId(next.ReqLeague);
}

std::string EntityInfoUtils::GetRequiredLeagueHint(const UpgradeLevel& level) const {
    using enum LocalizationStringIds;
    // The lookup takes the raw id, unlike the comparison in HasRequiredLeagueToUpgrade.
    const Ref<League> needed = m.Leagues->GetLeagueByIdUnsafe(level.ReqLeague);
    if (level.Card->Type != CardTypeEnum::SCROLL)
        return Localized(UNAVAILABLE_NEED_LEAGUE_0, LeagueExtension::GetNameWithFaction(*needed));
    const std::string league = Localization::Instance().ParseLocalizationString(needed->Name);
    // Strictly less, so a tie names the light league: dark 3 and light 5 give the dark text, 4 and
    // 4 the light one.
    const bool isDarkBehind =
        LeagueOf(m.Leagues->DarkDivisionInfo()) < LeagueOf(m.Leagues->LightDivisionInfo());
    return Localized(isDarkBehind ? MILESTONE_LOCKED_LEAGUE_DARK : MILESTONE_LOCKED_LEAGUE_LIGHT, league);
}

bool EntityInfoUtils::CanUpgradeEquipmentToThisLevel(const EquipmentLevelType& next,
                                                     const Ref<Entity>& wearer) const {
    // The level is read from the master prototype, not from the wearer itself. Without an applied
    // level the answer is simply no, whereas GetRequiredLevelForEquipmentUpgrade throws in that
    // case.
    const Ref<Entity> master = m.Upgrades->GetMasterPrototype(wearer);
    const std::optional<int> level = m.Upgrades->GetLastAppliedUpgradeLevel(*master);
    return level && CanUpgradeEquipmentToThisLevel(next, *level);
}

bool EntityInfoUtils::CanUpgradeEquipmentToThisLevel(const EquipmentLevelType& next, int wearerLevel) const {
    const RarityConfig& limits =
        *GetValueEx(m.Equipment->EquipmentConfiguration()->RarityConfigs, next.Rarity);
    // The formula yields the highest item level this wearer may have, so that level and those
    // below it pass.
    return EquipmentUtils::calculateAllowedEquipmentLevel(limits.MinEquipmentLevel, limits.MaxEquipmentLevel,
                                                          limits.MaxUnitLevel, wearerLevel) >= next.Level;
}

bool EntityInfoUtils::IsEquipmentInMaxLevelLimits(int level, RarityEnum rarity) const {
    // With the feature off there is no cap and the rarity is not looked at; an unsupported rarity
    // throws only when it is on.
    if (!m.Features->IsFeatureEnabled(CommonFeature::EQUIPMENT_MAX_UPGRADE)) return true;
    const EquipmentConfiguration& limits = *m.Equipment->EquipmentConfiguration();
    // The limits are named differently from the enum: NORMAL reads the common one and UNIQUE the
    // epic one. The limit itself is still allowed, so with a limit of 10, level 10 passes and 11
    // does not.
    switch (rarity) {
        case RarityEnum::NORMAL:
            return limits.CommonMaxLvl >= level;
        case RarityEnum::RARE:
            return limits.RareMaxLvl >= level;
        case RarityEnum::UNIQUE:
            return limits.EpicMaxLvl >= level;
        default:
            throw ArgumentOutOfRangeException("rarityEnum");
    }
}

std::string EntityInfoUtils::GetLockedEquipmentUpgradeText(const Ref<Entity>& wearer,
                                                           const EquipmentLevelType& next) const {
    const auto [kind, name] = GetUnitTypeAndNameGenitive(*wearer);
    return Localized(LocalizationStringIds::YOU_NEED_TO_UPGRADE_ENTITY_0_1_TO_LEVEL_2, kind, name,
                     GetRequiredLevelForEquipmentUpgrade(wearer, next));
}

int EntityInfoUtils::GetRequiredLevelForEquipmentUpgrade(const Ref<Entity>& wearer,
                                                         const EquipmentLevelType& next) const {
    const Ref<Entity> master = m.Upgrades->GetMasterPrototype(wearer);
    const std::optional<int> current = m.Upgrades->GetLastAppliedUpgradeLevel(*master);
    if (!current) {
        throw HVException(
            "EntityInfoUtils.GetRequiredLevelForEquipmentUpgrade::Could not get last applied entity upgrade!",
            {{CEParamNameI::EntityType, wearer->EntityType()}, {CEParamNameI::EntityId, wearer->Id}});
    }
    const ClientUpgradesUtils::Levels& chain = *m.Upgrades->GetUpgradesChainForOwnerId(*master);
    // Needs a chain that is not empty and is sorted by level, since the last element is taken as
    // the highest.
    const int highest = chain[chain.Count() - 1]->Level;
    // Tries each level from the current one upwards and stops at the first that is enough. For a
    // wearer at 3, a chain up to 10 and an item allowed from 6, levels 3 to 5 fail and 6 is
    // returned. The highest level is not tested, as it is the answer either way, so getting it
    // back does not prove that the item is allowed there.
    for (int level = *current; level < highest; ++level) {
        if (CanUpgradeEquipmentToThisLevel(next, level)) return level;
    }
    return highest;
}

std::pair<std::string, std::string> EntityInfoUtils::GetUnitTypeAndNameGenitive(
    const Entity& prototype) const {
    using enum LocalizationStringIds;
    const std::string name = m.Upgrades->GetPrototypeName(prototype);
    if (const auto* unit = dynamic_cast<const UnitType*>(&prototype))
        return {Localized(unit->Hero() ? HERO_WHOM : UNIT_WHOM), name};
    if (dynamic_cast<const BuildingType*>(&prototype)) return {Localized(BUILDING), name};
    if (dynamic_cast<const ScrollType*>(&prototype)) return {Localized(SCROLL), name};
    // Other types are refused here, while DiscountFor lets them through as scrolls.
    throw ArgumentException("Invalid prototype");
}

int EntityInfoUtils::CalculateDiscountedGoldCost(const Prototype& prototype, int cost) const {
    // The faction goes on as found, even NONE. Putting the selected faction in its place, as
    // GetPrototypeFaction does, would make the price of a shared prototype depend on the player's
    // current choice.
    const FactionEnum faction = EntityUtils::GetFactionByPrototype(prototype);
    return CalcCommon::calculateDiscountedPrice(
        cost, m.Talents->GetCurrentRealTalentEffect(DiscountFor(prototype), faction));
}

int EntityInfoUtils::CalculateDiscountedGoldCostForEquipment(int cost, FactionEnum faction) const {
    return CalcCommon::calculateDiscountedPrice(
        cost, m.Talents->GetCurrentRealTalentEffect(TalentType::LOWER_COST_GOLD_FOR_EQUIPMENT, faction));
}

FactionEnum EntityInfoUtils::GetPrototypeFaction(const Prototype& prototype) const {
    const FactionEnum own = EntityUtils::GetFactionByPrototype(prototype);
    return own == FactionEnum::NONE ? m.Factions->SelectedFaction().Value() : own;
}

FactionEnum EntityInfoUtils::GetOppositeFactionOfPrototype(const Prototype& prototype) const {
    // For a prototype of both factions this is the opposite of the selected one: with LIGHT
    // selected, a scroll gives DARK.
    return GetPrototypeFaction(prototype) == FactionEnum::LIGHT ? FactionEnum::DARK : FactionEnum::LIGHT;
}

}  // namespace zarn
