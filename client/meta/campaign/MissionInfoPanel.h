#pragma once
#include "client/gui/elements/UIButton.h"
#include "client/gui/widgets/Panels.h"
#include "client/meta/campaign/ChapterViews.h"

namespace zarn {
struct Goal;
}  // namespace zarn

namespace zarn::campaign {

/// Tells of the selected mission, and starts it. Its goals are the parts "Goal1" to "Goal3"; what is called
/// "Won" is seen once the mission is.
class CampaignMissionInfoPanelView final : public UIElement {
 public:
    Part<HeaderView> Header{this, "Header"};
    Part<FactionPanelView> FactionPanel{this, "Faction"};
    Part<CampaignStarsGroupView> StarsGroup{this, "Stars"};
    Part<TextLabel> Description{this, "Description"};
    Part<RectTransform> Rewards{this, "Rewards"};
    Part<UIButton> StartMissionButton{this, "Start"};

    void SetFaction(FactionEnum faction) const;
    void SetGoals(const List<Ref<Goal>>& goals) const;
    void SetWon(bool isWon) const;
    void DataParts(DataFields& data);

 private:
    Part<SceneObject> m_goalsTitle{this, "Goals"};
    LightOrDark<HeaderView::Colors> m_headerColors;
};

}  // namespace zarn::campaign
