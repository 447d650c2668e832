#pragma once
#include <optional>
#include <vector>

#include "shared/wire/records/Record.h"

namespace zarn {

/// When a message came in, in milli ticks.
struct MessageMeta {
    std::int64_t StartReceivingTimestamp = 0;  // the first bytes of its frame
    std::int64_t EndReceivingTimestamp = 0;    // the message had been read
};

/// The unit of the protocol: a request, an answer, a notification or a battle command.
struct Message : HolmvikSerializable {
    /// The sequence number of a message that is not numbered.
    static constexpr int NOT_ENUMERATED_MESSAGE = -1;

    int ServerSequenceNumber = NOT_ENUMERATED_MESSAGE;
    int ClientSequenceNumber = NOT_ENUMERATED_MESSAGE;

    std::optional<MessageMeta> Meta;  // of received messages; it does not travel

    int Type() const { return recordType().Id; }
    /// The log domains that the message belongs to.
    std::vector<DomainEnum> Domains() const;
    /// Whether the message ends what it belongs to.
    virtual bool Terminal() const { return false; }
    virtual std::string toShortString() const { return ToString(); }
};

/// A message from the server to the client.
struct OutgoingMessage : Message {};

/// The server's answer to a request.
struct ConfirmationMessage : OutgoingMessage {
    CONSTANTS(STATUS_CONFIRMED = 0, STATUS_EXCEPTION = 100, STATUS_SERVICE_UNAVAILABLE = 101)

    int Status{};

    bool Confirm() const { return Status < 1; }
    /// The type of the request that this class answers.
    int RequestType() const;
    /// The constants of the answer's own class.
    virtual const NamedValues& statuses() const { return Constants(); }
    /// "STATUS_EXCEPTION (100)", or the number alone where no constant has it.
    std::string StatusText() const;
};

/// STATUSES(STATUS_NO_MONEY = 1, STATUS_LOCKED = 2) declares the refusals that an answer adds.
#define STATUSES(...)      \
    CONSTANTS(__VA_ARGS__) \
    const ::zarn::NamedValues& statuses() const override { return Constants(); }

}  // namespace zarn
