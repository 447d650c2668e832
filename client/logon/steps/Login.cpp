/*
 * Registers a new account and logs in to the server, each as one request with one answer.
 * SendRequest fills the message from the configuration, the device and the open connection;
 * DoMessageReceived either translates a refusal into a connector error or stores what the answer
 * brings. The two steps meet in ClientContext: registration puts the login token there and the
 * login reads it, so a token must be in place before CSMainLogin sends. The login also collects a
 * LoginOutcome, which it passes to its completion callback.
 */
#include "client/logon/steps/Login.h"

#include "client/app/HVSystemInfo.h"
#include "client/app/config/ClientContext.h"
#include "client/app/config/FeatureToggles.h"
#include "client/app/config/remote/ClientRemoteParams.h"
#include "client/app/resources/ResourceManager.h"
#include "client/app/shell/BuildUtils.h"
#include "client/logon/ParamNames.h"
#include "client/logon/steps/ClientInfoFactory.h"
#include "client/logon/steps/Refusals.h"
#include "client/phone/analytics/AnalyticsAdaptersMediator.h"
#include "client/phone/analytics/AnalyticsEventType.h"
#include "client/texts/PersistentLocalizationRepository.h"
#include "platform/device/Application.h"
#include "shared/protocol/battle/BattleInfo.h"
#include "shared/protocol/session/ClientInfo.h"

namespace zarn::net {
namespace {

using enum ConnectorStateErrors;

// Maps the status of a refused registration to the error that the step ends with. IsOrdinary is
// set per table: an inappropriate social profile is ordinary here but not at login, and a client
// version that is too old is the other way round.
constexpr Refusal kRegistrationRefusals[] = {
    {RegistrationAnswer::STATUS_CLIENT_VERSION_BANNED, DeniedByClientBuildBanned},
    {.Status = RegistrationAnswer::STATUS_INAPPROPRIATE_SOCIAL_PROFILE,
     .Error = DeniedByInappropriateSocialProfile,
     .IsOrdinary = true},
    {RegistrationAnswer::STATUS_INCORRECT_DATASET, DeniedByIncorrectDataSet},
    {RegistrationAnswer::STATUS_CLIENT_VERSION_TOO_OLD, DeniedByClientVersionTooOld}};

// The counterpart for the login. The last entry takes its status from ConfirmationMessage and not
// from LoginAnswer, so a new LoginAnswer status must not share its value.
constexpr Refusal kLoginRefusals[] = {
    {.Status = LoginAnswer::STATUS_NOT_VALID_LOGIN, .Error = DeniedByTokenIsInvalid, .IsOrdinary = true},
    {.Status = LoginAnswer::STATUS_CLIENT_VERSION_TOO_OLD,
     .Error = DeniedByClientVersionTooOld,
     .IsOrdinary = true},
    {.Status = LoginAnswer::STATUS_WAITING_SYNCHRONIZATION,
     .Error = WaitingSynchronization,
     .IsOrdinary = true},
    {.Status = LoginAnswer::STATUS_BAN_ACCOUNT, .Error = DeniedByAccountBanned, .IsOrdinary = true},
    {LoginAnswer::STATUS_INAPPROPRIATE_SOCIAL_PROFILE, DeniedByInappropriateSocialProfile},
    {LoginAnswer::STATUS_CLIENT_BUILD_BANNED, DeniedByClientBuildBanned},
    {LoginAnswer::STATUS_INAPPROPRIATE_SOCIAL_AUTH_CODE, DeniedByInappropriateSocialAuthCode},
    {LoginAnswer::STATUS_INCORRECT_DATASET, DeniedByIncorrectDataSet},
    {LoginAnswer::STATUS_INAPPROPRIATE_DATASET, DeniedByInappropriateDataSet},
    {LoginAnswer::STATUS_INAPPROPRIATE_DICTIONARY_BY_STAGE, DeniedByInapproriateDictionaryByStage},
    {LoginAnswer::STATUS_INAPPROPRIATE_OFFERS_BY_STAGE, DeniedByInapproriateOffersByStage},
    {ConfirmationMessage::STATUS_SERVICE_UNAVAILABLE, ServiceUnavailable}};

}  // namespace

CSRegistration::CSRegistration(std::shared_ptr<ClientInfoFactory> clientInfoFactory,
                               Ref<SocialProfile> socialProfile, Completed onRequestCompleted,
                               RequestFailedDelegate onRequestFailed,
                               std::shared_ptr<AnalyticsAdaptersMediator> adaptersMediator,
                               std::shared_ptr<IClientEventsService> clientEventsService)
    : CSAbstractMessageWaiterEventer(std::move(onRequestCompleted), std::move(onRequestFailed)),
      m_clientInfoFactory(std::move(clientInfoFactory)),
      m_socialProfile(std::move(socialProfile)),
      m_adaptersMediator(std::move(adaptersMediator)),
      m_clientEventsService(std::move(clientEventsService)) {}

void CSRegistration::SendRequest() {
    const DeviceFacts& device = Application::Current().Device;
    // Sent before the connection is checked, so an attempt that fails for want of a connection is
    // still reported as started.
    m_clientEventsService->SendStartEvent(ClientEventName::RegistrationStart,
                                          {{CEParamNameS::EngineVersion, device.EngineVersion},
                                           {CEParamNameS::InstallMode, device.InstallMode}});
    const std::optional<NetworkInfo> connection = Network().NetworkInfo();
    // The client info is built from the connection's details, so without them no request goes out
    // and the step fails at once.
    if (!connection) return ToFailed(ConnectionBroken);

    const auto request = New<RegistrationRequest>();
    request->ClientInfo = m_clientInfoFactory->GetClientInfo(*connection);
    request->GameSessionId = HVSystemInfo::Current().GameSessionId;
    request->Dataset = ClientConfiguration::Instance().Dataset;
    request->InstallationDate = HVSystemInfo::Current().InstallationDate;
    request->BuildType = BuildUtils::BuildType;
    request->SocialProfileNew = m_socialProfile;
    SendRequestMessageAsync(request);
}

// Reports the result to analytics in both cases. A refusal leaves the stored login token
// untouched.
ConnectorStateErrors CSRegistration::DoMessageReceived(RegistrationAnswer& answer) {
    if (!answer.Confirm()) {
        m_adaptersMediator->SendCustomEvent(AnalyticsEventType::System_3_Initialization_Registration_Error);
        return ErrorOfRefusal(answer, "registration", kRegistrationRefusals);
    }
    m_adaptersMediator->SendCustomEvent(AnalyticsEventType::System_4_Initialization_Registration_Complete);
    // CSMainLogin::SendRequest reads this token, so it has to be stored before the step completes.
    ClientContext::SetLoginToken(answer.LoginToken.Str());
    return Success;
}

// Belongs to the accepted answer: a refused registration sends no RegistrationComplete event and
// does not set IsNewProfileAdded.
void CSRegistration::ToCompletedImpl() {
    CSAbstractMessageWaiterEventer::ToCompletedImpl();
    m_clientEventsService->SendStartEvent(ClientEventName::RegistrationComplete);
    ClientContext::IsNewProfileAdded = true;
}

// The pause drops the connection on purpose, and the answer cannot arrive over it any more. The
// step therefore does not wait on after the resume but fails with ApplicationEventResume, which
// tells the caller why.
void CSRegistration::OnApplicationEvent(ApplicationEvent appEvent) {
    if (appEvent == ApplicationEvent::Pause)
        NetworkConnector().NetworkDisconnect(NetworkDisconnectMode::WithExpectation);
    if (appEvent == ApplicationEvent::Resume) ToFailed(ApplicationEventResume);
}

void CSMainLogin::SendRequest() {
    const std::optional<NetworkInfo> connection = Network().NetworkInfo();
    if (!connection) return ToFailed(ConnectionBroken);

    const ClientConfiguration& configuration = ClientConfiguration::Instance();
    const auto request = New<LoginRequest>();
    request->ClientInfo = m.ClientInfo->GetClientInfo(*connection);
    request->LoginToken = ClientContext::LoginToken();
    request->GameSessionId = HVSystemInfo::Current().GameSessionId;
    // Taken from the serialization context of this connection, so that the server learns which
    // versions the client works with.
    request->SerializationVersionMap = Network().SerializationManager().Context().SerializationVersionMap();
    request->Dataset = configuration.Dataset;
    request->SocialProfile = m_socialProfile;
    request->CommonFeatures = m.Toggles->SupportedCommonFeatures;
    request->BattleLogicFeatures = m.Toggles->SupportedBattleLogicFeatures();
    request->BuildType = BuildUtils::BuildType;
    // Only a configuration with stages replaces the content of the request's map; without them the
    // map stays as the new request has it.
    if (configuration.StageByDictionary) {
        request->StageByDictionary.Clear();
        for (const auto& [dictionary, stage] : *configuration.StageByDictionary)
            request->StageByDictionary.Add(dictionary, stage);
    }
    request->OfferDataStage = configuration.OfferDataStage;
    SendRequestMessageAsync(request);
}

ConnectorStateErrors CSMainLogin::DoMessageReceived(LoginAnswer& answer) {
    // Returns before any state is changed, so after a refusal the session data, the resources and
    // m_outcome are as before.
    if (!answer.Confirm()) return ErrorOfRefusal(answer, "login to the server", kLoginRefusals);
    // The session id must already be in ClientContext when the answer arrives; it is compared
    // here, not set.
    HVAsserter::Assert(ClientContext::SessionId() == answer.SessionId.Str(),
                       "The server names another session than the login service");
    ClientContext::SetServerInfo(answer.ServerInfo);
    ClientContext::SetAccountId(answer.AccountId);

    m_outcome.EnabledCommonFeatures = answer.EnabledCommonFeatures;
    // Appends to the list, so m_outcome is meant to be filled by one answer per state object.
    for (const Text& host : answer.Hosts) m_outcome.BattleHosts.Add(host);
    TakeResources(*answer.ResourcesConfiguration);

    // Both ids are set ahead of the event, so the mediator already has them when it sends it.
    m.Analytics->UpdateAccountId(answer.AccountId);
    m.Analytics->UpdateSessionId(answer.SessionId.Str());
    m.Analytics->SendCustomEvent(AnalyticsEventType::System_5_Initialization_Online_Profile);
    m.RemoteParams->SetParams(answer.ClientRemoteParams.Str());
    return Success;
}

// Spreads the resource part of the answer over three places: the repositories go to the resource
// manager, the dictionary files to m_outcome for the later loading step, and the locales to the
// localization repository.
void CSMainLogin::TakeResources(const ResourcesConfiguration& resources) {
    std::vector<std::string> repositories;
    for (const Text& repository : resources.ResourceRepositories) repositories.push_back(repository.Str());
    // An empty list is logged but does not fail the login; it still replaces the previous
    // repositories.
    if (repositories.empty()) HVLogger::Error("ResourceRepositories is null or empty");
    ClientContext::ResourceManager->ResourceRepositories = std::move(repositories);
    m_outcome.Dictionaries = resources.DictionariesByName;
    m.Localization->SetLocaleInfo({resources.Locales});
}

// Same handling as in CSRegistration: the pause gives up the connection, and the resume ends the
// waiting login with an error.
void CSMainLogin::OnApplicationEvent(ApplicationEvent appEvent) {
    if (appEvent == ApplicationEvent::Pause)
        NetworkConnector().NetworkDisconnect(NetworkDisconnectMode::WithExpectation);
    if (appEvent == ApplicationEvent::Resume) ToFailed(ApplicationEventResume);
}

}  // namespace zarn::net
