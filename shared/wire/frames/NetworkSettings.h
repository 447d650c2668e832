#pragma once
#include <memory>
#include <set>

namespace zarn::net {

/// What a connection needs to know of message types, and its time limits in milliseconds.
class NetworkSettings {
 public:
    using Types = std::set<int>;

    // The sizes to which the buffers of a connection may grow.
    static constexpr int RECEIVER_ENCRYPTED_BUFFER_MAX_CAPACITY = 1'048'576;
    static constexpr int RECEIVER_UNZIPPED_BUFFER_MAX_CAPACITY = 2'097'152;
    static constexpr int SENDER_DECRYPTED_BUFFER_MAX_CAPACITY = 262'144;
    /// The longest wait for the bytes of one frame.
    static constexpr int NETWORK_READ_TIMEOUT = 180'000;

    int WriteTimeout = 30'000;
    int HeartbeatTimeout = 15'000;  // of silence, after which a heartbeat is sent

    /// May be sent while there is no session; none of them is numbered.
    static const Types& NotSessionedMessageTypes();
    /// Carry no number, and so are never confirmed or sent again.
    static const Types& NotEnumeratedMessageTypes();
    /// Do not count as the last message sent or received.
    static const Types& UnimportantMessageTypes();

    /// Travel compressed, on all connections. The server says at its welcome which ones they are.
    static std::shared_ptr<const Types> ZippedMessageTypes();
    static void SetZippedMessageTypes(Types types);
};

}  // namespace zarn::net
