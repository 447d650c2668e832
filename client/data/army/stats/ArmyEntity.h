#pragma once
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "client/texts/TextOrId.h"
#include "platform/values/Enum.h"
#include "shared/protocol/economy/DeltaFieldUtils.h"
#include "shared/protocol/economy/DiffConverter.h"

namespace zarn {

class DataFields;
class Sprite;

/// How the value of a line is told. All but the first two are told of the record that the line's first number
/// belongs to.
ENUM(DeltaFieldType, String, Default, Cost, UnitProduction, UnitRequirements, BuildingRequirements, Rarity,
     EvaluatedString)

/// Arithmetic over the numbers of rule records: "10/State.Speed". What a line is about is its first number.
struct ArmyFieldFormula {
    struct Variable {
        std::string Name;  // as it stands in the formula
        EntityField Field;
    };

    std::string Formula;
    std::string Format = "0";
    std::vector<Variable> Variables;

    const EntityField& Main() const { return Variables.front().Field; }
    std::string ToString() const;
};

/// One line of what a player is told of an entity.
struct ArmyField {
    using TextId = LocalizationStringIds;
    struct Meaning {
        std::shared_ptr<const zarn::Sprite> Sprite;
        TextId Text = kNoTextId;
        void DataParts(DataFields& data);
    };

    DeltaFieldType Type = DeltaFieldType::Default;
    std::shared_ptr<const zarn::Sprite> Sprite;
    TextId Name = kNoTextId, Hint = kNoTextId, Description = kNoTextId;
    ArmyFieldFormula Formula;
    TextId Unit = kNoTextId;     // stands behind the number
    TextId Text = kNoTextId;     // of a String
    Map<int, Meaning> Meanings;  // of the numbers of an EvaluatedString
    int ContribIndex = 0;        // the need of a building that a BuildingRequirements shows
};

struct ArmyFieldGroup {
    LocalizationStringIds Name = kNoTextId;
    /// Also told to those who have no time for all of it.
    bool IsBasic = false;
    std::vector<ArmyField> Fields;
};

ENUM(ArmyFeatureHintType, Active = 1, Passive, Feature)

/// Something that the entity can do. The values of the fields fill the description.
struct ArmyFeatureHint {
    std::shared_ptr<const zarn::Sprite> Sprite;
    ArmyFeatureHintType Type = ArmyFeatureHintType::Feature;
    LocalizationStringIds Title = kNoTextId, Subtitle = kNoTextId, Description = kNoTextId;
    std::vector<ArmyField> Fields;
};

/// What players are told of a unit, a hero, a building or a scroll.
struct ArmyEntity {
    struct Grade {
        std::vector<ArmyFieldGroup> Groups;
        std::vector<ArmyFeatureHint> Hints;
    };

    /// By the level of a building. What holds for all levels, and for everything else, is WithoutGrade.
    std::map<GradeIndex, Grade> Grades;

    /// The lines that tell that number; of several in one grade, the last.
    std::map<GradeIndex, const ArmyField*> FieldsAbout(const EntityField& field) const;
    /// The line that tells what equipment does to that number; null for none.
    const ArmyField* FieldForEquipment(const EntityField& field) const;
    /// Those of the grade and, behind them, those that hold for all grades.
    std::vector<const ArmyFeatureHint*> HintsOf(GradeIndex grade) const;
};

}  // namespace zarn
