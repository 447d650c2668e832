/*
 * Puts one lock around a serializer and its context, so that a sender and a receiver can share
 * them. Each reading or writing call locks, sets up a guard that drops the numbering of that
 * message at the end, wraps the buffer and hands over to SerializerManager. Known entities are
 * kept apart from that numbering and last across calls until Clear. MessageUtils turns type ids
 * into names for logs.
 */
#include "shared/wire/frames/SerializationManager.h"

#include "core/logging/HVLogger.h"
#include "shared/utils/ParamNames.h"
#include "shared/wire/records/RecordText.h"
#include "shared/wire/types/MessageTypes.h"

namespace zarn::net {
namespace {

/// What was numbered within a message means nothing in the next one, however this one ended.
struct Written {
    SerializationContext& Context;
    ~Written() { Context.resetWritten(); }
};
struct WasRead {
    SerializationContext& Context;
    ~WasRead() { Context.resetRead(); }
};

}  // namespace

void ThreadSafeSerializationManagerV2::SerializeMessage(const Message& message, HolmvikByteBuffer& buffer) {
    // The order of these locals matters, as they are destroyed in reverse: the numbering is reset
    // while the lock is still held, even when writing throws. With the two swapped, another thread
    // could start on the context before the reset.
    const std::lock_guard lock(m_lock);
    const Written end{m_context};
    Output output(buffer);
    m_manager.writeSimpleMessage(output, message);
}

Ref<Message> ThreadSafeSerializationManagerV2::DeserializeMessage(int messageType,
                                                                  HolmvikByteBuffer& buffer) {
    const std::lock_guard lock(m_lock);
    const WasRead end{m_context};
    Input input(buffer);
    return m_manager.readSimpleMessage(input, messageType);
}

void ThreadSafeSerializationManagerV2::SerializeObject(const HolmvikSerializable* object,
                                                       HolmvikByteBuffer& buffer) {
    const std::lock_guard lock(m_lock);
    const Written end{m_context};
    Output output(buffer);
    m_manager.writeObject(output, object);
}

Ref<HolmvikSerializable> ThreadSafeSerializationManagerV2::DeserializeObject(HolmvikByteBuffer& buffer) {
    const std::lock_guard lock(m_lock);
    const WasRead end{m_context};
    Input input(buffer);
    return m_manager.readObject(input);
}

void ThreadSafeSerializationManagerV2::SerializeEntity(const Entity* entity, HolmvikByteBuffer& buffer) {
    const std::lock_guard lock(m_lock);
    const Written end{m_context};
    Output output(buffer);
    m_manager.writeEntity(output, entity);
}

Ref<Entity> ThreadSafeSerializationManagerV2::DeserializeEntity(HolmvikByteBuffer& buffer) {
    const std::lock_guard lock(m_lock);
    const WasRead end{m_context};
    Input input(buffer);
    // This cast is unchecked and relies on readEntity returning an Entity. The template overload
    // checks for the wanted class afterwards and lets null through.
    return boost::static_pointer_cast<Entity>(m_manager.readEntity(input));
}

void ThreadSafeSerializationManagerV2::AddEntitiesOf(const SerializationContext& other) {
    // Only this manager's context is locked, so the other one must not change during the call.
    const std::lock_guard lock(m_lock);
    m_context.AddEntitiesOf(other);
}

void ThreadSafeSerializationManagerV2::Clear() {
    const std::lock_guard lock(m_lock);
    m_context.ClearCache();
}

void ThreadSafeSerializationManagerV2::ThrowInvalidCast(std::string_view expected, std::string_view actual) {
    throw InvalidCastException(
        fmt::format("Invalid cast type (expectedClass={}, actualClass={})", expected, actual));
}

std::string MessageUtils::GetMessageClassName(int messageTypeId) {
    if (const RecordType* type = RecordType::FindById(Wire::Message, messageTypeId))
        return std::string(type->Name);
    // An unknown id is logged but does not throw, so the caller still gets a text to print: 7
    // would give "UnknownClass(7)".
    HVLogger::Error("MessageUtils.GetMessageClassName::The class message is not found by message type",
                    {{CEParamNameI::MsgType, messageTypeId}});
    return fmt::format("UnknownClass({})", messageTypeId);
}

std::string MessageUtils::GetMessageConstantName(int messageTypeId) {
    return ConstantText(MessageTypes::Constants(), "", messageTypeId);
}

}  // namespace zarn::net
