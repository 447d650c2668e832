/*
 * Answers questions about a message from the rows of its class's table, and puts a status into
 * words.
 */
#include "shared/wire/records/Message.h"

#include "shared/wire/records/RecordText.h"

namespace zarn {

std::vector<DomainEnum> Message::Domains() const {
    std::vector<DomainEnum> domains;
    const Row* row = recordType().Find(Row::Use::Domains);
    for (int bit = 0; row && bit < 64; ++bit) {
        // Bits are tested upwards, so a mask of 68 gives domains 2 and 6, in that order.
        if (row->Number >> bit & 1) domains.push_back(static_cast<DomainEnum>(bit));
    }
    return domains;
}

int ConfirmationMessage::RequestType() const {
    const Row* row = recordType().Find(Row::Use::Answers);
    return row ? row->Request->Id : NOT_ENUMERATED_MESSAGE;
}

std::string ConfirmationMessage::StatusText() const {
    for (const NamedValues* constants : {&statuses(), &ConfirmationMessage::Constants()}) {
        // A bare number means that no constant matched, so the general statuses are tried after
        // the answer's own.
        const std::string text = ConstantText(*constants, "STATUS_", Status);
        if (text != std::to_string(Status)) return text;
    }
    return std::to_string(Status);
}

}  // namespace zarn
