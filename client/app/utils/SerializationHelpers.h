#pragma once
#include "shared/wire/frames/SerializationManager.h"

/// A record to bytes and back in one call, apart from any connection. Buffers that are made stand at their
/// beginning; those that are given are read from where they stand. Any thread may call these.
namespace zarn::SerializationHelpers {

using Manager = net::ThreadSafeSerializationManagerV2;

HolmvikByteBuffer SerializeObject(const HolmvikSerializable& object);
HolmvikByteBuffer SerializeEntity(const Entity& entity);
HolmvikByteBuffer SerializeMessage(const Message& message);

template <class T>
Ref<T> DeserializeObject(HolmvikByteBuffer& buffer) {
    return Manager().DeserializeObject<T>(buffer);
}
template <class T = Entity>
Ref<T> DeserializeEntity(HolmvikByteBuffer& buffer) {
    if constexpr (std::same_as<T, Entity>) {
        return Manager().DeserializeEntity(buffer);
    } else {
        return Manager().DeserializeEntity<T>(buffer);
    }
}
template <class T>
Ref<T> DeserializeMessage(HolmvikByteBuffer& buffer) {
    return Manager().DeserializeMessage<T>(buffer);
}

template <class T>
Ref<T> DeserializeBattle(HolmvikByteBuffer& buffer) {
    return DeserializeObject<T>(buffer);
}
template <class T>
Ref<T> DeserializeReplayMessage(HolmvikByteBuffer& buffer) {
    return DeserializeMessage<T>(buffer);
}

// Copies as a peer would get them: what does not travel is left behind.

template <class T>
Ref<T> CopyObject(const T& object) {
    HolmvikByteBuffer buffer = SerializeObject(object);
    return DeserializeObject<T>(buffer);
}
template <class T>
Ref<T> CopyEntity(const T& entity) {
    HolmvikByteBuffer buffer = SerializeEntity(entity);
    return DeserializeEntity<T>(buffer);
}
/// The copies that one pair of managers makes share what their originals share.
Ref<Entity> CopyEntityNotGeneric(const Entity* entity, Manager& writer, Manager& reader);
List<Ref<Entity>> CopyEntities(const List<Ref<Entity>>& entities, Manager& writer, Manager& reader);

}  // namespace zarn::SerializationHelpers
