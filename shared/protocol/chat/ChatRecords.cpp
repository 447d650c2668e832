/*
 * Describes the chat's four records to the wire layer: each RECORD gives a struct its group,
 * package and number, pairs its members with field numbers and sets the pattern of its text. The
 * records nest, as a ChatConfiguration holds RoomItems and a RoomItem holds Participants. The
 * header only declares HostAddress, so its definition comes in here, where the records with a Ref
 * to it are described. ChatConfiguration's pattern leaves out CommonRoom, Rooms, ServiceAddress
 * and VirtualHost.
 */
#include "shared/protocol/chat/ChatRecords.h"

#include "shared/protocol/session/HostAddress.h"

namespace zarn {

// Field numbers follow neither the struct's order nor the pattern's: Id is declared first in
// ChatPost but is field 3. Numbers may also have gaps: RoomItem goes from 3 to 5.
RECORD(ChatPost, CommonCore, "com.holmvik.zarn.entities.chat", 5016,
       {
           FIELD(1, Date),
           FIELD(2, FromSupport),
           FIELD(3, Id),
           FIELD(4, ReceiverAccountId),
           FIELD(5, SenderAccountId),
           FIELD(6, Text),
           TEXT("ChatPost{id=<Id>, text=<Text:300>, senderAccountId=<SenderAccountId>, "
                "receiverAccountId=<ReceiverAccountId>, date=<Date>, fromSupport=<FromSupport>}"),
       })

RECORD(Participant, PlayerMessages, "com.holmvik.zarn.entities.chat", 8012,
       {
           FIELD(1, AccountId),
           FIELD(2, Left),
           FIELD(3, Banned),
           TEXT("Participant{accountId=<AccountId>, left=<Left>, banned=<Banned>}"),
       })

RECORD(RoomItem, PlayerMessages, "com.holmvik.zarn.entities.chat", 8013,
       {
           FIELD(1, Jid),
           FIELD(2, Visible),
           FIELD(3, HostAddress),
           FIELD(5, Locked),
           FIELD(6, RoomParticipants),
           TEXT("RoomItem{jid=<Jid>, hostAddress=<HostAddress>, roomParticipants=<RoomParticipants>, "
                "visible=<Visible>, locked=<Locked>}"),
       })

RECORD(ChatConfiguration, PlayerMessages, "com.holmvik.zarn.entities.chat", 8011,
       {
           FIELD(1, CommonRoom),
           FIELD(2, Rooms),
           FIELD(3, ServiceAddress),
           FIELD(4, VirtualHost),
           FIELD(5, BanEndDate),
           FIELD(6, AccountIdsForPrivateRooms),
           FIELD(7, MinLeagueNumberForComplaints),
           FIELD(8, ChatLanguage),
           TEXT("ChatConfiguration{banEndDate=<BanEndDate>, "
                "accountIdsForPrivateRooms=<AccountIdsForPrivateRooms>, "
                "minLeagueNumberForComplaints=<MinLeagueNumberForComplaints>, "
                "chatLanguage=<ChatLanguage>}"),
       })

}  // namespace zarn
