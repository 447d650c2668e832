/*
 * Builds random graphs of records that depend on a seed. Make creates a record and fills its
 * fields through Fill, which calls itself for members of containers and turns to Reference for
 * records; Reference picks one from m_made or calls Make with one level less. These nested calls
 * share the depth, the room on the last level and the id counter. Since the graphs can contain
 * circles, TakeAllApart has to run to free them.
 */
#pragma once
#include <random>

#include "shared/wire/records/RecordAccess.h"
#include "shared/wire/records/RecordGraph.h"

// For tests: records of any class, filled with values of every kind.

namespace zarn {

class SampleRecords : private Filler {
 public:
    explicit SampleRecords(unsigned seed) : m_random(seed) {}

    /// A record of that class with everything it refers to, down to a few levels.
    Ref<HolmvikSerializable> Make(const RecordType& type, int depth = 2) {
        const Ref<HolmvikSerializable> record = type.Create();
        // Listed before its fields are filled, so that they can refer back to it and Reference
        // never draws from an empty list.
        m_made.push_back(record);
        if (type.Form == Wire::Entity) static_cast<Entity&>(*record).Id = ++m_lastId;
        const int outer = std::exchange(m_depth, depth);
        // Only the outermost call finds a depth of 0, since Reference makes records at a depth of
        // 1 or more. The nested calls share these 30 places.
        if (outer == 0) m_room = 30;
        for (const Row& field : type.Fields()) {
            if (field.What == Row::Use::Field) Fill(*field.Type, PlaceOf(*record, field));
        }
        m_depth = outer;
        return record;
    }

    /// Frees the records, which refer to each other in circles.
    void TakeAllApart() {
        // m_made still holds each record while the links are cut. Records that a caller has kept
        // lose their references as well.
        for (const Ref<HolmvikSerializable>& record : m_made) ClearReferences(*record);
        m_made.clear();
    }

    int Number(int below) { return static_cast<int>(m_random() % below); }

 private:
    void Fill(const Kind& kind, void* value) override {
        // Drawn for every kind, even where it goes unused; skipping it for some would change what
        // a seed yields.
        const int number = Number(1000);
        switch (kind.Form) {
            case Wire::Boolean:
                As<bool>(value) = number % 2;
                return;
            case Wire::Byte:
                As<std::int8_t>(value) = static_cast<std::int8_t>(number);
                return;
            case Wire::Char:
                As<char16_t>(value) = static_cast<char16_t>(number);
                return;
            case Wire::Short:
                As<std::int16_t>(value) = static_cast<std::int16_t>(-number);
                return;
            case Wire::Enum:
            case Wire::Int:
                // The counter keeps these values apart, which helps where they are map keys: 1
                // gives 7919, 2 gives 15838.
                As<std::int32_t>(value) = ++m_lastId * 7919;
                return;
            case Wire::Long:
                As<std::int64_t>(value) = number * -987654321012LL;
                return;
            case Wire::Float:
                // Quarters have an exact binary form: 3 gives exactly -0.75, and 0 gives negative
                // zero.
                As<float>(value) = static_cast<float>(number) * -0.25F;
                return;
            case Wire::Double:
                As<double>(value) = number * 0.125;
                return;
            case Wire::String:
                As<Text>(value) = (number % 2 ? "text " : "Größe 🙂 ") + std::to_string(++m_lastId);
                return;
            case Wire::Date:
                As<DateTime>(value) = DateTime::FromUnixMilliseconds(number * 86'400'001LL);
                return;
            case Wire::Object:
            case Wire::Entity:
            case Wire::Message:
                SetReference(value, Reference(kind));
                return;
            case Wire::PrimitiveArray:
            case Wire::Array:
            case Wire::Collection:
            case Wire::Map:
                break;
        }
        const int count = number % 4;
        const ContainerOperations::View view = kind.Container->Make(value, count);
        for (int i = 0; i < count; ++i) {
            if (kind.Container->Add) {
                // A refused key is dropped, so such a container can end up with fewer than `count`
                // members.
                AddMember(kind, value);
            } else {
                Fill(*kind.Member, view.Members + i * kind.Stride);
            }
        }
    }

    void AddMember(const Kind& kind, void* container) {
        try {
            kind.Container->Add(container, *this);
        } catch (const ArgumentException&) {
            // The key is a record, and none was at hand, or one that the map has already.
        }
    }

    /// One that exists already, or a new one. Messages are never shared, and the keys of a map must be there.
    Ref<HolmvikSerializable> Reference(const Kind& kind) {
        if (kind.Form != Wire::Message && Number(3) == 0) {
            const Ref<HolmvikSerializable>& known = m_made[Number(static_cast<int>(m_made.size()))];
            if (known->recordType().Form == kind.Form && kind.Accepts(*known)) return known;
        }
        // With the default depth of 2, the first record's references are made at depth 1 and
        // theirs at depth 0, where no new ones follow. Room is used up at depth 1 alone, because
        // the test does not reach the decrement otherwise.
        if (m_depth <= 0 || (m_depth == 1 && m_room-- <= 0)) return nullptr;
        const std::vector<const RecordType*>& types = Accepted(kind);
        return types.empty() ? nullptr : Make(*types[Number(static_cast<int>(types.size()))], m_depth - 1);
    }

    const std::vector<const RecordType*>& Accepted(const Kind& kind) {
        const auto [known, isNew] = m_accepted.try_emplace(kind.Accepts);
        if (!isNew) return known->second;
        for (const RecordType* type : RecordType::All()) {
            // Accepts judges an actual record, so a trial one is created, but just for registered
            // classes of the right form.
            const bool isFit =
                type->Form == kind.Form && type->Id != NOT_REGISTERED && kind.Accepts(*type->Create());
            if (isFit) known->second.push_back(type);
        }
        return known->second;
    }

    std::mt19937 m_random;
    int m_depth = 0;
    int m_room = 0;  // how many more records may stand on the last level
    // Feeds entity ids, whole numbers and texts alike, and goes on counting from one Make to the
    // next.
    int m_lastId = 0;
    std::vector<Ref<HolmvikSerializable>> m_made;
    std::map<bool (*)(const HolmvikSerializable&), std::vector<const RecordType*>> m_accepted;
};

}  // namespace zarn
