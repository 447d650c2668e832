#include "shared/protocol/session/PingMessages.h"

namespace zarn {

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

}  // namespace zarn
