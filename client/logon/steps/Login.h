/*
 * Declares the two account steps of the logon, registration and login, and the data that the login
 * leaves for later steps. Both derive from message waiters that call SendRequest and pass the
 * typed answer to DoMessageReceived, whose return value decides between completion and failure.
 * Registration reports completion through the callback of its base class, while the login
 * overrides ToCompletedImpl so that its own callback can receive a LoginOutcome.
 */
#pragma once
#include "client/connector/MessageWaiter.h"
#include "shared/protocol/dictionaries/Resources.h"
#include "shared/protocol/session/LoginMessages.h"
#include "shared/protocol/session/SocialProfile.h"

namespace zarn {
// Forward declarations are enough, as this header only holds these types through shared_ptr. Code
// that calls into them must include their headers, as Login.cpp does.
class ClientFeatureTogglesConfig;
class ClientRemoteParams;
class AnalyticsAdaptersMediator;
class IClientEventsService;
class PersistentLocalizationRepository;
}  // namespace zarn

namespace zarn::net {

class ClientInfoFactory;

using DictionariesByType = Map<DictionaryEnum, Ref<ResourceDescription>>;

/// Asks for a new account, and keeps its login token.
class CSRegistration : public CSAbstractMessageWaiterEventer<RegistrationAnswer> {
 public:
    CSRegistration(std::shared_ptr<ClientInfoFactory> clientInfoFactory, Ref<SocialProfile> socialProfile,
                   Completed onRequestCompleted, RequestFailedDelegate onRequestFailed,
                   std::shared_ptr<AnalyticsAdaptersMediator> adaptersMediator,
                   std::shared_ptr<IClientEventsService> clientEventsService);

 private:
    void SendRequest() override;
    ConnectorStateErrors DoMessageReceived(RegistrationAnswer& answer) override;
    void ToCompletedImpl() override;
    void OnApplicationEvent(ApplicationEvent appEvent) override;

    const std::shared_ptr<ClientInfoFactory> m_clientInfoFactory;
    const Ref<SocialProfile> m_socialProfile;
    const std::shared_ptr<AnalyticsAdaptersMediator> m_adaptersMediator;
    const std::shared_ptr<IClientEventsService> m_clientEventsService;
};

/// What the later steps need of the login's answer.
struct LoginOutcome {
    // The file for each dictionary, in the form that CSLoadAllDictionariesState takes.
    DictionariesByType Dictionaries;
    Set<CommonFeature> EnabledCommonFeatures;
    List<Text> BattleHosts;
};

/// Logs in with the login token.
class CSMainLogin : public CSAbstractMessageWaiter<LoginAnswer> {
 public:
    using RequestCompletedDelegate = std::function<void(const LoginOutcome&)>;
    // Bundles the shared services of the login, so that the constructor takes one argument in
    // place of five. SendRequest and DoMessageReceived dereference them without a check, so all
    // must be set.
    struct Needs {
        std::shared_ptr<ClientInfoFactory> ClientInfo;
        std::shared_ptr<PersistentLocalizationRepository> Localization;
        std::shared_ptr<ClientFeatureTogglesConfig> Toggles;
        std::shared_ptr<AnalyticsAdaptersMediator> Analytics;
        std::shared_ptr<ClientRemoteParams> RemoteParams;
    };

    CSMainLogin(Needs needs, Ref<SocialProfile> socialProfile, RequestCompletedDelegate onRequestCompleted,
                RequestFailedDelegate onRequestFailed)
        : m(std::move(needs)),
          m_socialProfile(std::move(socialProfile)),
          m_onRequestCompleted(std::move(onRequestCompleted)),
          m_onRequestFailed(std::move(onRequestFailed)) {}

 private:
    void SendRequest() override;
    ConnectorStateErrors DoMessageReceived(LoginAnswer& answer) override;
    void TakeResources(const ResourcesConfiguration& resources);
    // Passes a reference to a member of this state, so a receiver that needs the outcome beyond
    // the state's lifetime must copy it.
    void ToCompletedImpl() override { m_onRequestCompleted(m_outcome); }
    void ToFailedImpl(ConnectorStateErrors error) override { m_onRequestFailed(error); }
    void OnApplicationEvent(ApplicationEvent appEvent) override;

    const Needs m;
    const Ref<SocialProfile> m_socialProfile;
    const RequestCompletedDelegate m_onRequestCompleted;
    const RequestFailedDelegate m_onRequestFailed;
    // Empty until DoMessageReceived accepts an answer.
    LoginOutcome m_outcome;
};

}  // namespace zarn::net
