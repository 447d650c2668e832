/*
 * Shows the description of the selected entity with its feature cards, or with basic stat lines
 * where it has no cards. The controller calls EntityFacts::Show, which stores the prototype,
 * grade, opponent and cards, and ShowFacts draws from that stored state. Another choice of
 * opponent arrives through a subscription and runs ChangeOpponent, which calls the same ShowFacts
 * between two fades. The drawn cards are borrowed from a pool, and m_shownCards remembers them so
 * that the next ShowFacts can give them back before it spawns others.
 */
#include "client/meta/entity/info/InfoTab.h"

#include <ranges>

#include "client/data/army/PersistentEntitiesManipulator.h"
#include "client/gui/lists/FillRow.h"
#include "client/meta/entity/EntityInfoAbstractController.h"
#include "client/meta/entity/RightPanel.h"
#include "client/meta/entity/info/Installer.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "client/texts/Localizators.h"
#include "core/parameters/ParamNames.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTweens.h"
#include "shared/battle/rules/ScrollType.h"

namespace zarn::entity {
namespace {

const TemplateClass<EntityInfoCardsBlockView> kEntityInfoCardsBlockView;
const TemplateClass<ArmyEntityInfoScreenInfoTabView> kArmyEntityInfoScreenInfoTabView;

class ArmyEntityInfoScreenInfoTabController final : public EntityInfoAbstractController, public ILocalizable {
 public:
    using Interfaces = Types<ILocalizable>;
    struct Needs {
        std::shared_ptr<EntityInfoScreenModel> Model;
        std::shared_ptr<EntityInfoView> View;
        std::shared_ptr<PersistentEntitiesManipulator> Manipulator;
        EntityFacts::Needs Facts;
    };

    // The base class is initialized before m, so it copies the model while needs is still whole,
    // and the move comes after.
    explicit ArmyEntityInfoScreenInfoTabController(Needs needs)
        : EntityInfoAbstractController(needs.Model), m(std::move(needs)) {}

    void Localize() override { UpdateView(); }

 private:
    void Subscribe() override {
        // Made once and kept while the tab is hidden, so that the chosen opponent is still there
        // when the same entity shows again.
        if (!m_facts) {
            m_facts.emplace(m.Facts, m.View->Element<ArmyEntityInfoScreenInfoTabView>(),
                            EntityFacts::Fading{});
        }
        UpdateView();
        // Another entity shows while the panel is away.
        WhileOnScreen +=
            m.View->Element<ArmyEntityInfoScreenRightPanelView>().Shown.Subscribe([this] { UpdateView(); });
        // Only a change of grade redraws at once. For another entity the redraw waits for Shown,
        // so the old text does not change before the player's eyes.
        WhileOnScreen += Model->Selection().Changes().Subscribe([this](const EntitySelectionInfo& selection) {
            if (selection.ChangeType == EntitySelectionInfoChangeType::GradeChanged) UpdateView();
        });
        const auto update = [this](const auto&) { UpdateView(); };
        WhileOnScreen += m.Manipulator->OnUpgradeChanged.Subscribe(update);
        WhileOnScreen += m.Manipulator->OnItemsChanged.Subscribe(update);
    }
    void Unsubscribe() override { m_facts->StopFading(); }
    void DisposeInternal() override {
        // Unsubscribe dereferences m_facts, so the base class finishes before the facts go.
        EntityInfoAbstractController::DisposeInternal();
        m_facts.reset();
    }

    void UpdateView() {
        const auto& [prototype, grade, change] = Model->Selection().Value();
        if (prototype) m_facts->Show(prototype, grade);
    }

    const Needs m;
    std::optional<EntityFacts> m_facts;
};

}  // namespace

EntityFacts::EntityFacts(Needs needs, ArmyEntityInfoScreenInfoTabView& view, Fading fading)
    : m(std::move(needs)), m_view(&view), m_fadingTimes(fading) {
    // The handler holds this, so the object must stay where it was built. m_choice is the last
    // member and so is destroyed first, before the state that the handler uses.
    m_choice =
        m_view->SelectedFactionView->DisplayFaction().Changes().Subscribe([this](FactionEnum opponent) {
            // Show stores m_opponent before it initializes the faction view, so hearing the same
            // faction back starts no fade.
            if (opponent != m_opponent) TaskUtils::HVForgetWithCancelling(ChangeOpponent(opponent));
        });
}

void EntityFacts::Show(Ref<Prototype> prototype, GradeIndex grade) {
    StopFading();
    // In another language, and at another level, the chosen opponent stays.
    if (std::exchange(m_prototype, prototype) != prototype)
        m_opponent = m.Rules->GetOppositeFactionOfPrototype(*prototype);
    m_grade = grade;
    // A fade that was stopped halfway leaves the cards half transparent, so full opacity is put
    // back here.
    m_view->Cards->Alpha = 1;
    m_cards = m.Cards->GetFeatureCards(*m_prototype);
    m_view->SelectedFactionView->Initialize(m_opponent);
    m_view->SelectedFactionView->SetActive(m_cards.IsFactionSpecific());
    std::string description = m.Upgrades->GetPrototypeNameAndDescription(*m_prototype).second;
    // Battles have more of a scroll than its card says.
    if (dynamic_cast<const ScrollType*>(m_prototype.get()))
        description += "\n\n" + Localized(LocalizationStringIds::SCROLL_USE_HINT);
    m_view->SetDescriptionText(std::move(description));
    ShowFacts();
}

/// The last choice counts.
Task<> EntityFacts::ChangeOpponent(FactionEnum opponent) {
    m_opponent = opponent;
    const CancellationToken token = m_fading.BeginAnew();
    // The cards change only between the fades, when they cannot be seen. If the first fade is
    // cancelled, this run does not reach ShowFacts, and the newer choice or the next Show draws
    // instead.
    co_await FadeTo(*m_view->Cards, 0, m_fadingTimes.Out)->Ended(token);
    ShowFacts();
    co_await FadeTo(*m_view->Cards, 1, m_fadingTimes.In)->Ended(token);
}

void EntityFacts::ShowFacts() {
    m.Rewards->DeSpawnRewards(m_shownCards);
    m_view->Cards->Object().SetActive(!m_cards.IsEmpty());
    if (m_cards.IsEmpty()) {
        // One group without a name, whose title the group view hides. The other branch passes no
        // groups, which clears lines left from an entity without cards.
        m_view->Fill({{.Fields = m.Lines->GetAllBasicFieldsForEntity(*m_prototype, m_grade)}});
    } else {
        m_view->Fill({});
        // Cards that do not depend on the opponent are kept under NONE.
        ShowCards(m_cards.Of(m_cards.IsFactionSpecific() ? m_opponent : FactionEnum::NONE, m_grade));
    }
    RecalculateLayoutsAround(m_view->Cards->Object());
}

void EntityFacts::ShowCards(const std::vector<ArmyEntityFeaturesListData>& groups) {
    std::vector<EntityInfoCardsBlockView*> blocks;
    if (groups.size() == 1) blocks = {&*m_view->SingleCardsBlock};
    if (groups.size() == 2) blocks = {&*m_view->LeftCardsBlock, &*m_view->RightCardsBlock};
    // There are places for two groups at most. With more, blocks stays empty, so all three blocks
    // are hidden and just the error tells of it.
    if (groups.size() > 2) {
        HVLogger::Error("There is more feature blocks",
                        {{CEParamNameI::Count, static_cast<int>(groups.size())}});
    }
    for (auto* block : {&*m_view->SingleCardsBlock, &*m_view->LeftCardsBlock, &*m_view->RightCardsBlock})
        block->SetActive(std::ranges::find(blocks, block) != blocks.end());
    // Both blocks get the row count of the longer one, so they end at the same height. The minimum
    // of 1 keeps a row of empty places for a group without cards.
    int rows = 1;
    for (std::size_t i = 0; i < blocks.size(); ++i) rows = std::max(rows, blocks[i]->RowsFor(groups[i]));
    for (std::size_t i = 0; i < blocks.size(); ++i)
        std::ranges::move(blocks[i]->Fill(groups[i], rows, *m.Rewards), std::back_inserter(m_shownCards));
}

int EntityInfoCardsBlockView::RowsFor(const ArmyEntityFeaturesListData& group) const {
    // Division rounded up: with 4 to a row, 5 cards give (5 + 4 - 1) / 4 = 2 rows, and 4 cards
    // give 1. The grid must have at least one column.
    return (static_cast<int>(group.Cards.size()) + CardsPerRow() - 1) / CardsPerRow();
}

auto EntityInfoCardsBlockView::Fill(const ArmyEntityFeaturesListData& group, int rows,
                                    rewards::CommonRewardsPool& pool) -> std::vector<Live<Card>> {
    m_title->SetText(group.Title);
    std::vector<Live<Card>> cards;
    FillRow("Entity/CardCell", std::views::iota(0, rows * CardsPerRow()), m_cells, m_grid->GetTransform(),
            [&](int index, const UIElement& cell) {
                // Places after the last card stay empty: 5 cards in 2 rows of 4 leave the cells 5,
                // 6 and 7 bare.
                if (index >= std::ssize(group.Cards)) return;
                const ArmyEntityFeatureCardData& card = group.Cards[index];
                cards.emplace_back(&pool.SpawnEntityCard(cell.GetTransform(), card.Sprite, card.IsLocked,
                                                         card.Text, card.Hint, card.Rarity));
                cards.back()->SetZeroPosition();
                cards.back()->ResizeByParent();
            });
    return cards;
}

void UseInfoTab(Container& scene) { scene.BindInterfacesTo<ArmyEntityInfoScreenInfoTabController>(); }

}  // namespace zarn::entity
