#include "shared/protocol/history/BattleHistoryMessages.h"

#include "shared/protocol/history/BattleHistory.h"

namespace zarn {

RECORD(BattleHistoryListRequest, PlayerMessages, "com.holmvik.zarn.messages.history", 160,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(4, FactionFilter),
           FIELD(5, HistoryTypeFilter),
           FIELD(6, Page),
           FIELD(7, MultiplayerMissionTypeFilter),
           TEXT("BattleHistoryListRequest{factionFilter=<FactionFilter>, "
                "multiplayerMissionTypeFilter=<MultiplayerMissionTypeFilter>, "
                "historyTypeFilter=<HistoryTypeFilter>, page=<Page>} <Message>"),
       })

RECORD(BattleHistoryListAnswer, PlayerMessages, "com.holmvik.zarn.messages.history", 161,
       {
           FIELD(1, BattleHistories),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, Status),
           ANSWERS(BattleHistoryListRequest),
           TEXT("BattleHistoryListAnswer{battleHistories=<BattleHistories>} <ConfirmationMessage>"),
       })

RECORD(BattleHistoryFilteredListRequest, PlayerMessages, "com.holmvik.zarn.messages.history", 166,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, MissionPlayersConfigEnum),
           FIELD(3, Page),
           FIELD(4, ServerSequenceNumber),
           TEXT("BattleHistoryFilteredListRequest{"
                "missionPlayersConfigEnum=<MissionPlayersConfigEnum>, page=<Page>} <Message>"),
       })

RECORD(BattleHistoryFilteredListAnswer, PlayerMessages, "com.holmvik.zarn.messages.history", 167,
       {
           FIELD(1, BattleHistories),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, Status),
           ANSWERS(BattleHistoryFilteredListRequest),
           TEXT("BattleHistoryFilteredListAnswer{battleHistories=<BattleHistories>} "
                "<ConfirmationMessage>"),
       })

RECORD(BattleHistoryRequest, PlayerMessages, "com.holmvik.zarn.messages.history", 164,
       {
           FIELD(1, BattleId),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           TEXT("BattleHistoryRequest{battleId=<BattleId>} <Message>"),
       })

RECORD(BattleHistoryAnswer, PlayerMessages, "com.holmvik.zarn.messages.history", 165,
       {
           FIELD(1, BattleHistory),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, Status),
           ANSWERS(BattleHistoryRequest),
           TEXT("BattleHistoryAnswer{battleHistory=<BattleHistory>} <ConfirmationMessage>"),
       })

RECORD(BattleCardRequest, PlayerMessages, "com.holmvik.zarn.messages.history", 162,
       {
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, BattleId),
           TEXT("BattleCardRequest{battleId=<BattleId>} <Message>"),
       })

RECORD(BattleCardAnswer, PlayerMessages, "com.holmvik.zarn.messages.history", 163,
       {
           FIELD(1, BattleCard),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, Status),
           FIELD(5, BattleCardStatus),
           ANSWERS(BattleCardRequest),
           TEXT("BattleCardAnswer{battleCard=<BattleCard>, battleCardStatus=<BattleCardStatus>} "
                "<ConfirmationMessage>"),
       })

}  // namespace zarn
