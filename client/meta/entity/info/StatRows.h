#pragma once
#include "client/data/army/stats/DeltaFieldVisualDataConverter.h"
#include "client/gui/elements/UIElement.h"
#include "platform/scene/NotCopied.h"

namespace zarn {
class Image;
class ScrollView;
class TextLabel;
}  // namespace zarn

namespace zarn::entity {

/// One line of what is told of an entity. A tap explains it.
class ArmyEntityInfoScreenDeltaFieldView final : public UIElement {
 public:
    TYPE_NAME("ArmyEntityInfoScreenDeltaFieldView")
    void ConstructDeltaField(const DeltaFieldNewData& row) const;

 private:
    Part<Image> m_icon{this, "Icon"};
    Part<TextLabel> m_name{this, "Name"}, m_value{this, "Value"};
    OptionalPart<TextLabel> m_description{this, "Description"};
    OptionalPart<SceneObject> m_frame{this, "Frame"};
};

/// Such lines below a title, which can be empty.
class EntityInfoDeltaFieldsGroupView final : public UIElement {
 public:
    TYPE_NAME("EntityInfoDeltaFieldsGroupView")
    void Fill(const DeltaFieldGroupedData& group);

 private:
    Part<TextLabel> m_title{this, "Title"};
    NotCopied<std::vector<Live<ArmyEntityInfoScreenDeltaFieldView>>> m_rows;
};

/// A list of such groups.
class EntityInfoStatsTabView final : public UIElement {
 public:
    TYPE_NAME("EntityInfoStatsTabView")
    void Fill(const std::vector<DeltaFieldGroupedData>& groups);

 private:
    NotCopied<std::vector<Live<EntityInfoDeltaFieldsGroupView>>> m_groups;
};

}  // namespace zarn::entity
