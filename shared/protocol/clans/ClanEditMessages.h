/*
 * Declares five pairs of messages, in which a request names the type of its answer through Answer
 * and the answer reports the outcome as a status. No request has a member of its own for a clan's
 * id. Status numbers belong to one answer type only: STATUS_NOT_ENOUGH_MONEY is 10 after a
 * creation and 5 after a change of name, so a status must be read with the constants of its own
 * answer.
 */
#pragma once
#include "shared/wire/records/Message.h"
#include "shared/wire/types/CommonEnums.h"

// A clan is founded, changed and dismissed. The members called "the older form" stay empty here.

namespace zarn {

// Declarations are enough here because the messages hold these types only through Ref.
struct ClanEmblem;
struct ClanIcon;
struct ExtendedPublicClan;
struct PublicClanDetailedInfo;

// Naming the answer with the word struct in Answer also declares it in the namespace, so the
// request can come before the answer's definition.
struct ClanCreateRequest : Message {
    RECORD_CLASS(ClanCreateRequest)
    using Answer = struct ClanCreateAnswer;
    Text Name;
    Text Description;
    // The member has the same name as its type and hides it inside the struct, so the type is
    // written with zarn::.
    Ref<zarn::ClanIcon> ClanIcon;
    zarn::LocaleEngineEnum LocaleEngineEnum{};
    // The id of the lowest division from which players may apply.
    int MinJoinDivision{};

    Ref<ClanEmblem> Emblem;  // the older form
    Text Language;           // the older form
};

// Name and description are both checked, so their statuses carry NAME or DESCRIPTION to tell which
// text was refused.
struct ClanCreateAnswer : ConfirmationMessage {
    RECORD_CLASS(ClanCreateAnswer)
    STATUSES(STATUS_NOT_UNIQUE_NAME = 1, STATUS_NAME_INVALID_LENGTH = 2, STATUS_NAME_INVALID_CHAR_SYMBOLS = 3,
             STATUS_NAME_TOO_MUCH_SPACES = 4, STATUS_DESCRIPTION_INVALID_LENGTH = 5,
             STATUS_DESCRIPTION_INVALID_CHAR_SYMBOLS = 6, STATUS_DESCRIPTION_TOO_MUCH_SPACES = 7,
             STATUS_PARTICIPATE_IN_OTHER_CLAN = 8, STATUS_LEVEL_IS_TOO_LOW = 9, STATUS_NOT_ENOUGH_MONEY = 10,
             STATUS_INVALID_LANGUAGE = 11, STATUS_LEVEL_OUT_OF_BOUNDS = 12,
             STATUS_BACKGROUND_COLOR_OUT_OF_BOUNDS = 13, STATUS_ICON_COLOR_OUT_OF_BOUNDS = 14,
             STATUS_BACKGROUND_NOT_FOUND = 15, STATUS_ICON_NOT_FOUND = 16)

    Ref<zarn::PublicClanDetailedInfo> PublicClanDetailedInfo;
    Ref<ExtendedPublicClan> Clan;  // the older form
};

struct ClanChangeNameRequest : Message {
    RECORD_CLASS(ClanChangeNameRequest)
    using Answer = struct ClanChangeNameAnswer;
    Text Name;
};

struct ClanChangeNameAnswer : ConfirmationMessage {
    RECORD_CLASS(ClanChangeNameAnswer)
    STATUSES(STATUS_NOT_UNIQUE_NAME = 1, STATUS_INVALID_LENGTH = 2, STATUS_INVALID_CHAR_SYMBOLS = 3,
             STATUS_TOO_MUCH_SPACES = 4, STATUS_NOT_ENOUGH_MONEY = 5, NOT_ENOUGH_RIGHT = 6)

    Text ClanName;
};

struct ClanEmblemChangeRequest : Message {
    RECORD_CLASS(ClanEmblemChangeRequest)
    using Answer = struct ClanEmblemChangeAnswer;
    Ref<zarn::ClanIcon> ClanIcon;
    Ref<ClanEmblem> ChangedEmblem;  // the older form
};

// The same four emblem faults are 13 to 16 in ClanCreateAnswer and 2 to 5 here.
struct ClanEmblemChangeAnswer : ConfirmationMessage {
    RECORD_CLASS(ClanEmblemChangeAnswer)
    STATUSES(NOT_ENOUGH_RIGHT = 1, STATUS_BACKGROUND_COLOR_OUT_OF_BOUNDS = 2,
             STATUS_ICON_COLOR_OUT_OF_BOUNDS = 3, STATUS_BACKGROUND_NOT_FOUND = 4, STATUS_ICON_NOT_FOUND = 5)
};

/// Changes the description, the language and who may apply.
struct ClanSettingsChangeRequest : Message {
    RECORD_CLASS(ClanSettingsChangeRequest)
    using Answer = struct ClanSettingsChangeAnswer;
    // The language and the lowest division are one level down, in its PublicClanInfo; the
    // description is in the record itself.
    Ref<PublicClanDetailedInfo> NewClanSettings;
    Ref<ExtendedPublicClan> ChangedClan;  // the older form
};

struct ClanSettingsChangeAnswer : ConfirmationMessage {
    RECORD_CLASS(ClanSettingsChangeAnswer)
    STATUSES(NOT_ENOUGH_RIGHT = 1, STATUS_DESCRIPTION_INVALID_LENGTH = 2,
             STATUS_DESCRIPTION_INVALID_CHAR_SYMBOLS = 3, STATUS_DESCRIPTION_TOO_MUCH_SPACES = 4,
             STATUS_INVALID_LANGUAGE = 5, STATUS_LEVEL_OUT_OF_BOUNDS = 6)

    Text Description;
};

struct ClanDismissRequest : Message {
    RECORD_CLASS(ClanDismissRequest)
    using Answer = struct ClanDismissAnswer;
};

struct ClanDismissAnswer : ConfirmationMessage {
    RECORD_CLASS(ClanDismissAnswer)
    STATUSES(NOT_ENOUGH_RIGHT = 1, STATUS_CLAN_NOT_EMPTY = 2, STATUS_CLAN_DELETED = 3)
};

}  // namespace zarn
