/*
 * Turns the table of a record class into a flat list of steps and writes records along it. The
 * constructor makes a step for each field that the version has, with offsets and shifts worked out
 * beforehand, and Of keeps one finished plan per class. WritePlain runs through the steps until it
 * meets one that it must hand back; the caller's loop writes that field and resumes after it.
 */
#include "shared/wire/serializer/WritingPlan.h"

#include <bit>
#include <boost/unordered/unordered_flat_map.hpp>

#include "shared/wire/records/RecordAccess.h"

namespace zarn {
namespace {

using Word = std::uint32_t;
static_assert(std::endian::native == std::endian::little);

constexpr Word kNoContainer = -1;

bool IsSmallNumber(Wire form) {
    return form == Wire::Boolean || form == Wire::Byte || form == Wire::Char || form == Wire::Short ||
           form == Wire::Int || form == Wire::Enum;
}

/// Writes the top `width` bytes of a word. The others land where the next field will stand.
std::uint8_t* Put(std::uint8_t* to, Word word, int width) {
    // The swap puts the top byte first in memory, so a number at the top of its word goes out in
    // big-endian order.
    word = detail::BigEndian(word);
    std::memcpy(to, &word, sizeof(word));
    return to + width;
}

}  // namespace

WritingPlan::WritingPlan(const RecordType& type, int version) {
    for (const Row& field : type.Fields()) {
        // In a few tables an older field follows a newer one.
        if (field.Since <= version) m_steps.push_back(StepFor(field));
    }
}

const WritingPlan& WritingPlan::Of(const RecordType& type) {
    static const auto plans = [] {
        boost::unordered_flat_map<const RecordType*, WritingPlan> all;
        for (const RecordType* each : RecordType::All()) all.try_emplace(each, *each, each->Version);
        return all;
    }();
    // Throws std::out_of_range for a class that RecordType::All() does not list.
    return plans.at(&type);
}

WritingPlan::Step WritingPlan::StepFor(const Row& field) {
    const Kind& kind = *field.Type;
    if (field.What == Row::Use::Unstored) return {.What = Form::Other, .Field = &field};
    if (IsReference(kind)) return {.Offset = field.Offset, .What = Form::Reference, .Field = &field};
    if (IsContainer(kind)) return {.Offset = field.Offset, .What = Form::Container, .Field = &field};
    if (!IsSmallNumber(kind.Form)) return {.What = Form::Other, .Field = &field};

    // A byte at offset 5 has one byte below it and two above, so its word is read from offset 4
    // and shifted left by 16. The number must lie within one aligned word, or bytesAbove would
    // wrap around.
    const std::uint32_t bytesBelow = field.Offset % sizeof(Word);
    const std::uint32_t bytesAbove = sizeof(Word) - kind.Size - bytesBelow;
    return {.Offset = field.Offset - bytesBelow,
            .What = Form::Number,
            .Width = static_cast<std::uint8_t>(kind.Size),
            .Shift = static_cast<std::uint8_t>(8 * bytesAbove),
            .Field = &field};
}

const WritingPlan::Step* WritingPlan::WritePlain(Output& output, const HolmvikSerializable& record,
                                                 const Step* step) const {
    const Step* const end = m_steps.data() + m_steps.size();
    // Four bytes per step cover the longest plain field, and also the whole word that Put stores
    // for a narrow last one.
    std::uint8_t* const start = output.Room(static_cast<int>((end - step) * sizeof(Word)));
    std::uint8_t* to = start;
    for (; step != end; ++step) {
        const std::byte* const from = reinterpret_cast<const std::byte*>(&record) + step->Offset;
        if (step->What == Form::Number) [[likely]] {
            Word word;
            std::memcpy(&word, from, sizeof(word));
            to = Put(to, word << step->Shift, step->Width);
        } else if (step->What == Form::Reference && !ReferenceAt(from)) {
            *to++ = static_cast<std::uint8_t>(NULL_REFERENCE);
        } else if (step->What == Form::Container) {
            const ContainerOperations::View view = step->Field->Type->Container->Look(from);
            // Nothing of this field is written yet, so the caller can start it from its first
            // byte.
            if (view.Count > 0) break;
            // An empty container becomes four zero bytes, an absent one four bytes of 0xFF.
            to = Put(to, view.IsPresent ? 0 : kNoContainer, sizeof(Word));
        } else {
            break;
        }
    }
    output.Advance(static_cast<int>(to - start));
    return step;
}

}  // namespace zarn
