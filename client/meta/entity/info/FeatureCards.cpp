/*
 * Builds the groups of cards that tell whom a unit beats and who beats it, or what a building
 * trains or unlocks. GetFeatureCards picks the path by the prototype's type, and both paths turn
 * units into cards through CardOf. The result is keyed by faction and then by grade;
 * FeatureCards::Of later picks the groups for one such pair and sorts the cards inside them.
 */
#include "client/meta/entity/info/FeatureCards.h"

#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/DictionaryDataSources.h"
#include "client/app/utils/EntityUtils.h"
#include "client/data/army/ClientUpgradesUtils.h"
#include "client/gui/sprites/MainSpritesCollection.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "shared/battle/rules/BuildingLevelType.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/economy/Currency.h"

namespace zarn::entity {
namespace {

using enum LocalizationStringIds;

// A rarity without a case here throws, so a new one needs its text added before a unit can carry
// it.
LocalizationStringIds SubtitleOf(RarityEnum rarity) {
    switch (rarity) {
        case RarityEnum::NORMAL:
            return COMMON_UNIT;
        case RarityEnum::RARE:
            return RARE_UNIT;
        case RarityEnum::UNIQUE:
            return EPIC_UNIT;
        default:
            throw ArgumentOutOfRangeException("rarity");
    }
}

}  // namespace

// Throws if the faction has no entry, while a grade without one just adds nothing. The groups are
// copied, so sorting them leaves ByFaction as it was.
std::vector<ArmyEntityFeaturesListData> FeatureCards::Of(FactionEnum faction, GradeIndex grade) const {
    const auto& byGrade = ByFaction.at(faction);
    std::vector<ArmyEntityFeaturesListData> groups;
    const auto add = [&](GradeIndex index) {
        const auto found = byGrade.find(index);
        if (found != byGrade.end()) std::ranges::copy(found->second, std::back_inserter(groups));
    };
    add(grade);
    // Without this check a call for WithoutGrade would add the same groups twice.
    if (grade != GradeIndex::WithoutGrade) add(GradeIndex::WithoutGrade);
    // What can be had, heroes and rare things come first.
    const auto order = [](const ArmyEntityFeatureCardData& card) {
        // Tuples compare from the left and false comes before true, so an unlocked common unit
        // precedes a locked hero. The rarity is negated to put higher values first; a card without
        // one counts as RarityEnum{}.
        return std::tuple(card.IsLocked, !card.IsHero, -static_cast<int>(card.Rarity.value_or(RarityEnum{})));
    };
    // Stable, so cards with equal keys keep the order in which they were built.
    for (ArmyEntityFeaturesListData& group : groups) std::ranges::stable_sort(group.Cards, {}, order);
    return groups;
}

FeatureCards EntityInfoFeatureCardsModel::GetFeatureCards(const Prototype& prototype) const {
    if (const auto* unit = dynamic_cast<const UnitType*>(&prototype))
        return CardsOfUnit(unit->ModelName.Str());
    if (const auto* building = dynamic_cast<const BuildingType*>(&prototype))
        return CardsOfBuilding(*building);
    return {};
}

FeatureCards EntityInfoFeatureCardsModel::CardsOfUnit(const std::string& model) const {
    const std::vector<std::string>* const beaten = m.Cards->Strong.Find(model);
    // A unit whose model has no entry in Strong gets no cards at all, even if other models list it
    // as beaten.
    if (!beaten) return {};
    const auto beats = [this](const std::string& one, const std::string& other) {
        const std::vector<std::string>* const strong = m.Cards->Strong.Find(one);
        return strong && std::ranges::find(*strong, other) != strong->end();
    };

    FeatureCards cards;
    for (const FactionEnum faction : {FactionEnum::LIGHT, FactionEnum::DARK}) {
        Cards strong, weak;
        // Types have no faction, so those the unit beats appear under both, ahead of the units.
        for (const auto& [name, type] : m.Cards->Types) {
            if (beats(model, name)) strong.push_back(CardOf(type));
        }
        for (const auto& [id, unit] : m.Entities->UnitTypesDictionary()) {
            const std::string& other = unit->ModelName.Str();
            const bool isBeaten = beats(model, other);
            // If two units beat each other, isBeaten decides and the other one is listed only as
            // beaten.
            if (!isBeaten && !beats(other, model)) continue;
            if (EntityUtils::GetFactionByPrototype(*unit) == faction)
                (isBeaten ? strong : weak).push_back(CardOf(*unit, false));
        }
        // The brackets create the faction's entry even if no group follows. Both factions are
        // therefore present, which IsFactionSpecific relies on.
        auto& groups = cards.ByFaction[faction][GradeIndex::WithoutGrade];
        // Nobody of an army may beat the unit, or be beaten by it.
        if (!strong.empty()) groups.push_back({Localized(STRONG_AGAINST), std::move(strong)});
        if (!weak.empty()) groups.push_back({Localized(WEAK_AGAINST), std::move(weak)});
    }
    return cards;
}

FeatureCards EntityInfoFeatureCardsModel::CardsOfBuilding(const BuildingType& building) const {
    const auto& unlockedBy = m.Entities->RacialBuildingsUnitTypes();
    const auto trains = [](const Ref<BuildingLevelType>& level) { return !level->Barracks.IsEmpty(); };
    const auto unlocks = [&](const Ref<BuildingLevelType>& level) { return unlockedBy.Contains(level); };
    // One training level makes the whole building a training one: each level then lists its
    // barracks, and unlocked units are ignored.
    const bool isTraining = std::ranges::any_of(building.Levels, trains);
    if (!isTraining && std::ranges::none_of(building.Levels, unlocks)) return {};

    FeatureCards cards;
    Cards unlocked;
    for (int grade = 0; grade < building.Levels.Count(); ++grade) {
        const Ref<BuildingLevelType>& level = building.Levels[grade];
        // The position of a level serves as its grade, so Levels[0] is stored under the grade with
        // value 0.
        auto& groups = cards.ByFaction[FactionEnum::NONE][static_cast<GradeIndex>(grade)];
        if (isTraining) {
            groups.push_back({Localized(BUILDING_PRODUCES), CardsOf(level->Barracks)});
            continue;
        }
        // A level also has all that those below it have unlocked.
        if (unlocks(level)) {
            // The level's own units go in front of the earlier ones. If level 0 unlocks A, level 1
            // nothing and level 2 B, the lists are A, then A, then B and A.
            Cards all = CardsOf(unlockedBy[level]);
            std::ranges::move(unlocked, std::back_inserter(all));
            unlocked = std::move(all);
        }
        // Copied rather than moved, because the next level builds on the same list. Levels before
        // the first unlock get a group with no cards.
        groups.push_back({Localized(BUILDING_UNLOCKS), unlocked});
    }
    return cards;
}

// Leaves out units whose feature is off or that can't be had at all, so the result may be shorter
// than the input, or empty.
auto EntityInfoFeatureCardsModel::CardsOf(const List<Ref<UnitType>>& units) const -> Cards {
    Cards cards;
    for (const Ref<UnitType>& unit : units) {
        const bool isEnabled = m.Features->IsFeatureEnabled(static_cast<CommonFeature>(unit->FeatureToggle));
        if (isEnabled && unit->AvailableEnum != EntityAvailableEnum::NOT_AVAILABLE_AT_ALL)
            cards.push_back(CardOf(*unit, true));
    }
    return cards;
}

// A unit without a card type counts as NORMAL and as no hero. The lock is looked up only when
// showLock is set, as it is for buildings but not for the units in a comparison.
ArmyEntityFeatureCardData EntityInfoFeatureCardsModel::CardOf(const UnitType& unit, bool showLock) const {
    const Ref<CardType> type = m.Upgrades->GetCardTypeByEntity(unit);
    const RarityEnum rarity = type ? type->Rarity : RarityEnum::NORMAL;
    return {
        .Sprite = m.Sprites->GetEntityIconSprite(m.Upgrades->GetSpriteName(unit).Str()),
        .Rarity = rarity,
        .Hint = {.UseRichHint = true,
                 .TitleText = Localized(unit.Name),
                 .SubtitleText = Localized(SubtitleOf(rarity)),
                 .DescriptionText = Localized(unit.Description),
                 .Rarity = rarity},
        .IsLocked =
            showLock && m.Upgrades->GetStoredAvailabilityState(unit) == EntityAvailabilityState::Blocked,
        .IsHero = type && type->Type == CardTypeEnum::HERO,
    };
}

// Rarity stays unset and both flags stay false, so such a card is never sorted as locked or as a
// hero.
ArmyEntityFeatureCardData EntityInfoFeatureCardsModel::CardOf(
    const ArmyEntityFeatureCards::FeatureType& type) {
    return {.Sprite = type.Sprite,
            .Text = Localized(type.Title),
            .Hint = {.DescriptionText = Localized(type.Hint)}};
}

// The quoted names are the keys of the data, so changing one means changing the data with it.
void ArmyEntityFeatureCards::FeatureType::DataParts(DataFields& data) {
    data("Sprite", Sprite);
    data("Title", Title);
    data("Hint", Hint);
}

void ArmyEntityFeatureCards::DataParts(DataFields& data) {
    data("Strong", Strong);
    data("Types", Types);
}

}  // namespace zarn::entity
