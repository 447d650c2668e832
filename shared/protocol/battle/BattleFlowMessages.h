#pragma once
#include "shared/wire/records/Message.h"

// What runs a battle once the players are in. All clients run the same simulation; the server tells them
// which commands to execute and up to which tick they may go on.

namespace zarn::inline battle {
struct BattleAlliance;
struct CRCInfo;
}  // namespace zarn::inline battle

namespace zarn {

/// The battle scene is built.
struct ClientReadyToPlay : Message {
    RECORD_CLASS(ClientReadyToPlay)
};

struct AppointStartMessage : OutgoingMessage {
    RECORD_CLASS(AppointStartMessage)
    std::int64_t Time{};  // of tick 0, on the server's clock in milliseconds
    int LastTick{};       // up to which the clients may run before the first commands come
};

/// The commands for one stretch of ticks.
struct ComplexBattleMessage : OutgoingMessage {
    RECORD_CLASS(ComplexBattleMessage)
    /// In milliseconds. Usually it is sent so long before its first tick is due.
    static constexpr int kLead = 250;
    /// One that is made later than this after that moment comes from servers that have stood still, so that
    /// nobody could act. Servers and clients then both take it to be due `kLead` after its `Time`.
    static constexpr int kLongestDelay = 1000;

    std::int64_t Time{};  // when it was made, on the server's clock in milliseconds
    int Tick{};           // the last tick of the stretch before
    int LastTick{};
    Array<Ref<Message>> Messages;  // in the order in which they are executed
};

struct BattleFinishNotification : ConfirmationMessage {
    RECORD_CLASS(BattleFinishNotification)
    STATUSES(STATUS_MISSION_TOO_LONG = 1, STATUS_MISSION_HANG_ON = 2, STATUS_MISSION_EXCEPTION = 3)

    Ref<BattleAlliance> Alliance;  // the winner, if there is one
    int LastTick{};

    BattleFinishNotification() = default;
    BattleFinishNotification(Ref<BattleAlliance> alliance, int lastTick)
        : Alliance(std::move(alliance)), LastTick(lastTick) {}
};

/// The clients' simulations no longer agree.
struct BattleLogicDesyncNotification : OutgoingMessage {
    RECORD_CLASS(BattleLogicDesyncNotification)
    int Tick{};       // whose checksums the server asks for
    bool InfoOnly{};  // or else the client must load the battle anew

    BattleLogicDesyncNotification() = default;
    explicit BattleLogicDesyncNotification(int tick) : Tick(tick) {}
};

struct BattleLogicDesyncInfoMessage : Message {
    RECORD_CLASS(BattleLogicDesyncInfoMessage)
    Ref<CRCInfo> CrcInfo;

    std::string ToString() const override;
};

struct BattleLogicDesyncDebugRequest : Message {
    RECORD_CLASS(BattleLogicDesyncDebugRequest)
};

}  // namespace zarn
