/*
 * Decides how long a connection holds on to its records: objects for one message, entities and
 * circles beyond it. A failed reading goes through Discard, which takes its entities out again, so
 * that no later mention finds a half-filled one.
 */
#include "shared/wire/serializer/SerializationContext.h"

#include "shared/wire/records/RecordGraph.h"

namespace zarn {

// The maps let go first, so that their references do not count as holders when FreeCircles looks.
SerializationContext::~SerializationContext() {
    m_entities.clear();
    m_readObjects.clear();
    FreeCircles(std::move(m_kept));
}

void SerializationContext::ClearCache() {
    m_entities.clear();
    m_kept = FreeCircles(std::move(m_kept));
    KeptMemory = 0;
}

Map<Text, int> SerializationContext::SerializationVersionMap() const {
    Map<Text, int> versions{Present};
    for (const RecordType* type : RecordType::All()) {
        if (type->Version > 0) versions.Add(type->FullName, getMaxVersion(*type));
    }
    return versions;
}

void SerializationContext::AddEntitiesOf(const SerializationContext& other) {
    // Mentions of these carry -1 as the position, so the peer must know them by their id.
    for (const auto& [key, entity] : other.m_entities)
        m_entities[key] = {entity.Instance, UNKNOWN_POSITION, m_message};
}

void SerializationContext::resetWritten() {
    m_writtenObjects.clear();
    // From here on PositionOf gives -1 for the entities noted under the old number.
    ++m_message;
}

void SerializationContext::resetRead() {
    m_readObjects.clear();
    ++m_message;
}

void SerializationContext::FreeInTheEnd(std::vector<Ref<HolmvikSerializable>> records) {
    std::ranges::move(records, std::back_inserter(m_kept));
}

void SerializationContext::Discard(std::vector<Ref<HolmvikSerializable>> records) {
    m_readObjects.clear();
    for (const Ref<HolmvikSerializable>& record : records) {
        const RecordType& type = record->recordType();
        if (type.Form == Wire::Entity) m_entities.erase({type.Id, static_cast<const Entity&>(*record).Id});
    }
    FreeCircles(std::move(records));
}

}  // namespace zarn
