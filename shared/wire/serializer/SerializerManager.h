#pragma once
#include <boost/unordered/unordered_flat_set.hpp>

#include "shared/wire/records/Message.h"
#include "shared/wire/serializer/InputOutput.h"
#include "shared/wire/serializer/SerializationContext.h"

namespace zarn {

/// Writes and reads records and messages. A record stands on the wire as
///
///     FF                               no record
///     FE type FB id length fields      the record itself; the length counts its own four bytes
///     FE type FC id position           one that stands at that position, or is known from before
///
/// Whatever is wrong with the bytes, reading ends with HolmvikRunTimeException.
class SerializerManager : private Filler {
 public:
    explicit SerializerManager(SerializationContext& context) : m_context(context) {}

    SerializationContext& Context() { return m_context; }

    void writeObject(Output& output, const HolmvikSerializable* object);
    Ref<HolmvikSerializable> readObject(Input& input);
    void writeEntity(Output& output, const HolmvikSerializable* entity);
    Ref<HolmvikSerializable> readEntity(Input& input);

    /// A message inside a record: FF for none, or FE and the type in front of its length and fields.
    void writeMessage(Output& output, const Message* message);
    Ref<Message> readMessage(Input& input);
    /// A message whose type both sides know: its length and its fields.
    void writeSimpleMessage(Output& output, const Message& message);
    Ref<Message> readSimpleMessage(Input& input, int messageType);
    /// A message that fills its buffer from the start: the count of the bytes that follow, then the type,
    /// then its length and fields. Reading begins behind the count.
    void writeParentMessage(Output& output, const Message& message);
    Ref<Message> readParentMessage(Input& input);

 private:
    class Reading;

    /// What one call from outside has read so far.
    struct Progress {
        std::vector<Ref<HolmvikSerializable>> Created;
        boost::unordered_flat_set<const HolmvikSerializable*> Open;  // records whose fields are being read
        bool HasCircles = false, HasNewEntities = false;
        int PromisedBytes = 0;  // the least that the members still to come of all open containers take
        int RereadBytes = 0;
        std::int64_t RoomInMemory = 0;  // for the records still to come
    };

    void WriteBody(Output& output, const HolmvikSerializable& record);
    void WriteValue(Output& output, const Kind& kind, const void* value);
    void WriteContainer(Output& output, const Kind& kind, const void* container);

    // `place` is the kind of the field that the record is for; null where any record will do.
    Ref<HolmvikSerializable> ReadObject(Input& input, const Kind* place);
    Ref<HolmvikSerializable> ReadEntity(Input& input, const Kind* place);
    Ref<HolmvikSerializable> ReadMessage(Input& input, int messageType, const Kind* place);
    Ref<HolmvikSerializable> ReadRecord(Input& input, const Kind& place);
    Ref<HolmvikSerializable> Create(const RecordType& type, const Kind* place);
    /// A record that is mentioned again.
    Ref<HolmvikSerializable> Mention(Ref<HolmvikSerializable> record, const Kind* place);

    void ReadBody(Input& input, HolmvikSerializable& record, std::string_view whatIsIllegal);
    void ReadValue(Input& input, const Kind& kind, void* value);
    void ReadContainer(Input& input, const Kind& kind, void* container);
    void ReadUnstored(Input& input, const Kind& kind);
    void Fill(const Kind& kind, void* value) override;

    /// Reads a record that stands earlier in the buffer and has not been read, since it is part of a field
    /// that this program does not know.
    Ref<HolmvikSerializable> ReadEarlier(Input& input, int position, int before, const RecordType& type,
                                         int id, const Kind* place);

    SerializationContext& m_context;
    Input* m_input = nullptr;  // while something is read
    Progress m_progress;
};

}  // namespace zarn
