#include "shared/wire/serializer/SerializerManager.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <random>

#include "platform/testing/DamagedBytes.h"
#include "shared/wire/records/HolmvikException.h"
#include "shared/wire/records/ProxyEntity.h"
#include "shared/wire/records/RecordGraph.h"
#include "shared/wire/records/RecordText.h"
#include "shared/wire/testing/SampleRecords.h"

namespace zarn {
namespace {

/// Two of a kind that can refer to each other, and one field of every shape that a record can have.
struct Knot : IObject {
    RECORD_CLASS(Knot)
    Ref<Knot> Next;
    Ref<IObject> Any;
    Grid<std::int8_t> Rows;
    List<List<int>> Lists;
    Map<Text, Ref<ProxyEntity>> Named;
    Set<int> Numbers;
    List<Ref<Knot>> Children;
    Ref<Knot> Hidden;
};
RECORD(Knot, Utils, "com.holmvik.zarn.test", 990001,
       {
           FIELD(1, Next),
           FIELD(2, Any),
           FIELD(3, Rows),
           UNSTORED(4, Dropped, Ref<Entity>),
           FIELD(5, Lists),
           FIELD(6, Named),
           FIELD(8, Numbers),
           FIELD(9, Children),
           TRANSIENT(Hidden),
           TEXT("Knot{<Next>, <Any>}"),
       })

struct Place : Entity {
    RECORD_CLASS(Place)
    int X{};
    Ref<Place> Neighbour;

    static inline int Alive = 0, Made = 0;
    Place() { ++Alive, ++Made; }
    ~Place() override { --Alive; }
};
RECORD(Place, Utils, "com.holmvik.zarn.test", 990002,
       {
           FIELD(1, X),
           FIELD(2, Neighbour),
       })

std::string Hex(std::span<const std::uint8_t> bytes) {
    std::string text;
    for (const std::uint8_t byte : bytes) text += fmt::format("{:02X}", byte);
    return text;
}

/// One end of a connection.
struct End {
    SerializationContext Context;
    SerializerManager Manager{Context};

    /// Makes it write fields too that are newer than what peers are told.
    void WriteEveryField() {
        for (const RecordType* type : RecordType::All()) {
            const int newest = type->Fields().empty() ? 0 : type->Fields().back().Since;
            if (newest > type->Version) Context.SetMaxVersion(*type, newest);
        }
    }

    HolmvikByteBuffer Write(const HolmvikSerializable* record) {
        HolmvikByteBuffer buffer;
        Output output(buffer);
        const Wire form = record ? record->recordType().Form : Wire::Object;
        if (form == Wire::Object) Manager.writeObject(output, record);
        if (form == Wire::Entity) Manager.writeEntity(output, record);
        if (form == Wire::Message) Manager.writeMessage(output, static_cast<const Message*>(record));
        Context.resetWritten();
        return buffer;
    }
    Ref<HolmvikSerializable> Read(HolmvikByteBuffer& buffer, Wire form) {
        buffer.SetPosition(0);
        Input input(buffer);
        struct Reset {
            SerializationContext& Context;
            ~Reset() { Context.resetRead(); }
        } reset{Context};
        if (form == Wire::Object) return Manager.readObject(input);
        if (form == Wire::Entity) return Manager.readEntity(input);
        return Manager.readMessage(input);
    }
};

TEST(SerializerManagerTest, ARecordStandsBehindItsTypeAndLength) {
    EXPECT_EQ(Hex(End().Write(nullptr).Bytes()), "FF");
    EXPECT_EQ(Hex(End().Write(New<Stub>().get()).Bytes()), "FE00002713FB0000000000000004");

    const Ref<ProxyEntity> proxy = New<ProxyEntity>(20, 7);
    EXPECT_EQ(Hex(End().Write(proxy.get()).Bytes()), "FE00002712FB000000000000000C0000000700000014");
    End older;
    older.Context.SetMaxVersion(ProxyEntity::Record, 1);
    HolmvikByteBuffer bytes = older.Write(proxy.get());
    EXPECT_EQ(Hex(bytes.Bytes()), "FE00002712FB000000000000000800000007");
    EXPECT_EQ(End().Read(bytes, Wire::Object)->ToString(), "ProxyEntity{entityType=0, entityId=7}");
}

TEST(SerializerManagerTest, AnObjectTravelsOnceInAMessage) {
    const Ref<Knot> knot = New<Knot>();
    knot->Next = knot;
    knot->Any = New<ProxyEntity>(1, 2);
    knot->Named = {{"one", New<ProxyEntity>(3, 4)}};
    knot->Named.Add("again", boost::static_pointer_cast<ProxyEntity>(knot->Any));
    knot->Rows = {{1, 2}, {}, Array<std::int8_t>()};
    knot->Lists = {{5}, List<int>()};
    knot->Numbers = {9, 8};
    End writer, reader;
    for (int message = 0; message < 2; ++message) {
        HolmvikByteBuffer bytes = writer.Write(knot.get());
        const auto copy = boost::static_pointer_cast<Knot>(reader.Read(bytes, Wire::Object));
        EXPECT_EQ(copy->Next, copy);
        EXPECT_EQ(copy->Named["again"], copy->Any);
        EXPECT_EQ(FindDifference(*knot, *copy), "");
        TakeApart(copy);
    }
    TakeApart(knot);
}

TEST(SerializerManagerTest, AnEntityTravelsOnceOnAConnection) {
    const Ref<Place> home = New<Place>();
    home->Id = 5;
    home->X = 3;
    home->Neighbour = home;
    End client, server;
    HolmvikByteBuffer first = client.Write(home.get());
    EXPECT_EQ(Hex(first.Bytes()), "FE000F1B32FB000000050000001600000003FE000F1B32FC0000000500000000");
    const Ref<HolmvikSerializable> arrived = server.Read(first, Wire::Entity);

    HolmvikByteBuffer second = client.Write(home.get());
    EXPECT_EQ(Hex(second.Bytes()), "FE000F1B32FC00000005FFFFFFFF");
    EXPECT_EQ(server.Read(second, Wire::Entity), arrived);
    HolmvikByteBuffer back = server.Write(arrived.get());
    EXPECT_EQ(client.Read(back, Wire::Entity), home);

    End stranger;
    EXPECT_THROW(stranger.Read(second, Wire::Entity), HolmvikRunTimeException);
    EXPECT_THROW(server.Read(first, Wire::Entity), HolmvikRunTimeException);
    TakeApart(arrived);
    TakeApart(home);
}

TEST(SerializerManagerTest, ARecordInAnUnknownFieldIsFoundByAReference) {
    // The reader skips the first record, as it does with everything in a field that it does not know.
    End writer;
    HolmvikByteBuffer buffer;
    Output output(buffer);
    const Ref<ProxyEntity> shared = New<ProxyEntity>(1, 2);
    const Ref<Knot> later = New<Knot>();
    later->Any = shared;
    writer.Manager.writeObject(output, shared.get());
    const int start = output.Position();
    writer.Manager.writeObject(output, later.get());

    End reader;
    buffer.SetPosition(start);
    Input input(buffer);
    const auto read = boost::static_pointer_cast<Knot>(reader.Manager.readObject(input));
    EXPECT_EQ(read->Any->ToString(), "ProxyEntity{entityType=1, entityId=2}");
    EXPECT_EQ(input.Remaining(), 0);
}

TEST(SerializerManagerTest, TellsWhatIsWrongWithARecord) {
    const auto failure = [](int type, int length) -> std::string {
        HolmvikByteBuffer buffer;
        Output output(buffer);
        output.writeByte(-2);
        output.writeInt(type);
        output.writeByte(-5);
        output.writeInt(0);
        output.writeInt(length);
        try {
            End().Read(buffer, Wire::Object);
        } catch (const HolmvikRunTimeException& exception) {
            return exception.Message();
        }
        return "";
    };
    EXPECT_EQ(failure(Stub::Record.Id, 4), "");
    EXPECT_EQ(failure(Stub::Record.Id, 3), "Illegal object length for className: 10003");
    EXPECT_EQ(failure(Stub::Record.Id, -1), "Illegal object length for className: 10003");
    EXPECT_EQ(failure(5007, 4), "Serializer not found for className: 5007");
}

TEST(SerializerManagerTest, ListsInsideEachOtherCannotCountOnTheSameBytes) {
    constexpr int kBytes = 64 * 1024, kClaimed = kBytes / 2;
    HolmvikByteBuffer bytes;
    Output output(bytes);
    for (int id = 0; id < 100; ++id) {
        output.writeByte(-2);
        output.writeInt(Knot::Record.Id);
        output.writeByte(-5);
        output.writeInt(id);
        output.writeInt(kBytes - output.Position());
        for (int absent = 0; absent < 19; ++absent) output.writeByte(-1);  // all fields before Children
        output.writeInt(kClaimed);
    }
    while (output.Position() < kBytes) output.writeByte(-1);

    EXPECT_THAT([&] { End().Read(bytes, Wire::Object); },
                testing::ThrowsMessage<HolmvikRunTimeException>(testing::HasSubstr("members stand in")));
}

TEST(SerializerManagerTest, RecordsThatLieInsideEachOtherCannotAllBeReadAgain) {
    // Each one claims all bytes up to the end, and leads to the one before it.
    constexpr int kCount = 100, kHead = 14, kBytes = kHead + 4 + 14;
    HolmvikByteBuffer bytes;
    Output output(bytes);
    for (int id = 0; id < kCount; ++id) {
        output.writeByte(-2);
        output.writeInt(Place::Record.Id);
        output.writeByte(-5);
        output.writeInt(id);
        output.writeInt((kCount - id) * kBytes - kHead + 4);
        output.writeInt(0);  // X
        output.writeByte(-2);
        output.writeInt(Place::Record.Id);
        output.writeByte(-4);
        output.writeInt(id - 1);
        output.writeInt((id - 1) * kBytes);
    }
    bytes.SetPosition((kCount - 1) * kBytes);
    Input input(bytes);
    End reader;
    const int before = Place::Made;
    EXPECT_THAT([&] { reader.Manager.readEntity(input); },
                testing::ThrowsMessage<HolmvikRunTimeException>(testing::HasSubstr("Records overlap")));
    EXPECT_LT(Place::Made - before, kCount / 2);
}

TEST(SerializerManagerTest, RecordsWithoutFieldsTakeNoMoreMemoryThanTheirBytesJustify) {
    constexpr int kCount = 100'000;
    HolmvikByteBuffer bytes;
    Output output(bytes);
    for (int id = 0; id <= kCount; ++id) {
        output.writeByte(-2);
        output.writeInt(Knot::Record.Id);
        output.writeByte(-5);
        output.writeInt(id);
        output.writeInt(id == 0 ? 4 + 23 + kCount * 14 : 4);
        if (id > 0) continue;
        for (int absent = 0; absent < 19; ++absent) output.writeByte(-1);  // all fields before Children
        output.writeInt(kCount);
    }
    EXPECT_THAT([&] { End().Read(bytes, Wire::Object); },
                testing::ThrowsMessage<HolmvikRunTimeException>(testing::HasSubstr("has no room")));
}

TEST(SerializerManagerTest, NumbersThatAllWantTheSamePlaceInASetKeepNobodyWaiting) {
    constexpr int kCount = 1 << 16;  // which would take some seconds
    const auto read = [](const std::function<int(int)>& number) {
        HolmvikByteBuffer bytes;
        Output output(bytes);
        output.writeByte(-2);
        output.writeInt(Knot::Record.Id);
        output.writeByte(-5);
        output.writeInt(1);
        output.writeInt(4 + 15 + 4 + kCount * 4 + 4);
        for (int absent = 0; absent < 15; ++absent) output.writeByte(-1);  // all fields before Numbers
        output.writeInt(kCount);
        for (int i = 0; i < kCount; ++i) output.writeInt(number(i));
        output.writeInt(-1);
        return boost::dynamic_pointer_cast<Knot>(End().Read(bytes, Wire::Object))->Numbers.Count();
    };
    EXPECT_EQ(read([](int i) { return i; }), kCount);
    for (const int first : {0, (1 << 19) - 1}) {  // with the last place, they go on at the first
        EXPECT_THAT([&] { read([=](int i) { return (i << 19) | (first ^ (i >> 13)); }); },
                    testing::ThrowsMessage<HolmvikRunTimeException>(testing::HasSubstr("the same places")));
    }
}

/// The hash takes eight bytes at a time, so the second half of a text can make up for the first.
std::vector<std::string> TextsOfOneHash(int count) {
    constexpr std::uint64_t kFactor = 0xc6a4a7935bd1e995;
    std::uint64_t inverse = kFactor;
    for (int bits = 3; bits < 64; bits *= 2) inverse *= 2 - kFactor * inverse;
    const auto mix = [](std::uint64_t half) { return half ^ half >> 47; };
    const auto isAscii = [](std::uint64_t half) { return (half & 0x8080808080808080) == 0; };
    std::vector<std::string> texts;
    std::mt19937_64 random(1);
    while (std::ssize(texts) < count) {
        const std::uint64_t first = random() & 0x7f7f7f7f7f7f7f7f;
        const std::uint64_t second =
            mix(0xc70f6907 ^ 16 * kFactor ^ mix(first * kFactor) * kFactor) * inverse;
        const std::array halves{first, second};
        if (isAscii(second)) texts.emplace_back(reinterpret_cast<const char*>(halves.data()), sizeof(halves));
    }
    return texts;
}

TEST(SerializerManagerTest, TextsOfOneHashKeepNobodyWaitingEither) {
    const std::vector<std::string> texts = TextsOfOneHash(1 << 11);
    ASSERT_EQ(std::hash<Text>()(texts[0]), std::hash<Text>()(texts[1]));
    const Ref<Knot> knot = New<Knot>();
    for (const std::string& text : texts) knot->Named.Add(text, nullptr);
    HolmvikByteBuffer bytes = End().Write(knot.get());
    EXPECT_THAT([&] { End().Read(bytes, Wire::Object); },
                testing::ThrowsMessage<HolmvikRunTimeException>(testing::HasSubstr("the same places")));
}

TEST(SerializerManagerTest, AFailedReadingLeavesNothing) {
    const Ref<Place> home = New<Place>(), neighbour = New<Place>();
    neighbour->Id = 1;
    neighbour->Neighbour = home;
    home->Neighbour = neighbour;
    HolmvikByteBuffer whole = End().Write(home.get());
    HolmvikByteBuffer cut(whole.Bytes().first(whole.size() - 1));
    const int before = Place::Alive;
    End reader;
    EXPECT_THROW(reader.Read(cut, Wire::Entity), HolmvikRunTimeException);
    EXPECT_EQ(Place::Alive, before);
    TakeApart(reader.Read(whole, Wire::Entity));  // it may come again
    TakeApart(home);
}

TEST(SerializerManagerTest, ARecordInAWrongPlaceIsRefusedBeforeItIsRead) {
    HolmvikByteBuffer bytes;
    Output output(bytes);
    for (const int type : {Knot::Record.Id, Stub::Record.Id}) {  // the second stands where a Knot belongs
        output.writeByte(-2);
        output.writeInt(type);
        output.writeByte(-5);
        output.writeInt(type == Knot::Record.Id ? 0 : 1);
        output.writeInt(type == Knot::Record.Id ? 18 : -1);  // reading it would fail for its length
    }
    EXPECT_THAT([&] { End().Read(bytes, Wire::Object); },
                testing::ThrowsMessage<HolmvikRunTimeException>(testing::HasSubstr("in a wrong place")));
}

TEST(SerializerManagerTest, CirclesThatNobodyHoldsEndWithTheConnection) {
    const Ref<Knot> knot = New<Knot>();
    knot->Next = knot;
    knot->Any = New<Stub>();
    HolmvikByteBuffer bytes = End().Write(knot.get());
    TakeApart(knot);

    Ref<IObject> insideDropped;
    Ref<Knot> kept;
    {
        End reader;
        insideDropped = static_cast<Knot&>(*reader.Read(bytes, Wire::Object)).Any;
        kept = boost::static_pointer_cast<Knot>(reader.Read(bytes, Wire::Object));
    }
    EXPECT_EQ(insideDropped->ReferenceCount(), 1);
    EXPECT_EQ(kept->Next, kept);
    EXPECT_TRUE(kept->Any);
    TakeApart(kept);
}

TEST(SerializerManagerTest, OnlySoMuchIsKeptForOnePeer) {
    const Ref<Knot> knot = New<Knot>();
    knot->Next = knot;
    for (int i = 0; i < 1000; ++i) knot->Children.Add(New<Knot>());
    HolmvikByteBuffer bytes = End().Write(knot.get());
    TakeApart(knot);
    End reader;
    const auto fill = [&] {
        for (int count = 0; count < 1000; ++count) reader.Read(bytes, Wire::Object);
    };
    EXPECT_THAT(fill, testing::ThrowsMessage<HolmvikRunTimeException>(testing::HasSubstr("has no room")));
}

TEST(SerializerManagerTest, ACircleInAFieldThatIsDroppedEndsWithTheConnection) {
    const Ref<Place> place = New<Place>();
    place->Neighbour = place;
    HolmvikByteBuffer bytes;
    Output output(bytes);
    output.writeByte(-2);
    output.writeInt(Knot::Record.Id);
    output.writeByte(-5);
    output.writeInt(0);
    const int start = output.Position();
    output.writeInt(0);
    for (int absent = 0; absent < 6; ++absent) output.writeByte(-1);  // all fields before Dropped
    End().Manager.writeEntity(output, place.get());
    output.PatchLength(start);
    TakeApart(place);

    const int before = Place::Alive;
    {
        End reader;
        reader.Read(bytes, Wire::Object);
        EXPECT_EQ(Place::Alive, before + 1);
    }
    EXPECT_EQ(Place::Alive, before);
}

TEST(SerializerManagerTest, ARecordThatIsMentionedAgainAndAgainMakesNoEndlessText) {
    Ref<Knot> knot = New<Knot>();
    for (int level = 0; level < 60; ++level) {
        const Ref<Knot> twice = New<Knot>();
        twice->Next = knot;
        twice->Any = knot;
        knot = twice;
    }
    EXPECT_LT(knot->ToString().size(), 1'000'000u);
    EXPECT_EQ(New<Knot>()->ToString(), "Knot{, }");
}

TEST(SerializerManagerTest, ARecordThatCannotBePrintedIsStillLogged) {
    struct Unprintable : Knot {
        std::string ToString() const override { throw NullReferenceException("A member is absent"); }
    };
    EXPECT_EQ(TextForLog(Unprintable()), "Knot{A member is absent}");
}

TEST(SerializerManagerTest, DeepNestingIsRefused) {
    Ref<Knot> outermost;
    for (int i = 0; i < 300'000; ++i) {
        const Ref<Knot> knot = New<Knot>();
        knot->Next = std::move(outermost);
        outermost = knot;
    }
    EXPECT_THROW(End().Write(outermost.get()), HolmvikRunTimeException);

    // No writer makes such bytes, so they are written by hand: FE type FB id length, again and again.
    HolmvikByteBuffer buffer;
    Output output(buffer);
    constexpr int kDepth = 300'000;
    for (int i = 0; i < kDepth; ++i) {
        output.writeByte(-2);
        output.writeInt(Knot::Record.Id);
        output.writeByte(-5);
        output.writeInt(i);
        output.writeInt(4 + (kDepth - 1 - i) * 14);
    }
    EXPECT_THROW(End().Read(buffer, Wire::Object), HolmvikRunTimeException);
    TakeApart(outermost);
}

/// Every record class that there is.
class AllRecordsTest : public testing::Test {
 protected:
    static void ForEach(
        const std::function<void(const RecordType&, const Ref<HolmvikSerializable>&)>& check) {
        SampleRecords samples(4711);
        for (const RecordType* type : RecordType::All()) {
            if (type->Id == NOT_REGISTERED) continue;
            const Ref<HolmvikSerializable> record = samples.Make(*type);
            SCOPED_TRACE(type->FullName);
            check(*type, record);
            if (HasFailure()) break;
        }
        samples.TakeAllApart();
    }
};

TEST_F(AllRecordsTest, ReadBackAsTheyWereWritten) {
    ForEach([](const RecordType& type, const Ref<HolmvikSerializable>& record) {
        End writer, reader;
        writer.WriteEveryField();
        HolmvikByteBuffer bytes = writer.Write(record.get());
        const Ref<HolmvikSerializable> read = reader.Read(bytes, type.Form);
        EXPECT_EQ(FindDifference(*record, *read), "");
        EXPECT_EQ(bytes.Remaining(), 0);
        EXPECT_NE(read->ToString(), "");

        const Ref<HolmvikSerializable> copy = DeepCopy(*record);
        EXPECT_EQ(FindDifference(*record, *copy), "");
        TakeApart(copy);
        TakeApart(read);
    });
}

TEST_F(AllRecordsTest, AnOlderVersionLeavesTheNewestFieldsOut) {
    ForEach([](const RecordType& type, const Ref<HolmvikSerializable>& record) {
        if (type.Fields().empty()) return;
        End writer, reader;
        const Row& last = type.Fields().back();
        writer.Context.SetMaxVersion(type, last.Since - 1);
        HolmvikByteBuffer bytes = writer.Write(record.get());
        const Ref<HolmvikSerializable> read = reader.Read(bytes, type.Form);
        const Ref<HolmvikSerializable> fresh = type.Create();
        for (const Row& field : type.Fields()) {
            if (field.What != Row::Use::Field || IsReference(*field.Type) || IsContainer(*field.Type))
                continue;
            const HolmvikSerializable& expected = field.Since < last.Since ? *record : *fresh;
            EXPECT_EQ(ValueText(*field.Type, PlaceOf(*read, field)),
                      ValueText(*field.Type, PlaceOf(expected, field)))
                << field.Name;
        }
        TakeApart(read);
    });
}

TEST_F(AllRecordsTest, DamagedBytesEndInAnExceptionOrInARecord) {
    SampleRecords random(42);
    std::mt19937 blocks(42);
    int refused = 0;
    ForEach([&](const RecordType& type, const Ref<HolmvikSerializable>& record) {
        End writer;
        const HolmvikByteBuffer bytes = writer.Write(record.get());
        for (int attempt = 0; attempt < 24; ++attempt) {
            std::vector<std::uint8_t> damaged(bytes.Bytes().begin(), bytes.Bytes().end());
            if (attempt % 2 == 0) {
                DamageBlock(damaged, blocks);
            } else if (attempt % 8 == 1) {
                damaged.resize(random.Number(static_cast<int>(damaged.size())));
            } else {
                for (int i = 0; i < attempt % 8 / 2; ++i) {
                    const int values[] = {0, 1, 127, 128, 0xFB, 0xFC, 0xFE, 0xFF};
                    const int place = random.Number(static_cast<int>(damaged.size()));
                    damaged[place] = static_cast<std::uint8_t>(values[random.Number(8)]);
                }
            }
            HolmvikByteBuffer buffer(damaged);
            End reader;
            try {
                TakeApart(reader.Read(buffer, type.Form));
            } catch (const HolmvikRunTimeException&) {
                ++refused;
            }
        }
    });
    EXPECT_GT(refused, 0);
}

}  // namespace
}  // namespace zarn
