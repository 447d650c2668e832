/*
 * Compares the whole text of two failures, one from reading a frame and one from reading a record
 * as the wrong class, so a change to the details or their order shows here.
 */
#include "shared/wire/frames/FrameCodec.h"

#include <gtest/gtest.h>

#include "shared/protocol/session/PingMessages.h"
#include "shared/wire/records/ProxyEntity.h"

namespace zarn::net {
namespace {

TEST(FrameReaderTest, TellsWhichMessageLeavesBytesUnread) {
    // The type 100, then 4 as the integer that Ping reads, then one byte too many: reading stops
    // at position 8 of 9.
    const Bytes payload{0, 0, 0, 100, 0, 0, 0, 4, 1};
    ThreadSafeSerializationManagerV2 serializer;
    EmptyNetworkCryptoProvider cipher;
    try {
        FrameReader().Read(payload, serializer, cipher);
        // Reached only if nothing was thrown.
        FAIL();
    } catch (const NetworkSerializationException& failure) {
        EXPECT_EQ(failure.Message(),
                  "After deserialization remained unread data (encryptedLength=9, decryptedLength=9, "
                  "msgType=100, length=9, messageClass=Ping, position=8)");
    }
}

TEST(SerializationManagerTest, ARecordOfAnotherClassIsNamed) {
    ThreadSafeSerializationManagerV2 serializer;
    HolmvikByteBuffer buffer;
    serializer.SerializeObject(New<PingHost>().get(), buffer);
    // Back to the start, so that reading begins with the record just written.
    buffer.SetPosition(0);
    try {
        serializer.DeserializeObject<ProxyEntity>(buffer);
        FAIL();
    } catch (const InvalidCastException& failure) {
        EXPECT_EQ(failure.Message(), "Invalid cast type (expectedClass=ProxyEntity, actualClass=PingHost)");
    }
}

}  // namespace
}  // namespace zarn::net
