/*
 * Answers, by message type id, which messages may go without a session, which go unnumbered, which
 * do not count as activity and which are compressed. The first three sets are built on first use
 * and never change, so references to them stay valid and can be read from several threads. The
 * compressed set is the exception: it is shared by the whole process and can be replaced while
 * connections are running, so it is handed out as a shared pointer.
 */
#include "shared/wire/frames/NetworkSettings.h"

#include <atomic>

#include "shared/wire/types/MessageTypes.h"

namespace zarn::net {
namespace {

using Main = MessageTypesPlayerMessages;
using Battle = MessageTypesBattleLogic;
using Common = MessageTypes;
using Tcp = MessageTypesTCP;

std::atomic<std::shared_ptr<const NetworkSettings::Types>>& Zipped() {
    // Until SetZippedMessageTypes is called, CLIENT_ERROR is the one type in the set.
    static std::atomic<std::shared_ptr<const NetworkSettings::Types>> types =
        std::make_shared<const NetworkSettings::Types>(NetworkSettings::Types{Tcp::CLIENT_ERROR});
    return types;
}

}  // namespace

const NetworkSettings::Types& NetworkSettings::NotSessionedMessageTypes() {
    static const Types types{Battle::HANDSHAKE_ANSWER,
                             Battle::HANDSHAKE_REQUEST,
                             Main::HANDSHAKE_REQUEST,
                             Main::GREETING,
                             Main::LOGIN_REQUEST,
                             Main::REGISTRATION_REQUEST,
                             Main::SESSION_RESTORE_REQUEST,
                             Main::RETURN_FROM_BATTLE_REQUEST,
                             Battle::LOGIN_TO_BATTLE_REQUEST,
                             Battle::BATTLE_SESSION_RESTORE_REQUEST};
    return types;
}

const NetworkSettings::Types& NetworkSettings::NotEnumeratedMessageTypes() {
    static const Types types = [] {
        // Starting from a copy of the sessionless set keeps the rule that whatever may travel
        // without a session is also unnumbered; a type added there is taken over here.
        Types all = NotSessionedMessageTypes();
        all.insert({Main::ONLINE_PROFILE_REQUEST, Main::USE_TEMPLATE_REQUEST, Main::PUMP_QUEST_REQUEST,
                    Common::CLIENT_PAUSED_NOTIFICATION, Common::CLIENT_RESUME_NOTIFICATION, Common::PING,
                    Battle::CHECK_SOCKET, Common::TIME_SYNC_REQUEST, Main::GO_TO_BATTLE_CONFIRMATION});
        return all;
    }();
    return types;
}

const NetworkSettings::Types& NetworkSettings::UnimportantMessageTypes() {
    // This list stands on its own and has to be kept by hand: LOGIN_REQUEST is sessionless but not
    // named here, while WELCOME is named here but not among the sessionless ones.
    static const Types types{Battle::HANDSHAKE_ANSWER,
                             Battle::HANDSHAKE_REQUEST,
                             Main::HANDSHAKE_ANSWER,
                             Main::HANDSHAKE_REQUEST,
                             Main::GREETING,
                             Main::WELCOME,
                             Main::SESSION_RESTORE_REQUEST,
                             Main::SESSION_RESTORE_ANSWER,
                             Common::PING,
                             Common::EVENT_NOTIFICATION,
                             Battle::CHECK_SOCKET,
                             Common::GIVE_CLIENT_LOG,
                             Common::TIME_SYNC_REQUEST,
                             Common::TIME_SYNC_ANSWER,
                             Battle::BATTLE_SESSION_RESTORE_REQUEST,
                             Battle::BATTLE_SESSION_RESTORE_ANSWER};
    return types;
}

std::shared_ptr<const NetworkSettings::Types> NetworkSettings::ZippedMessageTypes() {
    // The caller keeps the set it got, even if another one is stored meanwhile; load again to see
    // the change.
    return Zipped().load();
}

void NetworkSettings::SetZippedMessageTypes(Types types) {
    // Replaces the whole set instead of adding to it. The old one is freed when its last reader
    // lets go.
    Zipped().store(std::make_shared<const Types>(std::move(types)));
}

}  // namespace zarn::net
