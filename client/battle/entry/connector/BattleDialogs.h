#pragma once
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/texts/LocalizationStringIds.h"

namespace zarn::view {

/// The numbers that the dialogs of the domain BATTLE_JOIN show.
ENUM(BattleLoadingErrorIds, LOGON_EXPECTED_SERVER_NOTIFICATION_NOT_RECEIVED = 1, SERVER_EXCEPTION,
     LOGON_PVP_OTHER_ERRORS, LOGON_PVE_OTHER_ERRORS, START_EXPECTED_SERVER_NOTIFICATION_NOT_RECEIVED,
     SERIALIZATION_ERROR, NO_BATTLE_ENDING_NOTIFICATION, START_BATTLE_OTHER_ERRORS,
     SESSION_RESTORE_CONNECTION_ERROR, SESSION_RESTORE_ANOTHER_CLIENT_SESSION,
     SESSION_RESTORE_BATTLE_HAS_NOT_STARTED, SESSION_RESTORE_OTHER_ERRORS)

namespace BattleDialogs {

inline DialogWindowContent Error(LocalizationStringIds header, BattleLoadingErrorIds id,
                                 TextOrId message = {}) {
    return {header, std::move(message), static_cast<std::uint16_t>(id)};
}
inline DialogWindowContent CannotConnect(BattleLoadingErrorIds id, TextOrId message = {}) {
    return Error(LocalizationStringIds::FAILED_TO_RECONNECT_TO_THE_BATTLE_SERVER, id, std::move(message));
}
inline DialogWindowContent CannotContinue(BattleLoadingErrorIds id) {
    return Error(LocalizationStringIds::SORRY_THE_BATTLE_CANNOT_BE_CONTINUED, id);
}
inline DialogWindowContent Cancelled() {
    return {
        LocalizationStringIds::BATTLE_CANCELED, LocalizationStringIds::OTHER_PLAYERS_COULD_NOT_CONNECT, {}};
}

}  // namespace BattleDialogs
}  // namespace zarn::view
