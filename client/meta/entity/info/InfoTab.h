#pragma once
#include "client/data/army/ClientUpgradesUtils.h"
#include "client/data/army/EntityInfoUtils.h"
#include "client/layout/Grids.h"
#include "client/meta/entity/info/FeatureCards.h"
#include "client/meta/entity/info/StatRows.h"
#include "client/meta/faction/MainSelectedFactionView.h"
#include "client/meta/rewards/CommonRewardsPool.h"
#include "core/tasks/Period.h"

namespace zarn::entity {

/// Cards below a title, in rows that empty places fill up.
class EntityInfoCardsBlockView final : public UIElement {
 public:
    using Card = rewards::UIMainCommonRewardView;

    int RowsFor(const ArmyEntityFeaturesListData& group) const;
    /// Gives the cards, which go back to the pool later.
    std::vector<Live<Card>> Fill(const ArmyEntityFeaturesListData& group, int rows,
                                 rewards::CommonRewardsPool& pool);

 private:
    int CardsPerRow() const { return m_grid->ConstraintsCount; }

    Part<TextLabel> m_title{this, "Title"};
    Part<ManualGridGroup> m_grid{this, "Cells"};
    NotCopied<std::vector<Live<UIElement>>> m_cells;
};

/// What the entity is, and what it is good for; its most important numbers where there are no such cards.
class ArmyEntityInfoScreenInfoTabView final : public EntityInfoStatsWithInfoTabView {
 public:
    /// Chooses against whom it is good.
    Part<faction::MainSelectedFactionView> SelectedFactionView{this, "Opponent"};
    Part<CanvasGroup> Cards{this, "Cards"};
    /// One group of cards has the whole width.
    Part<EntityInfoCardsBlockView> SingleCardsBlock{this, "SingleCards"}, LeftCardsBlock{this, "LeftCards"},
        RightCardsBlock{this, "RightCards"};
};

/// Fills such a tab, and goes on when the player chooses another opponent.
class EntityFacts {
 public:
    struct Needs {
        std::shared_ptr<ClientUpgradesUtils> Upgrades;
        std::shared_ptr<EntityInfoUtils> Rules;
        std::shared_ptr<EntityInfoFeatureCardsModel> Cards;
        std::shared_ptr<DeltaFieldVisualDataConverter> Lines;
        std::shared_ptr<rewards::CommonRewardsPool> Rewards;
    };

    /// How long cards take to go and to come when the player chooses another opponent.
    struct Fading {
        Seconds Out{0.2}, In{0.2};
    };

    EntityFacts(Needs needs, ArmyEntityInfoScreenInfoTabView& view, Fading fading);

    void Show(Ref<Prototype> prototype, GradeIndex grade);
    void StopFading() { m_fading.End(); }

 private:
    Task<> ChangeOpponent(FactionEnum opponent);
    void ShowFacts();
    void ShowCards(const std::vector<ArmyEntityFeaturesListData>& groups);

    const Needs m;
    const Live<ArmyEntityInfoScreenInfoTabView> m_view;
    const Fading m_fadingTimes;
    Ref<Prototype> m_prototype;
    GradeIndex m_grade{};
    FeatureCards m_cards;
    FactionEnum m_opponent{};
    std::vector<Live<EntityInfoCardsBlockView::Card>> m_shownCards;
    Period m_fading;
    Subscription m_choice;
};

}  // namespace zarn::entity
