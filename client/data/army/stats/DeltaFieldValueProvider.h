#pragma once
#include <memory>
#include <string_view>

#include "client/data/army/stats/ArmyEntity.h"
#include "core/logging/HVException.h"

namespace zarn {

class BattleDictionaryDataSource;
class ClientUpgradesUtils;
class EntityResolver;
class PersistentEntityStatesModel;
inline namespace battle {
struct BuildingLevelType;
}

HV_EXCEPTION(DeltaFieldFormulaException, HVException, "DeltaFieldFormulaException");
HV_EXCEPTION(DeltaFieldValueProviderException, HVException, "DeltaFieldValueProviderException");

/// Works out what a line says: of the rules, of the levels that the player has reached, and of what is worn.
class DeltaFieldValueProvider {
 public:
    struct Needs {
        std::shared_ptr<EntityResolver> Resolver;
        std::shared_ptr<PersistentEntityStatesModel> States;
        std::shared_ptr<BattleDictionaryDataSource> Entities;
        std::shared_ptr<ClientUpgradesUtils> Upgrades;
    };

    explicit DeltaFieldValueProvider(Needs needs) : m(std::move(needs)) {}

    std::string GetStringForField(const ArmyField& field) const;

    /// With that much added to the numbers of the rules.
    float ValueWith(const ArmyFieldFormula& formula, const FieldDifferences& added) const;
    /// What so much more of its first number comes to; 0 where any of its numbers is 0.
    float BonusOf(const ArmyFieldFormula& formula, int addition) const;
    /// "+2.5 s", in the colour of what is good or bad.
    std::string BonusText(const ArmyField& field, int addition) const {
        return ColoredBonus(field, BonusOf(field.Formula, addition));
    }

 private:
    float WornBonusOf(const ArmyFieldFormula& formula) const;
    std::string FixedText(const ArmyField& field) const;
    std::string NumberText(const ArmyField& field) const;
    std::string CostText(const ArmyField& field) const;
    std::string BarracksText(const ArmyField& field, int index) const;
    std::string NeedText(const ArmyField& field) const;
    std::string RarityText(const ArmyField& field) const;
    static std::string ColoredBonus(const ArmyField& field, float bonus);

    Ref<Entity> EntityOf(const ArmyField& field) const;
    std::string NameWithLevel(const Ref<BuildingLevelType>& level) const;

    const Needs m;
};

namespace DeltaFieldVisualizersUtils {

/// As rows of numbers have it, with a dash as the sign of what is negative.
std::string FormatNumber(float value, std::string_view format);
/// Empty for no text.
std::string UnitText(LocalizationStringIds unit);
/// The meaning of the line's number. Throws DeltaFieldValueProviderException for a number without one.
const ArmyField::Meaning& MeaningOf(const ArmyField& field, const EntityResolver& resolver);

}  // namespace DeltaFieldVisualizersUtils

}  // namespace zarn
