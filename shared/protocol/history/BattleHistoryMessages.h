/*
 * Defines four pairs of messages for looking at past battles: two pairs list them page by page,
 * two fetch a single history or card by BattleId. A request names its reply through Answer, so
 * code that knows the request type also knows which answer belongs to it. PublicBattleCard and
 * PublicBattleHistory are only declared here, so code that looks inside an answer's Refs must
 * include their definitions itself.
 */
#pragma once
#include "shared/wire/records/Message.h"
#include "shared/wire/types/CommonEnums.h"

// Lists come in pages, counted from 0; an empty page is behind the last one.

namespace zarn {

struct PublicBattleCard;
struct PublicBattleHistory;

ENUM(HistoryTypeEnum, ALL = 0, FAVORITES = 1)

/// Asks for battles of a faction and a type of mission; NONE is for all of them.
struct BattleHistoryListRequest : Message {
    RECORD_CLASS(BattleHistoryListRequest)
    using Answer = struct BattleHistoryListAnswer;
    // A request left at its defaults asks for the first page of all battles.
    FactionEnum FactionFilter = FactionEnum::NONE;
    MultiplayerMissionTypeEnum MultiplayerMissionTypeFilter = MultiplayerMissionTypeEnum::NONE;
    HistoryTypeEnum HistoryTypeFilter = HistoryTypeEnum::ALL;
    int Page{};
};

struct BattleHistoryListAnswer : ConfirmationMessage {
    RECORD_CLASS(BattleHistoryListAnswer)
    List<Ref<PublicBattleHistory>> BattleHistories;

    BattleHistoryListAnswer() = default;
    explicit BattleHistoryListAnswer(List<Ref<PublicBattleHistory>> battleHistories)
        : BattleHistories(std::move(battleHistories)) {}
};

/// Asks for battles of so many players; None is for all of them.
struct BattleHistoryFilteredListRequest : Message {
    RECORD_CLASS(BattleHistoryFilteredListRequest)
    using Answer = struct BattleHistoryFilteredListAnswer;
    // Written with zarn:: because the member has the same name as its type and hides it inside the
    // struct.
    zarn::MissionPlayersConfigEnum MissionPlayersConfigEnum{};
    int Page{};
};

struct BattleHistoryFilteredListAnswer : ConfirmationMessage {
    RECORD_CLASS(BattleHistoryFilteredListAnswer)
    List<Ref<PublicBattleHistory>> BattleHistories;
};

/// Looks for one battle.
struct BattleHistoryRequest : Message {
    RECORD_CLASS(BattleHistoryRequest)
    using Answer = struct BattleHistoryAnswer;
    Text BattleId;

    BattleHistoryRequest() = default;
    explicit BattleHistoryRequest(Text battleId) : BattleId(std::move(battleId)) {}
};

// Status numbers belong to their own answer: 1 is ACCESS_DENIED here but BATTLE_CARD_NOT_FOUND in
// BattleCardAnswer. Status 3 allows for an id that matches several battles, as there is room for
// just one BattleHistory.
struct BattleHistoryAnswer : ConfirmationMessage {
    RECORD_CLASS(BattleHistoryAnswer)
    STATUSES(ACCESS_DENIED = 1, BATTLE_NOT_FOUND = 2, MORE_THAN_ONE_BATTLE_FOUND = 3,
             REPLAY_FOUND_BUT_BATTLE_CARD_NOT_FOUND = 4)

    Ref<PublicBattleHistory> BattleHistory;

    BattleHistoryAnswer() = default;
    explicit BattleHistoryAnswer(Ref<PublicBattleHistory> battleHistory)
        : BattleHistory(std::move(battleHistory)) {}
};

struct BattleCardRequest : Message {
    RECORD_CLASS(BattleCardRequest)
    using Answer = struct BattleCardAnswer;
    Text BattleId;

    BattleCardRequest() = default;
    explicit BattleCardRequest(Text battleId) : BattleId(std::move(battleId)) {}
};

struct BattleCardAnswer : ConfirmationMessage {
    RECORD_CLASS(BattleCardAnswer)
    STATUSES(BATTLE_CARD_NOT_FOUND = 1)

    Ref<PublicBattleCard> BattleCard;
    // The constructor that takes a card leaves this at 0, so another value has to be set
    // afterwards.
    int BattleCardStatus{};

    BattleCardAnswer() = default;
    explicit BattleCardAnswer(Ref<PublicBattleCard> battleCard) : BattleCard(std::move(battleCard)) {}
};

}  // namespace zarn
