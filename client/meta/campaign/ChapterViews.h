#pragma once
#include "client/gui/animator/HVTweener.h"
#include "client/gui/elements/UIButton.h"
#include "client/gui/widgets/CommonTutorialSlotView.h"
#include "client/gui/widgets/Panels.h"
#include "client/gui/widgets/ValueViews.h"
#include "shared/protocol/missions/BattleType.h"

namespace zarn::campaign {

/// The stars of a mission: its parts "Star1" to "Star3". "Score1" to "Score3" say how many points each takes.
class CampaignStarsGroupView final : public UIElement {
 public:
    /// The index of the star.
    Event<int> StarButtonPressed;

    void SetNumberOfGoldenStars(int count) const;
    void SetScore(int index, int value) const;
    /// The stars make room for them.
    void SetActiveScores(bool isActive) const;
    void DataParts(DataFields& data);

 protected:
    void OnCreated() override;

 private:
    struct StarPlace {
        float Y = 0, Scale = 1;
        void DataParts(DataFields& data);
    };
    StarPlace m_withScores, m_withoutScores;
};

/// A mission's marker on the map of its chapter.
class CampaignMissionView final : public UIElement {
 public:
    /// Markers appear one after the other.
    static constexpr Seconds kDelayBetweenMarkers{0.5};

    Part<HeaderView> Header{this, "Header"};
    Part<CampaignStarsGroupView> StarsGroup{this, "Stars"};
    Part<UIButton> Button{this, "Press"};
    Part<CommonTutorialSlotView> TutorialSlot{this, "Press"};

    void SetLook(FactionEnum faction, SinglePlayerMissionTypeEnum type, bool isLocked);
    bool IsLocked() const { return m_isLocked; }
    bool IsSelected() const { return m_isSelected; }

    /// Comes in after those before it, and larger if it is the selected one then.
    Task<> ShowAsync(int place, bool isSelected);
    void Hide() override;
    // A locked one cannot be selected.
    void Select();
    void Deselect();
    void DataParts(DataFields& data);

 protected:
    void OnDestroyed() override { m_coming.End(); }

 private:
    /// Takes the place of whatever else it plays.
    void Play(HVTweener& tweener) const;

    Part<SwitchableImage> m_flag{this, "Flag"};
    Part<HVTweener> m_show{this, "ShowTweener"}, m_showSelected{this, "ShowSelectedTweener"};
    Part<HVTweener> m_select{this, "SelectTweener"}, m_deselect{this, "DeselectTweener"};
    LightOrDark<HeaderView::Colors> m_headerColors;
    bool m_isLocked = false, m_isSelected = false;
    NotCopied<Period> m_coming;
};

/// The map of a chapter: its parts "Mission1", "Mission2" and so on, and the "Road1" that leads to each from
/// the one before.
class CampaignChapterView final : public UIElement {
 public:
    /// In the order of the missions, whichever of them is drawn on top.
    std::vector<CampaignMissionView*> MissionViews() const;
    std::vector<SwitchableImage*> RoadViews() const { return PartsNamed<SwitchableImage>(*this, "Road"); }
    void DataParts(DataFields& data);

 protected:
    void OnCreated() override;

 private:
    Vector2 m_firstRoadFrom{0};
    float m_roomForFlag = 0;  // from its middle to the end of a road
};

}  // namespace zarn::campaign
