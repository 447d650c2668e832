#pragma once
#include "client/gui/elements/UIElement.h"
#include "client/meta/talents/TalentPanelView.h"
#include "platform/ui/controls/RecyclingGrid.h"

namespace zarn {
class Container;
}  // namespace zarn

namespace zarn::talents {

/// A talent as it stands for the selected faction.
struct TalentPanelModel {
    std::shared_ptr<const TalentData> Talent;
    int Level = 0, VisualEffect = 0;
    TalentState State{};

    static TalentPanelModel For(std::shared_ptr<const TalentData> talent, FactionEnum faction);
};
/// Those that are open and have levels first, then the rarer and the more complete ones.
void SortForList(std::vector<TalentPanelModel>& talents);

class TalentsListGridAdapter final : public RecyclingGrid {
 public:
    void Set(std::vector<TalentPanelModel> talents, std::shared_ptr<const TalentsVisualDataConfig> visuals);
    void SetScrollEnabled(bool isEnabled) const { Scroll().SetEnabled(isEnabled); }
    /// The panels in sight, with the columns in which they stand.
    std::vector<std::pair<TalentPanelView*, int>> VisiblePanels() const;
    void DataParts(DataFields& data);

 protected:
    void OnCreated() override;
    std::shared_ptr<ViewsHolder> CreateCellViewsHolder() override;
    void UpdateCellViewsHolder(ViewsHolder& cell) override;

 private:
    struct Cell;

    std::string m_panelTemplate;
    std::shared_ptr<const TalentsVisualDataConfig> m_visuals;
    ItemStore<TalentPanelModel> m_talents;
};

class TalentsListView final : public UIElement {
 public:
    Part<TalentsListGridAdapter> GridAdapter{this, "Grid"};
};

void UseTalentsList(Container& scene);

}  // namespace zarn::talents
