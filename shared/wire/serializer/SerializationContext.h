#pragma once
#include <boost/unordered/unordered_flat_map.hpp>
#include <vector>

#include "shared/wire/records/Record.h"

namespace zarn {

/// What one end of a connection remembers of the records that went over it. Within one message an object
/// travels once; within the whole connection an entity does, in whichever direction. One thread uses a
/// context at a time.
class SerializationContext {
 public:
    /// The place of an entity whose full record is not in the current message.
    static constexpr int UNKNOWN_POSITION = -1;

    struct WrittenObject {
        int Id;
        int Position;
        bool IsNew;
    };
    struct KnownEntity {
        Ref<HolmvikSerializable> Instance;
        int Position;  // of its full record in the message that carried it
        int Message;
    };

    SerializationContext() = default;
    ~SerializationContext();
    SerializationContext(const SerializationContext&) = delete;

    /// The version that this end writes; normally the newest one.
    int getMaxVersion(const RecordType& type) const {
        if (m_versions.empty()) return type.Version;
        const auto version = m_versions.find(&type);
        return version == m_versions.end() ? type.Version : version->second;
    }
    /// Writes a class as an older program would, or with -1 without any field.
    void SetMaxVersion(const RecordType& type, int version) { m_versions[&type] = version; }
    /// What peers are told at login: the version of every class by its full name.
    Map<Text, int> SerializationVersionMap() const;

    /// Gives the object its number at its first writing in this message.
    WrittenObject addWrittenObject(const HolmvikSerializable& object, int position) {
        const WrittenObject added{static_cast<int>(m_writtenObjects.size()), position, false};
        const auto [known, isNew] = m_writtenObjects.try_emplace(&object, added);
        return {known->second.Id, known->second.Position, isNew};
    }
    Ref<HolmvikSerializable> getReadObject(int id) const {
        const auto known = m_readObjects.find(id);
        return known == m_readObjects.end() ? nullptr : known->second;
    }
    void setReadObject(int id, Ref<HolmvikSerializable> object) { m_readObjects[id] = std::move(object); }

    const KnownEntity* FindEntity(int type, int id) const {
        const auto known = m_entities.find({type, id});
        return known == m_entities.end() ? nullptr : &known->second;
    }
    void AddEntity(int type, int id, Ref<HolmvikSerializable> entity, int position) {
        m_entities[{type, id}] = {std::move(entity), position, m_message};
    }
    /// Adds an entity that is about to be written, or gives the one that is known by its type and id.
    const KnownEntity* AddWrittenEntity(int type, const Entity& entity, int position) {
        const auto [known, isNew] = m_entities.try_emplace({type, entity.Id});
        if (!isNew) return &known->second;
        known->second = {const_cast<Entity*>(&entity), position, m_message};
        return nullptr;
    }
    /// Counts the entities of another context as known too, as both ends do with a file that both have read.
    void AddEntitiesOf(const SerializationContext& other);
    int PositionOf(const KnownEntity& entity) const {
        return entity.Message == m_message ? entity.Position : UNKNOWN_POSITION;
    }

    /// To be called after every message that was written or read.
    void resetWritten();
    void resetRead();
    /// Forgets the entities, and frees the circles that nobody else holds; for a new connection.
    void ClearCache();

    /// Of what has been read and stays here, in bytes.
    std::int64_t KeptMemory = 0;

    /// Keeps records that refer to each other in circles. Those that nobody else holds by then are freed with
    /// the connection; the others with the context, or they are their holder's to take apart.
    void FreeInTheEnd(std::vector<Ref<HolmvikSerializable>> records);
    /// Frees and forgets what a failed reading has left half filled.
    void Discard(std::vector<Ref<HolmvikSerializable>> records);

 private:
    boost::unordered_flat_map<const RecordType*, int> m_versions;
    boost::unordered_flat_map<const HolmvikSerializable*, WrittenObject> m_writtenObjects;
    boost::unordered_flat_map<int, Ref<HolmvikSerializable>> m_readObjects;
    boost::unordered_flat_map<std::pair<int, int>, KnownEntity> m_entities;
    std::vector<Ref<HolmvikSerializable>> m_kept;
    int m_message = 0;
};

}  // namespace zarn
