#pragma once
#include "client/gui/players/PlayerWidgets.h"
#include "client/meta/results/DuelResult.h"

namespace zarn {
inline namespace battle {
struct BattleSideStatistics;
struct HistorySideStatistics;
}  // namespace battle
}  // namespace zarn

// How results looked before they had a window of their own: the same data, told in another way. No screen of
// the game opens these.
namespace zarn::results::earlier {

/// A medal that falls into its place.
class PostCombatMedalView final : public UIElement {
 public:
    void SetMedal(MedalTypeEnum type, const MedalData& medal);
    /// Of a bonus that is used up; it wants to be called every second.
    void TryUpdateTimer() const;
    void PrepareAnimation() const;
    Task<> PlayAnimationsAsync(CancellationToken token) const;

 private:
    Part<PostcombatMedalView> m_medalNewView{this, "New"};  // which knows all icons
    Part<UIButton> m_button{this, "Back"};
    Part<Image> m_background{this, "Back"}, m_image{this, "Icon"};
    Part<SceneObject> m_lockImage{this, "Lock"};
    Part<TextLabel> m_rewardPoints{this, "Values"};
    std::optional<DateTime> m_expiredDateTime;
};

/// Victory or defeat, for whom, and how long it took.
class PostCombatHeaderView final : public UIElement {
 public:
    Part<UIProfileView> Profile{this, "Profile"};
    Part<UIAccountFactionInfoView> AccountFactionInfoView{this, "League"};

    void SetResult(const PostCombatData& data) const;

 private:
    Part<SwitchableImage> m_battleResultImage{this, "Wreath"}, m_flagImage{this, "Flag"};
    Part<TextLabel> m_battleResultText{this, "Result"}, m_timeText{this, "Time"},
        m_activity{this, "Activity"};
    Part<UIButton> m_activityHintButton{this, "About"};
};

/// A goal of a mission, with its reward at the end of the line.
class PostCombatObjectiveView final : public UIElement {
 public:
    Part<RectTransform> RewardLocation{this, "Reward"};

    /// What was reached before pays no more points.
    void SetObjective(const Goal& goal, bool isReached, bool isNew, bool isSurvival) const;
    void DataParts(DataFields& data);

 private:
    static std::string GetFormattedPointsString(int battlePassPoints, int rankPoints, const Color& color);

    Part<SwitchableImage> m_toggle{this, "Toggle"};
    Part<TextLabel> m_text{this, "Text"}, m_points{this, "Points"};
    Color m_activeColor, m_unActiveColor;
};

/// The stars of a mission and its goals.
class PostCombatPveView final : public UIElement {
 public:
    void Fill(const PostCombatData& data, rewards::CommonRewardsPool& cards);
    void Clear(rewards::CommonRewardsPool& cards) { cards.DeSpawnRewards(m_currentRewards); }

 private:
    Part<TextLabel> m_missionName{this, "MissionName"};
    NotCopied<std::vector<Live<rewards::UIMainCommonRewardView>>> m_currentRewards;
};

/// What a battle against players has brought: sums, medals, and one reward.
class PostCombatPvpView final : public UIElement {
 public:
    void Fill(const PostCombatData& data, const MedalDataFactory& medals, rewards::CommonRewardsPool& cards);
    void Clear(rewards::CommonRewardsPool& cards) { cards.DeSpawnRewards(m_currentReward); }
    /// The sums grow from what the battle itself has brought, and the medals come.
    Task<> PlayAsync(const PostCombatData& data, Seconds duration, CancellationToken token) const;

 private:
    void SetRewardPoints(int gold, int battlePassPoints, int arenaPoints) const;

    Part<TextLabel> m_coinsText{this, "Coins"}, m_bpPointsText{this, "BattlePassPoints"},
        m_arenaPointsText{this, "ArenaPoints"};
    Part<RectTransform> m_rewardLocation{this, "Reward"};
    NotCopied<std::vector<Live<rewards::UIMainCommonRewardView>>> m_currentReward;
};

/// A player's row in a table of the whole battle.
class UIMainBattleResultsPlayerStatisticsView final : public UIElement {
 public:
    Part<UIAvatarView> AvatarView{this, "Avatar"};
    Part<UINicknameView> NicknameView{this, "Nickname"};

    void Initiate(const BattleSideStatistics& side, const HistorySideStatistics& totals,
                  const Color& playerColor) const;

 private:
    Part<SceneObject> m_winTape{this, "Winner"};
    Part<Image> m_playerColor{this, "Color"};
    Part<SwitchableImage> m_factionIcon{this, "Faction"};
    Part<TextLabel> m_unitsText{this, "Units"}, m_buildingsText{this, "Buildings"},
        m_heroesText{this, "Heroes"};
};

}  // namespace zarn::results::earlier
