#include "server/trials/testing/Damage.h"

#include <climits>
#include <set>

#include "shared/wire/records/RecordAccess.h"
#include "shared/wire/records/RecordGraph.h"
#include "shared/wire/records/RecordText.h"

namespace zarn::server {
namespace {

using zarn::As;  // of values, not of messages

class Damage {
 public:
    Damage(Battle& battle, std::mt19937& random) : m_records(RecordsOf(&battle)), m_random(random) {}

    std::string Do() {
        for (;;) {
            // A class with few records counts as much as one with thousands.
            const RecordType& type = m_records[Below(Count(m_records))]->recordType();
            const RecordType& wanted = OneIn(2) ? type : *Types()[Below(Count(Types()))];
            const Ref<HolmvikSerializable> record = AnyOf(wanted);
            const std::span<const Row> fields = wanted.Fields();
            if (!record || fields.empty()) continue;
            const Row& field = fields[Below(Count(fields))];
            if (field.What != Row::Use::Field) continue;
            m_change.clear();
            Change(*field.Type, PlaceOf(*record, field));
            if (!m_change.empty()) return fmt::format("{}.{} {}", wanted.Name, field.Name, m_change);
        }
    }

 private:
    int Below(int bound) { return static_cast<int>(m_random() % bound); }
    bool OneIn(int cases) { return Below(cases) == 0; }
    static int Count(const auto& list) { return static_cast<int>(std::size(list)); }

    const std::vector<const RecordType*>& Types() {
        if (m_types.empty()) {
            std::set<const RecordType*> types;
            for (const auto& record : m_records) types.insert(&record->recordType());
            // By name, as places in memory differ from run to run.
            m_types.assign(types.begin(), types.end());
            std::ranges::sort(m_types, {}, &RecordType::FullName);
        }
        return m_types;
    }

    template <class Fits>
    Ref<HolmvikSerializable> Any(const Fits& fits) {
        const int start = Below(Count(m_records));
        for (int i = 0; i < Count(m_records); ++i) {
            const auto& record = m_records[(start + i) % Count(m_records)];
            if (fits(*record)) return record;
        }
        return nullptr;
    }
    Ref<HolmvikSerializable> AnyOf(const RecordType& type) {
        return Any([&](const HolmvikSerializable& record) { return &record.recordType() == &type; });
    }

    std::int64_t OddNumber(std::int64_t present) {
        constexpr std::int64_t kOdd[] = {0,   1,   -1,    -2,     2,       10,      100,
                                         127, 255, 32767, -32768, INT_MAX, INT_MIN, 1'000'000};
        return OneIn(3) ? present + Below(5) - 2 : kOdd[Below(Count(kOdd))];
    }

    void Change(const Kind& kind, void* value) {
        if (IsContainer(kind)) return ChangeContainer(kind, value);
        const std::string before =
            IsReference(kind) && !ReferenceAt(value) ? "nothing" : ValueText(kind, value);
        switch (kind.Form) {
            case Wire::Boolean:
                As<bool>(value) = !As<bool>(value);
                break;
            case Wire::Byte:
                As<std::int8_t>(value) = static_cast<std::int8_t>(OddNumber(As<std::int8_t>(value)));
                break;
            case Wire::Short:
                As<std::int16_t>(value) = static_cast<std::int16_t>(OddNumber(As<std::int16_t>(value)));
                break;
            case Wire::Int:
            case Wire::Enum:
                As<std::int32_t>(value) = static_cast<std::int32_t>(OddNumber(As<std::int32_t>(value)));
                break;
            case Wire::Long:
                As<std::int64_t>(value) = OddNumber(As<std::int64_t>(value));
                break;
            case Wire::String:
                As<Text>(value) = OneIn(2) ? Text() : Text("odd");
                break;
            case Wire::Object:
            case Wire::Entity:
            case Wire::Message:
                SetReference(value, OneIn(2) ? nullptr : Any(kind.Accepts));
                break;
            default:
                return;
        }
        const std::string after =
            IsReference(kind) && !ReferenceAt(value) ? "nothing" : ValueText(kind, value);
        m_change += fmt::format(" from {} to {}", before.substr(0, 80), after.substr(0, 80));
    }

    void ChangeContainer(const Kind& kind, void* container) {
        const ContainerOperations::View view = kind.Container->Look(container);
        if (view.Count == 0 || OneIn(5)) {
            const int count = kind.Container->Add ? 0 : Below(3) * std::max(view.Count, 1) / 2;
            if (OneIn(2)) {
                kind.Container->Reset(container);
            } else {
                kind.Container->Make(container, count);
            }
            m_change += fmt::format(" with {} members made new", view.Count);
            return;
        }
        const int index = Below(view.Count);
        std::byte* const member = view.Members + std::ptrdiff_t{index} * kind.Stride;
        m_change += fmt::format("[{}]", index);
        if (!kind.Container->Add) return Change(*kind.Member, member);
        // Its keys are where they belong; a file that has others has another map.
        if (kind.Value) return Change(*kind.Value, member + kind.ValuePlace);
        m_change.clear();
    }

    const std::vector<Ref<HolmvikSerializable>> m_records;
    std::vector<const RecordType*> m_types;
    std::mt19937& m_random;
    std::string m_change;
};

}  // namespace

std::string DamageOneField(Battle& battle, std::mt19937& random) { return Damage(battle, random).Do(); }

}  // namespace zarn::server
