#pragma once
#include "client/gui/widgets/Panels.h"
#include "client/meta/results/PostCombatData.h"
#include "client/meta/results/Presentation.h"
#include "client/meta/rewards/CommonRewardsPool.h"
#include "platform/scene/NotCopied.h"

namespace zarn::results {

class PostCombatBattlePassView;

/// A goal of the mission, and the points that it has brought.
class PostcombatGoalView final : public UIElement {
 public:
    Part<UIButton> Line{this, "Line"};

    void SetGoal(const Goal& goal, bool isDone) const;
    void SetScore(int value) const;
    /// Ends when it stands in its place; the points count up behind that.
    Task<> AppearAsync(Pace pace, int score) const;

 private:
    Part<SwitchableImage> m_stateImage{this, "State"}, m_image{this, "Kind"};
    Part<TextLabel> m_text{this, "Text"}, m_scoreText{this, "Score"};
    Part<PostcombatFlashView> m_scoreChangeEffect{this, "Flash"};
};

/// What the first goal's points are multiplied by, for few losses in a short time.
class PostcombatBonusView final : public UIElement {
 public:
    Part<UIButton> Line{this, "Line"};

    void SetEnable(bool isEnabled) const;
    Task<> AppearAsync(Pace pace, float multiplier) const;
    void DataParts(DataFields& data);

 private:
    Part<SwitchableImage> m_stateImage{this, "State"};
    Part<TextLabel> m_text{this, "Text"}, m_multiplierText{this, "Multiplier"};
    Part<PostcombatFlashView> m_multiplierChangeEffect{this, "Flash"};
    Color m_disabledColor, m_enabledColor;
};

/// A star, what it takes, and the reward that it brings once.
class PostcombatStarView final : public UIElement {
 public:
    Part<StarView> Star{this, "Star"};
    Part<UIButton> Button{this, "StarButton"};
    Part<RectTransform> RewardRoot{this, "Reward"};

    void SetValue(int points) const { m_text->SetText(std::to_string(points)); }
    void SetScores(int battlePassPoints, int rating) const;
    void SetScoresEnabled(bool isEnabled) const;
    void HideScores() const { m_scores->SetActive(false); }
    Task<> ShineAsync(Pace pace, int index) const;

 private:
    Part<TextLabel> m_text{this, "Needed"}, m_battlePassScoreText{this, "Points"},
        m_scoreText{this, "Rating"};
    Part<SceneObject> m_scores{this, "Scores"};
    Part<PostcombatFlashView> m_openEffect{this, "Flash"};
};

/// What a mission has come to: its goals add up to points, and those light the stars.
class PostcombatMissionView final : public UIElement {
 public:
    using Card = rewards::UIMainCommonRewardView;

    struct Needs {
        std::shared_ptr<rewards::CommonRewardsPool> Cards;
        std::shared_ptr<RichHintUIService> Hints;
    };

    /// Shows everything as it is before the first point is counted.
    void Fill(const PostCombatData& data, const Needs& needs, Period& whileShown);
    /// After a defeat there are no stars to come. `battlePass` is null where there is none.
    Task<> PlayAsync(Pace pace, const PostCombatData& data, PostCombatBattlePassView* battlePass) const;
    void Clear(rewards::CommonRewardsPool& cards) { cards.DeSpawnRewards(m_cards); }

 private:
    std::vector<PostcombatGoalView*> Goals() const { return PartsNamed<PostcombatGoalView>(*this, "Goal"); }
    std::vector<PostcombatStarView*> Stars() const { return PartsNamed<PostcombatStarView>(*this, "Column"); }
    /// Null for a goal that brings no more than points.
    Card* CreateReward(const PostcombatStarView& star, const Goal& goal, bool isReceived,
                       rewards::CommonRewardsPool& cards) const;
    Task<> PlayGoalsAsync(Pace pace, const PostCombatData& data) const;
    Task<> AddToTotalAsync(Pace pace, int from, int to) const;
    Task<> PlayStarsAsync(Pace pace, const PostCombatData& data, PostCombatBattlePassView* battlePass) const;

    Part<TextLabel> m_name{this, "MissionName"}, m_totalText{this, "Total"};
    Part<PostcombatBonusView> m_bonus{this, "Bonus"};
    Part<PostcombatFlashView> m_totalChangeEffect{this, "TotalFlash"};
    Part<SceneObject> m_whyNoStars{this, "WhyNone"};
    NotCopied<std::vector<Live<Card>>> m_cards;  // a star's each, absent where it brings none
};

/// A reward that the player has just won comes out from behind its lock.
Task<> OpenRewardAsync(Pace pace, rewards::UIMainCommonRewardView& card, int delayInMilliseconds = 0);

}  // namespace zarn::results
