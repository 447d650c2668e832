#pragma once
#include "client/app/analytics/LoadingStateAnalyzer.h"

namespace zarn::net {

/// The steps of the logon; up to Completed their numbers are percent of the way. Some belong to older
/// versions, and keep their places so that measurements stay comparable.
ENUM(ClientLogonLoadingStatus, SignInToSocialProfile = 0, CheckBattleResumption = 1, Start = 2,
     LoadingServersConfig = 3, ChooseRegion = 5, ConnectToPrivateServer = 6, Registration = 10, Login = 12,
     PinCodeActivation = 15, EnterPinCode = 20, UseTemplate = 25, PumpQuest = 26, SendSystemEvent = 28,
     SetQuality = 30, ReceiveGeneralConfiguration = 35, CheckToNeedGoToUpdateClient = 37,
     UpdateAssetCatalog = 39, LoadAllDictionaries = 47, OnlineProfile = 53, ReceiveChangeEntities = 55,
     ReceiveUserConfiguration = 65, Localization = 70, TimeSynchronization = 75, PingBattleHosts = 78,
     LoginToChat = 80, SwitchToMainScene = 85, Completed = 100, WaitForMagicalWindow = 101,
     MagicalWindow = 102)

inline const LoadingStateType& LoadingStateTypeOf(ClientLogonLoadingStatus) {
    static const LoadingStateType type{"ClientLogonLoadingStatus", 1};
    return type;
}

}  // namespace zarn::net
