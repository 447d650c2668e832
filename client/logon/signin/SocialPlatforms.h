#pragma once
#include "client/logon/signin/SignInTypes.h"
#include "platform/tasks/Task.h"

namespace zarn {
class ILocalSocialUser;
}

namespace zarn::net {

/// The switches that the platforms read.
struct HVFactoryPlatformsConfiguration {
    bool IsGooglePlayServicesAvailable() const;

    bool IOSAutoAuthenticationAllowed = true, AndroidAutoAuthenticationAllowed = true;
    bool IsIosPlayerIdFirst = false, IsInterceptAuthHandlerOnIos = true,
         IosNotAuthenticatedErrorAsUserCancelled = false;
    bool IsGpgsSignInStatusCancelledAsCancelledByUser = true;
};

struct SocialPlatformTraits {
    HVClientSocialPlatformType PlatformType = HVClientSocialPlatformType::Unknown;
    /// In one session.
    bool IsOnlyOneSignInAllowed = false;
    /// The platform wants to be asked before every login.
    bool IsSdkRequiresAutoAuthentication = false;
    bool IsAutoAuthenticationAllowed = false;
};

/// Its answers may never come.
class IHVSocialPlatform {
 public:
    virtual ~IHVSocialPlatform() = default;
    /// Without asking the player.
    virtual Task<HVSignInResult> CheckAutoAuthentication() = 0;
    virtual Task<HVSignInResult> Authenticate() = 0;
    /// No platform of today's phones lets a game do that.
    virtual void SignOut() {}
    virtual SocialPlatformTraits Traits() const = 0;
};

/// For a device without one: nobody can sign in.
class HVSocialPlatformDummy : public IHVSocialPlatform {
 public:
    Task<HVSignInResult> CheckAutoAuthentication() override;
    Task<HVSignInResult> Authenticate() override;
    SocialPlatformTraits Traits() const override { return {}; }
};

/// The phone's games service.
class HVSocialPlatformAndroid : public IHVSocialPlatform,
                                public std::enable_shared_from_this<HVSocialPlatformAndroid> {
 public:
    explicit HVSocialPlatformAndroid(HVFactoryPlatformsConfiguration configuration)
        : m_configuration(configuration) {}

    Task<HVSignInResult> CheckAutoAuthentication() override { return SignIn(/*isManual=*/false); }
    Task<HVSignInResult> Authenticate() override { return SignIn(/*isManual=*/true); }
    SocialPlatformTraits Traits() const override;

 private:
    Task<HVSignInResult> SignIn(bool isManual);
    Task<HVSignInResult> RequestServerAuthCode();
    HVSocialProfile Profile() const;

    const HVFactoryPlatformsConfiguration m_configuration;
    std::string m_serverAuthCode;  // the last one received
};

/// The game centre of the other kind of phone, for which there is no build yet.
class HVSocialPlatformIOS : public IHVSocialPlatform {
 public:
    static constexpr int GK_ERROR_CODE_CANCELLED = 2, GK_ERROR_CODE_USER_DENIED = 4,
                         GK_ERROR_CODE_NOT_AUTHENTICATED = 6;

    HVSocialPlatformIOS(HVFactoryPlatformsConfiguration configuration,
                        std::shared_ptr<ILocalSocialUser> localUser)
        : m_configuration(configuration), m_localUser(std::move(localUser)) {}

    Task<HVSignInResult> CheckAutoAuthentication() override { return Authenticate(); }
    Task<HVSignInResult> Authenticate() override { return SignIn(m_configuration, m_localUser); }
    SocialPlatformTraits Traits() const override;

 private:
    static Task<HVSignInResult> SignIn(HVFactoryPlatformsConfiguration configuration,
                                       std::shared_ptr<ILocalSocialUser> user);

    const HVFactoryPlatformsConfiguration m_configuration;
    const std::shared_ptr<ILocalSocialUser> m_localUser;
};

namespace HVSocialPlatformFactory {

/// The one that this device has.
std::shared_ptr<IHVSocialPlatform> Create(const HVFactoryPlatformsConfiguration& configuration = {});

}  // namespace HVSocialPlatformFactory
}  // namespace zarn::net
