#pragma once
#include "client/connector/ConnectorState.h"
#include "client/logon/signin/DebugSocialProfile.h"
#include "client/logon/signin/SocialSignInService.h"

namespace zarn {
struct DialogWindowContent;
class IBlockUIService;
}  // namespace zarn

namespace zarn::net {

/// The first step of the logon: signs in, and changes the account where it is somebody else's. It never
/// fails; it closes with a profile or without one.
class CSSignInToSocialProfile : public AbstractConnectorState {
 public:
    using OnClosedDelegate = std::function<void(Ref<SocialProfile>)>;

    CSSignInToSocialProfile(
        std::shared_ptr<SocialSignInService> socialSignInService,
        std::shared_ptr<PersistentSocialProfileRepository> persistentSocialProfileRepository,
        std::shared_ptr<IBlockUIService> blockUIService,
        std::shared_ptr<ClientDebugHVSocialProfileModificationService> hvSocialProfileModification,
        OnClosedDelegate onClosed)
        : m_socialSignInService(std::move(socialSignInService)),
          m_persistentSocialProfileRepository(std::move(persistentSocialProfileRepository)),
          m_blockUIService(std::move(blockUIService)),
          m_hvSocialProfileModification(std::move(hvSocialProfileModification)),
          m_onClosed(std::move(onClosed)) {}

    std::string StateToString() const override { return std::string(TypeName()); }

 private:
    void OnStart() override { BeginSignIn(); }
    void Update() override {}
    void OnNetworkEvent(NetworkEventType eventType) override;
    void OnApplicationEvent(ApplicationEvent appEvent) override;

    void BeginSignIn();
    Task<> SignInAsync(CancellationToken token);
    Task<HVSignInResult> AskPlatform(CancellationToken token);
    void OnPlatformFailed(const HVSocialPlatformException& failure);
    void ShowDefaultErrorWindow();
    void ShowErrorWindow(DialogWindowContent content);
    void CompletedClose(const HVSignInResult& result);
    void FailedClose();

    const std::shared_ptr<SocialSignInService> m_socialSignInService;
    const std::shared_ptr<PersistentSocialProfileRepository> m_persistentSocialProfileRepository;
    const std::shared_ptr<IBlockUIService> m_blockUIService;
    const std::shared_ptr<ClientDebugHVSocialProfileModificationService> m_hvSocialProfileModification;
    const OnClosedDelegate m_onClosed;
};

}  // namespace zarn::net
