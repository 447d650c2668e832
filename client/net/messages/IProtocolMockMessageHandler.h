#pragma once

namespace zarn {
struct Message;
}

namespace zarn::net {

/// Sees every message of the servers before the client does. Only a developer's run has one.
class IProtocolMockMessageHandler {
 public:
    virtual ~IProtocolMockMessageHandler() = default;
    /// False: the client never hears of the message.
    virtual bool HandleMessage(Message& message) = 0;
};

}  // namespace zarn::net
