#pragma once
#include "client/logon/signin/SocialPlatforms.h"

namespace zarn::net {

/// The client's one door to the social platform. A sign-in ends in a result, or in the cancellation of its
/// token. Its time limit begins anew when the application returns from the background, where the platform's
/// own windows send it; a limit below 1 is none. Sign-ins that overlap are each answered by themselves.
class HVSocialPlatformFacade {
 public:
    explicit HVSocialPlatformFacade(std::shared_ptr<IHVSocialPlatform> socialPlatform)
        : m_socialPlatform(std::move(socialPlatform)) {}

    Task<HVSignInResult> CheckAutoSignInAsync(CancellationToken token, int timeoutMs) {
        return SignInInternalAsync(&IHVSocialPlatform::CheckAutoAuthentication, std::move(token), timeoutMs);
    }
    Task<HVSignInResult> SignInAsync(CancellationToken token, int timeoutMs) {
        return SignInInternalAsync(&IHVSocialPlatform::Authenticate, std::move(token), timeoutMs);
    }
    void SignOut() { m_socialPlatform->SignOut(); }
    SocialPlatformTraits Traits() const { return m_socialPlatform->Traits(); }

 private:
    Task<HVSignInResult> SignInInternalAsync(Task<HVSignInResult> (IHVSocialPlatform::*signIn)(),
                                             CancellationToken token, int timeoutMs);

    const std::shared_ptr<IHVSocialPlatform> m_socialPlatform;
};

}  // namespace zarn::net
