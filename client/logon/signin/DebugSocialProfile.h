#pragma once
#include "client/logon/signin/SignInTypes.h"
#include "platform/injection/Container.h"
#include "platform/tasks/Task.h"

namespace zarn {
class DataFields;
class IDialogWindowUIService;
}  // namespace zarn

namespace zarn::net {

/// The settings asset with the profile that testers sign in with where there is no phone.
struct ClientDebugHVSocialProfileStandaloneModificationConfiguration {
    static constexpr const char* NAME = "ClientDebugHVSocialProfileStandaloneModificationConfiguration";

    zarn::HVClientSocialPlatformType HVClientSocialPlatformType = HVClientSocialPlatformType::PlayGames;
    std::string SocialProfileUUID, SocialProfileAvatarUrl;
    bool StandaloneSocialAuthEnabled = false;

    void DataParts(DataFields& data);
};

class ClientDebugHVSocialProfileModificationService {
 public:
    using Configuration = ClientDebugHVSocialProfileStandaloneModificationConfiguration;

    explicit ClientDebugHVSocialProfileModificationService(Optional<Configuration> configuration)
        : m_configuration(std::move(configuration)) {}

    /// Asks the tester whether the profile is to count as authenticated; skipped on a phone and without the
    /// setting.
    Task<HVSignInResult> TryModifyProfileWithDialogDebugWindowAsync(IDialogWindowUIService& dialogs,
                                                                    CancellationToken token);
    static HVSignInResult CreateProfile(const Configuration& configuration, bool isAuthenticated);
    static HVSignInResult CreateSkippedResult() { return {HVSignInStatus::AuthSkipped}; }

 private:
    const std::shared_ptr<Configuration> m_configuration;
};

}  // namespace zarn::net
