/*
 * Lays out the daily reward table and the messages with which a player takes, buys or moves on to
 * a reward. Each request has an answer of its own that carries a status but no reward and no new
 * state; the state travels in SetAccountEntrance, with both accounts and the date of the next
 * update. Taking a daily reward names the scale by EntranceEnum and no day, while taking a box or
 * buying a missed day sends a Day and no scale. The rows of the table point to a UniversalReward,
 * so what a day brings isn't stored in the row itself.
 */
#include "shared/protocol/rewards/EntranceRewards.h"

#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/rewards/Products.h"

namespace zarn {

// A status can be read only together with the type of its answer, as the codes start again at 1 in
// each: 1 is an item already taken in EntranceRewardTakeAnswer, but an update that came at the
// wrong time in EntranceUpdateAnswer. Requests and answers are numbered in pairs, from 1250 and
// 1251 up to 1256 and 1257, with SetAccountEntrance after them at 1258. MAP_VERSION takes number 4
// in EntranceUpdateAnswer, so that number isn't free for a field there.
RECORD(EntranceReward, Meta, "com.holmvik.zarn.entities.entrance", 502,
       {
           FIELD(1, Day),
           FIELD(2, EntranceEnum),
           FIELD(3, UniversalReward),
           FIELD(5, ScaleId),
           TEXT("EntranceReward{entranceEnum=<EntranceEnum:enum>, scaleId=<ScaleId>, day=<Day>, "
                "universalReward=<UniversalReward>} <Entity>"),
       })

RECORD(EntranceRewardTakeRequest, PlayerMessages, "com.holmvik.zarn.messages.entrance", 1250,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, EntranceEnum),
           FIELD(3, ServerSequenceNumber),
           TEXT("EntranceRewardTakeRequest{entranceEnum=<EntranceEnum:enum>} <Message>"),
       })

RECORD(EntranceRewardTakeAnswer, PlayerMessages, "com.holmvik.zarn.messages.entrance", 1251,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(EntranceRewardTakeRequest),
           TEXT("EntranceRewardTakeAnswer{} <ConfirmationMessage>"),
       })

RECORD(EntranceRewardTakeBoxRequest, PlayerMessages, "com.holmvik.zarn.messages.entrance", 1252,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Day),
           FIELD(3, ServerSequenceNumber),
           TEXT("EntranceRewardTakeBoxRequest{day=<Day>} <Message>"),
       })

RECORD(EntranceRewardTakeBoxAnswer, PlayerMessages, "com.holmvik.zarn.messages.entrance", 1253,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(EntranceRewardTakeBoxRequest),
           TEXT("EntranceRewardTakeBoxAnswer{} <ConfirmationMessage>"),
       })

RECORD(EntranceRewardBuyRequest, PlayerMessages, "com.holmvik.zarn.messages.entrance", 1254,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Day),
           FIELD(3, ServerSequenceNumber),
           TEXT("EntranceRewardBuyRequest{day=<Day>} <Message>"),
       })

RECORD(EntranceRewardBuyAnswer, PlayerMessages, "com.holmvik.zarn.messages.entrance", 1255,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(EntranceRewardBuyRequest),
           TEXT("EntranceRewardBuyAnswer{} <ConfirmationMessage>"),
       })

RECORD(EntranceUpdateRequest, PlayerMessages, "com.holmvik.zarn.messages.entrance", 1256,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           TEXT("EntranceUpdateRequest{} <Message>"),
       })

RECORD(EntranceUpdateAnswer, PlayerMessages, "com.holmvik.zarn.messages.entrance", 1257,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           MAP_VERSION(4),
           ANSWERS(EntranceUpdateRequest),
           TEXT("EntranceUpdateAnswer{} <ConfirmationMessage>"),
       })

RECORD(SetAccountEntrance, PlayerMessages, "com.holmvik.zarn.messages.entrance", 1258,
       {
           FIELD(1, AccountEntrance14),
           FIELD(2, AccountEntrance30),
           FIELD(3, ClientSequenceNumber),
           FIELD(4, ServerSequenceNumber),
           FIELD(5, UpdateDate),
           TEXT("SetAccountEntrance{updateDate=<UpdateDate>, accountEntrance14=<AccountEntrance14>, "
                "accountEntrance30=<AccountEntrance30>} <Message>"),
       })

}  // namespace zarn
