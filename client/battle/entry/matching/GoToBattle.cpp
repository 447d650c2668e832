#include "client/battle/entry/matching/GoToBattle.h"

#include "shared/protocol/matching/MatchingMessages.h"
#include "shared/protocol/missions/MapDescription.h"

namespace zarn::view {

void GoToBattleNotificationReactor::Initialize() {
    m_sms->Subscribe<GoToBattleNotification>(
        [this](const GoToBattleNotification& notification) {
            if (GoToBattleHandler) GoToBattleHandler(notification);
        },
        Cts.Token());
}

GoToBattleNotificationReactor::IGoToBattleHandler GoToBattleNotificationReactor::HandlerFor(
    InitializationBattleType type) const {
    return [=, this](const GoToBattleNotification& notification) {
        GoToBattle(notification, type, std::nullopt, false);
    };
}

void GoToBattleNotificationReactor::Check(const GoToBattleNotification& notification) {
    if (notification.HostAddresses.IsEmpty() || !notification.HostAddresses[0] || !notification.Description)
        throw HVException("GoToBattleNotification names no battle server or no battle");
}

void GoToBattleNotificationReactor::GoToBattle(
    const GoToBattleNotification& notification, InitializationBattleType type,
    std::optional<std::vector<ClientBattleAllianceDescription>> allianceDescriptions,
    bool isBattlePvpTraining) const {
    Check(notification);
    m_connector->GoToBattle({.IsBattlePvpTraining = isBattlePvpTraining,
                             .BattleId = notification.Description->BattleId,
                             .HostAddress = notification.HostAddresses[0],
                             .Description = notification.Description,
                             .AllianceDescriptions = std::move(allianceDescriptions),
                             .PlayerSessionId = notification.PlayerSessionId,
                             .MinimapID = notification.MinimapId},
                            type, notification.BattleUrls);
}

}  // namespace zarn::view
