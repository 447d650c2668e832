/*
 * Writes and reads whole graphs of records, each body led by its length. Writing goes through
 * WriteBody to the fields and from there back to the writers of the records below; reading mirrors
 * this with ReadBody, ReadValue and ReadRecord. The context remembers what has travelled, so that
 * a repeated object or entity goes as an id and a position. The levels of one reading share
 * m_progress, with its memory budget, promised bytes, and open and created records, which the
 * outermost Reading sets up and clears. The caller has to reset the context after each message, as
 * nothing here does.
 */
#include "shared/wire/serializer/SerializerManager.h"

#include <bit>

#include "platform/values/StackSpace.h"
#include "shared/wire/records/HolmvikException.h"
#include "shared/wire/records/RecordAccess.h"
#include "shared/wire/serializer/ReadingPlan.h"
#include "shared/wire/serializer/WritingPlan.h"

namespace zarn {
namespace {

// The first byte of a record that is there, and what stands behind its type.
constexpr std::int8_t NOT_NULL_REFERENCE = -2;
// The id follows, then the position where the full record starts; for an entity that may be -1.
constexpr std::int8_t ONLY_ID = -4;
constexpr std::int8_t FULL = -5;

/// The longest array of records, texts and the like.
constexpr int COLLECTION_MAX_SIZE = 30000;

/// What records may take in memory: so much for each byte that is there to be read, and this much in any
/// case. Of a battle or a dictionary each byte takes less than three.
constexpr std::int64_t kMemoryForByte = 8, kMemoryInAnyCase = 1 << 20;
/// A peer from which more than this is kept sends entities only to fill the memory.
constexpr std::int64_t kMostKeptMemory = 64 << 20;

template <class... Arguments>
[[noreturn]] void Fail(fmt::format_string<Arguments...> form, Arguments&&... arguments) {
    throw HolmvikRunTimeException(fmt::format(form, std::forward<Arguments>(arguments)...));
}

[[noreturn]] void FailForUnknown(std::string_view whatIsMissing, int id) {
    Fail("Serializer not found for {}{}", whatIsMissing, id);
}

const RecordType& TypeOf(Wire form, int id, std::string_view whatIsMissing) {
    const RecordType* type = RecordType::FindById(form, id);
    if (!type) FailForUnknown(whatIsMissing, id);
    return *type;
}

void CheckStack() {
    if (IsStackNearlyUsedUp()) Fail("The records are nested too deeply");
}

void CheckPlace(const HolmvikSerializable& record, const Kind* place) {
    if (place && !place->Accepts(record)) Fail("A {} stands in a wrong place", record.recordType().Name);
}

void CheckTravels(const RecordType& type, Wire form, std::string_view whatIsMissing) {
    if (type.Form != form || type.Id == NOT_REGISTERED) FailForUnknown(whatIsMissing, type.Id);
}

// Asks for the room of the whole array once, and copies with memcpy as the position need not be
// aligned for T. Three shorts take 6 bytes.
template <class T>
void WriteNumbers(Output& output, const ContainerOperations::View& numbers) {
    const int bytes = numbers.Count * static_cast<int>(sizeof(T));
    std::uint8_t* const to = output.Room(bytes);
    for (int i = 0; i < numbers.Count; ++i) {
        const T number = detail::BigEndian(reinterpret_cast<const T*>(numbers.Members)[i]);
        std::memcpy(to + i * sizeof(T), &number, sizeof(T));
    }
    output.Advance(bytes);
}

/// Gives false where the members are no whole numbers.
bool ReadNumbers(Input& input, const Kind& member, std::byte* to, int count) {
    const auto read = [&]<class T>(T (Input::*next)()) {
        for (int i = 0; i < count; ++i, to += sizeof(T)) {
            const T number = (input.*next)();
            std::memcpy(to, &number, sizeof(T));
        }
        return true;
    };
    if (member.Form == Wire::Int || member.Form == Wire::Enum) return read(&Input::readInt);
    if (member.Form == Wire::Short) return read(&Input::readShort);
    if (member.Form == Wire::Byte) return read(&Input::readByte);
    return false;
}

/// How long a record is in memory, as far as its table knows its members.
int SizeOf(const RecordType& type) {
    static const auto sizes = [] {
        boost::unordered_flat_map<const RecordType*, int> all;
        for (const RecordType* each : RecordType::All()) {
            int& size = all[each] = sizeof(Entity);
            for (const Row& row : each->Rows) {
                if (row.IsMember()) size = std::max<int>(size, row.Offset + row.Type->Size);
            }
        }
        return all;
    }();
    return sizes.at(&type);
}

/// What stands for a field that this program no longer has: no record, no text, no members, or zero.
void WriteUnstored(Output& output, const Row& field) {
    const Kind& kind = *field.Type;
    if (kind.Form == Wire::Int) return output.writeInt(static_cast<int>(field.Number));
    const bool isCounted = IsContainer(kind) || kind.Form == Wire::String;
    // Bytes of -1 serve both cases: four of them are the count -1, and one is NULL_REFERENCE.
    for (int i = 0; i < kind.LeastBytes; ++i) output.writeByte(isCounted || IsReference(kind) ? -1 : 0);
}

/// The keys of a set or map that is being read. It places numbers by their last bits, and texts by a hash
/// that everybody can work out, so thousands that all want the same place would take minutes to add, while
/// others wait.
class Crowd {
 public:
    /// Looks at the key that comes next, and leaves it to be read.
    void Add(const Kind& kind, Input& input) {
        // The key is read here for a look and once more by the container's Add, so the position
        // must go back.
        const int start = input.Position();
        if (kind.Form == Wire::Int || kind.Form == Wire::Enum) {
            m_keys.push_back(static_cast<unsigned>(input.readInt()));
        } else if (kind.Form == Wire::String) {
            m_keys.push_back(static_cast<unsigned>(std::hash<Text>()(input.readString())));
        } else {
            return;
        }
        input.SetPosition(start);
        // Looks come at 1024 keys, then at 2048, and beyond 32768 keys at growing distances of a
        // thirty-second of their number.
        if (m_keys.size() < m_nextLook) return;
        if (CountSteps() > kMostSteps) Fail("{} keys want the same places", m_keys.size());
        m_nextLook += std::max(kKeysBetweenLooks, m_keys.size() / 32);  // a look at many takes long itself
    }

 private:
    static constexpr std::size_t kKeysBetweenLooks = 1024;
    static constexpr std::int64_t kMostSteps = 2'000'000;  // some hundredths of a second

    /// By how many places the keys have to move on, together.
    std::int64_t CountSteps() const {
        // The count of places is a power of two with some to spare: 1024 keys get 2048. The
        // remainder below thus takes the last bits of a key.
        std::vector<int> wanted(std::bit_ceil(m_keys.size() * 4 / 3));
        for (const unsigned key : m_keys) ++wanted[key % wanted.size()];
        std::int64_t steps = 0, moving = 0;
        for (int round = 0; round < 2; ++round) {  // behind the last place comes the first
            steps = 0;
            // Of the keys that want or reach a place, one stays and the others move on. Three keys
            // on one place give 2 + 1 + 0 = 3 steps; 2048 of them give 2096128, which is over the
            // limit. What still moves after the first round starts the second.
            for (const int keys : wanted) steps += moving = std::max<std::int64_t>(0, moving + keys - 1);
        }
        return steps;
    }

    std::vector<unsigned> m_keys;
    std::size_t m_nextLook = kKeysBetweenLooks;
};

}  // namespace

/// One call from outside. Should it bring circles, the context keeps them; should it fail, nothing stays.
class SerializerManager::Reading {
 public:
    // Within another reading it swaps the input and changes nothing else; the outermost one sets
    // the room. Past the limit of kept memory the room stays at the 0 that the last reading left,
    // so the first record fails in Create.
    Reading(SerializerManager& manager, Input& input) : m_manager(manager), m_outer(manager.m_input) {
        manager.m_input = &input;
        if (m_outer || manager.m_context.KeptMemory > kMostKeptMemory) return;
        m_room = kMemoryInAnyCase + input.Remaining() * kMemoryForByte;
        manager.m_progress.RoomInMemory = m_room;
    }
    ~Reading() {
        m_manager.m_input = m_outer;
        if (m_outer) return;
        Progress& progress = m_manager.m_progress;
        // Comparing the counts tells an exception that leaves this reading from one that was
        // already under way when it began, as in a destructor.
        if (std::uncaught_exceptions() > m_exceptions) {
            m_manager.m_context.Discard(std::move(progress.Created));
        } else {
            // What Create took from the room is charged to the connection only where records stay
            // in the context beyond the message.
            if (progress.HasCircles || progress.HasNewEntities)
                m_manager.m_context.KeptMemory += m_room - progress.RoomInMemory;
            if (progress.HasCircles) m_manager.m_context.FreeInTheEnd(std::move(progress.Created));
        }
        progress.Created.clear();
        progress.Open.clear();
        progress.HasCircles = progress.HasNewEntities = false;
        progress.PromisedBytes = progress.RereadBytes = 0;
        progress.RoomInMemory = 0;
    }
    Reading(const Reading&) = delete;

 private:
    SerializerManager& m_manager;
    Input* m_outer;
    std::int64_t m_room = 0;
    int m_exceptions = std::uncaught_exceptions();
};

// The object gets its number before its body is written, so that a field that leads back to it
// finds it known and the writing ends. The position is that of the first marker byte, where
// ReadEarlier starts.
void SerializerManager::writeObject(Output& output, const HolmvikSerializable* object) {
    if (!object) return output.writeByte(NULL_REFERENCE);
    const RecordType& type = object->recordType();
    CheckTravels(type, Wire::Object, "className: ");
    const SerializationContext::WrittenObject written =
        m_context.addWrittenObject(*object, output.Position());
    output.writeByte(NOT_NULL_REFERENCE);
    output.writeInt(type.Id);
    output.writeByte(written.IsNew ? FULL : ONLY_ID);
    output.writeInt(written.Id);
    if (written.IsNew) {
        WriteBody(output, *object);
    } else {
        output.writeInt(written.Position);
    }
}

Ref<HolmvikSerializable> SerializerManager::readObject(Input& input) {
    const Reading reading(*this, input);
    return ReadObject(input, nullptr);
}

Ref<HolmvikSerializable> SerializerManager::ReadObject(Input& input, const Kind* place) {
    const int start = input.Position();
    if (input.readByte() == NULL_REFERENCE) return nullptr;
    const RecordType& type = TypeOf(Wire::Object, input.readInt(), "className: ");
    const std::int8_t form = input.readByte();
    const int id = input.readInt();
    Ref<HolmvikSerializable> known = m_context.getReadObject(id);

    // An unknown id need not be an error: the full record may have stood in a field that this
    // program does not know and that ReadBody skipped. It is then read now from its position.
    if (form == ONLY_ID) {
        const int position = input.readInt();
        return known ? Mention(std::move(known), place)
                     : ReadEarlier(input, position, start, type, id, place);
    }
    // Taking it would leave two records for one id, with earlier mentions pointing at the other.
    if (known) Fail("Object was processed but coming fully. ObjectType: {}, Id: {}", type.Id, id);
    Ref<HolmvikSerializable> object = Create(type, place);
    m_context.setReadObject(id, object);  // before its fields, which may refer to it
    ReadBody(input, *object, "className: ");
    return object;
}

void SerializerManager::writeEntity(Output& output, const HolmvikSerializable* entity) {
    if (!entity) return output.writeByte(NULL_REFERENCE);
    const int type = entity->recordType().Id;
    CheckTravels(entity->recordType(), Wire::Entity, "entityType: ");
    const int id = static_cast<const Entity*>(entity)->Id;
    // Adds the entity before its body is written, which ends circles. The pointer leads into the
    // map, so it may be used only until the next entity is added.
    const SerializationContext::KnownEntity* known =
        m_context.AddWrittenEntity(type, static_cast<const Entity&>(*entity), output.Position());
    output.writeByte(NOT_NULL_REFERENCE);
    output.writeInt(type);
    if (known) {
        output.writeByte(ONLY_ID);
        output.writeInt(id);
        // An entity stays known across messages and in both directions, so one that was read from
        // the peer goes back as its id. The position is -1 unless its full record is in the
        // current message.
        output.writeInt(m_context.PositionOf(*known));
    } else {
        output.writeByte(FULL);
        output.writeInt(id);
        WriteBody(output, *entity);
    }
}

Ref<HolmvikSerializable> SerializerManager::readEntity(Input& input) {
    const Reading reading(*this, input);
    return ReadEntity(input, nullptr);
}

Ref<HolmvikSerializable> SerializerManager::ReadEntity(Input& input, const Kind* place) {
    const int start = input.Position();
    if (input.readByte() == NULL_REFERENCE) return nullptr;
    const RecordType& type = TypeOf(Wire::Entity, input.readInt(), "entityType: ");
    const std::int8_t form = input.readByte();
    const int id = input.readInt();
    const SerializationContext::KnownEntity* known = m_context.FindEntity(type.Id, id);

    if (form == ONLY_ID) {
        const int position = input.readInt();
        if (known) return Mention(known->Instance, place);
        // The position -1 says that the full record is not in this message, so there is nothing to
        // go back to.
        if (position == SerializationContext::UNKNOWN_POSITION) {
            Fail("Entity was not processed but coming only id. EntityType: {}, Id: {}", type.Id, id);
        }
        return ReadEarlier(input, position, start, type, id, place);
    }
    if (known) Fail("Entity was processed but coming fully. EntityType: {}, Id: {}", type.Id, id);
    Ref<HolmvikSerializable> entity = Create(type, place);
    // Set before the body is read, as Discard finds the entry of a failed entity by this Id.
    static_cast<Entity&>(*entity).Id = id;
    m_context.AddEntity(type.Id, id, entity, start);
    m_progress.HasNewEntities = true;
    ReadBody(input, *entity, "entityType: ");
    return entity;
}

// Messages have no id and are not remembered, so one that is referred to twice is written twice.
void SerializerManager::writeMessage(Output& output, const Message* message) {
    if (!message) return output.writeByte(NULL_REFERENCE);
    CheckTravels(message->recordType(), Wire::Message, "messageType: ");
    output.writeByte(NOT_NULL_REFERENCE);
    output.writeInt(message->Type());
    WriteBody(output, *message);
}

Ref<Message> SerializerManager::readMessage(Input& input) {
    if (input.readByte() == NULL_REFERENCE) return nullptr;
    return readSimpleMessage(input, input.readInt());
}

void SerializerManager::writeSimpleMessage(Output& output, const Message& message) {
    CheckTravels(message.recordType(), Wire::Message, "messageType: ");
    WriteBody(output, message);
}

Ref<Message> SerializerManager::readSimpleMessage(Input& input, int messageType) {
    const Reading reading(*this, input);
    return boost::static_pointer_cast<Message>(ReadMessage(input, messageType, nullptr));
}

Ref<HolmvikSerializable> SerializerManager::ReadMessage(Input& input, int messageType, const Kind* place) {
    Ref<HolmvikSerializable> message = Create(TypeOf(Wire::Message, messageType, "messageType: "), place);
    ReadBody(input, *message, "messageType: ");
    return message;
}

// Writes from the start of the buffer. The length at 0 is filled in last and leaves out its own
// four bytes, so a buffer of 20 bytes says 16. The position ends at 0, ready for the buffer to be
// taken from its start.
void SerializerManager::writeParentMessage(Output& output, const Message& message) {
    CheckTravels(message.recordType(), Wire::Message, "messageType: ");
    output.SetPosition(0);
    output.writeInt(0);
    output.writeInt(message.Type());
    WriteBody(output, message);
    const int end = output.Position();
    output.SetPosition(0);
    output.writeInt(end - static_cast<int>(sizeof(int)));
    output.SetPosition(0);
}

// Starts at the type: the length in front must already be behind the position.
Ref<Message> SerializerManager::readParentMessage(Input& input) {
    return readSimpleMessage(input, input.readInt());
}

// The length cannot be known before the fields are written, so a zero keeps its place; a body that
// goes from 10 to 30 then says 20.
void SerializerManager::WriteBody(Output& output, const HolmvikSerializable& record) {
    CheckStack();
    const int start = output.Position();
    output.writeInt(0);
    const auto writeOther = [&](const Row& field) {
        if (field.What == Row::Use::Unstored) return WriteUnstored(output, field);
        if (IsContainer(*field.Type)) return WriteContainer(output, *field.Type, PlaceOf(record, field));
        WriteValue(output, *field.Type, PlaceOf(record, field));
    };
    const RecordType& type = record.recordType();
    // The newest version uses the shared plan; for another one a plan is built for this record
    // alone, which costs more.
    if (const int version = m_context.getMaxVersion(type); version == type.Version) {
        WritingPlan::Of(type).Write(output, record, writeOther);
    } else {
        WritingPlan(type, version).Write(output, record, writeOther);
    }
    output.PatchLength(start);
}

void SerializerManager::WriteValue(Output& output, const Kind& kind, const void* value) {
    switch (kind.Form) {
        case Wire::Boolean:
            return output.writeBoolean(As<bool>(value));
        case Wire::Byte:
            return output.writeByte(As<std::int8_t>(value));
        case Wire::Char:
            return output.writeChar(As<char16_t>(value));
        case Wire::Short:
            return output.writeShort(As<std::int16_t>(value));
        case Wire::Enum:
        case Wire::Int:
            return output.writeInt(As<std::int32_t>(value));
        case Wire::Long:
            return output.writeLong(As<std::int64_t>(value));
        case Wire::Float:
            return output.writeFloat(As<float>(value));
        case Wire::Double:
            return output.writeDouble(As<double>(value));
        case Wire::String:
            return output.writeString(As<Text>(value));
        case Wire::Date:
            return output.writeDate(As<DateTime>(value));
        case Wire::Object:
            return writeObject(output, ReferenceAt(value));
        case Wire::Entity:
            return writeEntity(output, ReferenceAt(value));
        case Wire::Message:
            return writeMessage(output, static_cast<const Message*>(ReferenceAt(value)));
        case Wire::PrimitiveArray:
        case Wire::Array:
        case Wire::Collection:
        case Wire::Map:
            return WriteContainer(output, kind, value);
    }
}

void SerializerManager::WriteContainer(Output& output, const Kind& kind, const void* container) {
    const ContainerOperations::View view = kind.Container->Look(container);
    output.writeInt(view.IsPresent ? view.Count : -1);
    if (kind.Form == Wire::PrimitiveArray) {
        // Members whose memory differs from the wire at most in byte order go in one piece. A
        // float is not such a member: it travels as two integers, so it takes the loop below.
        if (kind.Member->Form == Wire::Int) return WriteNumbers<std::int32_t>(output, view);
        if (kind.Member->Form == Wire::Short) return WriteNumbers<std::int16_t>(output, view);
        if (kind.Stride == 1) return WriteNumbers<std::uint8_t>(output, view);
    }
    const std::byte* member = view.Members;
    for (int i = 0; i < view.Count; ++i, member += kind.Stride) {
        if (kind.Form == Wire::Map && IsAbsent(*kind.Member, member)) Fail("Map contains null key");
        WriteValue(output, *kind.Member, member);
        if (kind.Form == Wire::Map) WriteValue(output, *kind.Value, member + kind.ValuePlace);
    }
}

void SerializerManager::ReadBody(Input& input, HolmvikSerializable& record, std::string_view whatIsIllegal) {
    CheckStack();
    const RecordType& type = record.recordType();
    const int start = input.Position();
    const int length = input.readInt();
    constexpr int kOwnBytes = sizeof(length);
    // The length counts its own four bytes, so 4 is a record without fields, and 12 needs 8 more
    // bytes in the input.
    if (length < kOwnBytes) Fail("Illegal object length for {}{}", whatIsIllegal, type.Id);
    if (length - kOwnBytes > input.Remaining()) {
        Fail("A {} of {} bytes stands where {} are left", type.Name, length, input.Remaining());
    }
    const int end = start + length;
    // One circle is enough for the whole reading, so open records are no longer noted once it is
    // found. The local variable remembers whether this one was, as the flag may change while its
    // fields are read.
    const bool looksForCircles = !m_progress.HasCircles;
    if (looksForCircles) m_progress.Open.insert(&record);
    // Stops at the end even when fields are left: a shorter record from an older peer keeps in
    // them what a new record has.
    ReadingPlan::Of(type).Read(input, end, record, [&](const Row& field) {
        if (field.What == Row::Use::Unstored) {
            ReadUnstored(input, *field.Type);
        } else {
            ReadValue(input, *field.Type, PlaceOf(record, field));
        }
        // The field may have read on into the bytes of whatever follows, which are in the buffer
        // and so raise no error of their own.
        if (input.Position() > end) Fail("{}.{} ends behind its record", type.Name, field.Name);
    });
    if (looksForCircles) m_progress.Open.erase(&record);
    input.SetPosition(end);  // behind the fields that this program does not know
}

void SerializerManager::ReadValue(Input& input, const Kind& kind, void* value) {
    switch (kind.Form) {
        case Wire::Boolean:
            As<bool>(value) = input.readBoolean();
            return;
        case Wire::Byte:
            As<std::int8_t>(value) = input.readByte();
            return;
        case Wire::Char:
            As<char16_t>(value) = input.readChar();
            return;
        case Wire::Short:
            As<std::int16_t>(value) = input.readShort();
            return;
        case Wire::Enum:
        case Wire::Int:
            As<std::int32_t>(value) = input.readInt();
            return;
        case Wire::Long:
            As<std::int64_t>(value) = input.readLong();
            return;
        case Wire::Float:
            As<float>(value) = input.readFloat();
            return;
        case Wire::Double:
            As<double>(value) = input.readDouble();
            return;
        case Wire::String:
            As<Text>(value) = input.readString();
            return;
        case Wire::Date:
            As<DateTime>(value) = input.readDate();
            return;
        case Wire::Object:
        case Wire::Entity:
        case Wire::Message:
            // The kind goes along, so that a record of a wrong class is refused before it is put
            // in the field.
            SetReference(value, ReadRecord(input, kind));
            return;
        case Wire::PrimitiveArray:
        case Wire::Array:
        case Wire::Collection:
        case Wire::Map:
            ReadContainer(input, kind, value);
            return;
    }
}

// Uses the inner functions, as the call from outside has opened a Reading already. The marker of a
// message is read here, while ReadObject and ReadEntity read theirs themselves.
Ref<HolmvikSerializable> SerializerManager::ReadRecord(Input& input, const Kind& place) {
    if (place.Form == Wire::Object) return ReadObject(input, &place);
    if (place.Form == Wire::Entity) return ReadEntity(input, &place);
    return input.readByte() == NULL_REFERENCE ? nullptr : ReadMessage(input, input.readInt(), &place);
}

void SerializerManager::ReadContainer(Input& input, const Kind& kind, void* container) {
    const int count = input.readInt();
    if (count < 0) return kind.Container->Reset(container);
    if (kind.Form == Wire::Array && count > COLLECTION_MAX_SIZE) Fail("Illegal array length: {}", count);
    const int leastBytes = kind.Member->LeastBytes + (kind.Value ? kind.Value->LeastBytes : 0);
    // Containers inside each other cannot all count on the same bytes.
    const int room = input.Remaining() - m_progress.PromisedBytes;
    // Dividing avoids an overflow of count * leastBytes. With 96 bytes left, of which 36 are
    // promised to outer members still to come, the room is 60 and an array of ints may claim 15.
    if (count > 0 && count > room / leastBytes) Fail("{} members stand in {} bytes", count, room);

    std::byte* const members = kind.Container->Make(container, count).Members;
    if (!kind.Container->Add && ReadNumbers(input, *kind.Member, members, count)) return;
    m_progress.PromisedBytes += count * leastBytes;
    Crowd crowd;
    try {
        for (int i = 0; i < count; ++i) {
            // This member now reads its own share, so the promise covers the ones behind it.
            m_progress.PromisedBytes -= leastBytes;
            if (kind.Container->Add) {
                crowd.Add(*kind.Member, input);
                kind.Container->Add(container, *this);
            } else {
                ReadValue(input, *kind.Member, members + std::ptrdiff_t{i} * kind.Stride);
            }
        }
    } catch (const ArgumentException& failure) {  // a key is absent or comes twice
        throw HolmvikRunTimeException(failure.Message());
    }
}

// Lets a container's Add, which is given this manager, read its members without knowing the input.
// It works only while a Reading is open, as that sets m_input.
void SerializerManager::Fill(const Kind& kind, void* value) { ReadValue(*m_input, kind, value); }

void SerializerManager::ReadUnstored(Input& input, const Kind& kind) {
    if (IsReference(kind)) {
        // What the peer has sent in full it will only refer to from now on, so the record is read all the
        // same.
        ReadRecord(input, kind);
        return;
    }
    if (kind.Form == Wire::String) return static_cast<void>(input.readString());
    // What remains has a fixed length, so the least is the whole: a Long is passed over as 8
    // bytes.
    if (!IsContainer(kind)) return input.SetPosition(input.Position() + kind.LeastBytes);
    const int count = input.readInt();
    for (int i = 0; i < count; ++i) {
        ReadUnstored(input, *kind.Member);
        if (kind.Value) ReadUnstored(input, *kind.Value);
    }
}

Ref<HolmvikSerializable> SerializerManager::Create(const RecordType& type, const Kind* place) {
    // The room is taken before the memory is, so that a flood of tiny records ends here before the
    // next one is created.
    m_progress.RoomInMemory -= SizeOf(type);
    if (m_progress.RoomInMemory < 0)
        Fail("A {} has no room: the records are nearly empty, or too many", type.Name);
    Ref<HolmvikSerializable> record = type.Create();
    CheckPlace(*record, place);
    // Notes the record for the end of the reading, where Reading keeps it, discards it or lets it
    // go.
    return m_progress.Created.emplace_back(std::move(record));
}

// A record that is still open encloses this mention, so the two make a circle: A holds B, and a
// field of B names A. The place is checked anew, as it may be another one than at the first
// reading.
Ref<HolmvikSerializable> SerializerManager::Mention(Ref<HolmvikSerializable> record, const Kind* place) {
    CheckPlace(*record, place);
    m_progress.HasCircles = m_progress.HasCircles || m_progress.Open.contains(record.get());
    return record;
}

Ref<HolmvikSerializable> SerializerManager::ReadEarlier(Input& input, int position, int before,
                                                        const RecordType& type, int id, const Kind* place) {
    // Only a record that starts in front of the mention can be meant, as the writer gives the
    // position of the first writing.
    if (position < 0 || position >= before) Fail("A {} is said to stand at {}", type.Name, position);
    const int back = input.Position();
    input.SetPosition(position);
    // The ten bytes at the position must be the head of just that record: marker, type, FULL and
    // id. The order of the conditions is the order of the bytes.
    const bool isThere = input.readByte() == NOT_NULL_REFERENCE && input.readInt() == type.Id &&
                         input.readByte() == FULL && input.readInt() == id;
    if (!isThere) Fail("The {} with the id {} does not stand at {}", type.Name, id, position);
    // It counts before it is read, as it may lead to others that stand around it.
    const int length = input.readInt();
    const int whole = input.Position() + input.Remaining();
    // The records reread in one reading may together be no longer than the buffer: of 1000 bytes
    // with 600 reread, 400 are left, and a record of 500 fails.
    if (length > whole - m_progress.RereadBytes) Fail("Records overlap at {}", position);
    m_progress.RereadBytes += length;
    input.SetPosition(position);
    // Reads the record as if it stood here, which also makes it known, so that a later mention
    // needs no rereading.
    Ref<HolmvikSerializable> record =
        type.Form == Wire::Entity ? ReadEntity(input, place) : ReadObject(input, place);
    input.SetPosition(back);
    return record;
}

}  // namespace zarn
