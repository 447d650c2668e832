/*
 * Turns messages into frames and back. FrameWriter serializes the type and the body, compresses
 * the body for some types, encrypts both and puts the length in front. ReadPayload takes the
 * length and the payload off the socket, and FrameReader then undoes the other steps in reverse.
 * The type is never compressed, since it tells the reader whether the body is, so both ends must
 * agree on the zipped types. The details of a failure grow from step to step.
 */
#include "shared/wire/frames/FrameCodec.h"

#include "platform/compression/Deflate.h"
#include "shared/utils/ParamNames.h"
#include "shared/wire/frames/NetworkErrors.h"

namespace zarn::net {
namespace {

/// Runs one step; a failure becomes one of the stream's, with the details at hand.
template <class Step>
auto Guard(const char* failure, const ParamsPairList& details, Step step) {
    try {
        return step();
    } catch (...) {
        // The caught exception goes along as the cause. The details hold what earlier steps found
        // out: a failure to unzip names the type of the message, but not yet its final length.
        throw NetworkSerializationException(failure, details, std::current_exception());
    }
}

bool IsZipped(int type) { return NetworkSettings::ZippedMessageTypes()->contains(type); }

}  // namespace

std::array<std::uint8_t, HEADER_LENGTH> WriteHeader(int length) {
    // On a little-endian machine the swap puts the highest byte first: 300 is sent as 0, 0, 1, 44.
    const std::uint32_t bits = std::byteswap(static_cast<std::uint32_t>(length));
    return std::bit_cast<std::array<std::uint8_t, HEADER_LENGTH>>(bits);
}

int ReadHeader(std::span<const std::uint8_t, HEADER_LENGTH> header) {
    std::uint32_t bits = 0;
    // Copied, because the bytes need not be aligned as an integer must be.
    std::memcpy(&bits, header.data(), sizeof(bits));
    return static_cast<int>(std::byteswap(bits));
}

void ReadPayload(NetworkSocket& socket, Bytes& payload, const Stop& stop) {
    constexpr std::chrono::milliseconds kTimeout(NetworkSettings::NETWORK_READ_TIMEOUT);
    constexpr std::size_t kChunk = 65'536;

    payload.clear();
    std::array<std::uint8_t, HEADER_LENGTH> header{};
    socket.Read(header, kTimeout, stop);
    const int length = ReadHeader(header);
    // Refused before any memory is taken for the payload. Four bytes of 255 read as -1, hence the
    // check for negative lengths.
    if (length < 0 || length > NetworkSettings::RECEIVER_ENCRYPTED_BUFFER_MAX_CAPACITY) {
        throw NetworkException("A frame has an impossible length", {{CEParamNameI::Length, length}});
    }
    // The memory follows what arrives, not what the header promises; the time is for all of it.
    const auto end = std::chrono::steady_clock::now() + kTimeout;
    for (std::size_t left = length; left > 0;) {
        // A payload of 150,000 bytes is read as 65,536, 65,536 and 18,928. For a heartbeat the
        // loop does not run and the payload stays empty.
        const std::size_t count = std::min(left, kChunk);
        payload.resize(payload.size() + count);
        // Rounded up, so that a last fraction of a millisecond does not become a wait of 0. The
        // wait for the header does not count towards this time.
        const auto rest =
            std::chrono::ceil<std::chrono::milliseconds>(end - std::chrono::steady_clock::now());
        socket.Read(std::span(payload).last(count), rest, stop);
        left -= count;
    }
}

std::span<const std::uint8_t> FrameWriter::Write(const Message& message,
                                                 ThreadSafeSerializationManagerV2& serializer,
                                                 AbstractNetworkCryptoProvider& cipher) {
    ParamsPairList details{{CEParamNameS::MessageClass, message.recordType().Name},
                           {CEParamNameI::MsgType, message.Type()}};
    Guard("Error while serializing a message", details, [&] {
        m_plain.clear();
        Output(m_plain).writeInt(message.Type());
        serializer.SerializeMessage(message, m_plain);
        // Measured with the four bytes of the type, before compression and encryption.
        if (m_plain.size() > NetworkSettings::SENDER_DECRYPTED_BUFFER_MAX_CAPACITY) {
            throw NetworkException("The message is too long", {{CEParamNameI::Length, m_plain.size()}});
        }
    });
    details.Add(CEParamNameI::DecryptedLength, m_plain.size());

    std::span<const std::uint8_t> block = m_plain.Bytes();
    if (IsZipped(message.Type())) {
        Guard("Error while zipping a message", details, [&] {
            // The type is copied as it is, and the compressed body follows it. The assignment also
            // drops what the last message left.
            m_zipped.assign(block.begin(), block.begin() + sizeof(int));
            Deflate(block.subspan(sizeof(int)), m_zipped);
        });
        block = m_zipped;
    }
    // Keeps room for the header, as the length is known only after encryption, which appends. With
    // DES, a block of 9 bytes becomes 16, so the header says 16 and the frame has 20 bytes.
    m_frame.assign(HEADER_LENGTH, 0);
    Guard("Error while encryption a message", details, [&] { cipher.Encrypt(block, m_frame); });
    std::ranges::copy(WriteHeader(static_cast<int>(m_frame.size()) - HEADER_LENGTH), m_frame.begin());
    return m_frame;
}

Ref<Message> FrameReader::Read(std::span<const std::uint8_t> payload,
                               ThreadSafeSerializationManagerV2& serializer,
                               AbstractNetworkCryptoProvider& cipher) {
    ParamsPairList details{{CEParamNameI::EncryptedLength, payload.size()}};
    Bytes plain;
    Guard("Error while decryption a data", details, [&] { cipher.Decrypt(payload, plain); });
    m_plainLength = static_cast<int>(plain.size());
    details.Add(CEParamNameI::DecryptedLength, m_plainLength);

    HolmvikByteBuffer buffer(plain);
    const int type =
        Guard("Error while deserializing a message type", details, [&] { return Input(buffer).readInt(); });
    details.Add(CEParamNameI::MsgType, type);
    if (IsZipped(type)) {
        Bytes body;
        Guard("Error while unzipping a message", details, [&] {
            // Starts behind the type, which has just been read. The limit bounds how far a small
            // payload can grow.
            Inflate(buffer.Bytes().subspan(buffer.Position()), body,
                    NetworkSettings::RECEIVER_UNZIPPED_BUFFER_MAX_CAPACITY);
        });
        // From here the length is that of the body alone; for a message that is not zipped it
        // includes the type.
        m_plainLength = static_cast<int>(body.size());
        // The deserializer thus starts at the body in both cases.
        buffer = HolmvikByteBuffer(body);
    }
    details.Add(CEParamNameI::Length, m_plainLength);
    Ref<Message> message = Guard("Error while deserializing a message", details,
                                 [&] { return serializer.DeserializeMessage(type, buffer); });
    // Bytes left over mean that the sender wrote more than this class reads. The class can be
    // named only now that there is a message. For a zipped message the position counts from the
    // start of the body.
    if (buffer.Remaining() != 0) {
        details.Add(CEParamNameS::MessageClass, message->recordType().Name);
        details.Add(CEParamNameI::Position, buffer.Position());
        throw NetworkSerializationException("After deserialization remained unread data", details);
    }
    return message;
}

}  // namespace zarn::net
