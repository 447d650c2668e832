/*
 * Declares the messages with which a client gets an account, logs in to it and binds a social
 * profile to it. Every request names its answer type through Answer, and every answer builds on
 * ConfirmationMessage, whose Status the Terminal overrides read. The login token from a
 * registration goes into a LoginRequest, and the session id from the login's answer is what a
 * GreetingMessage presents later.
 */
#pragma once
#include "shared/wire/records/Message.h"
#include "shared/wire/types/CommonEnums.h"
#include "shared/wire/types/Features.h"

namespace zarn {

// Declared only, as the messages hold them through Ref; code that reads their contents has to
// include their definitions.
struct ClientInfo;
struct PublicAccount;
struct ResourcesConfiguration;
struct ServerInfo;
struct SocialProfile;
struct SocialProfileExt;

/// Asks for a new account.
struct RegistrationRequest : Message {
    RECORD_CLASS(RegistrationRequest)
    using Answer = struct RegistrationAnswer;
    // The zarn:: is needed, since the member has the name of its type and would hide it.
    Ref<zarn::ClientInfo> ClientInfo;
    Text GameSessionId;
    DatasetEnum Dataset{};
    BuildTypeEnum BuildType{};
    DateTime InstallationDate;
    bool TryRestore{};  // an account that the device had before
    // An Ext type under the plain name; in LoginRequest the member SocialProfile has the plain
    // type instead.
    Ref<SocialProfileExt> SocialProfile;
    Ref<zarn::SocialProfile> SocialProfileNew;
};

struct RegistrationAnswer : ConfirmationMessage {
    RECORD_CLASS(RegistrationAnswer)
    STATUSES(STATUS_CONFIRMED_RESTORED_ACCOUNT = -1, STATUS_NOT_UNIQUE_ID = 2,
             STATUS_PROFILE_COULD_NOT_BE_SAVE = 3, STATUS_EXCEPTION = 4, STATUS_CLIENT_VERSION_BANNED = 7,
             STATUS_INAPPROPRIATE_SOCIAL_AUTH_CODE = 8, STATUS_INAPPROPRIATE_SOCIAL_PROFILE = 9,
             STATUS_NOT_SENT_ANALYTICS_DUID = 10, STATUS_INCORRECT_DATASET = 11,
             STATUS_CLIENT_VERSION_TOO_OLD = 12, STATUS_INAPPROPRIATE_DUID_FOR_THIS_IP = 13)

    Text LoginToken;

    // Tests for anything but 0, so the negative STATUS_CONFIRMED_RESTORED_ACCOUNT counts too.
    bool Terminal() const override { return Status != 0; }
};

struct LoginRequest : Message {
    RECORD_CLASS(LoginRequest)
    using Answer = struct LoginAnswer;
    Text LoginToken;
    Ref<zarn::SocialProfile> SocialProfile;
    Ref<zarn::SocialProfileExt> SocialProfileExt;
    Ref<zarn::ClientInfo> ClientInfo;
    Text GameSessionId;

    // What the client can do and wants to play with
    Map<Text, int> SerializationVersionMap;  // by full class name
    Set<CommonFeature> CommonFeatures;
    Set<BattleLogicFeature> BattleLogicFeatures;
    BuildTypeEnum BuildType{};
    DatasetEnum Dataset{};
    Map<DictionaryEnum, StageEnum> StageByDictionary;
    StageEnum OfferDataStage{};
};

struct LoginAnswer : ConfirmationMessage {
    RECORD_CLASS(LoginAnswer)
    STATUSES(STATUS_NOT_VALID_LOGIN = 2, STATUS_CLIENT_VERSION_TOO_OLD = 5,
             STATUS_INAPPROPRIATE_SOCIAL_PROFILE = 7, STATUS_CLIENT_BUILD_BANNED = 8, STATUS_EXCEPTION = 9,
             STATUS_INAPPROPRIATE_SOCIAL_AUTH_CODE = 11, STATUS_WAITING_SYNCHRONIZATION = 12,
             STATUS_BAN_ACCOUNT = 13, STATUS_INCORRECT_DATASET = 14, STATUS_INAPPROPRIATE_DATASET = 15,
             STATUS_INAPPROPRIATE_DICTIONARY_BY_STAGE = 16, STATUS_INAPPROPRIATE_OFFERS_BY_STAGE = 17)

    Text SessionId;
    int AccountId{};
    Ref<zarn::ResourcesConfiguration> ResourcesConfiguration;
    Ref<zarn::ServerInfo> ServerInfo;
    Set<CommonFeature> EnabledCommonFeatures;
    Set<Text> Hosts;  // of battles, to be pinged
    Text ClientRemoteParams;
    Map<Text, int> AnalyticsDataInt;
    Map<Text, Text> ParametersForUpdateClient;

    // True for STATUS_WAITING_SYNCHRONIZATION (12) as well as for the refusals.
    bool Terminal() const override { return Status != 0; }
};

/// Binds a profile of the phone's platform to the account that is logged in.
struct BindSocialProfileRequest : Message {
    RECORD_CLASS(BindSocialProfileRequest)
    using Answer = struct BindSocialProfileAnswer;
    Ref<zarn::SocialProfile> SocialProfile;
    Ref<zarn::SocialProfileExt> SocialProfileExt;
};

// Does not override Terminal, so a status of 1 or 2 is judged by the inherited version, unlike in
// the other two answers.
struct BindSocialProfileAnswer : ConfirmationMessage {
    RECORD_CLASS(BindSocialProfileAnswer)
    STATUSES(STATUS_SOCIAL_PROFILE_ALREADY_BINDED = 1, STATUS_SOCIAL_PROFILE_ALREADY_USE = 2)

    Ref<zarn::PublicAccount> PublicAccount;  // the account that has the profile already
};

}  // namespace zarn
