#pragma once
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/gui/elements/UIButton.h"
#include "client/gui/elements/UIElement.h"
#include "client/gui/widgets/Switches.h"
#include "client/meta/rewards/card/UIMainCommonRewardView.h"
#include "platform/ui/controls/RecyclingList.h"
#include "platform/ui/controls/Slider.h"

namespace zarn::leagues {

/// How far a faction has come in a division.
struct DivisionProgress {
    float Normalized = 0;  // from 0 to 1
    int Rating = 0;
    bool IsHere = false;
};

/// A division as the list shows it to one of the factions.
struct LeaguesProgressItemModel {
    PersistentLeaguesRepository::Info Division;
    std::string Name, Hint;
    std::shared_ptr<const Sprite> Icon, Background;
    FactionEnum Faction{};
    bool IsPassed = false;
    LightOrDark<DivisionProgress> Progress;
    List<Ref<ProductItem>> Rewards;
    std::vector<CardInfo> Cards;  // what it opens
};

/// A bar that goes on from one division to the next, with a mark where the faction is.
class LeaguesProgressBarView final : public UIElement {
 public:
    /// Low ratings have no icon.
    void SetProgress(const DivisionProgress& progress, int minimalRatingToDraw) const;
    /// The bar of the selected faction is the upper one, and the larger.
    void SetIsSelected(bool isSelected) const;
    void DataParts(DataFields& data);

 private:
    struct Place {
        float Y = 0, Height = 0;
        Vector2 IconSize{0};
        void DataParts(DataFields& data);
    };

    Part<Slider> m_slider{this, "Bar"};
    Part<RectTransform> m_handler{this, "Mark"};
    Part<Image> m_handlerIcon{this, "MarkIcon"};
    Part<TextLabel> m_handlerText{this, "MarkText"};
    Place m_selected, m_other;
};

class UIMainLeaguesProgressItem final : public UIElement {
 public:
    Part<RectTransform> RewardContent{this, "Rewards"}, OpenCardContent{this, "Cards"};
    /// Whoever fills the list puts them there, and takes them away again.
    std::vector<Live<rewards::UIMainCommonRewardView>> RewardViews;

    void SetDivision(const LeaguesProgressItemModel& division) const;
    void DataParts(DataFields& data);

 private:
    Part<Image> m_leagueIcon{this, "Icon"}, m_leagueBackground{this, "Background"},
        m_openedPanelSeparator{this, "Separator"}, m_currentLeagueFrame{this, "Current"};
    Part<TextLabel> m_leagueName{this, "Name"}, m_leagueRating{this, "Threshold"}, m_openText{this, "Opens"};
    Part<SceneObject> m_rewardLabel{this, "RewardLabel"};
    Part<LeaguesProgressBarView> m_lightProgress{this, "Light"}, m_darkProgress{this, "Dark"};
    SpriteByFaction m_currentLeagueSprites;
    int m_minimalRatingToDraw = 1;
};

/// All divisions from left to right. Only those in sight have views.
class LeaguesProgressAdapter final : public RecyclingList {
 public:
    Event<UIMainLeaguesProgressItem&, const LeaguesProgressItemModel&> Filling;
    Event<UIMainLeaguesProgressItem&> Emptying;

    void SetItems(std::vector<LeaguesProgressItemModel> divisions) {
        m_data.ResetItems(std::move(divisions));
    }
    void DataParts(DataFields& data);

 private:
    void OnCreated() override;
    std::shared_ptr<ViewsHolder> CreateViewsHolder(int index) override;
    void UpdateViewsHolder(ViewsHolder& holder) override;
    void OnBeforeRecycle(ViewsHolder& holder, int newIndex) override;

    ItemStore<LeaguesProgressItemModel> m_data;
};

/// The chest of a league. It is collected when both armies have passed the league. Template
/// "Leagues/FactionReward".
class LeaguesFactionRewardView final : public UIElement {
 public:
    Part<UIButton> Button{this, "Press"};

    void SetUp(bool isPassedByLight, bool isPassedByDark) const;
    void DataParts(DataFields& data);

 private:
    Part<Image> m_chest{this, "Chest"}, m_collected{this, "Check"}, m_glow{this, "Glow"},
        m_lightIcon{this, "LightIcon"}, m_darkIcon{this, "DarkIcon"};
    Color m_activeColor, m_collectedColor;
};

/// The list, and beside it the crest of the army whose divisions it shows.
class LeaguesProgressView final : public UIElement {
 public:
    Part<LeaguesProgressAdapter> Adapter{this, "Divisions"};
    Part<CanvasGroup> LeaguesCanvasGroup{this, "Divisions"};
    Part<Image> CurrentDivisionIcon{this, "CurrentDivision"};
    /// The ids of those cards that the first division lists; all others are there from the start, too.
    std::vector<int> FirstDivisionCards;

    void SwitchFaction(FactionEnum faction) const;
    void DataParts(DataFields& data);

 private:
    Part<Image> m_lightFactionIcon{this, "LightIcon"}, m_darkFactionIcon{this, "DarkIcon"};
    UIFactionSpecificImage m_factionShieldImage{this, "Shield"};
    Color m_activeIconColor, m_inactiveIconColor;
};

}  // namespace zarn::leagues
