#include "client/battle/testing/PictureComparison.h"

#include "client/battle/buildings/ClientBuilding.h"
#include "client/battle/combat/ClientBullet.h"
#include "client/battle/entities/BattleEntities.h"
#include "client/battle/hud/UIBattle.h"
#include "client/battle/hud/indicators/UIBattleIndicatorsView.h"
#include "client/battle/map/ClientGoldMine.h"
#include "client/battle/map/ClientTree.h"
#include "client/battle/objects/ClientBonusBox.h"
#include "client/battle/objects/ClientFlag.h"
#include "client/battle/stage/BattleStage.h"
#include "client/battle/testing/ViewDescription.h"
#include "client/battle/units/ClientCorpse.h"
#include "client/battle/units/ClientUnit.h"
#include "platform/render/Figure.h"
#include "platform/window/Screen.h"
#include "shared/battle/state/Battle.h"
#include "shared/battle/state/buildings/Building.h"
#include "shared/battle/state/buildings/QueueElement.h"
#include "shared/battle/state/combat/Bullet.h"
#include "shared/battle/state/sides/BattleSide.h"
#include "shared/battle/state/units/Unit.h"

namespace zarn::view {
namespace {

bool IsInPicture(const ClientEntity& view) {
    const Vector3 point = Stage().Camera.CachedCamera().WorldToScreenPoint(view.Position());
    const Screen& screen = Screen::Current();
    return point.z > 0 && Rect{0, 0, float(screen.Width()), float(screen.Height())}.Contains(Vector2(point));
}

/// Of some figures only a joint is hidden.
bool HasShownShape(const Figure& figure) {
    const Figure::Places places = figure.JointsInWorld();
    const std::vector<std::uint8_t>& joints = figure.GetBuild().Shape->Joints;
    return joints.empty() ||
           std::ranges::any_of(joints, [&](int joint) { return places[joint][0] != Vector4(0); });
}

bool IsDrawn(const ClientEntity& view) {
    return std::ranges::any_of(view.Object().GetComponentsInChildren<MeshRenderer>(),
                               [](const MeshRenderer* part) {
                                   const auto* const figure = dynamic_cast<const Figure*>(part);
                                   return part->IsActiveAndEnabled() && (!figure || HasShownShape(*figure));
                               });
}

class DrawnBattle {
 public:
    explicit DrawnBattle(const Battle& battle) {
        for (const ClientUnit* unit : Entities().Units) {
            if (!unit->IsDead() && !unit->IsPreCreated())
                ExpectDrawn("unit", *unit, unit->Prototype().ModelName, unit->IsVisibleForUser());
        }
        for (const ClientBuilding* building : Entities().Buildings) {
            if (!building->IsDead())
                ExpectDrawn("building", *building, building->Prototype().ModelName,
                            building->IsKnownToUser());
        }
        for (const ClientCorpse* corpse : Entities().Corpses)
            ExpectDrawn("corpse", *corpse, corpse->Object().Name, corpse->IsVisibleForUser());
        const auto expectAll = [this](std::string_view kind, const auto& views) {
            for (const ClientEntity* view : views) ExpectDrawn(kind, *view, view->Object().Name, true);
        };
        expectAll("gold mine", Entities().GoldMines);
        expectAll("tree", Entities().Trees);
        expectAll("flag", Entities().Flags);
        expectAll("chest", Entities().BonusBoxes);
        CompareShots(battle);

        for (const Ref<BattleSide>& side : battle.SidesOrdered) {
            for (const Ref<Unit>& unit : side->Units) {
                if (unit && unit->Life > 0) ComparePose(*unit);
            }
        }
        if (!ClientBattleContext::Session.IsSpectator) CompareHud(*battle.OwnSide);
    }

    std::vector<std::string> Differences;

 private:
    void ExpectDrawn(std::string_view kind, const ClientEntity& view, std::string_view name, bool isSeen) {
        const bool isDrawn = IsDrawn(view);
        if (isSeen && !isDrawn && IsInPicture(view)) Note("{} {}, a {}, is not drawn", kind, view.Id(), name);
        if (!isSeen && isDrawn) Note("{} {}, a {}, is drawn, though out of sight", kind, view.Id(), name);
    }

    void CompareShots(const Battle& battle) {
        std::set<int> flying;
        for (const Ref<Bullet>& shot : battle.Shots) {
            if (shot) flying.insert(shot->Id);
        }
        for (const ClientBullet* view : Entities().Bullets) {
            if (!flying.contains(view->Id()))
                Note("shot {}, a {}, has landed long ago", view->Id(), view->Object().Name);
        }
    }

    void ComparePose(const Unit& unit) {
        const ClientUnit* const view = Entities().Units.GetValueOrNull(unit.Id);
        if (!view || view->IsDead() || !view->IsVisible()) return;
        const std::string pose = PoseOf(view->Object());
        if (pose.contains("Death")) Note("unit {}, a {}, lies dead", unit.Id, unit.UnType->ModelName);
        const bool isGliding = unit.Moving && pose.contains("Idle");
        if (isGliding && view->ProcessState() == ClientUnitProcessState::Moving)
            Note("unit {}, a {}, glides in the pose {}", unit.Id, unit.UnType->ModelName, pose);
        if (!unit.Moving && view->ProcessState() != ClientUnitProcessState::Moving && pose == "Move")
            Note("unit {}, a {}, walks on the spot", unit.Id, unit.UnType->ModelName);
    }

    void CompareHud(const BattleSide& side) {
        auto& panel = Hud().Widget<UIBattleIndicatorsView>();
        const auto expect = [this](const char* what, const IndicatorView& shown, int simulated) {
            if (!shown.Object().IsActive()) return;
            const std::string text = shown.Object().GetComponentInChildren<TextLabel>()->ParsedText();
            if (std::atoi(text.c_str()) != simulated) Note("{}: {}, shown {}", what, simulated, text);
        };
        expect("gold", *panel.Gold, side.Gold);
        expect("lumber", *panel.Lumber, side.Lumber);
        expect("food", *panel.Food, side.FoodDemand);
        expect("mana", *panel.Mana, side.Mana);
        for (const Ref<Building>& building : side.Buildings) {
            const ClientBuilding* const view =
                building && building->Life > 0 ? Entities().Buildings.GetValueOrNull(building->Id) : nullptr;
            if (!view) continue;
            int ordered = building->CurrTrain ? 1 : 0, shown = 0;
            for (const Ref<QueueElement>& element : building->Queue) ordered += element->Count;
            for (const UnitTrainingQueueItem& item : view->UnitTrainingQueue()) shown += item.Count;
            if (ordered != shown) Note("queue of building {}: {}, shown {}", building->Id, ordered, shown);
        }
    }

    template <class... Values>
    void Note(fmt::format_string<Values...> text, Values&&... values) {
        Differences.push_back(fmt::format(text, std::forward<Values>(values)...));
    }
};

}  // namespace

std::vector<std::string> DifferencesOfPicture(const Battle& battle) {
    return DrawnBattle(battle).Differences;
}

void PictureWatch::Look() {
    constexpr int kMostFramesWithout = 6;
    if (!BattleEntities::Exists()) return;
    std::map<int, int> framesBefore = std::exchange(m_framesWithout, {});
    for (const ClientUnit* unit : Entities().Units) {
        if (unit->IsDead() || unit->IsPreCreated() || !unit->IsVisibleForUser() || !IsInPicture(*unit) ||
            IsDrawn(*unit))
            continue;
        if ((m_framesWithout[unit->Id()] = framesBefore[unit->Id()] + 1) > kMostFramesWithout)
            m_missing[unit->Id()] = fmt::format("unit {}, a {}", unit->Id(), unit->Prototype().ModelName);
    }
}

}  // namespace zarn::view
