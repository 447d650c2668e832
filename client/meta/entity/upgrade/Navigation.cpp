#include "client/meta/entity/upgrade/Navigation.h"

#include "client/data/account/SelectedFactionRepository.h"
#include "client/data/army/ClientUpgradesUtils.h"
#include "client/data/army/PersistentArmyNewSystemRepository.h"
#include "client/gui/elements/CanvasGroupOf.h"
#include "client/meta/army/ArmyListRepository.h"
#include "client/meta/entity/EntityInfoAbstractController.h"
#include "client/meta/entity/upgrade/Installer.h"
#include "core/logging/HVLogger.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/PressMeaning.h"
#include "platform/ui/UiTweens.h"

namespace zarn::entity {
namespace {

constexpr Seconds kArrowFade{0.25};

const TemplateClass<EntityInfoScrollerButtonView> kEntityInfoScrollerButtonView;

class EntityInfoLeftRightSwitcherController final : public EntityInfoAbstractController {
 public:
    struct Needs {
        std::shared_ptr<EntityInfoScreenModel> Model;
        std::shared_ptr<EntityInfoView> View;
        std::shared_ptr<army::ArmyListRepository> Army;
        std::shared_ptr<PersistentSelectedFactionRepository> Factions;
        std::shared_ptr<ClientUpgradesUtils> Upgrades;
    };

    explicit EntityInfoLeftRightSwitcherController(Needs needs)
        : EntityInfoAbstractController(needs.Model), m(std::move(needs)) {}

 private:
    void Subscribe() override {
        WhileOnScreen += EntityInfoScrollerButtonView::ScrollEntityButtonPressed.Subscribe(
            [this](int direction) { Step(direction); });
        WhileOnScreen += Model->IsOnUpgradeMajorLvlScreenNow().Subscribe([this](bool isLevelUpShown) {
            for (auto* arrow :
                 m.View->Object().GetComponentsInChildren<EntityInfoScrollerButtonView>(Inactive::Include))
                arrow->SetActive(!isLevelUpShown);
        });
    }

    void Step(int direction) {
        const Ref<Entity> master = m.Upgrades->GetMasterPrototype(Model->Selection().Value().Prototype);
        Model->SelectPrototype(
            m.Army->GetNextScrolledPrototype(m.Factions->SelectedFaction().Value(),
                                             boost::dynamic_pointer_cast<Prototype>(master), direction));
    }

    const Needs m;
};

class EntityInfoSlaveButtonController final : public EntityInfoAbstractController {
 public:
    EntityInfoSlaveButtonController(std::shared_ptr<EntityInfoScreenModel> model,
                                    std::shared_ptr<EntityInfoView> view,
                                    std::shared_ptr<ClientUpgradesUtils> upgrades,
                                    std::shared_ptr<PersistentArmyNewSystemRepository> news)
        : EntityInfoAbstractController(std::move(model)),
          m_view(std::move(view)),
          m_upgrades(std::move(upgrades)),
          m_news(std::move(news)) {}

 private:
    void Subscribe() override {
        WhileOnScreen += Model->Selection().Subscribe([this](const EntitySelectionInfo&) { ShowButton(); });
        WhileOnScreen += m_view->SlaveButton->OnSinglePressEvent.Subscribe([this] {
            if (const Ref<Prototype> related = Related()) return Model->SelectPrototype(related);
            HVLogger::Error(
                "EntityInfoSlaveButtonController.OnButtonClick::Prototype can not be null in this case!");
        });
    }

    Ref<Prototype> Related() const {
        return boost::dynamic_pointer_cast<Prototype>(
            m_upgrades->GetRelatedPrototype(*Model->Selection().Value().Prototype));
    }

    void ShowButton() const {
        const Ref<Prototype>& selected = Model->Selection().Value().Prototype;
        const Ref<Prototype> related = selected ? Related() : nullptr;
        m_view->SlaveButton->Object().SetActive(related != nullptr);
        PressMeaning::Set(*m_view->SlaveButton, related ? related->Id : 0);
        m_view->SlaveNewIcon->SetActive(related && m_upgrades->IsRelatedPrototypePuppet(*selected) &&
                                        m_upgrades->IsEntityOpened(*selected) &&
                                        m_news->NewUnitsScrollsAndBuildings().Contains(related));
    }

    const std::shared_ptr<EntityInfoView> m_view;
    const std::shared_ptr<ClientUpgradesUtils> m_upgrades;
    const std::shared_ptr<PersistentArmyNewSystemRepository> m_news;
};

}  // namespace

void EntityInfoScrollerButtonView::OnCreated() {
    m_button->OnSinglePressEvent.Add(this, &EntityInfoScrollerButtonView::OnPressed);
}

Task<> EntityInfoScrollerButtonView::ShowWithFadeInternalAsync(CancellationToken token) {
    Show();
    return Fade(1, std::move(token));
}

Task<> EntityInfoScrollerButtonView::HideWithFadeInternalAsync(CancellationToken token) {
    const Live self(this);
    co_await Fade(0, std::move(token));
    if (self) Hide();
}

Task<> EntityInfoScrollerButtonView::Fade(float alpha, CancellationToken token) const {
    return FadeTo(CanvasGroupOf(*this), alpha, kArrowFade)
        ->Ended(std::move(token), TweenCancel::CompleteQuietly);
}

void UseNavigation(Container& scene) {
    scene.BindInterfacesTo<EntityInfoLeftRightSwitcherController>();
    scene.BindInterfacesTo<EntityInfoSlaveButtonController>();
}

}  // namespace zarn::entity
