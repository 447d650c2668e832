#include "client/battle/entry/loading/BattleLogonExchanges.h"

#include "client/app/HVSystemInfo.h"
#include "client/app/config/ClientConfigurationStatic.h"
#include "client/app/shell/BuildUtils.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "shared/protocol/battle/BattleInfo.h"

namespace zarn::view {
namespace {

using enum ConnectorStateErrors;
using Context = ClientBattleContext;

constexpr std::int8_t kSerializerFeature = 1;

ConnectorStateErrors ErrorOfRefusal(int status) {
    switch (status) {
        case LoginToBattleAnswer::STATUS_NOT_VALID_BATTLE_ID:
            // Battles that are over are soon forgotten.
            return Context::Session.IsLogoutToLogonScene ? DeniedByBattleFinished : DeniedByExceptionOnServer;
        case LoginToBattleAnswer::STATUS_BATTLE_EXCEPTION:
            return DeniedByExceptionOnServer;
        case LoginToBattleAnswer::STATUS_BATTLE_IDLE_TOO_LONG:
            return DeniedByBattleIdleTooLong;
        case LoginToBattleAnswer::STATUS_BATTLE_IS_FINISHED:
            return DeniedByBattleFinished;
        default:
            return Denied;
    }
}

}  // namespace

void CSBattleHandshakeSerializeFeatures::SendRequest() {
    const auto request = New<BattleHandshakeRequest>();
    request->EnabledFeatures.Add(kSerializerFeature);
    SendRequestMessageAsync(request);
}

void CSBattleLoginToBattle::SendRequest() {
    const auto request = New<LoginToBattleRequest>();
    request->BattleId = Context::Session.BattleId;
    request->PlayerSessionId = Context::Session.PlayerSessionId;
    request->GameSessionId = HVSystemInfo::Current().GameSessionId;
    request->SerializationVersionMap = Network().SerializationManager().Context().SerializationVersionMap();
    request->BuildType = BuildUtils::BuildType;
    SendRequestMessageAsync(request);
}

ConnectorStateErrors CSBattleLoginToBattle::DoMessageReceived(LoginToBattleAnswer& answer) {
    if (!answer.Confirm()) {
        const ConnectorStateErrors error = ErrorOfRefusal(answer.Status);
        const auto text =
            fmt::format("The server has not confirmed login to the battle (status={})", answer.StatusText());
        error == Denied ? HVLogger::Error(text, {}, EnumText(DomainEnum::BATTLE_JOIN))
                        : HVLogger::Warning(text);
        return error;
    }
    Context::Session.SessionId = answer.SessionId;
    Context::Session.ServerInfo = answer.ServerInfo;
    if (answer.SideId < 0) {
        HVLogger::ErrorFmt("LoginToBattleAnswer::Invalid sideId: {}", answer.SideId);
        return BadServerAnswer;
    }
    *m_info = {answer.SideId, answer.ResumptionInfo, nullptr};
    return Success;
}

int CSStartBattleNotificationReceiver::GetResponseTimeout() const {
    using namespace ClientConfigurationStatic;
    return Context::IsPvE() ? START_BATTLE_NOTIFICATION_PV_E_TIMEOUT : START_BATTLE_NOTIFICATION_PV_P_TIMEOUT;
}

ConnectorStateErrors CSStartBattleNotificationReceiver::DoMessageReceived(
    StartBattleNotification& notification) {
    Context::Session.Description->Alliances =
        ClientBattleDescriptionFactory::GetAlliancesInfo(notification.BattleScreenInfo->BattlePlayers);
    m_info->BattleScreenInfo = notification.BattleScreenInfo;
    return Success;
}

}  // namespace zarn::view
