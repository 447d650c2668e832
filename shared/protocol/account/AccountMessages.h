#pragma once
#include "shared/wire/records/Message.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn::inline battle {
struct ModeStatistic;
}

namespace zarn {

struct DeleteAccountRequest : Message {
    RECORD_CLASS(DeleteAccountRequest)
    using Answer = struct DeleteAccountAnswer;
};

struct DeleteAccountAnswer : ConfirmationMessage {
    RECORD_CLASS(DeleteAccountAnswer)
    STATUSES(STATUS_CLAN_LEADER = 1)
};

/// How the player rates the game.
struct RateGameAnswer : Message {
    RECORD_CLASS(RateGameAnswer)
    int Value{};
};

/// The player has earned as much of a currency as there is to earn for now.
struct CurrencyLimitNotification : OutgoingMessage {
    RECORD_CLASS(CurrencyLimitNotification)
    int CurrencyId{};

    CurrencyLimitNotification() = default;
    explicit CurrencyLimitNotification(int currencyId) : CurrencyId(currencyId) {}
};

/// The player's new battle statistics.
struct StatisticsChangeNotification : OutgoingMessage {
    RECORD_CLASS(StatisticsChangeNotification)
    Map<FactionEnum, List<Ref<ModeStatistic>>> ModeStatisticsByFaction;
};

}  // namespace zarn
