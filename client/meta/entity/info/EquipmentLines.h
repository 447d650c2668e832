#pragma once
#include "client/data/army/stats/ArmyEntity.h"
#include "client/gui/elements/UIElement.h"
#include "platform/scene/NotCopied.h"

namespace zarn {
class DeltaFieldValueProvider;
class TextLabel;
}  // namespace zarn

namespace zarn::entity {

/// What an item, or a level of a set, does for one of its wearers.
struct DeltaFieldEquipmentData {
    struct SetLevel {
        bool IsActive = false;
        int Level = 0;
    };

    const ArmyField* Field;  // of the wearer's ArmyEntity
    int Value;
    std::optional<SetLevel> Set;
};

/// One line of it. A tap explains it.
class DeltaFieldEquipmentView final : public UIElement {
 public:
    void Fill(const DeltaFieldEquipmentData& data, const DeltaFieldValueProvider& values) const;

 private:
    Part<TextLabel> m_name{this, "Name"}, m_subName{this, "SubName"}, m_value{this, "Value"},
        m_level{this, "Level"};
};

/// A list of such lines, in a column.
class DeltaFieldsEquipmentView final : public UIElement {
 public:
    void SetData(const std::vector<DeltaFieldEquipmentData>& fields, const DeltaFieldValueProvider& values);

 private:
    NotCopied<std::vector<Live<DeltaFieldEquipmentView>>> m_lines;
};

}  // namespace zarn::entity
