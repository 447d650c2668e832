#pragma once
#include "client/gui/elements/UIButton.h"
#include "client/gui/widgets/Countdown.h"
#include "client/layout/Grids.h"
#include "client/meta/rewards/card/UIMainCommonRewardView.h"
#include "core/tasks/Period.h"
#include "platform/ui/controls/RecyclingList.h"
#include "platform/ui/controls/Slider.h"
#include "shared/protocol/quests/AccountQuests.h"

namespace zarn::pass {

/// A level of the season: the reward of the free track above, and that of the gold track below.
class BattlePassItemLevelView final : public UIElement {
 public:
    using Card = rewards::UIMainCommonRewardView;
    /// All that the cards of a track depend on.
    struct Content {
        Ref<AccountPrizeStep> Step;
        Ref<PrizeStepType> Reward;
        QuestStateEnum State{};
        int ChoiceRewardIndex = 0;
        bool IsLocked = false;
        LocaleEngineEnum Language{};

        bool operator==(const Content&) const = default;
    };
    struct Track {
        Track(View* view, const char* rewards, const char* choice)
            : Rewards(view, rewards), Choice(view, choice) {}
        Part<ManualGridGroup> Rewards;
        Part<SceneObject> Choice;  // marks rewards of which the player gets one
        std::vector<Live<Card>> Cards;
        Content Shown;
    };

    Track Free{this, "FreeRewards", "FreeChoice"}, Gold{this, "GoldRewards", "GoldChoice"};
    Part<UIButton> BuyPointsButton{this, "BuyPoints"};
    NotCopied<Period> Presses;

    void SetLevel(int level) const { m_level->SetText(std::to_string(level)); }
    /// Whether the player is on that level, and whether it is reached.
    void SetState(bool isSelected, bool isPassed) const;
    void SetProgress(float value) const { m_progress->SetValue(value); }
    /// Whether the free track brings the army of the Dark.
    void SetTutorialDarkFaction(bool isDark) const { m_darkFaction->SetActive(isDark); }
    /// 0 for nothing to buy.
    void SetNextLevelCost(int cost) const;
    /// How far the middle of its button is beyond the right edge.
    void SetNextLevelBuyPointsPosition(float fromEdge) const;

 private:
    Part<TextLabel> m_level{this, "Level"};
    Part<SceneObject> m_selected{this, "Selected"}, m_passed{this, "Passed"}, m_darkFaction{this, "Dark"};
    Part<Slider> m_progress{this, "Bar"};
};

/// The levels of the season, from left to right. Whoever fills them also empties those that go out of sight.
class BPPrizeStepsListAdapter final : public RecyclingList {
 public:
    /// With the index of the level, from 0. The view may show that level already, or another one.
    Event<BattlePassItemLevelView&, int> Filling;
    Event<BattlePassItemLevelView&> Emptying;

    /// How many rewards each has on its fuller track.
    void SetItems(std::vector<int> rewardCounts) { m_rewardCounts.ResetItems(std::move(rewardCounts)); }
    void Clear();
    /// Brings those in sight up to date.
    void UpdateItems() { m_rewardCounts.NotifyListChanged(); }
    void ScrollToBPLevel(int level) { ScrollTo(std::clamp(level, 1, ItemCount()) - 1, 0.5f, 0.5f); }
    void DataParts(DataFields& data);

 private:
    void OnCreated() override;
    void CollectItemsSizes(std::vector<double>& sizes) override;
    std::shared_ptr<ViewsHolder> CreateViewsHolder(int index) override;
    void UpdateViewsHolder(ViewsHolder& holder) override;
    void OnBeforeRecycle(ViewsHolder& holder, int newIndex) override;

    float m_defaultPrizeStepWidth = 317, m_extendedPrizeStepWidth = 515, m_fourPrizeStepWidth = 380;
    ItemStore<int> m_rewardCounts;
};

class BPPrizeStepsPanelView final : public UIElement {
 public:
    Part<UIButton> BuyPremiumButton{this, "BuyPremium"};
    Part<BPPrizeStepsListAdapter> Adapter{this, "Steps"};

    void SetIsPremium(bool isPremium) const;
    /// Nothing for a season without an end.
    void SetTimer(std::optional<std::string> time) const;

 private:
    Part<SceneObject> m_premiumActive{this, "PremiumActive"}, m_timer{this, "Season"};
    Part<TextLabel> m_time{this, "SeasonTime"};
};

}  // namespace zarn::pass
