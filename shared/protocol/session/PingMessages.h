#pragma once
#include "shared/wire/records/Message.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

struct ReactiveRewardItem;

/// The server sends it now and then, and the client answers with another one.
struct Ping : OutgoingMessage {
    RECORD_CLASS(Ping)
};

/// A host and how long it took to answer, in milliseconds; -1 when it did not.
struct PingHost : IObject {
    RECORD_CLASS(PingHost)
    Text Host;
    int Ping{};

    PingHost() = default;
    PingHost(Text host, int ping) : Host(std::move(host)), Ping(ping) {}
};

/// Tells the main server how far away the battle hosts are.
struct PingHostResult : Message {
    RECORD_CLASS(PingHostResult)
    List<Ref<PingHost>> Pings;
    Ref<PingHost> LoginPing;
};

/// How well an account reaches the servers.
struct PingAccountInfo : IObject {
    RECORD_CLASS(PingAccountInfo)
    Map<Text, PingLevelEnum> PingLevel{Present};  // by server
    List<Ref<PingHost>> PingsByServers{Present};
    Map<Text, int> PingsByRegions{Present};  // in milliseconds

    PingAccountInfo() = default;
    PingAccountInfo(Map<Text, PingLevelEnum> pingLevel, List<Ref<PingHost>> pingsByServers,
                    Map<Text, int> pingsByRegions)
        : PingLevel(std::move(pingLevel)),
          PingsByServers(std::move(pingsByServers)),
          PingsByRegions(std::move(pingsByRegions)) {}
};

struct TimeSyncRequest : Message {
    RECORD_CLASS(TimeSyncRequest)
    int RequestId{};
};

/// The server's clock, in milliseconds, when the request came and when this answer left.
struct TimeSyncAnswer : OutgoingMessage {
    RECORD_CLASS(TimeSyncAnswer)
    int RequestId{};
    std::int64_t ReceiveTimestamp{};
    std::int64_t SendTimestamp{};
};

/// The main scene is up and the client can take what the server has for it.
struct ReadyToActRequest : Message {
    RECORD_CLASS(ReadyToActRequest)
    using Answer = struct ReadyToActAnswer;
};

struct ReadyToActAnswer : ConfirmationMessage {
    RECORD_CLASS(ReadyToActAnswer)
    List<Ref<ReactiveRewardItem>> WaitForReactiveRewardItems;
};

}  // namespace zarn
