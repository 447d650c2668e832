#pragma once
#include "client/data/army/stats/DeltaFieldVisualDataConverter.h"
#include "client/gui/elements/UIElement.h"
#include "platform/scene/NotCopied.h"
#include "platform/ui/controls/ScrollView.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::entity {

/// One line of what is told of an entity. A tap explains it.
class ArmyEntityInfoScreenDeltaFieldView final : public UIElement {
 public:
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
    void Fill(const DeltaFieldGroupedData& group);
    void SetTitleEnabled(bool isEnabled) const;

 private:
    Part<TextLabel> m_title{this, "Title"};
    NotCopied<std::vector<Live<ArmyEntityInfoScreenDeltaFieldView>>> m_rows;
};

/// A list of such groups.
class EntityInfoStatsTabView : public UIElement {
 public:
    void Fill(const std::vector<DeltaFieldGroupedData>& groups);
    void ScrollToStart() const { m_list->SetScrolled({0, 0}); }

 protected:
    NotCopied<std::vector<Live<EntityInfoDeltaFieldsGroupView>>> Groups;

 private:
    Part<ScrollView> m_list{this, "List"};
};

/// One with a description above them.
class EntityInfoStatsWithInfoTabView : public EntityInfoStatsTabView {
 public:
    /// Where there are no tabs, it also takes their place.
    void SetupPanel(bool isSingle) const;
    /// Of the groups with these numbers; of none where there are more numbers than groups.
    void SetupDeltaFieldsGroupsTitles(bool isTitleEnabled, const std::vector<int>& groups) const;
    void SetDescriptionText(std::string description) const;
    void DataParts(DataFields& data);

 private:
    Part<TextLabel> m_description{this, "Description"};
    Part<SceneObject> m_singleBackground{this, "SingleTab"};
    float m_extendedOffset = 0, m_collapsedOffset = 0;  // from the upper edge of the panel
};

}  // namespace zarn::entity
