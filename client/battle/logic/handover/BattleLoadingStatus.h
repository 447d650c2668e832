#pragma once
#include "client/app/analytics/LoadingStateAnalyzer.h"
#include "client/app/config/ClientContext.h"

// The steps into a battle and back. Their numbers are percent of the way.

namespace zarn::view {

ENUM(ClientBattleLoadingStatus, LoadingBattleEntity = 3, ReadyGoToBattle = 4, SwitchToBattleLoadingScene = 10,
     LoadingAssetBundles = 12, Connection = 13, Login = 16, WaitConnectionOtherPlayers = 20,
     WaitServerThatCreatesBattle = 21, LoadBattleSnapshotResource = 23, TimeSynchronization = 25,
     SetQuality = 26, SwitchToBattleScene = 27, BattleSceneAwake = 34, BattleInitialize = 35,
     BattleMapInstantiate = 40, BattleContextInitialize = 51, BattleSnapshotInitialize = 53, LoadingUI = 55,
     ObjectPoolInitialize = 60, BattleMapTreeInitialize = 65, CleanableObjectsInitialize = 67,
     OtherInitialization = 70, ActivationBattleObjects = 75, ExecutionFirstLogicTick = 77,
     LoadingBattleFromSnapshot = 78, WaitForOtherPlayersReadiness = 85, WaitForServerReadiness = 86,
     WaitToSynchroStartBattle = 95, Completed = 100)
ENUM(ClientReturnFromBattleLoadingStatus, SwitchToMainScene = 0, MainSceneAwake = 40, ReturnFromBattle = 60,
     Completed = 100)
ENUM(ClientReturnFromBattleReplayStatus, SwitchToMainScene = 0, MainSceneAwake = 40,
     ReturnFromBattleReplay = 60, Completed = 100)

inline const LoadingStateType& LoadingStateTypeOf(ClientBattleLoadingStatus) {
    static const LoadingStateType type{"ClientBattleLoadingStatus", 1};
    return type;
}
inline const LoadingStateType& LoadingStateTypeOf(ClientReturnFromBattleLoadingStatus) {
    static const LoadingStateType type{"ClientReturnFromBattleLoadingStatus", 1};
    return type;
}
inline const LoadingStateType& LoadingStateTypeOf(ClientReturnFromBattleReplayStatus) {
    static const LoadingStateType type{"ClientReturnFromBattleReplayStatus", 1};
    return type;
}

inline void SetLoadingStatus(ClientBattleLoadingStatus status) {
    ClientContext::LoadingStatus().SetState(status);
}

}  // namespace zarn::view
