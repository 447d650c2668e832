#pragma once
#include <mutex>

#include "shared/wire/serializer/SerializerManager.h"

namespace zarn::net {

/// Writes and reads whole messages and records, each call by itself: what a connection's sender and receiver
/// share. Loaders of snapshots and dictionaries make one for a moment.
class ThreadSafeSerializationManagerV2 {
 public:
    /// The one feature of the serializer, which a handshake offers.
    static constexpr std::int8_t NEW_SERIALIZATION = 1;

    SerializationContext& Context() { return m_context; }

    /// The message's length and fields; its type travels in front of it.
    void SerializeMessage(const Message& message, HolmvikByteBuffer& buffer);
    Ref<Message> DeserializeMessage(int messageType, HolmvikByteBuffer& buffer);
    template <class T>
    Ref<T> DeserializeMessage(HolmvikByteBuffer& buffer) {
        return Cast<T>(DeserializeMessage(T::Record.Id, buffer));
    }

    void SerializeObject(const HolmvikSerializable* object, HolmvikByteBuffer& buffer);
    Ref<HolmvikSerializable> DeserializeObject(HolmvikByteBuffer& buffer);
    template <class T>
    Ref<T> DeserializeObject(HolmvikByteBuffer& buffer) {
        return Cast<T>(DeserializeObject(buffer));
    }

    void SerializeEntity(const Entity* entity, HolmvikByteBuffer& buffer);
    Ref<Entity> DeserializeEntity(HolmvikByteBuffer& buffer);
    template <class T>
    Ref<T> DeserializeEntity(HolmvikByteBuffer& buffer) {
        return Cast<T>(DeserializeEntity(buffer));
    }

    /// Counts the entities that another context has read as known.
    void AddEntitiesOf(const SerializationContext& other);
    /// Forgets the entities that the connection knows.
    void Clear();

 private:
    template <class T>
    static Ref<T> Cast(const Ref<HolmvikSerializable>& record) {
        const Ref<T> result = boost::dynamic_pointer_cast<T>(record);
        if (record && !result) ThrowInvalidCast(T::Record.Name, record->recordType().Name);
        return result;
    }
    [[noreturn]] static void ThrowInvalidCast(std::string_view expected, std::string_view actual);

    std::mutex m_lock;
    SerializationContext m_context;
    SerializerManager m_manager{m_context};
};

/// Finds message classes by their type ids, for logs.
struct MessageUtils {
    /// "LoginRequest"
    static std::string GetMessageClassName(int messageTypeId);
    /// "PING (100)", or the number alone.
    static std::string GetMessageConstantName(int messageTypeId);
};

}  // namespace zarn::net
