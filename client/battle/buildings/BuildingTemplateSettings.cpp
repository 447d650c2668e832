#include "client/battle/buildings/BuildingTemplateSettings.h"

#include "client/art/Models.h"
#include "client/battle/buildings/ClientBuilding.h"
#include "client/battle/effects/effectors/OptionalObjectsHandler.h"

namespace zarn::view {

void BuildingTemplateSettings::OnCreated() {
    Show(IdleLoopObjects, false);
    Show(WorkLoopObjects, false);
}

void BuildingTemplateSettings::Show(const std::vector<std::string>& joints, bool shown) const {
    for (const std::string& joint : joints) art::FindJoint(Object(), joint)->Object().SetActive(shown);
}

void BuildingTemplateSettings::ShowWork(bool works) {
    if (IsFogDependent && m_isFogged) return;
    Show(WorkLoopObjects, works);
    if (!DontDisableIdleObjectsOnWork) Show(IdleLoopObjects, !works);
}

void BuildingTemplateSettings::ToWorkStart() {
    m_isWorked = true;
    ShowWork(true);
}

void BuildingTemplateSettings::ToWorkEnd() {
    m_isWorked = false;
    ShowWork(false);
}

void BuildingTemplateSettings::ToWorkPause() {
    if (m_isWorked) ShowWork(false);
}

void BuildingTemplateSettings::ToWorkResume() {
    m_isWorked ? ShowWork(true)
               : HVLogger::Error("BuildingTemplateSettings.ToWorkResume::The building is not working");
}

void BuildingTemplateSettings::ToIdle() {
    if (m_isFogged) return;
    Show(WorkLoopObjects, false);
    Show(IdleLoopObjects, true);
}

void BuildingTemplateSettings::ToGhostIdle() {
    Show(IdleLoopObjects, true);
    if (const auto* const optional = Object().GetComponent<OptionalObjectsHandler>())
        optional->SetOptionalObjectsActive(false);
}

void BuildingTemplateSettings::ToUpgradeStart() {
    if (!m_isFogged) Show(IdleLoopObjects, false);
}

void BuildingTemplateSettings::VisibleChanged(ClientBuildingVisibleState visibleState, bool isCameraVisible) {
    if (visibleState == ClientBuildingVisibleState::Fogged) {
        m_isFogged = true;
        m_lastWorkState = m_isWorked;
    }
    if (visibleState != ClientBuildingVisibleState::Visible) return;

    m_isFogged = false;
    if (!isCameraVisible && !IsFogDependent) return ShowWork(false);
    if (m_isWorked && !m_lastWorkState) return ShowWork(true);
    if (m_owner->ProcessState() != ClientBuildingProcessState::Constructing) ToIdle();
}

const Transform& BuildingTemplateSettings::MarkAnchor() const {
    const Transform* const anchor = art::FindJoint(Object(), "MarkAnchor");
    return anchor ? *anchor : GetTransform();
}

float BuildingTemplateSettings::BarOffset() const {
    const int level = m_owner->VisibleUpgradeLevel();
    if (level < std::ssize(BarOffsets)) return BarOffsets[level];
    HVLogger::Error(
        "BuildingTemplateSettings::There is no bar offset for the visible upgrade level",
        {{CEParamNameI::BuildingPrototypeId, m_owner->Prototype().Id}, {CEParamNameI::BuildingLevel, level}});
    return DEFAULT_BAR_OFFSET;
}

void BuildingElementsDeactivator::ToDeath(DestroyBuildingEnum) {
    for (const std::string& joint : DeactivateOnDeath)
        art::FindJoint(Object(), joint)->Object().SetActive(false);
}

void ClientBuildingUpgradeLevelTransformer::ToSetLevel(int level, bool disablePrev) {
    if (!HasUpgrade(level)) throw ArgumentOutOfRangeException(fmt::format("level={}", level));
    for (const std::vector<std::string>& joints : Upgrades) {
        for (const std::string& joint : joints) {
            const bool belongs = std::ranges::count(Upgrades[level], joint) > 0;
            if (belongs || disablePrev) art::FindJoint(Object(), joint)->Object().SetActive(belongs);
        }
    }
}

}  // namespace zarn::view
