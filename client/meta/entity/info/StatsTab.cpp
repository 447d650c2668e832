/*
 * Fills the stats tab of the right panel with the fields of the selected entity at its grade. A
 * new selection, an upgrade, a change of items or another language all end in the same Refresh,
 * which reads the selection from the model again, so no handler has to pass it along.
 */
#include "client/meta/entity/info/Installer.h"

#include "client/data/army/PersistentEntitiesManipulator.h"
#include "client/meta/entity/EntityInfoAbstractController.h"
#include "client/meta/entity/RightPanel.h"
#include "client/texts/Localizators.h"
#include "core/tasks/SafeInvoke.h"

namespace zarn::entity {
namespace {

/// Follows the selection, and whatever makes the entity better.
class ArmyEntityFieldsTabController final : public EntityInfoAbstractController, public ILocalizable {
 public:
    using Interfaces = Types<ILocalizable>;
    struct Needs {
        std::shared_ptr<EntityInfoScreenModel> Model;
        std::shared_ptr<EntityInfoView> View;
        std::shared_ptr<PersistentEntitiesManipulator> Manipulator;
        std::shared_ptr<DeltaFieldVisualDataConverter> Lines;
    };

    explicit ArmyEntityFieldsTabController(Needs needs)
        : EntityInfoAbstractController(needs.Model), m(std::move(needs)) {}

    void Localize() override { Refresh(); }

 private:
    void Subscribe() override {
        const auto refresh = [this](const auto&) { Refresh(); };
        WhileOnScreen += Model->Selection().Subscribe([this](const EntitySelectionInfo& selection) {
            Refresh();
            // Only another prototype takes the list back to its start, and only once its rows are
            // in. A new grade of the same one leaves the player's place in the list.
            if (selection.IsNewPrototype()) Tab().ScrollToStart();
        });
        WhileOnScreen += m.Manipulator->OnUpgradeChanged.Subscribe(refresh);
        WhileOnScreen += m.Manipulator->OnItemsChanged.Subscribe(refresh);
    }

    EntityInfoStatsTabView& Tab() const {
        return *m.View->Element<ArmyEntityInfoScreenRightPanelView>().StatsTab;
    }
    void Refresh() const {
        // Without a prototype the rows stay as they were.
        const auto& [prototype, grade, change] = Model->Selection().Value();
        if (prototype) Tab().Fill(m.Lines->GetAllFieldsForEntity(*prototype, grade));
    }

    const Needs m;
};

}  // namespace

void UseStatsTab(Container& scene) { scene.BindInterfacesTo<ArmyEntityFieldsTabController>(); }

}  // namespace zarn::entity
