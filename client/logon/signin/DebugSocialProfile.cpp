#include "client/logon/signin/DebugSocialProfile.h"

#include "client/gui/windows/DialogWindowUIService.h"
#include "core/app/ApplicationUtils.h"
#include "platform/scene/DataFields.h"

namespace zarn::net {

void ClientDebugHVSocialProfileStandaloneModificationConfiguration::DataParts(DataFields& data) {
    data("HVClientSocialPlatformType", HVClientSocialPlatformType);
    data("SocialProfileUUID", SocialProfileUUID);
    data("SocialProfileAvatarUrl", SocialProfileAvatarUrl);
    data("StandaloneSocialAuthEnabled", StandaloneSocialAuthEnabled);
}

Task<HVSignInResult>
ClientDebugHVSocialProfileModificationService::TryModifyProfileWithDialogDebugWindowAsync(
    IDialogWindowUIService& dialogs, CancellationToken token) {
    if (!ApplicationUtils::IsEditorOrStandalone() || !m_configuration ||
        !m_configuration->StandaloneSocialAuthEnabled) {
        co_return CreateSkippedResult();
    }
    const UIDialogWindowResult answer =
        co_await dialogs.ShowConfirmationAsync("Allow authenticate with debug social profile?", token);
    co_return CreateProfile(*m_configuration, answer == UIDialogWindowResult::Ok);
}

HVSignInResult ClientDebugHVSocialProfileModificationService::CreateProfile(
    const Configuration& configuration, bool isAuthenticated) {
    return {HVSignInStatus::Success,
            HVSocialProfile{.PlatformType = configuration.HVClientSocialPlatformType,
                            .UserId = isAuthenticated ? configuration.SocialProfileUUID : "",
                            .UserDisplayName = "fake" + configuration.SocialProfileUUID,
                            .UserAvatarUrl = configuration.SocialProfileAvatarUrl,
                            .SocialProfileSource = HVClientSocialProfileSource::Callback,
                            .IsAuthenticated = isAuthenticated,
                            .IsFake = true}};
}

}  // namespace zarn::net
