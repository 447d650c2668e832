/*
 * Shows the grades of the selected building as a row of items, of which the player can choose one.
 * The controller turns the building's levels into a list of locked and new marks and gives it to
 * the panel. A press travels the other way as an index, to SelectGrade in the model, and the panel
 * marks the item only when the selection comes back from there. An item's position, the level's
 * position and the number of the grade are therefore one and the same and must stay so.
 */
#include "client/meta/entity/upgrade/GradePanel.h"

#include "client/data/army/ClientUpgradesUtils.h"
#include "client/data/army/PersistentArmyNewSystemRepository.h"
#include "client/layout/LayoutGroups.h"
#include "client/meta/entity/EntityInfoAbstractController.h"
#include "client/meta/entity/EntityInfoView.h"
#include "client/meta/entity/upgrade/Installer.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTweens.h"
#include "platform/ui/text/TextLabel.h"
#include "shared/battle/rules/BuildingLevelType.h"
#include "shared/battle/rules/BuildingType.h"

namespace zarn::entity {
namespace {

constexpr Color kSelectedColor{138 / 255.0f, 218 / 255.0f, 245 / 255.0f}, kNormalColor;
constexpr Seconds kColorChange{0.2}, kArrowMove{0.5};
/// In which the header is away, after a change of the building.
constexpr Seconds kDelayOfGrades{0.2};

const TemplateClass<EntityInfoGradeItemView> kEntityInfoGradeItemView;
const TemplateClass<EntityInfoGradePanelView> kEntityInfoGradePanelView;

class EntityInfoGradePanelController final : public EntityInfoAbstractController {
 public:
    EntityInfoGradePanelController(std::shared_ptr<EntityInfoScreenModel> model,
                                   const std::shared_ptr<EntityInfoView>& view,
                                   std::shared_ptr<ClientUpgradesUtils> upgrades,
                                   std::shared_ptr<PersistentArmyNewSystemRepository> news)
        : EntityInfoAbstractController(std::move(model)),
          m_panel(&view->Element<EntityInfoGradePanelView>()),
          m_upgrades(std::move(upgrades)),
          m_news(std::move(news)) {}

 private:
    void Subscribe() override {
        // An empty list hides the panel, so nothing from an earlier visit shows during the delay.
        m_panel->ShowGrades({}, 0);
        WhileOnScreen += Model->Selection().Subscribe([this](const EntitySelectionInfo& selection) {
            TaskUtils::HVForgetWithCancelling(Refresh(selection));
        });
        // These events change only the marks for new levels, so the panel is filled again without
        // the delay.
        const auto update = [this](const auto&) { ShowGrades(); };
        WhileOnScreen += m_news->NewBuildingLevels().ObserveAdd().Subscribe(update);
        WhileOnScreen += m_news->NewBuildingLevels().ObserveRemove().Subscribe(update);
        WhileOnScreen += m_panel->OnItemToggled.Subscribe(
            [this](int index) { Model->SelectGrade(static_cast<GradeIndex>(index)); });
    }

    Task<> Refresh(EntitySelectionInfo selection) {
        // A newer selection takes the place of a refresh that is still waiting. A mere change of
        // grade skips the delay and shows at once.
        const CancellationToken token = Changing.BeginAnew();
        if (selection.IsNewPrototype()) co_await Delay(kDelayOfGrades, token);
        ShowGrades();
    }

    void ShowGrades() const {
        // Read from the model and not passed in, because the news events call this too and carry
        // no selection.
        const EntitySelectionInfo& selection = Model->Selection().Value();
        std::vector<EntityInfoGradePanelView::Grade> grades;
        // The cast gives null for units, scrolls and an empty selection alike; the list then stays
        // empty and the panel is hidden.
        if (const auto* building = dynamic_cast<const BuildingType*>(selection.Prototype.get())) {
            for (const Ref<BuildingLevelType>& level : building->Levels)
                grades.push_back({.IsLocked = !m_upgrades->IsEntityOpened(*level),
                                  .IsNew = m_news->NewBuildingLevels().Contains(level)});
        }
        m_panel->ShowGrades(grades, static_cast<int>(selection.Grade));
    }

    const Live<EntityInfoGradePanelView> m_panel;
    const std::shared_ptr<ClientUpgradesUtils> m_upgrades;
    const std::shared_ptr<PersistentArmyNewSystemRepository> m_news;
};

}  // namespace

// The lock takes the place of the grade's label, and a locked grade cannot be pressed, so it never
// reaches SelectGrade from here.
void EntityInfoGradeItemView::SetAsLocked(bool isLocked) const {
    m_lock->SetActive(isLocked);
    m_grade->Object().SetActive(!isLocked);
    Button->SetInteractive(!isLocked);
}

void EntityInfoGradeItemView::SetAsSelected(bool isSelected) const {
    const Color& color = isSelected ? kSelectedColor : kNormalColor;
    TweenValue(*m_rim, &Image::Color, color, kColorChange);
    TweenValue(*m_grade, &TextLabel::Color, color, kColorChange);
}

void EntityInfoGradePanelView::OnCreated() {
    for (int index = 0; EntityInfoGradeItemView * item : Items()) {
        // The index is captured by value, so each item keeps its own number while the loop counts
        // on.
        m_presses +=
            item->Button->OnSinglePressEvent.Subscribe([this, index] { OnItemToggled.Raise(index); });
        ++index;
    }
}

void EntityInfoGradePanelView::ShowGrades(const std::vector<Grade>& grades, int selected) {
    // A single grade leaves nothing to choose, so the panel goes away and its items stay as they
    // were.
    m_root->SetActive(grades.size() > 1);
    if (grades.size() < 2) return;
    const std::vector<EntityInfoGradeItemView*> items = Items();
    for (int i = 0; i < std::ssize(items); ++i) {
        // The row has a fixed set of items, and those beyond the grades are switched off: with
        // five items and three grades, items 3 and 4 go.
        items[i]->SetActive(i < std::ssize(grades));
        if (i >= std::ssize(grades)) continue;
        items[i]->SetAsLocked(grades[i].IsLocked);
        items[i]->SetAsNew(grades[i].IsNew);
        items[i]->SetAsSelected(i == selected);
    }
    // Items may have come or gone, so the row is laid out before the arrow sets off towards one of
    // them.
    RecalculateLayoutsAround(*m_root);
    if (selected >= 0 && selected < std::ssize(items)) MoveArrow(*items[selected]);
}

void EntityInfoGradePanelView::MoveArrow(const EntityInfoGradeItemView& item) {
    // Two moves at once would both pull at the arrow's x, so the older one ends first.
    if (m_arrowMoves) m_arrowMoves->Kill();
    // As a child of the item the arrow needs no computed target: an x of 0 is the item's own
    // anchor, wherever the layout has put it.
    m_arrow->SetParent(&item.GetTransform());
    m_arrowMoves = MoveAnchoredTo(*m_arrow, Axis::X, 0, kArrowMove);
}

void UseGradePanel(Container& scene) { scene.BindInterfacesTo<EntityInfoGradePanelController>(); }

}  // namespace zarn::entity
