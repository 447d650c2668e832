#pragma once
#include "shared/wire/frames/Ciphers.h"
#include "shared/wire/frames/NetworkSettings.h"
#include "shared/wire/frames/NetworkSocket.h"
#include "shared/wire/frames/SerializationManager.h"

// A frame is the length of its payload and the payload, which a session's cipher has gone over. Inside stand
// the type of the message and its body, which is compressed for some types. A length of 0 is a heartbeat.

namespace zarn::net {

class FrameWriter {
 public:
    /// The whole frame of a message; it is overwritten by the next one.
    std::span<const std::uint8_t> Write(const Message& message, ThreadSafeSerializationManagerV2& serializer,
                                        AbstractNetworkCryptoProvider& cipher);
    /// Without the header.
    int PlainLength() const { return m_plain.size(); }
    void ReleaseMemory() { *this = {}; }

 private:
    HolmvikByteBuffer m_plain;
    Bytes m_zipped, m_frame;
};

class FrameReader {
 public:
    /// Reads the message out of a payload.
    Ref<Message> Read(std::span<const std::uint8_t> payload, ThreadSafeSerializationManagerV2& serializer,
                      AbstractNetworkCryptoProvider& cipher);
    int PlainLength() const { return m_plainLength; }

 private:
    int m_plainLength = 0;
};

inline constexpr int HEADER_LENGTH = 4;
/// The four bytes of a length, and back.
std::array<std::uint8_t, HEADER_LENGTH> WriteHeader(int length);
int ReadHeader(std::span<const std::uint8_t, HEADER_LENGTH> header);

/// Waits for the next frame and reads its payload, which is empty for a heartbeat.
void ReadPayload(NetworkSocket& socket, Bytes& payload, const Stop& stop);

}  // namespace zarn::net
