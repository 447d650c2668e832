/*
 * Pins the wire format down to its bytes, as both ends must agree on them. Writers run on a new
 * buffer whose contents are compared as hex; the reading tests start from bytes that are given or
 * have just been written, with the position at 0. The last tests go through SerializerManager and
 * the version map as well.
 */
#include "shared/wire/serializer/InputOutput.h"

#include <gtest/gtest.h>

#include "shared/protocol/session/PingMessages.h"
#include "shared/wire/records/HolmvikException.h"
#include "shared/wire/serializer/SerializerManager.h"

namespace zarn {
namespace {

std::string Hex(const HolmvikByteBuffer& buffer) {
    std::string text;
    for (const std::uint8_t byte : buffer.Bytes()) text += fmt::format("{:02X}", byte);
    return text;
}

// Passes the writer an Output on an empty buffer and gives back what it left there, even if it has
// moved the position back to 0, as Bytes covers the whole size.
template <class Write>
std::string Written(Write write) {
    HolmvikByteBuffer buffer;
    Output output(buffer);
    write(output);
    return Hex(buffer);
}

// -2.75 is cut to -2, FFFFFFFE, and leaves -750 thousandths, FFFFFD12. Both parts carry the sign,
// so that -0.001 keeps its own. The face needs two UTF-16 units, hence the count 2.
TEST(InputOutputTest, ValuesStandInTheirBytes) {
    const std::pair<std::string, std::string> cases[] = {
        {Written([](Output& o) { o.writeBoolean(true); }), "01"},
        {Written([](Output& o) { o.writeInt(-1); }), "FFFFFFFF"},
        {Written([](Output& o) { o.writeLong(-2); }), "FFFFFFFFFFFFFFFE"},
        {Written([](Output& o) { o.writeShort(-2); }), "FFFE"},
        {Written([](Output& o) { o.writeChar(u'é'); }), "00E9"},
        {Written([](Output& o) { o.writeFloat(1.5F); }), "00000001000001F4"},
        {Written([](Output& o) { o.writeFloat(-2.75F); }), "FFFFFFFEFFFFFD12"},
        {Written([](Output& o) { o.writeFloat(-0.001F); }), "00000000FFFFFFFF"},
        {Written([](Output& o) { o.writeFloat(0.0005F); }), "0000000000000000"},
        {Written([](Output& o) { o.writeFloat(2.3F); }), "000000020000012B"},  // cut, not rounded
        {Written([](Output& o) { o.writeDouble(-2.75); }), "FFFFFFFFFFFFFFFEFFFFFFFFFFFFFD12"},
        {Written([](Output& o) { o.writeString("A"); }), "000000010041"},
        {Written([](Output& o) { o.writeString(""); }), "00000000"},
        {Written([](Output& o) { o.writeString(nullptr); }), "FFFFFFFF"},
        {Written([](Output& o) { o.writeString("🙂"); }), "00000002D83DDE42"},
        {Written([](Output& o) { o.writeDate(DateTime::FromUnixMilliseconds(1500)); }), "00000000000005DC"},
    };
    for (const auto& [written, expected] : cases) EXPECT_EQ(written, expected);
}

// Infinity less the largest whole number is still infinity, so the thousandths saturate as well.
TEST(InputOutputTest, NumbersOutsideTheFormatAreTheNearestOnesInside) {
    constexpr float kInfinity = std::numeric_limits<float>::infinity();
    EXPECT_EQ(Written([](Output& o) { o.writeFloat(kInfinity); }), "7FFFFFFF7FFFFFFF");
    EXPECT_EQ(Written([](Output& o) { o.writeFloat(std::numeric_limits<float>::quiet_NaN()); }),
              "0000000000000000");
}

// The byte 2 is not 1, hence false; FFFFFFFE is the count -2, hence no text. The five bytes are
// then used up, and one more read throws.
TEST(InputOutputTest, OnlyOneIsTrueAndEveryNegativeCountIsNoText) {
    HolmvikByteBuffer buffer(std::vector<std::uint8_t>{2, 0xFF, 0xFF, 0xFF, 0xFE});
    Input input(buffer);
    EXPECT_FALSE(input.readBoolean());
    EXPECT_EQ(input.readString(), nullptr);
    EXPECT_THROW(input.readByte(), HolmvikRunTimeException);
}

// Writing does not check the length, so both texts reach the buffer and the reader refuses the
// longer one.
TEST(InputOutputTest, ATextHasAtMost32768Units) {
    for (const int count : {32768, 32769}) {
        HolmvikByteBuffer buffer;
        Output output(buffer);
        output.writeString(std::string(count, 'x'));
        buffer.SetPosition(0);
        Input input(buffer);
        if (count == Input::MAX_STRING_SIZE) {
            EXPECT_EQ(input.readString().Str().size(), count);
        } else {
            EXPECT_THROW(input.readString(), HolmvikRunTimeException);
        }
    }
}

// The plain body has 12 bytes, its own length among them. The second form puts a marker and the
// type 100 in front; the third puts a length and the type there, and this length of 16 counts the
// type and the body but not itself.
TEST(InputOutputTest, AMessageStandsInThreeForms) {
    Ping ping;
    ping.ServerSequenceNumber = 12;
    SerializationContext context;
    SerializerManager manager(context);
    EXPECT_EQ(Written([&](Output& o) { manager.writeSimpleMessage(o, ping); }), "0000000CFFFFFFFF0000000C");
    EXPECT_EQ(Written([&](Output& o) { manager.writeMessage(o, &ping); }),
              "FE000000640000000CFFFFFFFF0000000C");
    EXPECT_EQ(Written([&](Output& o) { manager.writeMessage(o, nullptr); }), "FF");
    EXPECT_EQ(Written([&](Output& o) { manager.writeParentMessage(o, ping); }),
              "00000010000000640000000CFFFFFFFF0000000C");
}

TEST(InputOutputTest, PeersAreToldTheVersionOfEveryClass) {
    const Map<Text, int> versions = SerializationContext().SerializationVersionMap();
    EXPECT_EQ(versions["com.holmvik.zarn.entities.competition.Competition"], 4);
    EXPECT_EQ(versions["com.holmvik.zarn.entities.battle.BattleSide"], 252);
    EXPECT_FALSE(versions.Contains("com.holmvik.zarn.entities.Stub"));
}

}  // namespace
}  // namespace zarn
