#pragma once
#include "shared/protocol/serialization/Message.h"

namespace zarn {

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

}  // namespace zarn
