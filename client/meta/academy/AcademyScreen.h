#pragma once
#include "client/gui/elements/UIButton.h"
#include "client/gui/lists/CardScrolls.h"
#include "client/gui/widgets/Switches.h"
#include "platform/motion/Tween.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::academy {

/// The card of a mission.
class AcademyMissionView final : public ElasticScrollElementView {
 public:
    Part<TextLabel> Name{this, "Name"}, About{this, "About"};
    Part<RectTransform> RewardContainer{this, "Reward"};
    Part<UIButton> MissionButton{this, "Press"};

    void SetLook(FactionEnum faction, std::shared_ptr<const Sprite> icon) const;
    void SetNew(bool isNew) const { m_newHint->SetActive(isNew); }
    void DataParts(DataFields& data);

 private:
    Part<Image> m_icon{this, "Icon"};
    Part<SceneObject> m_newHint{this, "New"};
    UIFactionSpecificColor m_flag{this, "Flag"}, m_rewardHint{this, "RewardHint"};
};

/// A row of cards, of which the one in the middle is chosen. The last stands for the missions that are still
/// locked, as long as there are some.
class AcademyScreenView final : public UIElement {
 public:
    static constexpr Seconds FADE_DURATION{0.3};

    Part<UIButton> StartButton{this, "Start"};
    Part<ElasticScrollElementView> LockedMissions{this, "Locked"};
    Event<AcademyMissionView&> OnMissionButtonClicked;

    UIElasticScroll& ElasticScroll() const {
        return *Live(m_scroll->Object().GetComponent<UIElasticScroll>());
    }
    std::vector<AcademyMissionView*> MissionViews() const;

    /// Behind the others. SetUpScroll follows when all are there.
    AcademyMissionView& AddMission();
    void SetUpScroll(bool hasLockedMissions);
    /// Nothing is chosen on the way.
    void ScrollToMissionSmooth(const AcademyMissionView& mission);
    void ScrollToCardInstantly(ElasticScrollElementView& card);
    void SetStartButtonActive(bool isActive);

 private:
    Part<ScrollView> m_scroll{this, "Missions"};
    Part<AcademyMissionView> m_missionTemplate{this, "Mission"};
    Ref<Tween> m_fade;
};

}  // namespace zarn::academy
