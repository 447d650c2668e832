/*
 * Holds the dialog contents of the logon and maps connector errors to them. The contents are
 * inline constants, so every includer shares the same objects, and GetErrorDialogContent returns
 * references that stay valid while the program runs. Contents that the mapping does not return are
 * there for callers to name directly.
 */
#pragma once
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/net/messages/ConnectorStateErrors.h"
#include "client/texts/LocalizationStringIds.h"

/// What the logon tells the player. Most of it reads the same; support tells the cases apart by their codes.
namespace zarn::net::LogonManagerDialogWindowContents {

using Id = LocalizationStringIds;

inline constexpr Id kNoConnection = Id::INTERNET_CONNECTION_IS_NOT_AVAILABLE_PLEASE_CHECK_INTERNET_SETTINGS;
inline constexpr Id kCheckSettings = Id::CHECK_INTERNET_SETTINGS_AND_TRY_AGAIN;
inline constexpr Id kSomethingIsWrong = Id::OOPS_SOMETHING_IS_WRONG_WE_ARE_WORKING_ON_THE_PROBLEM;

// The last number is the code. Each belongs to one content, apart from 10, which DefaultError and
// Refused share and which only their texts tell apart. A new content needs an unused number, or
// support can no longer separate the cases.
inline const DialogWindowContent DatasetError{kNoConnection, {}, 6};
inline const DialogWindowContent DictionaryStageError{kNoConnection, {}, 7};
inline const DialogWindowContent OffersStageError{kNoConnection, {}, 8};
inline const DialogWindowContent ServiceUnavailable{kNoConnection, kCheckSettings, 9};
inline const DialogWindowContent DefaultError{kNoConnection, {}, 10};
/// The server has answered, so the connection is there.
inline const DialogWindowContent Refused{kSomethingIsWrong, {}, 10};
inline const DialogWindowContent ServerUnavailable{kNoConnection, {}, 15};
inline const DialogWindowContent DictionaryError{kNoConnection, kCheckSettings, 16};
inline const DialogWindowContent RegistrationDenied{kSomethingIsWrong, {}, 17};
inline const DialogWindowContent SerializationErrorRegistration{kNoConnection, {}, 18};
// The second text offers a new account, so continuing from this dialog means more to the player
// than a plain retry.
inline const DialogWindowContent InvalidToken{Id::CLIENT_TOKEN_IS_INVALID_СLICK_OK_TO_TRY_AGAIN,
                                              Id::PRESS_CONTINUE_TO_CREATE_NEW_ACCOUNT, 19};
inline const DialogWindowContent LoginError{kNoConnection, {}, 20};
inline const DialogWindowContent NoAnswer{kNoConnection, kCheckSettings, 21};
inline const DialogWindowContent MinorNetworkError{kNoConnection, kCheckSettings, 22};
inline const DialogWindowContent RegionError{kNoConnection, kCheckSettings, 23};
inline const DialogWindowContent LocalizationError{kNoConnection, kCheckSettings, 24};

// From here on the contents carry no code, since their texts already differ. AlreadyOnline shares
// its first text with the connection errors and is recognized by the second.
inline const DialogWindowContent OldClientVersion{Id::NEW_UPDATE_HAS_RELEASED,
                                                  Id::PLEASE_DOWNLOAD_NEW_GAME_VERSION};
inline const DialogWindowContent AlreadyOnline{kNoConnection,
                                               Id::YOUR_GAME_ACCOUNT_IS_LAUNCHED_ON_ANOTHER_DEVICE};
inline const DialogWindowContent Prevention{Id::YOU_ARE_LUCKY_THIS_MESSAGE_IS_RARE,
                                            Id::WE_ARE_NEVER_CLOSED_BUT_WILL_OPEN_SOON};
inline const DialogWindowContent AccountBanned{Id::ACCOUNT_WAS_BANNED,
                                               Id::PRESS_CONTINUE_TO_CREATE_NEW_ACCOUNT};

// Several errors may share one content, so a code shown to a player narrows the cause down but
// need not name a single error.
inline const DialogWindowContent& GetErrorDialogContent(ConnectorStateErrors error) {
    using Error = ConnectorStateErrors;
    switch (error) {
        case Error::Denied:
            return Refused;
        // All three show code 6; which of them occurred cannot be read from the dialog.
        case Error::DeniedByIncorrectDataSet:
        case Error::DeniedByInappropriateDataSet:
        case Error::DeniedByProfileInitializationError:
            return DatasetError;
        case Error::DeniedByInapproriateDictionaryByStage:
            return DictionaryStageError;
        case Error::DeniedByInapproriateOffersByStage:
            return OffersStageError;
        case Error::ServiceUnavailable:
            return ServiceUnavailable;
        case Error::DeniedByClientVersionTooOld:
        case Error::DeniedByClientBuildBanned:
            return OldClientVersion;
        case Error::DeniedByProfileAlreadyOnline:
            return AlreadyOnline;
        case Error::DeniedByServerIsOnPrevention:
            return Prevention;
        // Four different denials end in code 15, so the dialog does not say which one the server
        // gave.
        case Error::DeniedByHasNoRegisteredPs:
        case Error::DeniedByHasNoPsForVersionAndDataset:
        case Error::DeniedByLsCantAllowPsSession:
        case Error::DeniedByServerUnavailable:
            return ServerUnavailable;
        case Error::ExpectedServerMessageWasNotReceived:
            return NoAnswer;
        // An error without a case lands here and shows code 10. A new enumerator therefore
        // compiles without a warning from this switch and reads as a connection problem until it
        // gets its own case.
        default:
            return DefaultError;
    }
}

}  // namespace zarn::net::LogonManagerDialogWindowContents
