// The finish conditions that look at how things are, on the field and on the screen.
#include "client/battle/buildings/ClientBuilding.h"
#include "client/battle/dialogs/UIBattleObjectivesDialog.h"
#include "client/battle/entities/BattleEntities.h"
#include "client/battle/heroes/BasicHeroAbility.h"
#include "client/battle/hud/UIBattle.h"
#include "client/battle/hud/indicators/UIBattleIndicatorsView.h"
#include "client/battle/selection/UnitSelection.h"
#include "client/battle/tutorial/FinishConditions.h"
#include "client/battle/tutorial/QuestCheckers.h"
#include "client/battle/units/ClientUnit.h"

namespace zarn::view::FinishConditions {
namespace {

Condition OfBuilding(const char* kind, int buildingId, std::function<bool(const ClientBuilding&)> test) {
    return {kind, [=] {
                const ClientBuilding* const building = Entities().Buildings.GetValueOrNull(buildingId);
                return !building || building->IsDead() || test(*building);
            }};
}

std::vector<ClientUnit*> LivingUnits(const Ids& unitIds) {
    std::vector<ClientUnit*> units;
    Entities().Units.GetValues(unitIds, units, true);
    std::erase_if(units, std::mem_fn(&ClientUnit::IsDead));
    return units;
}

Event<>* ClickOf(TopHeaderIndicatorType indicator) {
    UIBattleIndicatorsView& indicators = Hud().Widget<UIBattleIndicatorsView>();
    switch (indicator) {
        using enum TopHeaderIndicatorType;
        case Gold:
            return &indicators.GoldClicked;
        case Lumber:
            return &indicators.LumberClicked;
        case Food:
            return &indicators.FoodClicked;
        case Mana:
            return &indicators.ManaClicked;
        case Timer:
            return &indicators.TimerClicked;
    }
    HVLogger::ErrorFmt("Invalid value indicator ({})", indicator);
    return nullptr;
}

}  // namespace

Condition True() {
    return {"True", [] { return true; }};
}

Condition SuperWeaponUnavailable() {
    return {"SuperWeaponUnavailable", [] { return Entities().OwnSide().SuperWeaponReadyCount() == 0; }};
}

Condition BuildingHealth(int buildingId, int healthPercent) {
    return OfBuilding("BuildingHealth", buildingId, [=](const ClientBuilding& building) {
        return building.Health() >= building.PrototypeMaxHealth() * healthPercent / 100;
    });
}

Condition BuildingLevel(int buildingId, int level) {
    return OfBuilding("BuildingLevel", buildingId, [=](const ClientBuilding& building) {
        return building.UpgradeLevel() + (building.ProcessState() == ClientBuildingProcessState::Upgrading) >=
               level;
    });
}

Condition UnitsHealth(Ids unitIds, int percent, bool checkIfGreater) {
    const auto isReached = [=](const ClientUnit* unit) {
        const int health = unit->MaxHealth() == 0 ? 0 : unit->Health() * 100 / unit->MaxHealth();
        return checkIfGreater ? health >= percent : health <= percent;
    };
    return {"UnitsHealth", [=] { return std::ranges::all_of(LivingUnits(unitIds), isReached); }};
}

Condition HeroPassiveAbility(Ids unitIds) {
    return {"HeroPassiveAbility", [=] {
                std::vector<ClientUnit*> heroes = LivingUnits(unitIds);
                std::erase_if(heroes, [](const ClientUnit* unit) {
                    return !unit->Object().GetComponent<BasicHeroAbility>();
                });
                return heroes.empty() || std::ranges::any_of(heroes, [](const ClientUnit* hero) {
                           return hero->Object().GetComponent<BasicHeroAbility>()->IsPassiveAbilityActive();
                       });
            }};
}

Condition UnitsSelected(Ids unitIds, int count, bool exactCountMatch) {
    return {"UnitsSelected", std::bind_front(&GUIBattleTutorialHelper::CheckUnitsSelection,
                                             std::move(unitIds), count, exactCountMatch)};
}

Condition UnitGroupSet(const GroupUnits& group, Ids unitIds, int count, bool exactCountMatch) {
    return {"UnitGroupSet", [=, &group] {
                const int found = std::ranges::count_if(group.Units(), [&](const ClientUnit* unit) {
                    return !unit->IsDead() && std::ranges::count(unitIds, unit->Id()) > 0;
                });
                return exactCountMatch ? found == count : found >= count;
            }};
}

Condition ObjectivesWindow(bool active) {
    const auto wasActivated = std::make_shared<bool>();
    return {"ObjectivesWindow",
            [=] {
                if (!Hud().Widget<UIBattleObjectivesDialog>().IsOnScreen()) return *wasActivated;
                *wasActivated = true;
                return active;
            },
            [=](GUIBattleTutorialQuest&) {
                *wasActivated = false;
                return Subscription();
            }};
}

Condition ClickIndicator(TopHeaderIndicatorType indicator) {
    const auto wasClicked = std::make_shared<bool>();
    return {"ClickIndicator", [=] { return *wasClicked; },
            [=](GUIBattleTutorialQuest&) {
                Event<>* const clicked = ClickOf(indicator);
                return clicked ? clicked->Subscribe([=] { *wasClicked = true; }) : Subscription();
            }};
}

}  // namespace zarn::view::FinishConditions
