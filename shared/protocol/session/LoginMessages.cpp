/*
 * Registers the three exchanges for accounts: registration, login and the binding of a social
 * profile. A registration is answered with a login token, a login sends such a token and gets a
 * session id, and binding then adds a profile to the account that is logged in. Each answer names
 * its request through ANSWERS and carries a Status. The header only declares the types behind its
 * references, so the includes here bring in definitions such as that of ClientInfo. Of the six
 * records only the two for binding set DOMAINS, both to AUTHORIZATION.
 */
#include "shared/protocol/session/LoginMessages.h"

#include "shared/protocol/account/PublicAccount.h"
#include "shared/protocol/battle/BattleInfo.h"
#include "shared/protocol/dictionaries/Resources.h"
#include "shared/protocol/session/ClientInfo.h"
#include "shared/protocol/session/SocialProfile.h"

namespace zarn {

// The templates decide what the text of a message shows. LoginToken and SessionId are marked
// secret where they are printed, SerializationVersionMap and ClientRemoteParams appear only by
// size, and ParametersForUpdateClient of LoginAnswer is not printed at all. Labels may differ from
// the fields: TryRestore prints as isTryRestore. Numbers may have gaps: LoginAnswer goes from 5 to
// 8. The profile fields change their types between requests: here SocialProfile holds a
// SocialProfileExt and SocialProfileNew the plain SocialProfile, while in LoginRequest and
// BindSocialProfileRequest both fields are named after their types.
RECORD(RegistrationRequest, PlayerMessages, "com.holmvik.zarn.messages.authorization", 12,
       {
           FIELD(1, ClientInfo),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, GameSessionId),
           FIELD(4, ServerSequenceNumber),
           FIELD(5, SocialProfile),
           FIELD(6, TryRestore),
           FIELD(7, Dataset),
           FIELD(8, InstallationDate),
           FIELD(9, BuildType),
           FIELD(10, SocialProfileNew),
           TEXT("RegistrationRequest{socialProfile=<SocialProfile>, "
                "socialProfileNew=<SocialProfileNew>, gameSessionId='<GameSessionId>', "
                "isTryRestore=<TryRestore>, clientInfo=<ClientInfo>, dataset=<Dataset>, "
                "installationDate=<InstallationDate>, buildType=<BuildType>} <Message>"),
       })

RECORD(RegistrationAnswer, PlayerMessages, "com.holmvik.zarn.messages.authorization", 13,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, LoginToken),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, Status),
           ANSWERS(RegistrationRequest),
           TEXT("RegistrationAnswer{loginToken='<LoginToken:secret>'} <ConfirmationMessage>"),
       })

RECORD(LoginRequest, PlayerMessages, "com.holmvik.zarn.messages.authorization", 10,
       {
           FIELD(1, ClientInfo),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, GameSessionId),
           FIELD(4, LoginToken),
           FIELD(5, SerializationVersionMap),
           FIELD(6, ServerSequenceNumber),
           FIELD(7, SocialProfile),
           FIELD(8, Dataset),
           FIELD(9, BattleLogicFeatures),
           FIELD(10, CommonFeatures),
           FIELD(11, BuildType),
           FIELD(12, StageByDictionary),
           FIELD(13, SocialProfileExt),
           FIELD(14, OfferDataStage),
           TEXT("LoginRequest{loginToken='<LoginToken:secret>', socialProfile=<SocialProfile>, "
                "socialProfileExt=<SocialProfileExt>, gameSessionId='<GameSessionId>', "
                "clientInfo=<ClientInfo>, "
                "serializationVersionByClass.size=<SerializationVersionMap:size>, dataset=<Dataset>, "
                "commonFeatures=<CommonFeatures>, battleLogicFeatures=<BattleLogicFeatures>, "
                "buildType=<BuildType>, stageByDictionary=<StageByDictionary>, "
                "offerDataStage=<OfferDataStage>} <Message>"),
       })

RECORD(LoginAnswer, PlayerMessages, "com.holmvik.zarn.messages.authorization", 11,
       {
           FIELD(1, AnalyticsDataInt),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ResourcesConfiguration),
           FIELD(4, ServerSequenceNumber),
           FIELD(5, SessionId),
           FIELD(8, ServerInfo),
           FIELD(9, Status),
           FIELD(10, EnabledCommonFeatures),
           FIELD(11, AccountId),
           FIELD(12, ParametersForUpdateClient),
           FIELD(13, Hosts),
           FIELD(14, ClientRemoteParams),
           ANSWERS(LoginRequest),
           TEXT("LoginAnswer{sessionId='<SessionId:secret>', accountId=<AccountId>, "
                "analyticsDataInt=<AnalyticsDataInt>, "
                "resourcesConfiguration=<ResourcesConfiguration>, serverInfo=<ServerInfo>, "
                "enabledCommonFeatures=<EnabledCommonFeatures>, hosts=<Hosts>, "
                "clientRemoteParams='<ClientRemoteParams:size>'} <ConfirmationMessage>"),
       })

RECORD(BindSocialProfileRequest, PlayerMessages, "com.holmvik.zarn.messages.authorization", 23,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, SocialProfile),
           FIELD(4, SocialProfileExt),
           DOMAINS(DomainEnum::AUTHORIZATION),
           TEXT("BindSocialProfileRequest{socialProfile=<SocialProfile>socialProfileExt="
                "<SocialProfileExt>}"),
       })

RECORD(BindSocialProfileAnswer, PlayerMessages, "com.holmvik.zarn.messages.authorization", 24,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           FIELD(4, PublicAccount),
           ANSWERS(BindSocialProfileRequest),
           DOMAINS(DomainEnum::AUTHORIZATION),
           TEXT("BindSocialProfileAnswer{publicAccount=<PublicAccount>}<ConfirmationMessage>"),
       })

}  // namespace zarn
