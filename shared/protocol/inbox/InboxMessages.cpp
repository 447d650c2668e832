/*
 * Describes the inbox messages as records, with a number for the type, numbers for the listed
 * members and a text template. Requests and answers take the numbers 1800 to 1811 in pairs, the
 * answer one above its request: GetLetterRequest is 1802, GetLetterAnswer 1803. ANSWERS ties an
 * answer to its request, the opposite direction of the Answer alias in the header, so a changed
 * pair needs both places. The sequence numbers and Status are not declared in the header's
 * structs; they come from the base types. InboxUpdateNotification, 1812, has no partner, and
 * InboxConfiguration, 8038, is a plain object without sequence numbers.
 */
#include "shared/protocol/inbox/InboxMessages.h"

#include "shared/protocol/inbox/Letter.h"
#include "shared/protocol/rewards/Products.h"

namespace zarn {

// Field numbers are written by hand and do not follow the order of declaration: InboxUpdateAnswer
// gives LetterIds 2 and UnreadLetters 5, though the header declares UnreadLetters first, and it
// leaves 4 unused. Give a new member a number its record does not use yet and leave the present
// ones alone, since programs that exchange these records must agree on them. In TEXT, a name in
// angle brackets stands for a member, while Message and ConfirmationMessage in brackets stand for
// the part of the base type. A renamed member must therefore be changed in FIELD and in TEXT as
// well.
RECORD(InboxConfiguration, PlayerMessages, "com.holmvik.zarn.messages.inbox", 8038,
       {
           FIELD(1, UnreadLetters),
           FIELD(2, UpdateIntervalInMillis),
           TEXT("InboxConfiguration{unreadLetters=<UnreadLetters>, "
                "updateIntervalInMillis=<UpdateIntervalInMillis>}"),
       })

RECORD(GetInboxRequest, PlayerMessages, "com.holmvik.zarn.messages.inbox", 1800,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           TEXT("GetInboxRequest{} <Message>"),
       })

RECORD(GetInboxAnswer, PlayerMessages, "com.holmvik.zarn.messages.inbox", 1801,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, LettersInfo),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, Status),
           ANSWERS(GetInboxRequest),
           TEXT("GetInboxAnswer{lettersInfo=<LettersInfo>} <ConfirmationMessage>"),
       })

RECORD(GetLetterRequest, PlayerMessages, "com.holmvik.zarn.messages.inbox", 1802,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, LetterId),
           FIELD(3, ServerSequenceNumber),
           TEXT("GetLetterRequest{letterId=<LetterId>} <Message>"),
       })

RECORD(GetLetterAnswer, PlayerMessages, "com.holmvik.zarn.messages.inbox", 1803,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Letter),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, Status),
           ANSWERS(GetLetterRequest),
           TEXT("GetLetterAnswer{letter=<Letter>} <ConfirmationMessage>"),
       })

RECORD(ReadAllLettersRequest, PlayerMessages, "com.holmvik.zarn.messages.inbox", 1806,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           TEXT("ReadAllLettersRequest{} <Message>"),
       })

RECORD(ReadAllLettersAnswer, PlayerMessages, "com.holmvik.zarn.messages.inbox", 1807,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(ReadAllLettersRequest),
           TEXT("ReadAllLettersAnswer{} <ConfirmationMessage>"),
       })

RECORD(GetLetterRewardRequest, PlayerMessages, "com.holmvik.zarn.messages.inbox", 1804,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, LetterId),
           FIELD(3, ServerSequenceNumber),
           TEXT("GetLetterRewardRequest{letterId=<LetterId>} <Message>"),
       })

RECORD(GetLetterRewardAnswer, PlayerMessages, "com.holmvik.zarn.messages.inbox", 1805,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Products),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, Status),
           ANSWERS(GetLetterRewardRequest),
           TEXT("GetLetterRewardAnswer{products=<Products>} <ConfirmationMessage>"),
       })

RECORD(GetAllLettersRewardRequest, PlayerMessages, "com.holmvik.zarn.messages.inbox", 1808,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           TEXT("GetAllLettersRewardRequest{} <Message>"),
       })

RECORD(GetAllLettersRewardAnswer, PlayerMessages, "com.holmvik.zarn.messages.inbox", 1809,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Products),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, Status),
           ANSWERS(GetAllLettersRewardRequest),
           TEXT("GetAllLettersRewardAnswer{products=<Products>} <ConfirmationMessage>"),
       })

RECORD(InboxUpdateNotification, PlayerMessages, "com.holmvik.zarn.messages.inbox", 1812,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           TEXT("InboxUpdateNotification{} <Message>"),
       })

RECORD(InboxUpdateRequest, PlayerMessages, "com.holmvik.zarn.messages.inbox", 1810,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           TEXT("InboxUpdateRequest{} <Message>"),
       })

RECORD(InboxUpdateAnswer, PlayerMessages, "com.holmvik.zarn.messages.inbox", 1811,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, LetterIds),
           FIELD(3, ServerSequenceNumber),
           FIELD(5, UnreadLetters),
           FIELD(6, Status),
           ANSWERS(InboxUpdateRequest),
           TEXT("InboxUpdateAnswer{unreadLetters=<UnreadLetters>, letterIds=<LetterIds>} "
                "<ConfirmationMessage>"),
       })

}  // namespace zarn
