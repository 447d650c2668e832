/*
 * Turns the lines of an army entity into rows ready to show. RowsOf asks the value provider for
 * the text of what holds now, while GetDeltaFieldVisualDataNew evaluates each formula for two sets
 * of upgrade levels and shows the old number beside the new one. Both build their rows through
 * AddRow, which logs a line that throws and goes on, so one bad formula does not empty the list.
 * Nothing is kept between calls.
 */
#include "client/data/army/stats/DeltaFieldVisualDataConverter.h"

#include "client/data/ParamNames.h"
#include "client/data/army/stats/ArmyEntitiesRepository.h"
#include "client/data/army/stats/DeltaFieldValueProvider.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/logging/HVLogger.h"
#include "core/text/CompositeFormat.h"
#include "shared/protocol/economy/FunctionDescriptor.h"
#include "shared/protocol/economy/Upgrade.h"

namespace zarn {
namespace {

// FormattedChange puts the old number at {0} and the new one at {1}. The last colour tag stays
// open, so the unit that follows the new number takes the same green.
constexpr char VALUE_NOT_FORMATTED_BIG[] =
    "<voffset=2><size=30>{0}</size></voffset> <voffset=-1><size=40><sprite name=\"icon_deltafield_arrow\" "
    "color=#16ca2b></size></voffset> <color=#16ca2b>{1}";
constexpr char VALUE_NOT_FORMATTED_SMALL[] =
    "<voffset=2><size=20>{0}</size></voffset> <voffset=-1><size=30><sprite name=\"icon_deltafield_arrow\" "
    "color=#16ca2b></size></voffset> <color=#16ca2b>{1}";

/// The grade, and what holds for all of them.
std::vector<GradeIndex> AlsoCommon(GradeIndex grade) {
    // Without this case the common lines would be listed twice when they are what was asked for.
    if (grade == GradeIndex::WithoutGrade) return {grade};
    return {grade, GradeIndex::WithoutGrade};
}

/// What the last level changes and the one before it did not.
bool IsNewWith(const UpgradeLevel& level, const UpgradeLevel& before, const ArmyFieldFormula& formula) {
    const auto changes = [](const UpgradeLevel& by, const EntityField& field) {
        return std::ranges::any_of(by.Actions, [&](const Ref<FunctionDescriptor>& change) {
            return EntityField{change->EntityType, change->EntityId, change->FieldName} == field;
        });
    };
    // Each variable of the formula must be new. If a formula has two and the previous level
    // already changed one of them, the row is not framed.
    return std::ranges::all_of(formula.Variables, [&](const ArmyFieldFormula::Variable& variable) {
        return changes(level, variable.Field) && !changes(before, variable.Field);
    });
}

}  // namespace

std::vector<DeltaFieldGroupedData> DeltaFieldVisualDataConverter::GetAllFieldsForEntity(
    const Prototype& entity, GradeIndex grade) const {
    const ArmyEntity& army = m.Army->GetArmyEntity(entity);
    std::vector<DeltaFieldGroupedData> groups;
    for (const GradeIndex index : AlsoCommon(grade)) {
        const auto found = army.Grades.find(index);
        // An entity need not have lines for the grade; the common ones are still added.
        if (found == army.Grades.end()) continue;
        for (const ArmyFieldGroup& group : found->second.Groups)
            groups.push_back({Localized(group.Name), RowsOf(group)});
    }
    return groups;
}

// Does not go through AlsoCommon, so basic groups that hold for all grades appear only when
// WithoutGrade itself is asked for.
std::vector<DeltaFieldNewData> DeltaFieldVisualDataConverter::GetAllBasicFieldsForEntity(
    const Prototype& entity, GradeIndex grade) const {
    const ArmyEntity& army = m.Army->GetArmyEntity(entity);
    std::vector<DeltaFieldNewData> rows;
    const auto found = army.Grades.find(grade);
    if (found == army.Grades.end()) return rows;
    for (const ArmyFieldGroup& group : found->second.Groups) {
        if (group.IsBasic) std::ranges::move(RowsOf(group), std::back_inserter(rows));
    }
    return rows;
}

std::vector<DeltaFieldNewData> DeltaFieldVisualDataConverter::GetDeltaFieldVisualDataNew(
    const Prototype& prototype, GradeIndex grade, const Levels& oldUpgrades, const Levels& newUpgrades,
    EntityInfoNewDeltaFieldValueSizeType valueSize) const {
    // Both are differences from the rules, not from each other. If a number is 100 in the rules
    // and has 10 before and 25 after, a line that shows just this number goes from 110 to 125.
    const FieldDifferences before = DiffConverter::Convert(oldUpgrades),
                           after = DiffConverter::Convert(newUpgrades);
    const ArmyEntity& army = m.Army->GetArmyEntity(prototype);
    std::vector<DeltaFieldNewData> rows;
    for (const GradeIndex index : AlsoCommon(grade)) {
        // Starts from what the new levels change, so lines they do not touch are never evaluated.
        // The outer loop puts the rows of the grade before the common ones.
        for (const auto& [changed, difference] : after) {
            const auto lines = army.FieldsAbout(changed);
            const auto line = lines.find(index);
            if (line == lines.end()) continue;
            AddRow(rows, *line->second, [&](DeltaFieldNewData& row) {
                const ArmyField& field = *line->second;
                const float old = m.Values->ValueWith(field.Formula, before),
                            now = m.Values->ValueWith(field.Formula, after);
                // A changed variable need not change the result: "floor(A / 10)" gives 1 for 12
                // and for 15. Returning false makes AddRow drop such a row.
                if (std::abs(old - now) < 1e-6f) return false;
                row.Value = FormattedChange(field, old, now, valueSize);
                if (field.Description != kNoTextId) row.Description = Localized(field.Description);
                // The last levels of both lists are compared, so newUpgrades needs at least one
                // level here. With no old levels nothing is framed, as there is none to compare
                // with.
                row.IsFramed =
                    !oldUpgrades.IsEmpty() && IsNewWith(*newUpgrades[newUpgrades.Count() - 1],
                                                        *oldUpgrades[oldUpgrades.Count() - 1], field.Formula);
                return true;
            });
        }
    }
    return rows;
}

std::vector<DeltaFieldNewData> DeltaFieldVisualDataConverter::RowsOf(const ArmyFieldGroup& group) const {
    std::vector<DeltaFieldNewData> rows;
    for (const ArmyField& field : group.Fields) {
        AddRow(rows, field, [&](DeltaFieldNewData& row) {
            row.Value = m.Values->GetStringForField(field);
            // The picture depends on the number here, so it replaces the one that AddRow has taken
            // from the field.
            if (field.Type == DeltaFieldType::EvaluatedString)
                row.Sprite = DeltaFieldVisualizersUtils::MeaningOf(field, *m.Resolver).Sprite;
            return true;
        });
    }
    return rows;
}

void DeltaFieldVisualDataConverter::AddRow(std::vector<DeltaFieldNewData>& rows, const ArmyField& field,
                                           const std::function<bool(DeltaFieldNewData&)>& fill) const {
    // The row is made inside the try as well, so a failure in its name is also caught. It joins
    // the list only after `fill` has succeeded, so no half-filled row is left behind.
    try {
        DeltaFieldNewData row{.Sprite = field.Sprite, .Name = Localized(field.Name), .Hint = field.Hint};
        if (fill(row)) rows.push_back(std::move(row));
    } catch (const Exception&) {
        HVLogger::Exception("DeltaFieldVisualDataConverter::A line can not be shown",
                            {{CEParamNameS::ArmyFieldFormula, field.Formula.ToString()}},
                            std::current_exception());
    }
}

// The unit stands only behind the new number, as in 10 and then "12 s".
std::string DeltaFieldVisualDataConverter::FormattedChange(const ArmyField& field, float oldValue,
                                                           float newValue,
                                                           EntityInfoNewDeltaFieldValueSizeType size) {
    using namespace DeltaFieldVisualizersUtils;
    return FormatWith(size == EntityInfoNewDeltaFieldValueSizeType::Big ? VALUE_NOT_FORMATTED_BIG
                                                                        : VALUE_NOT_FORMATTED_SMALL,
                      FormatNumber(oldValue, field.Formula.Format),
                      FormatNumber(newValue, field.Formula.Format) + UnitText(field.Unit));
}

}  // namespace zarn
