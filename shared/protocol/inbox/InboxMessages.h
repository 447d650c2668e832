/*
 * Defines the messages with which a client reads its inbox and collects rewards. GetInboxRequest
 * brings short LetterInfo entries, and an id from one of them then goes into GetLetterRequest or
 * GetLetterRewardRequest. When InboxUpdateNotification arrives, the client sends
 * InboxUpdateRequest and gets the unread count and letter ids, not the letters themselves. Letter,
 * LetterInfo and Products are only declared here, so users of their members include the
 * definitions.
 */
#pragma once
#include "shared/wire/records/Message.h"

namespace zarn {

struct Letter;
struct LetterInfo;
struct Products;

/// What the server tells of the inbox at login.
struct InboxConfiguration : IObject {
    RECORD_CLASS(InboxConfiguration)
    int UnreadLetters{};
    // A value of 60000 means one minute.
    int UpdateIntervalInMillis{};

    // Has to be written out, because the constructor below would otherwise leave the type without
    // a default one.
    InboxConfiguration() = default;
    InboxConfiguration(int unreadLetters, int updateIntervalInMillis)
        : UnreadLetters(unreadLetters), UpdateIntervalInMillis(updateIntervalInMillis) {}
};

/// Asks for the list of all letters.
struct GetInboxRequest : Message {
    RECORD_CLASS(GetInboxRequest)
    using Answer = struct GetInboxAnswer;
};

struct GetInboxAnswer : ConfirmationMessage {
    RECORD_CLASS(GetInboxAnswer)
    STATUSES(STATUS_EXCEPTION = 1)

    List<Ref<LetterInfo>> LettersInfo;

    GetInboxAnswer() = default;
    explicit GetInboxAnswer(List<Ref<LetterInfo>> lettersInfo) : LettersInfo(std::move(lettersInfo)) {}
};

struct GetLetterRequest : Message {
    RECORD_CLASS(GetLetterRequest)
    using Answer = struct GetLetterAnswer;
    Text LetterId;

    GetLetterRequest() = default;
    explicit GetLetterRequest(Text letterId) : LetterId(std::move(letterId)) {}
};

// The member's type is written zarn::Letter because the member Letter hides the type's name inside
// the struct; Products below is treated the same way.
struct GetLetterAnswer : ConfirmationMessage {
    RECORD_CLASS(GetLetterAnswer)
    STATUSES(STATUS_EXCEPTION = 1)

    Ref<zarn::Letter> Letter;

    GetLetterAnswer() = default;
    explicit GetLetterAnswer(Ref<zarn::Letter> letter) : Letter(std::move(letter)) {}
};

struct ReadAllLettersRequest : Message {
    RECORD_CLASS(ReadAllLettersRequest)
    using Answer = struct ReadAllLettersAnswer;
};

struct ReadAllLettersAnswer : ConfirmationMessage {
    RECORD_CLASS(ReadAllLettersAnswer)
    STATUSES(STATUS_EXCEPTION = 1)
};

struct GetLetterRewardRequest : Message {
    RECORD_CLASS(GetLetterRewardRequest)
    using Answer = struct GetLetterRewardAnswer;
    Text LetterId;

    GetLetterRewardRequest() = default;
    explicit GetLetterRewardRequest(Text letterId) : LetterId(std::move(letterId)) {}
};

// Has its own meaning for status 1, LETTER_NOT_FOUND, where the other inbox answers with statuses
// use 1 for STATUS_EXCEPTION.
struct GetLetterRewardAnswer : ConfirmationMessage {
    RECORD_CLASS(GetLetterRewardAnswer)
    STATUSES(LETTER_NOT_FOUND = 1, REWARD_CONSUMED_ALREADY = 2)

    Ref<zarn::Products> Products;

    GetLetterRewardAnswer() = default;
    explicit GetLetterRewardAnswer(Ref<zarn::Products> products) : Products(std::move(products)) {}
};

struct GetAllLettersRewardRequest : Message {
    RECORD_CLASS(GetAllLettersRewardRequest)
    using Answer = struct GetAllLettersRewardAnswer;
};

// Holds one Products for all letters together, so it does not tell which letter gave what.
struct GetAllLettersRewardAnswer : ConfirmationMessage {
    RECORD_CLASS(GetAllLettersRewardAnswer)
    STATUSES(STATUS_EXCEPTION = 1)

    Ref<zarn::Products> Products;

    GetAllLettersRewardAnswer() = default;
    explicit GetAllLettersRewardAnswer(Ref<zarn::Products> products) : Products(std::move(products)) {}
};

/// The inbox has changed: the client asks what is new.
struct InboxUpdateNotification : OutgoingMessage {
    // Carries no data of its own and names no Answer.
    RECORD_CLASS(InboxUpdateNotification)
};

struct InboxUpdateRequest : Message {
    RECORD_CLASS(InboxUpdateRequest)
    using Answer = struct InboxUpdateAnswer;
};

struct InboxUpdateAnswer : ConfirmationMessage {
    RECORD_CLASS(InboxUpdateAnswer)
    STATUSES(STATUS_EXCEPTION = 1)

    int UnreadLetters{};
    List<Text> LetterIds;

    InboxUpdateAnswer() = default;
    InboxUpdateAnswer(int unreadLetters, List<Text> letterIds)
        : UnreadLetters(unreadLetters), LetterIds(std::move(letterIds)) {}
};

}  // namespace zarn
