#include "client/battle/input/placement/GHBuildingSet.h"

#include "client/battle/buildings/ClientBuildingHelper.h"
#include "client/battle/entities/BattleEntities.h"
#include "client/battle/input/IBattleHud.h"
#include "client/battle/input/InputSurroundings.h"
#include "client/battle/input/gestures/GestureManager.h"
#include "client/battle/input/layouts/UIBattleDispatcher.h"
#include "client/battle/input/placement/PreBuilding.h"
#include "client/battle/logic/AICommandHelper.h"
#include "client/battle/selection/UnitSelection.h"
#include "client/battle/units/ClientUnitHelper.h"
#include "client/phone/Vibro.h"
#include "core/geometry/Util3d.h"
#include "platform/input/UserInput.h"
#include "platform/window/Screen.h"

namespace zarn::view {

namespace {

constexpr int kMostBuildings = 100;

}  // namespace

GHBuildingSet::GHBuildingSet() = default;
GHBuildingSet::~GHBuildingSet() = default;

PreBuilding& GHBuildingSet::Building() const {
    if (!m_building) throw InvalidOperationException("No building is being placed");
    return *m_building;
}

void GHBuildingSet::CreatePreBuilding(const GHBuildingSetArgs& args) {
    Release();
    m_isRedeploy = args.IsRedeploy;
    m_isDragAndDrop = args.IsDragAndDrop && args.Data;
    m_building = std::make_unique<PreBuilding>(*args.Prototype, args.Data ? args.Data->Angle : -kMapRotation);
    PreBuilding& building = *m_building;
    building.Rules.RestrictionArea = m_restrictionArea;
    if (m_isDragAndDrop) return building.Locate(building.CellAround(GroundUnder(args.Data->ScreenPos)));
    if (args.Data) {
        building.Locate(args.Data->Cell);
    } else {
        building.LocateNear(building.CellAround(GroundUnder(Screen::Current().Size() / 2.0f)));
    }
    building.ShowConfirmPanel([this] { ButtonOkClick(); }, [this] { ButtonCancelClick(); });
}

void GHBuildingSet::ButtonOkClick() {
    const PreBuilding& building = Building();
    // The order waits for the next worker.
    if (!ClientUnitHelper::HasWorkers(Entities().OwnSide().Units()))
        BattleHud().Notify(InputNotice::NoAvailablePeasants, building.Position());
    if (CanOrder()) {
        const int angle = Util3d::NormalizeAngle360(BattleMap3DUtils::WorldAngleToLogicAngle(building.Angle));
        AICommandHelper::SendBuildingSet(building.Rules.Prototype.Id, m_isRedeploy, building.LocatedCell(),
                                         angle, ClientBattleContext::GenNextRequestId());
        Vibro::Event(VibroEventType::NotifySuccess);
        if (m_isRedeploy) Entities().OwnSide().BuildingRedeploy.DecrementCount(building.Rules.Prototype);
    } else if (!m_isDragAndDrop) {
        return;
    }
    ButtonCancelClick();
}

bool GHBuildingSet::CanOrder() const {
    const PreBuilding& building = Building();
    const BuildingLevelType& level = *building.Rules.Prototype.Levels[0];
    if (std::ssize(Entities().OwnSide().Buildings()) >= kMostBuildings) {
        BattleHud().Notify(InputNotice::ReachedMaximumNumberBuildings, building.Position());
    } else if (!m_isRedeploy && !BattleHud().CheckPrice(building.Rules.Prototype)) {
        Vibro::Event(VibroEventType::NotifyError);
    } else if (!ClientBuildingHelper::IsAccessibleLevelPrototype(level)) {
        BattleHud().NotifyContributionRequires(level);
    } else if (!building.Rules.CanDeploy(building.LocatedCell())) {
        BattleHud().Notify(InputNotice::BuildingCanNotBuildHere, building.Position());
    } else {
        return true;
    }
    return false;
}

void GHBuildingSet::ButtonCancelClick() {
    PlayerSelection().ClearSelection();
    Dispatcher().ActivateLayoutBySelection();
}

void GHBuildingSet::SetRestrictionArea(const RectI& area) {
    m_restrictionArea = area;
    if (!m_building) return;
    m_building->Rules.RestrictionArea = area;
    m_building->LocateNear(m_building->LocatedCell());
}

void GHBuildingSet::ResetRestrictionArea() {
    m_restrictionArea = DeployRules::kUnlimited;
    if (m_building) m_building->Rules.RestrictionArea = m_restrictionArea;
}

Point2I GHBuildingSet::LocatedCell() const { return Building().LocatedCell(); }

RectI GHBuildingSet::LocatedRect() const { return Building().Rules.Footprint(LocatedCell()); }

int GHBuildingSet::Angle() const { return Building().Angle; }

GHBuildingSetArgs GHBuildingSet::SaveLayout() const {
    return {&Building().Rules.Prototype, m_isRedeploy, false, {{LocatedCell(), Angle()}}};
}

void GHBuildingSet::OnStop() {
    Release();
    m_building.reset();
    GHAbstractCameraControl::OnStop();
}

void GHBuildingSet::Release() {
    m_fingerId = kNoFinger;
    m_cameraMover.Stop();
    if (std::exchange(m_grip, std::nullopt)) Building().Drop();
}

void GHBuildingSet::OnShortTapBegan(const Gesture& gesture) {
    Release();
    if (Gestures().FingerCount() > 1) return GHAbstractCameraControl::OnShortTapBegan(gesture);
    if (!m_building || !BattleHud().IsBuildingSetDragEnabled()) return;
    m_fingerId = gesture.FingerId;
    if (m_isDragAndDrop) {
        m_grip = Vector3(0);
    } else if (m_building->IsUnder(gesture.Position)) {
        m_grip = m_building->Position() - GroundUnder(gesture.Position);
    }
}

void GHBuildingSet::OnTapDrag(const Gesture& gesture) {
    if (!m_grip || gesture.FingerId != m_fingerId) {
        Release();
        return GHAbstractCameraControl::OnTapDrag(gesture);
    }
    m_cameraMover.OnTapDrag(gesture);
    m_building->Carry(GroundUnder(gesture.Position) + *m_grip);
}

void GHBuildingSet::OnTapEnded(const Gesture& gesture) {
    if (gesture.FingerId != m_fingerId || Gestures().FingerCount() > 0)
        return GHAbstractCameraControl::OnTapEnded(gesture);
    // Also a click on the ghost itself, which may want it a cell further.
    const bool isClick = gesture.IsTap() && !m_isDragAndDrop;
    Release();
    if (isClick) m_building->Locate(m_building->CellAround(GroundUnder(gesture.Position)));
    if (m_isDragAndDrop) gesture.IsLost ? ButtonCancelClick() : ButtonOkClick();
}

void GHBuildingSet::OnUpdate() {
    if (!m_building) return;
    if (m_cameraMover.Update()) m_building->Carry(GroundUnder(m_cameraMover.GesturePosition()) + *m_grip);
    m_building->Update();
    if (BattleHud().IsBuildCancelEnabled()) LeaveForGroup();
}

/// The buttons of the groups are hidden meanwhile, but their keys come first when an enemy does.
void GHBuildingSet::LeaveForGroup() {
    for (int group = 1; group <= UnitSelection::UNIT_GROUP_CAPACITY; ++group) {
        const Key key{std::to_underlying(Key::Digit1) + group - 1};
        if (!UserInput::Current().WentDown(key) || PlayerSelection().GetGroup(group).IsEmpty()) continue;
        PlayerSelection().SetSelection(group);
        return Dispatcher().ActivateLayoutBySelection();
    }
}

}  // namespace zarn::view
