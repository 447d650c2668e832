#pragma once
#include <functional>

#include "client/data/army/PersistentUpgradesRepository.h"
#include "client/data/army/stats/ArmyEntity.h"

namespace zarn {

class ArmyEntitiesRepository;
class DeltaFieldValueProvider;
class EntityResolver;
class Sprite;

/// A line as it is shown.
struct DeltaFieldNewData {
    std::shared_ptr<const zarn::Sprite> Sprite;
    std::string Name, Value, Description;
    bool IsFramed = false;
    LocalizationStringIds Hint = kNoTextId;
};

struct DeltaFieldGroupedData {
    std::string Name;
    std::vector<DeltaFieldNewData> Fields;
};

ENUM(EntityInfoNewDeltaFieldValueSizeType, Small, Big)

/// Makes lines to show: all of them, those that matter most, and those that an upgrade changes. One that
/// cannot be told is logged and left out.
class DeltaFieldVisualDataConverter {
 public:
    using Levels = PersistentUpgradesRepository::Levels;
    struct Needs {
        std::shared_ptr<ArmyEntitiesRepository> Army;
        std::shared_ptr<DeltaFieldValueProvider> Values;
        std::shared_ptr<EntityResolver> Resolver;
    };

    explicit DeltaFieldVisualDataConverter(Needs needs) : m(std::move(needs)) {}

    /// Of the grade and, behind it, what holds for all grades.
    std::vector<DeltaFieldGroupedData> GetAllFieldsForEntity(const Prototype& entity, GradeIndex grade) const;
    /// Of the grade alone.
    std::vector<DeltaFieldNewData> GetAllBasicFieldsForEntity(const Prototype& entity,
                                                              GradeIndex grade) const;
    /// Between the levels up to the present one, which can be none, and those up to a later one. What the
    /// last of them brings for the first time is framed.
    std::vector<DeltaFieldNewData> GetDeltaFieldVisualDataNew(
        const Prototype& prototype, GradeIndex grade, const Levels& oldUpgrades, const Levels& newUpgrades,
        EntityInfoNewDeltaFieldValueSizeType valueSize) const;

 private:
    std::vector<DeltaFieldNewData> RowsOf(const ArmyFieldGroup& group) const;
    /// `fill` says whether there is anything to show.
    void AddRow(std::vector<DeltaFieldNewData>& rows, const ArmyField& field,
                const std::function<bool(DeltaFieldNewData&)>& fill) const;
    static std::string FormattedChange(const ArmyField& field, float oldValue, float newValue,
                                       EntityInfoNewDeltaFieldValueSizeType size);

    const Needs m;
};

}  // namespace zarn
