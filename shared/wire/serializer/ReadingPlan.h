#pragma once
#include <cstdint>
#include <vector>

#include "shared/wire/records/Record.h"
#include "shared/wire/serializer/InputOutput.h"

namespace zarn {

/// The table of a record class, condensed for the reader, as a WritingPlan is for the writer: it takes whole
/// numbers, absent references and absent containers straight from the buffer.
class ReadingPlan {
 public:
    explicit ReadingPlan(const RecordType& type);
    static const ReadingPlan& Of(const RecordType& type);

    /// Fills a new record with the fields that stand before `end`; those that are not plain are left to
    /// `readOther(row)`.
    template <class ReadOther>
    void Read(Input& input, int end, HolmvikSerializable& record, ReadOther readOther) const {
        const Step* const last = m_steps.data() + m_steps.size();
        for (const Step* step = m_steps.data();
             (step = ReadPlain(input, end, record, step)) != last && input.Position() < end; ++step) {
            readOther(*step->Field);
        }
    }

 private:
    enum class Form : std::uint8_t { Word, Half, Byte, Boolean, Reference, Container, Other };

    struct Step {
        Form What;
        std::uint32_t Offset;
        const Row* Field;
    };

    static Step StepFor(const Row& field, const HolmvikSerializable& example);
    /// Gives the first step that it could not take.
    const Step* ReadPlain(Input& input, int end, HolmvikSerializable& record, const Step* step) const;

    std::vector<Step> m_steps;
};

}  // namespace zarn
