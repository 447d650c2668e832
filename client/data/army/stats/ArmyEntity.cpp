/*
 * Answers questions about the finished description of an entity: which line tells a number, and
 * which hints hold at a grade. Lines are matched by the first variable of their formula. The
 * results point into Grades, so they last only as long as the entity and its lists stay unchanged.
 */
#include "client/data/army/stats/ArmyEntity.h"

#include <boost/algorithm/string/join.hpp>

#include "client/texts/LocalizationStringIds.h"
#include "platform/scene/DataFields.h"
#include "platform/ui/graphics/Sprite.h"

namespace zarn {

std::string ArmyFieldFormula::ToString() const {
    std::vector<std::string> variables;
    for (const auto& [name, field] : Variables)
        variables.push_back(
            fmt::format("{}={}({}).{}", name, field.EntityType, field.EntityId, field.FieldName));
    return fmt::format("ArmyFieldFormula: Formula: {}. Variables: {}", Formula, boost::join(variables, ", "));
}

void ArmyField::Meaning::DataParts(DataFields& data) {
    data("Sprite", Sprite);
    data("Text", Text);
}

std::map<GradeIndex, const ArmyField*> ArmyEntity::FieldsAbout(const EntityField& field) const {
    std::map<GradeIndex, const ArmyField*> found;
    for (const auto& [index, grade] : Grades) {
        for (const ArmyFieldGroup& group : grade.Groups) {
            for (const ArmyField& line : group.Fields) {
                // Lines of other types are passed over, even if the number is their first.
                if (line.Type == DeltaFieldType::Default && line.Formula.Main() == field)
                    found[index] = &line;
            }
        }
    }
    return found;
}

// Only the lines common to all grades are searched, so one that stands just in a building's level
// is not found. Of several, the first wins, unlike in FieldsAbout.
const ArmyField* ArmyEntity::FieldForEquipment(const EntityField& field) const {
    const auto common = Grades.find(GradeIndex::WithoutGrade);
    if (common == Grades.end()) return nullptr;
    for (const ArmyFieldGroup& group : common->second.Groups) {
        const auto line =
            std::ranges::find(group.Fields, field, [](const ArmyField& one) { return one.Formula.Main(); });
        if (line != group.Fields.end()) return &*line;
    }
    return nullptr;
}

std::vector<const ArmyFeatureHint*> ArmyEntity::HintsOf(GradeIndex grade) const {
    std::vector<const ArmyFeatureHint*> hints;
    const auto add = [&](GradeIndex index) {
        const auto found = Grades.find(index);
        if (found == Grades.end()) return;
        for (const ArmyFeatureHint& hint : found->second.Hints) hints.push_back(&hint);
    };
    add(grade);
    // Without this check, asking for WithoutGrade would list the common hints twice.
    if (grade != GradeIndex::WithoutGrade) add(GradeIndex::WithoutGrade);
    return hints;
}

}  // namespace zarn
