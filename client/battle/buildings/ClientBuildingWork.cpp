#include "client/battle/animation/BuildingAnimation.h"
#include "client/battle/buildings/ClientBuilding.h"
#include "client/battle/entities/BattleEntities.h"
#include "client/battle/entities/EventBuses.h"
#include "client/battle/entities/Neighbours.h"

namespace zarn::view {

using Process = ClientBuildingProcessState;

void ClientBuilding::ProcessStart(int duration) {
    CheckStanding(State::Processing | State::ProcessPaused);
    IncreaseVersion();
    m_processDuration = duration;
    m_progress = 0;
    m_states.Set(State::Processing);
    SetIndicatorIfOwnOrAlly(
        m_processState == Process::Upgrading ? Indicator::UpgradingIcon : Indicator::ConstructingIcon, true);
    DoAnimationEnabledChange();
    ChangeWorkState(WorkMethodCallerState::ProcessStart);
}

void ClientBuilding::SetProgress(float progress) {
    CheckStanding(State::Processing | State::ProcessPaused, State::Processing);
    m_progress = progress;
    SafeRaise(Buses::Building.BuildingProcessStateChanged, *this);
}

void ClientBuilding::ProcessPause() {
    CheckStanding(State::Processing, State::Processing);
    m_states.Set(State::ProcessPaused);
    DoAnimationEnabledChange();
}

void ClientBuilding::ProcessResume() {
    CheckStanding(State::Processing | State::ProcessPaused, State::Processing | State::ProcessPaused);
    m_states.Clear(State::ProcessPaused);
    DoAnimationEnabledChange();
}

void ClientBuilding::ProcessCompleted() {
    CheckStanding(State::Processing, State::Processing);
    if (m_processState == Process::Constructing) m_states.Set(State::Active);
    EndProcess();
}

void ClientBuilding::UpgradingStart(int duration) {
    CheckFinished(State::Processing | State::ProcessPaused);
    m_processState = Process::Upgrading;
    ProcessStart(duration);
    m_eventExecutor.Execute(&IBuildingUpgradable::ToUpgradeStart);
    m_animation->PlayUpgrade(m_upgradeLevel);
    Sounds().RaiseEventForBuilding(SoundEventType::BuildingUpgrade, *this);
    DoChanged(ClientBuildingChanges::States);
}

void ClientBuilding::UpgradingCancel() {
    if (m_processState == Process::Upgrading) m_states.Set(State::Active);
    m_animation->PlayIdle();
    InitializeVisualizators(m_visibleUpgradeLevel, true);
    EndProcess();
}

void ClientBuilding::EndProcess() {
    IncreaseVersion();
    m_processState = Process::None;
    m_states.Clear(State::Processing | State::ProcessPaused);
    m_processDuration = 0;
    m_progress = 0;
    SetIndicatorIfOwnOrAlly(Indicator::ConstructingIcon | Indicator::UpgradingIcon, false);
    DoAnimationEnabledChange();
    ChangeWorkState(WorkMethodCallerState::ProcessEnd);
    DoChanged(ClientBuildingChanges::States);
}

void ClientBuilding::SetUpgradeLevel(int level) {
    CheckFinished();
    IncreaseVersion();
    m_side->UpgradeBuilding(*this, std::exchange(m_upgradeLevel, level));
    if (IsVisibleForUser()) InitializeVisualizators(m_visibleUpgradeLevel = level, true);
    SafeRaise(Buses::Building.BuildingInfoUpdated, *this);
}

void ClientBuilding::RepairingStart() {
    CheckFinished(State::Repairing);
    m_repairLastTick = ClientBattleContext::CurrentTick();
    IncreaseVersion();
    m_states.Set(State::Repairing);
    SetIndicatorIfOwnOrAlly(Indicator::RepairingIcon, true);
    Sounds().RaiseEventForBuilding(SoundEventType::BuildingRepair, *this);
    DoChanged(ClientBuildingChanges::States);
}

void ClientBuilding::RepairingCompleted() {
    CheckFinished(State::Repairing, State::Repairing);
    IncreaseVersion();
    m_states.Clear(State::Repairing);
    RecalculateIndicators();  // buffs share the icon's place
    DoChanged(ClientBuildingChanges::States);
}

void ClientBuilding::SetRepairRequired(bool isRequired) {
    ProcessState() == Process::Constructing ? CheckStanding(State::Processing, State::Processing)
                                            : CheckFinished();
    m_isRepairRequired = isRequired;
}

void ClientBuilding::SetEnergy(bool isOn) {
    CheckStanding();
    IncreaseVersion();
    m_states.Set(State::LowPower, !isOn);
    ChangeWorkState(isOn ? WorkMethodCallerState::PowerOn : WorkMethodCallerState::PowerOff);
    m_eventExecutor.Execute(isOn ? &IBuildingEnergized::ToPowerOn : &IBuildingEnergized::ToPowerOff);
    DoAnimationEnabledChange();
    SetIndicators(Indicator::LowPowerIcon, !isOn);
    DoChanged(ClientBuildingChanges::States);
}

void ClientBuilding::ChangeWorkState(WorkMethodCallerState state) {
    using enum PlayAnimationWorkLoopCondition;
    const PlayAnimationWorkLoopCondition condition = m_animation->WorkLoopCondition;
    if (condition == HaveEnergy) return WorkWhilePowered(state);
    if (condition == UnitTraining) return WorkWhileTraining(state);
    if (state == WorkMethodCallerState::ProcessEnd)
        condition == Always ? TranslateToWorkStartState() : TranslateToIdleState();
}

void ClientBuilding::WorkWhilePowered(WorkMethodCallerState state) {
    const WorkState wanted = Is(State::Processing | State::LowPower) ? WorkState::None : WorkState::Start;
    if (std::exchange(m_workState, wanted) != wanted) {
        wanted == WorkState::Start ? TranslateToWorkStartState() : TranslateToWorkEndState();
    } else if (state == WorkMethodCallerState::ProcessEnd && wanted == WorkState::None) {
        TranslateToIdleState();
    }
}

void ClientBuilding::WorkWhileTraining(WorkMethodCallerState state) {
    using enum WorkMethodCallerState;
    const WorkState previous = m_workState;
    if (state != UnitTrainingEnd && state != UnitTrainingCancel && Is(State::UnitTraining)) {
        const bool canWork = !Is(State::Processing | State::LowPower);
        if (canWork == (previous == WorkState::Start)) return;
        m_workState = canWork ? WorkState::Start : WorkState::Pause;
        if (!canWork) return TranslateToWorkPauseState();
        return previous == WorkState::Pause ? TranslateToWorkResumeState() : TranslateToWorkStartState();
    }

    m_workState = WorkState::None;
    if (previous == WorkState::None) {
        if (state == ProcessEnd) TranslateToIdleState();
    } else if (state == UnitTrainingCancel) {
        TranslateToWorkCancelState();
    } else if (!IsHeadquarters() || m_trainingQueue.empty()) {
        TranslateToWorkEndState();
    }
}

void ClientBuilding::TranslateToIdleState() {
    m_eventExecutor.Execute(&IBuildingIdle::ToIdle);
    m_animation->PlayIdle();
}

void ClientBuilding::TranslateToWorkStartState() {
    Sounds().RaiseEventForBuilding(SoundEventType::BuildingTraining, *this);
    m_eventExecutor.Execute(&IBuildingWorkable::ToWorkStart);
    m_animation->PlayWorkLoop();
}

void ClientBuilding::TranslateToWorkEndState() {
    Sounds().StopEventForBuilding(SoundEventType::BuildingTraining, *this);
    m_eventExecutor.Execute(&IBuildingWorkable::ToWorkEnd);
    m_animation->PlayWorkEnd();
}

void ClientBuilding::TranslateToWorkCancelState() {
    Sounds().StopEventForBuilding(SoundEventType::BuildingTraining, *this);
    m_eventExecutor.Execute(&IBuildingWorkable::ToWorkCancel);
    m_animation->PlayWorkCancel();
}

void ClientBuilding::TranslateToWorkPauseState() {
    Sounds().StopEventForBuilding(SoundEventType::BuildingTraining, *this);
    m_eventExecutor.Execute(&IBuildingWorkPausable::ToWorkPause);
    m_animation->PlayIdle();
}

void ClientBuilding::TranslateToWorkResumeState() {
    Sounds().RaiseEventForBuilding(SoundEventType::BuildingTraining, *this);
    m_eventExecutor.Execute(&IBuildingWorkPausable::ToWorkResume);
    m_animation->PlayWorkLoop();
}

}  // namespace zarn::view
