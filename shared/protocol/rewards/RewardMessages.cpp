/*
 * Lays out messages that tell the player about rewards and texts, and the requests and answers for
 * the rating window and the prototype check. Three notifications share a reward type and Products:
 * the common one has nothing more, the league one adds a faction and a league, and
 * VPRStepReachedNotification adds a faction and is the only record here with a domain. The two
 * requests are each paired with an answer through ANSWERS.
 */
#include "shared/protocol/rewards/RewardMessages.h"

#include "shared/protocol/rewards/Products.h"
#include "shared/protocol/rewards/ReactiveRewards.h"

namespace zarn {

// Numbers 1305 to 1313 are all taken here and 1300 to 1304 by the reactive reward messages, but
// they don't follow the order of the records: 1313 stands before 1309, and 1306 comes near the
// end. Shared members have their own number in each record, so Products is 2 here, 4 in
// LeagueRewardNotification and 3 in VPRStepReachedNotification. In ShowTextNotification, Message
// is a field of the record, so the quoted placeholder prints that text. Labels in a template
// needn't match the member: PlayerRateUs appears as isPlayerRateUs and Entities as prototypes,
// which matters when searching logs.
RECORD(CommonRewardNotification, PlayerMessages, "com.holmvik.zarn.messages.reward", 1305,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Products),
           FIELD(3, RewardType),
           FIELD(4, ServerSequenceNumber),
           TEXT("CommonRewardNotification{rewardType=<RewardType>, products=<Products>} <Message>"),
       })

RECORD(LeagueRewardNotification, PlayerMessages, "com.holmvik.zarn.messages.reward", 1308,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Faction),
           FIELD(3, League),
           FIELD(4, Products),
           FIELD(5, RewardType),
           FIELD(6, ServerSequenceNumber),
           TEXT("LeagueRewardNotification{rewardType=<RewardType>, products=<Products>, "
                "faction=<Faction:enum>, league=<League>} <Message>"),
       })

RECORD(VPRStepReachedNotification, PlayerMessages, "com.holmvik.zarn.messages.reward", 1313,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Faction),
           FIELD(3, Products),
           FIELD(4, RewardType),
           FIELD(5, ServerSequenceNumber),
           DOMAINS(DomainEnum::RATING),
           TEXT("VPRStepReachedNotification{rewardType=<RewardType>, products=<Products>, "
                "faction=<Faction:enum>} <Message>"),
       })

RECORD(ShowTextNotification, PlayerMessages, "com.holmvik.zarn.messages.reward", 1309,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Message),
           FIELD(3, ServerSequenceNumber),
           TEXT("ShowTextNotification{message='<Message>'}"),
       })

RECORD(RateUsNotification, PlayerMessages, "com.holmvik.zarn.messages.rate_us_window", 1310,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, ShowNativeWindow),
           FIELD(4, Url),
           TEXT("RateUsNotification{url='<Url>', showNativeWindow=<ShowNativeWindow>} <Message>"),
       })

RECORD(CloseRateUsWindowRequest, PlayerMessages, "com.holmvik.zarn.messages.rate_us_window", 1311,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, PlayerRateUs),
           FIELD(3, ServerSequenceNumber),
           TEXT("CloseRateUsWindowRequest{isPlayerRateUs=<PlayerRateUs>} <Message>"),
       })

RECORD(CloseRateUsWindowAnswer, PlayerMessages, "com.holmvik.zarn.messages.rate_us_window", 1312,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(CloseRateUsWindowRequest),
       })

RECORD(PrototypeCheckNewRequest, PlayerMessages, "com.holmvik.zarn.messages.reward.newPrototype", 1306,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Entities),
           FIELD(3, ServerSequenceNumber),
           TEXT("PrototypeCheckNewRequest{prototypes=<Entities>} <Message>"),
       })

RECORD(PrototypeCheckNewAnswer, PlayerMessages, "com.holmvik.zarn.messages.reward.newPrototype", 1307,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(PrototypeCheckNewRequest),
           TEXT("PrototypeCheckNewAnswer{} <ConfirmationMessage>"),
       })

}  // namespace zarn
