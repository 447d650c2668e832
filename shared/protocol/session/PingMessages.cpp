/*
 * Describes the messages that measure the connection and the clock, and the pair that reports a
 * client ready. Each RECORD block ties a struct of the header to a package, a number, its numbered
 * fields and the template of its text. PingHost is the building block: PingHostResult and
 * PingAccountInfo hold lists of it. A time request and its answer both carry RequestId, while
 * ReadyToActAnswer names its request through ANSWERS. The header only declares ReactiveRewardItem,
 * so the include above the records supplies the full type.
 */
#include "shared/protocol/session/PingMessages.h"

#include "shared/protocol/rewards/ReactiveRewards.h"

namespace zarn {

// FIELD also lists inherited members, such as the two sequence numbers. Its numbers don't set the
// order of the text: TimeSyncAnswer prints requestId first, though that is field 3. A placeholder
// is replaced by the member's value, so a PingHost for "a" that gave no answer reads
// PingHost{host='a', ping=-1}.
RECORD(Ping, PlayerMessages, "com.holmvik.zarn.messages.special", 100,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           TEXT("Ping{} <Message>"),
       })

RECORD(PingHost, CommonCore, "com.holmvik.zarn.entities.device", 5008,
       {
           FIELD(1, Host),
           FIELD(2, Ping),
           TEXT("PingHost{host='<Host>', ping=<Ping>}"),
       })

RECORD(PingHostResult, PlayerMessages, "com.holmvik.zarn.messages.authorization", 122,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Pings),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, LoginPing),
           DOMAINS(DomainEnum::MATCHING),
           TEXT("PingHostResult{pings=<Pings>, loginPing=<LoginPing>} <Message>"),
       })

RECORD(PingAccountInfo, CommonCore, "com.holmvik.zarn.entities", 5005,
       {
           FIELD(1, PingLevel),
           FIELD(2, PingsByServers),
           FIELD(3, PingsByRegions),
           TEXT("PingAccountInfo{pingLevel=<PingLevel>, pingsByServers=<PingsByServers>, "
                "pingsByRegions=<PingsByRegions>}"),
       })

RECORD(TimeSyncRequest, Utils, "com.holmvik.zarn.messages.special", 120,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, RequestId),
           FIELD(3, ServerSequenceNumber),
           TEXT("TimeSyncRequest{requestId=<RequestId>} <Message>"),
       })

RECORD(TimeSyncAnswer, CommonCore, "com.holmvik.zarn.messages.special", 121,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ReceiveTimestamp),
           FIELD(3, RequestId),
           FIELD(4, SendTimestamp),
           FIELD(5, ServerSequenceNumber),
           TEXT("TimeSyncAnswer{requestId=<RequestId>, receiveTimestamp=<ReceiveTimestamp>, "
                "sendTimestamp=<SendTimestamp>} <Message>"),
       })

RECORD(ReadyToActRequest, PlayerMessages, "com.holmvik.zarn.messages.authorization", 50,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           TEXT("ReadyToActRequest{} <Message>"),
       })

RECORD(ReadyToActAnswer, PlayerMessages, "com.holmvik.zarn.messages.authorization", 51,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           FIELD(4, WaitForReactiveRewardItems),
           ANSWERS(ReadyToActRequest),
           TEXT("ReadyToActAnswer{}<ConfirmationMessage>"),
       })

}  // namespace zarn
