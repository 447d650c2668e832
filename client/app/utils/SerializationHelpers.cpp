#include "client/app/utils/SerializationHelpers.h"

namespace zarn {
namespace {

HolmvikByteBuffer Written(const std::function<void(HolmvikByteBuffer&)>& write) {
    HolmvikByteBuffer buffer;
    write(buffer);
    buffer.SetPosition(0);
    return buffer;
}

}  // namespace

HolmvikByteBuffer SerializationHelpers::SerializeObject(const HolmvikSerializable& object) {
    return Written([&](HolmvikByteBuffer& buffer) { Manager().SerializeObject(&object, buffer); });
}

HolmvikByteBuffer SerializationHelpers::SerializeEntity(const Entity& entity) {
    return Written([&](HolmvikByteBuffer& buffer) { Manager().SerializeEntity(&entity, buffer); });
}

HolmvikByteBuffer SerializationHelpers::SerializeMessage(const Message& message) {
    return Written([&](HolmvikByteBuffer& buffer) { Manager().SerializeMessage(message, buffer); });
}

Ref<Entity> SerializationHelpers::CopyEntityNotGeneric(const Entity* entity, Manager& writer,
                                                       Manager& reader) {
    HolmvikByteBuffer bytes =
        Written([&](HolmvikByteBuffer& buffer) { writer.SerializeEntity(entity, buffer); });
    return reader.DeserializeEntity(bytes);
}

List<Ref<Entity>> SerializationHelpers::CopyEntities(const List<Ref<Entity>>& entities, Manager& writer,
                                                     Manager& reader) {
    List<Ref<Entity>> copies{Present};
    for (const Ref<Entity>& entity : entities) copies.Add(CopyEntityNotGeneric(entity.get(), writer, reader));
    return copies;
}

}  // namespace zarn
