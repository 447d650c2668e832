/*
 * Turns the fields of each record class into short steps and fills records from them. Control goes
 * back and forth with the inline Read: ReadPlain takes steps until it meets one that it cannot,
 * and Read hands that field to its caller and goes on behind it. The steps must keep the order of
 * type.Fields(), as the bytes are taken in that order.
 */
#include "shared/wire/serializer/ReadingPlan.h"

#include <boost/unordered/unordered_flat_map.hpp>

#include "shared/wire/records/RecordAccess.h"
#include "shared/wire/serializer/WritingPlan.h"

namespace zarn {
namespace {

template <class T>
void Put(std::byte* to, T value) {
    std::memcpy(to, &value, sizeof(value));
}

}  // namespace

ReadingPlan::ReadingPlan(const RecordType& type) {
    // Shows what a new record already holds in its reference and container fields.
    const Ref<HolmvikSerializable> example = type.Create();
    for (const Row& field : type.Fields()) m_steps.push_back(StepFor(field, *example));
}

// The plans of all classes are built at the first call and shared afterwards; a type outside
// RecordType::All() throws.
const ReadingPlan& ReadingPlan::Of(const RecordType& type) {
    static const auto plans = [] {
        boost::unordered_flat_map<const RecordType*, ReadingPlan> all;
        for (const RecordType* each : RecordType::All()) all.try_emplace(each, *each);
        return all;
    }();
    return plans.at(&type);
}

ReadingPlan::Step ReadingPlan::StepFor(const Row& field, const HolmvikSerializable& example) {
    const auto as = [&](Form form) { return Step{form, field.Offset, &field}; };
    if (field.What == Row::Use::Unstored) return as(Form::Other);
    const Kind& kind = *field.Type;
    // Where a new record has something in that place, it must go.
    if (IsReference(kind) || IsContainer(kind)) {
        if (!IsAbsent(kind, PlaceOf(example, field))) return as(Form::Other);
        return as(IsReference(kind) ? Form::Reference : Form::Container);
    }
    switch (kind.Form) {
        case Wire::Int:
        case Wire::Enum:
            return as(Form::Word);
        case Wire::Short:
        case Wire::Char:
            return as(Form::Half);
        case Wire::Byte:
            return as(Form::Byte);
        case Wire::Boolean:
            return as(Form::Boolean);
        default:
            return as(Form::Other);
    }
}

const ReadingPlan::Step* ReadingPlan::ReadPlain(Input& input, int end, HolmvikSerializable& record,
                                                const Step* step) const {
    constexpr int kLongest = sizeof(std::int32_t);
    // One check for four bytes covers the longest plain field. A shorter one in the last bytes,
    // such as a Byte with one byte left, goes to the caller instead.
    for (const Step* const last = m_steps.data() + m_steps.size();
         step != last && input.Position() + kLongest <= end; ++step) {
        std::byte* const to = reinterpret_cast<std::byte*>(&record) + step->Offset;
        if (step->What == Form::Word) {
            Put(to, input.readInt());
        } else if (step->What == Form::Boolean) {
            Put(to, input.readBoolean());
        } else if (step->What == Form::Half) {
            Put(to, input.readShort());
        } else if (step->What == Form::Byte) {
            Put(to, input.readByte());
        } else {
            // An absent value is used up and the field stays as it is, which StepFor found to be
            // absent. Otherwise the marker or count is put back, as the caller reads it again.
            const int start = input.Position();
            if (step->What == Form::Reference && input.readByte() == NULL_REFERENCE) continue;
            if (step->What == Form::Container && input.readInt() < 0) continue;
            input.SetPosition(start);
            break;
        }
    }
    return step;
}

}  // namespace zarn
