/*
 * Turns plans into the description of one unit, scroll or building. Make splits the prototype into
 * named parts, such as State or Weapon; a Maker then picks the lines meant for the model and binds
 * the names in their formulas to fields of those parts. A line with a name that cannot be bound is
 * dropped, and so is a group left without lines. A building gets one pass for itself, with hints,
 * and one for each level, without them.
 */
#include "client/data/army/stats/ArmyEntityPlans.h"

#include "client/texts/LocalizationStringIds.h"
#include "platform/scene/DataFields.h"
#include "platform/ui/graphics/Sprite.h"
#include "platform/values/ParseNumber.h"
#include "shared/battle/rules/AuraType.h"
#include "shared/battle/rules/BuildingLevelType.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/HeroTypes.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitStateType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/battle/rules/WeaponType.h"
#include "shared/wire/records/FieldNumbers.h"
#include "shared/wire/records/RecordAccess.h"

namespace zarn {
namespace {

using Parts = std::vector<std::pair<std::string_view, Ref<Entity>>>;

Ref<Entity> FirstOf(const auto& list) { return list.IsEmpty() ? nullptr : Ref<Entity>(list[0]); }

/// A necromancer's first weapon does no damage, but raises the dead.
Ref<Entity> MainWeaponOf(const List<Ref<WeaponType>>& weapons) {
    // With damages of 0, 12 and 20 this picks the second weapon. If none does damage the first is
    // taken, and an empty list gives null.
    const auto harmful =
        std::ranges::find_if(weapons, [](const Ref<WeaponType>& weapon) { return weapon->DmgVal1 > 0; });
    return harmful != weapons.end() ? Ref<Entity>(*harmful) : FirstOf(weapons);
}

// State and Weapon come from the same state, the first that has weapons, so that their lines fit
// together. An unarmed unit shows its first state and has a null Weapon, which drops the lines
// about it.
Parts PartsOf(const UnitType& unit) {
    const auto armed = std::ranges::find_if(
        unit.States, [](const Ref<UnitStateType>& state) { return !state->Weapons.IsEmpty(); });
    const bool isArmed = armed != unit.States.end();
    const Ref<Entity> own(const_cast<UnitType*>(&unit));
    // Weapon has to stay the last entry, because the parts of a scroll take it from here with
    // back().
    return {{"Owner", own},
            {"Entity", own},
            {"Unit", own},
            {"State", isArmed ? Ref<Entity>(*armed) : FirstOf(unit.States)},
            {"OnTheWay", unit.States.IsEmpty() ? nullptr : Ref<Entity>(unit.States[unit.States.Count() - 1])},
            {"Weapon", isArmed ? MainWeaponOf((*armed)->Weapons) : nullptr}};
}

Parts PartsOf(const ScrollType& scroll) {
    const Ref<Entity> own(const_cast<ScrollType*>(&scroll));
    Parts parts{{"Owner", own}, {"Entity", own}, {"Scroll", own}, {"Aura", scroll.Aura}};
    if (scroll.UnType) parts.emplace_back("Weapon", PartsOf(*scroll.UnType).back().second);
    return parts;
}

// The level also stands in for State, so formulas written for the state of a unit can work for
// buildings. It has to come first, as RepeatForEachNeed takes it from the front.
Parts PartsOf(const Ref<BuildingLevelType>& level) {
    return {{"Entity", level}, {"Level", level}, {"State", level}, {"Weapon", MainWeaponOf(level->Weapons)}};
}

/// The number of a text that rules refer to as "{#40603}".
LocalizationStringIds IdOf(const Text& reference) {
    const std::string& text = reference.Str();
    const bool isReference = text.starts_with("{#") && text.ends_with("}");
    // "{#40603}" has 8 characters, so 5 are taken from the third on, which gives 40603. Text of
    // another form, or without a readable number, gives -1.
    return LocalizationStringIds{
        isReference ? ParseNumber<int>(std::string_view(text).substr(2, text.size() - 3)).value_or(-1) : -1};
}

}  // namespace

/// Fills the plans for one entity, or one level of a building.
class ArmyEntityPlans::Maker {
 public:
    Maker(const ArmyEntityPlans& plans, const Text& model, Parts parts)
        : m_plans(plans), m_model(model.Str()), m_parts(std::move(parts)) {}

    ArmyEntity::Grade Make() const {
        ArmyEntity::Grade grade;
        for (const GroupPlan& plan : m_plans.m_groups) {
            std::vector<ArmyField> fields = FieldsFrom(plan.Fields);
            if (!fields.empty()) grade.Groups.push_back({plan.Name, plan.IsBasic, std::move(fields)});
        }
        return grade;
    }

    void AddHints(std::vector<ArmyFeatureHint>& hints) const {
        for (const HintPlan& plan : m_plans.m_hints) {
            if (!plan.For.Has(m_model)) continue;
            // A hint stays even if none of its fields can be resolved, unlike a group.
            hints.push_back(plan);
            hints.back().Fields = FieldsFrom(plan.FieldPlans);
        }
    }

 private:
    std::vector<ArmyField> FieldsFrom(const std::vector<FieldPlan>& plans) const {
        std::vector<ArmyField> fields;
        for (const FieldPlan& plan : plans) {
            if (!plan.For.Has(m_model)) continue;
            if (const std::optional<ArmyFieldFormula> formula = Resolve(plan)) {
                fields.push_back(plan);
                fields.back().Formula = *formula;
                if (plan.Type == DeltaFieldType::BuildingRequirements) RepeatForEachNeed(fields);
            }
        }
        return fields;
    }

    /// None where the entity has no such parts, or nothing to tell of them.
    std::optional<ArmyFieldFormula> Resolve(const FieldPlan& plan) const {
        // Works on a copy, since the plan is used again for other entities. In "10/State.Speed"
        // the scan passes over "10", skips the slash, and splits the rest into the part State and
        // the field Speed.
        ArmyFieldFormula formula = plan.Formula;
        const auto isOfName = [](char letter) { return std::isalnum(letter) || letter == '.'; };
        for (auto from = formula.Formula.begin(), end = formula.Formula.end(); from != end;) {
            const auto to = std::find_if_not(from, end, isOfName);
            const std::string_view name(from, to);
            const std::size_t point = name.find('.');
            // A number such as 0.5 has a point too, but does not begin with a letter, and so stays
            // plain text of the formula.
            if (point != name.npos && std::isalpha(name[0])) {
                const std::optional<EntityField> field =
                    Find(name.substr(0, point), name.substr(point + 1),
                         formula.Variables.empty() ? std::optional(plan.MoreThan) : std::nullopt);
                if (!field) return std::nullopt;
                formula.Variables.push_back({std::string(name), *field});
            }
            // Steps over the one character that ended the name, but not past the end.
            from = to == end ? end : to + 1;
        }
        return formula;
    }

    std::optional<EntityField> Find(std::string_view part, std::string_view field,
                                    std::optional<int> moreThan) const {
        const auto found = std::ranges::find(m_parts, part, &Parts::value_type::first);
        if (found == m_parts.end() || !found->second) return std::nullopt;
        const Entity& entity = *found->second;
        const Row* const row = FindField(entity.recordType(), field);
        // The number must be above the limit: with a limit of 0, a field of 0 drops the line and a
        // field of 1 keeps it.
        if (!row || (moreThan && FieldNumber(*row->Type, PlaceOf(entity, *row)) <= *moreThan))
            return std::nullopt;
        // Tells where the number stands, not its value.
        return EntityField{entity.EntityType(), entity.Id, row->Name};
    }

    // Replaces the last line by one copy for each need of the level: three needs give three lines
    // with ContribIndex 0, 1 and 2, and no needs leave no line. The first part must be a
    // BuildingLevelType, or the cast throws.
    void RepeatForEachNeed(std::vector<ArmyField>& fields) const {
        const ArmyField line = fields.back();
        fields.pop_back();
        auto& level = dynamic_cast<BuildingLevelType&>(*m_parts.front().second);
        if (level.ParsedContribs.IsEmpty()) level.initContribs();
        for (int need = 0; need < level.ParsedContribs.Count(); ++need) {
            fields.push_back(line);
            fields.back().ContribIndex = need;
        }
    }

    // This and the model are references, so a Maker must not outlive the plans or the text it was
    // made from.
    const ArmyEntityPlans& m_plans;
    const std::string& m_model;
    const Parts m_parts;
};

ArmyEntity ArmyEntityPlans::Make(const Prototype& prototype) const {
    ArmyEntity entity;
    // The reference stays valid while the levels add their grades, since a std::map does not move
    // its elements.
    ArmyEntity::Grade& common = entity.Grades[GradeIndex::WithoutGrade];
    const auto fill = [&](const Text& model, Parts parts) {
        const Maker maker(*this, model, std::move(parts));
        // Has to come before the hints, because the assignment replaces the whole grade, hints
        // included.
        common = maker.Make();
        maker.AddHints(common.Hints);
    };
    if (const auto* unit = dynamic_cast<const UnitType*>(&prototype)) {
        fill(unit->ModelName, PartsOf(*unit));
        for (const Ref<AbilityType>& ability : unit->Ability) common.Hints.push_back(HintOf(*ability));
    } else if (const auto* scroll = dynamic_cast<const ScrollType*>(&prototype)) {
        // For scrolls the icon takes the place of the model name in the choice of lines.
        fill(scroll->Icon, PartsOf(*scroll));
    } else if (const auto* building = dynamic_cast<const BuildingType*>(&prototype)) {
        // Owner is the only part here, and the levels have none of that name. Thus a line about
        // Owner lands in the common grade, and one about Level, State or Weapon in the grades of
        // the levels.
        fill(building->ModelName, {{"Owner", const_cast<BuildingType*>(building)}});
        for (int grade = 0; grade < building->Levels.Count(); ++grade) {
            entity.Grades[static_cast<GradeIndex>(grade)] =
                Maker(*this, building->ModelName, PartsOf(building->Levels[grade])).Make();
        }
    } else {
        throw ArgumentOutOfRangeException("prototype");
    }
    return entity;
}

ArmyFeatureHint ArmyEntityPlans::HintOf(const AbilityType& ability) const {
    // A copy of what the plans hold for this type of ability; icon, title and description are then
    // replaced by those of the ability itself, and the rest stays.
    ArmyFeatureHint hint = m_abilities[ability.Type];
    hint.Sprite = m_abilityIcons->Find(ability.Icon.Str());
    hint.Title = IdOf(ability.Name);
    hint.Description = IdOf(ability.Desc);
    return hint;
}

bool ArmyEntityPlans::Choice::Has(const std::string& model) const {
    const auto has = [&](const std::vector<std::string>& models) {
        return std::ranges::find(models, model) != models.end();
    };
    // An empty Only admits every model, and Except outweighs Only: with a and b in Only and b in
    // Except, just a passes.
    return (Only.empty() || has(Only)) && !has(Except);
}

void ArmyEntityPlans::Choice::DataParts(DataFields& data) {
    data("Only", Only);
    data("Except", Except);
}

void ArmyEntityPlans::FieldPlan::DataParts(DataFields& data) {
    // Only and Except are named on the same data, so they stand beside the plan's own fields and
    // not in a nested record.
    For.DataParts(data);
    data("MoreThan", MoreThan);
    data("Type", Type);
    data("Sprite", Sprite);
    data("Name", Name);
    data("Hint", Hint);
    data("Description", Description);
    // The variables are not named here, since Resolve finds them anew for each entity.
    data("Formula", Formula.Formula);
    data("Format", Formula.Format);
    data("Unit", Unit);
    data("Text", Text);
    data("Meanings", Meanings);
}

void ArmyEntityPlans::GroupPlan::DataParts(DataFields& data) {
    data("Name", Name);
    data("IsBasic", IsBasic);
    data("Fields", Fields);
}

void ArmyEntityPlans::HintPlan::DataParts(DataFields& data) {
    For.DataParts(data);
    data("Sprite", Sprite);
    data("Type", Type);
    data("Title", Title);
    data("Subtitle", Subtitle);
    data("Description", Description);
    // The name Fields leads to the plans; the hint's own Fields are filled by AddHints.
    data("Fields", FieldPlans);
}

void ArmyEntityPlans::DataParts(DataFields& data) {
    data("Groups", m_groups);
    data("Hints", m_hints);
    data("Abilities", m_abilities);
    data("AbilityIcons", m_abilityIcons);
}

}  // namespace zarn
