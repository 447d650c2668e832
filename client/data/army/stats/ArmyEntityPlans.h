#pragma once
#include "client/data/army/stats/ArmyEntity.h"

namespace zarn {

struct Prototype;
class SpriteAtlas;
inline namespace battle {
struct AbilityType;
enum class AbilityTypeEnum : int;
}  // namespace battle

/// What is told of the whole army, as a file has it: each line once, for everything that has such a number.
/// Its formulas name the parts of an entity: State and Weapon are the first armed ones, and for each level of
/// a building it is the Entity and its own State. Owner is the unit, the scroll or the building as a whole.
/// OnTheWay is the last state of a unit, in which some travel that fight in another.
class ArmyEntityPlans {
 public:
    static constexpr const char* NAME = "Army/Stats";

    ArmyEntity Make(const Prototype& prototype) const;
    void DataParts(DataFields& data);

 private:
    /// By the names of their models.
    struct Choice {
        std::vector<std::string> Only, Except;
        bool Has(const std::string& model) const;
        void DataParts(DataFields& data);
    };
    struct FieldPlan : ArmyField {
        Choice For;
        int MoreThan = 0;  // the line is left out unless its first number is
        void DataParts(DataFields& data);
    };
    struct GroupPlan {
        LocalizationStringIds Name = kNoTextId;
        bool IsBasic = false;
        std::vector<FieldPlan> Fields;
        void DataParts(DataFields& data);
    };
    struct HintPlan : ArmyFeatureHint {
        Choice For;
        std::vector<FieldPlan> FieldPlans;
        void DataParts(DataFields& data);
    };
    class Maker;

    ArmyFeatureHint HintOf(const AbilityType& ability) const;

    std::vector<GroupPlan> m_groups;
    std::vector<HintPlan> m_hints;
    /// What the abilities of heroes have in common.
    Map<AbilityTypeEnum, HintPlan> m_abilities;
    std::shared_ptr<SpriteAtlas> m_abilityIcons;
};

}  // namespace zarn
