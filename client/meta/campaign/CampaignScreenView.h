#pragma once
#include "client/meta/campaign/ChapterViews.h"
#include "client/meta/campaign/ChaptersSwitcher.h"
#include "client/meta/campaign/MissionInfoPanel.h"
#include "platform/motion/Ease.h"

namespace zarn::campaign {

/// The map with its two panels. The chapters of a faction are the parts "Light1", "Light2" or "Dark1" and so
/// on.
class CampaignScreenView final : public UIElement {
 public:
    Part<CampaignMissionInfoPanelView> MissionInfoPanelView{this, "Info"};
    Part<CampaignChaptersSwitcherPanelView> ChaptersSwitcherPanelView{this, "Switcher"};

    std::vector<CampaignChapterView*> ChapterViewsOf(FactionEnum faction) const;
    /// A chapter that has no map takes the nearest one.
    void ShowChapter(FactionEnum faction, int chapterIndex);
    CampaignChapterView& CurrentChapterView() const { return *ChapterViewsOf(m_faction).at(m_chapterIndex); }

    // The panels come and go, and the map takes no input meanwhile. Each animation ends the one before it;
    // they say whether they have come to their own end.

    /// The map comes back from the mission. Without one there is nothing to tell of, and no panel for it.
    Task<bool> PlayShowAnimationAsync(const CampaignMissionView* mission);
    /// The map moves towards the mission.
    Task<bool> PlayHideAnimationAsync(const CampaignMissionView* mission = nullptr);
    void DataParts(DataFields& data);

 private:
    struct MapPlace {
        Vector3 Position;
        float Scale;
    };

    MapPlace PlaceOf(const CampaignMissionView& mission) const {
        return {mission.GetTransform().LocalPosition() * m_moveMultiplier, m_moveAnimationStartScale};
    }
    Task<bool> PlayAsync(HVTweener& panels, std::optional<MapPlace> mapPlace);
    Ref<Tween> MoveMapTo(MapPlace place) const;

    Part<RectTransform> m_map{this, "Map"};
    Part<HVTweener> m_show{this, "ShowTweener"}, m_hide{this, "HideTweener"};
    float m_moveAnimationStartScale = 1.15f, m_moveAnimationEndScale = 0.85f, m_moveMultiplier = -0.5f;
    Seconds m_moveAnimationDuration{0.8};
    Ease m_moveAnimationEase = Ease::InOutQuart;

    FactionEnum m_faction = FactionEnum::LIGHT;
    int m_chapterIndex = 0, m_animations = 0;
    Ref<Tween> m_move;
};

}  // namespace zarn::campaign
