#pragma once
#include <cstdint>
#include <vector>

#include "shared/wire/records/Record.h"
#include "shared/wire/serializer/InputOutput.h"

namespace zarn {

/// Stands on the wire in place of a record that is absent.
inline constexpr std::int8_t NULL_REFERENCE = -1;

/// The table of a record class, condensed for the writer. Most of a battle consists of whole numbers,
/// absent references and empty containers, and a plan writes these plain fields straight into the buffer.
class WritingPlan {
 public:
    /// Leaves out the fields that are newer than `version`.
    WritingPlan(const RecordType& type, int version);

    /// The plan for the newest version of a class.
    static const WritingPlan& Of(const RecordType& type);

    /// Writes the fields of a record in their order; those that are not plain through `writeOther(row)`.
    template <class WriteOther>
    void Write(Output& output, const HolmvikSerializable& record, WriteOther writeOther) const {
        const Step* const end = m_steps.data() + m_steps.size();
        for (const Step* step = m_steps.data(); (step = WritePlain(output, record, step)) != end; ++step) {
            writeOther(*step->Field);
        }
    }

 private:
    enum class Form : std::uint8_t { Number, Reference, Container, Other };

    /// A number of one, two or four bytes is taken as the aligned word that holds it, so that all widths are
    /// written by the same few instructions.
    struct Step {
        std::uint32_t Offset;  // of the number's word, or of the member
        Form What;
        std::uint8_t Width;
        std::uint8_t Shift;  // brings the number to the top of its word
        const Row* Field;
    };

    static Step StepFor(const Row& field);
    /// Gives the first step that it could not write.
    const Step* WritePlain(Output& output, const HolmvikSerializable& record, const Step* step) const;

    std::vector<Step> m_steps;
};

}  // namespace zarn
