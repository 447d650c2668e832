#pragma once
#include "client/gui/animator/HVTweener.h"
#include "client/gui/elements/UIButton.h"
#include "client/gui/elements/UIElement.h"
#include "client/gui/widgets/Switches.h"
#include "client/meta/leagues/track/VprUtils.h"
#include "platform/ui/text/TextLabel.h"

// The pieces of the rating track, in the colours of the faction.
namespace zarn::leagues {

/// A part of the game that a step opens.
struct VprFeatureItemModel {
    LocalizationStringIds Title{};
    std::shared_ptr<const Sprite> Sprite;
};

struct VprStepsListItemModel {
    FactionEnum Faction{};
    int VprAmount = 0;  // the points that reach it
    int LeagueId = 0;
    bool IsLeagueStep = false, IsDivisionStep = false;  // the first one of them
    bool IsLast = false;
    Text DivisionNameId;
    std::string LocalizedDivisionName;
    std::vector<VprFeatureItemModel> FeatureItems;
};

/// Draws a step's piece of one long bar, which has round ends: it begins in the middle of the first step, and
/// ends in that of the last one.
class VprProgressBarView final : public Graphic {
 public:
    VprProgressBarView() { TakesHits = false; }

    struct Fill {
        float LastSeen = 0, Active = 0;
        bool IsFirst = false, IsLast = false;
    };
    void SetFill(const Fill& fill) { m_fill = fill; }
    /// What the player had before shows in that colour, and what is new in the other.
    void SetColors(const zarn::Color& lastSeen, const zarn::Color& active);
    void Draw(Painter& painter) override;
    void DataParts(DataFields& data);

 private:
    Fill m_fill;
    zarn::Color m_background, m_rim, m_lastSeen, m_active;
};

class VprCardView final : public UIElement {
 public:
    void SetFeature(const VprFeatureItemModel& feature) const;

 private:
    Part<Image> m_image{this, "Picture"};
    Part<TextLabel> m_titleText{this, "Text"};
};

class VprStepView final : public UIElement {
 public:
    void SetStep(const VprStepsListItemModel& step);
    void SetDivisionName(std::string_view name) const { m_divisionNameText->SetText(name); }
    void SetDivisionTitleVisibility(bool isVisible) const { m_divisionTitle->SetActive(isVisible); }
    /// Says whether the step has just been reached, once.
    bool SetProgress(const VprUtils::Neighbours& step, VprProgressBarView::Fill points);
    Task<> PlayStepReachedAnimationAsync() const;
    /// The step in the middle of the screen is the largest.
    void SetContainerScale(bool isExpanded, bool isImmediate);
    void DataParts(DataFields& data);

 private:
    struct Look {
        Color LastSeen, Active, Node;
        void DataParts(DataFields& data);
    };
    void OnDisabled() override;

    Part<TextLabel> m_vprAmount{this, "Amount"}, m_divisionNameText{this, "DivisionName"};
    Part<SceneObject> m_divisionTitle{this, "DivisionTitle"}, m_leagueBanner{this, "LeagueBanner"},
        m_divisionBanner{this, "DivisionBanner"}, m_iconPassed{this, "Passed"},
        m_iconUnreached{this, "Unreached"}, m_graphicsActive{this, "Reached"};
    Part<HVTweener> m_stepReachedAnimation{this, "ReachedAnimation"};
    Part<RectTransform> m_container{this, "Container"}, m_rewardGroup{this, "Cards"};
    Part<VprProgressBarView> m_progressBar{this, "Bar"};
    Part<Image> m_node{this, "Node"};
    std::vector<Live<VprCardView>> m_cards;
    LightOrDark<Look> m_looks;
    Map<int, Color> m_leagueColors;
    bool m_expanded = false, m_wasActivated = false;
};

}  // namespace zarn::leagues
