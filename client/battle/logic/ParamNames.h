#pragma once
#include "core/parameters/ParamName.h"

// The names of parameters of battles.

namespace zarn {

// clang-format off
PARAM_NAMES(CEParamNameB,
    ShadowsEnabled, CloudsEnabled, SoundsEnabled, MusicEnabled, IsFastExecution, IsPvE,
    HaveAlliedPlayers, IsResumption)
PARAM_NAMES(CEParamNameF,
    PositionX, PositionZ)
PARAM_NAMES(CEParamNameI,
    HeaderId, TouchId, PointerId, GraphicsLevel, TipId, ServerTimePrev, ServerTimeNew, ReplayIndex,
    AllianceId, SideId, OwnSideId, BuffId, ScrollId, UnitId, UnitPrototypeId, BuildingId,
    BuildingPrototypeId, BuildingLevelPrototypeId, WeaponPrototypeId, BulletId, FireId, PersonId,
    UniTrainingLarvaId, MissionNumber, BiomeType, ResumptionTick, Tick, ResumeTick, ResumptionStartTime,
    LastTick, LastWorkingTick, BattleFinishTick, BattleSideFinishTick, ActualBattleFinishTick,
    MaxWorkingTick, StartMoveTick, FinishMoveTick, FastExecutionToTick, NewFastExecutionToTick,
    LastExecutableTick, LastTickClient, LastTickServer, TimeToBattleInitialize, TimeToCancelBattle,
    BattleContextVersion, ReproductionRequestId, NextRequestId, RequestIdPrev, RequestIdNew, Health,
    HealthMax, FpsMin, FpsMax, FpsAvg, ManagedRamMin, ManagedRamMax, ManagedRamAvg, AllocatedRamMin,
    AllocatedRamMax, AllocatedRamAvg)
PARAM_NAMES(CEParamNameI,
    ReservedRamMin, ReservedRamMax, ReservedRamAvg, ComplexMessagePingAvg, AICommExecFreezeTicksAvgFull,
    AICommExecFreezeTicksMax, AICommExecFreezeTicksMaxTick, AICommExecFreezeTicksAvg,
    AICommExecFreezeTicksCount, ComplexMessageCount, LogicFreezeTimeAvg, LogicFreezeTimeCount,
    LogicFreezeTimeAvgFull, LogicFreezeTimeMax, LogicFreezeTimeMaxTick, TickExecDurationAvg,
    TickExecDurationMin, TickExecDurationMax, TickExecDurationMaxTick, TickFreezeCount, StepId,
    DurationFromPrevStep, DurationFromFirstStep, ActiveQuestId, MarkerTypeId, BulletTargetType,
    UnitStateTypeId)
PARAM_NAMES(CEParamNameS,
    Cell, UnitStates, PlayerSessionId, DeltaTime, Initiator, Investigator, AllTips, Unit, Building,
    Mine, BuildingPrev, BuildingNew, BuildingGround, BattleMapInfo, MapTemplateFilename,
    EffectOptimizator, ActiveLayout, Selection, Shooter, DialogType, LogicInterval, FpsMinStats,
    FpsMaxStats, FpsStats, CpuStats, AICommExecFreezeStats, LogicFreezeStats, PlayersType, Difficulty,
    MeshName, MaterialName, RendererName, WidgetName, Model, TickFreezeStats, TickIntervalFreezeStats,
    ResumptionBattleType, AttachedComponents, ComponentInProcessing, ComponentInProcessingNew,
    BattleLogicFeatures, InconsistentBattleFeatures, ScreenCommand, LayoutType, LayerName, EntityStates,
    EntityStyles, EntityVisibleState, EntityCheckStates, EntityRequiredStates, EntityProcessState,
    EntityTaskType, ModelName)
// clang-format on

}  // namespace zarn
