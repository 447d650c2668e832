#pragma once
#include "client/gui/layers/ViewWindowLayer.h"
#include "client/meta/entity/EntityInfoScreenModel.h"
#include "client/meta/units/EntityOpenView.h"

namespace zarn {
class ClientUpgradesUtils;
}  // namespace zarn

namespace zarn::preview {
class ArmyPreviewView;
class PreviewTemplateCollection;
}  // namespace zarn::preview

namespace zarn::units {

/// What the window has to show, and what becomes of it.
class EntityOpenWindowModel {
 public:
    /// The player may look at other levels, and at the unit that comes with this one.
    IReadOnlyReactiveProperty<entity::EntitySelectionInfo>& Selection() const { return m_selection; }
    /// The level of the building that is new.
    GradeIndex UnlockedGradeIndex() const { return m_unlockedGradeIndex; }

    /// Also tells it when the prototype is the same. Without a grade, a building is at its first one.
    void SelectPrototype(Ref<Prototype> prototype, std::optional<GradeIndex> grade = {});
    void SelectGrade(GradeIndex grade);

    /// The window is open already, and begins anew.
    Event<> EntityChanged;
    /// The player goes on, and the window is empty.
    Event<> EntityDone;

 private:
    ReactiveProperty<entity::EntitySelectionInfo> m_selection;
    GradeIndex m_unlockedGradeIndex = GradeIndex::WithoutGrade;
};

/// Introduces a unit, a hero, a building or a scroll, on the stage and with what it is good for.
class EntityOpenWindowUILayer final : public ViewWindowLayer<EntityOpenView>, public IDisposable {
 public:
    struct Services {
        std::shared_ptr<EntityOpenWindowModel> Window;
        std::shared_ptr<ClientUpgradesUtils> Upgrades;
        std::shared_ptr<preview::ArmyPreviewView> Stage;
        std::shared_ptr<preview::PreviewTemplateCollection> Previews;
        entity::EntityFacts::Needs Facts;
    };

    EntityOpenWindowUILayer(const Needs& needs, Services services);
    void Dispose() override {
        m_animation.End();
        m_facts.reset();
    }
    void Localize() override;

 private:
    using Selection = entity::EntitySelectionInfo;

    void OnOpening(EntityOpenView& view) override;
    void Begin();
    Task<> ContinueAsync(CancellationToken token);

    void Show(const Selection& selection);
    void ShowGrades(const Selection& selection);
    void PutOnStage(const Selection& selection) const;
    Ref<Prototype> Related() const;

    const Services m;
    Period m_animation{WhileOpen};
    std::optional<entity::EntityFacts> m_facts;
};

}  // namespace zarn::units
