#include "client/logon/signin/SocialPlatforms.h"

#include "client/phone/PlayGameServicesChecker.h"
#include "platform/device/LocalSocialUser.h"
#include "platform/device/Phone.h"

namespace zarn::net {
namespace {

HVSignInResult Failure(std::string message, HVSignInStatus status = HVSignInStatus::Fail) {
    return {.Status = status, .ErrorMessage = std::move(message)};
}

HVSignInResult RefusalOf(GamesSignInStatus status, const HVFactoryPlatformsConfiguration& configuration) {
    if (status == GamesSignInStatus::InternalError)
        return Failure("Play games sign in failed with InternalError");
    if (status != GamesSignInStatus::Cancelled) {
        return Failure(fmt::format("Unknown play games sign in status: {}", static_cast<int>(status)));
    }
    return configuration.IsGpgsSignInStatusCancelledAsCancelledByUser
               ? Failure("Play games sign in canceled by user", HVSignInStatus::CanceledByUser)
               : Failure("Play games sign in canceled of failed");
}

bool IsValidId(std::string_view id) {
    return !id.empty() && id != "0" && id != "UnknownID" && id != "Unavailable Player Identification";
}

bool IsCancelledByUser(const ILocalSocialUser::Outcome& outcome,
                       const HVFactoryPlatformsConfiguration& configuration) {
    using Platform = HVSocialPlatformIOS;
    const auto isRefusal = [](int code) {
        return code == Platform::GK_ERROR_CODE_CANCELLED || code == Platform::GK_ERROR_CODE_USER_DENIED;
    };
    return isRefusal(outcome.ErrorCode) || isRefusal(outcome.UnderlyingErrorCode) ||
           (configuration.IosNotAuthenticatedErrorAsUserCancelled &&
            outcome.ErrorCode == Platform::GK_ERROR_CODE_NOT_AUTHENTICATED);
}

HVSignInResult RefusalOf(const ILocalSocialUser::Outcome& outcome,
                         const HVFactoryPlatformsConfiguration& configuration) {
    HVLogger::Info("HVSocialPlatformIOS::TrySignInInternal",
                   {{"ErrorMessage", outcome.ErrorMessage},
                    {"ErrorCode", outcome.ErrorCode},
                    {"UnderlyingErrorCode", outcome.UnderlyingErrorCode}});
    if (!configuration.IsInterceptAuthHandlerOnIos || outcome.ErrorMessage.empty())
        return Failure(outcome.Message);
    HVSignInResult result{HVSignInStatus::Fail, {}, outcome.ErrorMessage, outcome.ErrorCode};
    if (IsCancelledByUser(outcome, configuration)) {
        HVLogger::InfoFmt(
            "HVSocialPlatformIOS::AuthenticateCompleted Cancelled by user. m_lastCallbackAuthErrorCode: {}, "
            "m_lastCallbackAuthUnderlyingErrorCode: {}",
            outcome.ErrorCode, outcome.UnderlyingErrorCode);
        result.Status = HVSignInStatus::CanceledByUser;
    }
    return result;
}

}  // namespace

bool HVFactoryPlatformsConfiguration::IsGooglePlayServicesAvailable() const {
    return PlayGameServicesChecker::TryGetGooglePlayServicesStatus().IsPlayGamesServicesAvailable;
}

std::shared_ptr<IHVSocialPlatform> HVSocialPlatformFactory::Create(
    const HVFactoryPlatformsConfiguration& configuration) {
    if (configuration.IsGooglePlayServicesAvailable())
        return std::make_shared<HVSocialPlatformAndroid>(configuration);
    return std::make_shared<HVSocialPlatformDummy>();
}

Task<HVSignInResult> HVSocialPlatformDummy::CheckAutoAuthentication() { co_return Failure(""); }

Task<HVSignInResult> HVSocialPlatformDummy::Authenticate() {
    co_return HVSignInResult{HVSignInStatus::Fail,
                             HVSocialProfile{.PlatformType = HVClientSocialPlatformType::PlayGames,
                                             .SocialProfileSource = HVClientSocialProfileSource::Cache,
                                             .IsFake = true}};
}

SocialPlatformTraits HVSocialPlatformAndroid::Traits() const {
    return {.PlatformType = HVClientSocialPlatformType::PlayGames,
            .IsSdkRequiresAutoAuthentication = true,
            .IsAutoAuthenticationAllowed = m_configuration.AndroidAutoAuthenticationAllowed};
}

Task<HVSignInResult> HVSocialPlatformAndroid::SignIn(bool isManual) {
    const auto self = shared_from_this();  // the phone may answer when nobody waits any more
    IGamesService& games = Phone::Current().Games();
    if (games.IsSignedIn()) {
        const HVSocialProfile profile = Profile();
        HVLogger::Info(fmt::format("HVSocialPlatformAndroid.{}::Instance already authenticated",
                                   isManual ? "Authenticate" : "CheckAutoAuthentication"),
                       {{"SocialUserId", profile.UserId},
                        {"SocialUserIdExtra", profile.UserIdExtra},
                        {"SocialUserName", profile.UserDisplayName}});
        co_return HVSignInResult{HVSignInStatus::Success, profile};
    }
    const GamesSignInStatus status = co_await (isManual ? games.SignIn() : games.SignInSilently());
    if (status != GamesSignInStatus::Success) co_return RefusalOf(status, m_configuration);
    co_return co_await RequestServerAuthCode();
}

Task<HVSignInResult> HVSocialPlatformAndroid::RequestServerAuthCode() {
    HVLogger::Info(
        "AndroidSocialPlatformAdapter.AuthenticateCallback::Successful authorization, requesting server auth "
        "code");
    try {
        m_serverAuthCode = co_await Phone::Current().Games().RequestServerCode();
    } catch (const std::exception& failure) {
        HVLogger::Exception(
            "AndroidSocialPlatformAdapter.AuthenticateCallback::Error while receiving server auth code",
            std::current_exception());
        co_return Failure(failure.what());
    }
    co_return HVSignInResult{HVSignInStatus::Success, Profile()};
}

HVSocialProfile HVSocialPlatformAndroid::Profile() const {
    const IGamesService& games = Phone::Current().Games();
    return {.PlatformType = Traits().PlatformType,
            .UserId = games.UserId(),
            .UserDisplayName = games.UserName(),
            .UserAvatarUrl = games.UserImageUrl(),
            .SocialProfileSource = HVClientSocialProfileSource::Callback,
            .AuthCode = m_serverAuthCode,
            .IsAuthenticated = true};
}

SocialPlatformTraits HVSocialPlatformIOS::Traits() const {
    return {.PlatformType = HVClientSocialPlatformType::GameCenter,
            .IsOnlyOneSignInAllowed = true,
            .IsAutoAuthenticationAllowed = m_configuration.IOSAutoAuthenticationAllowed};
}

Task<HVSignInResult> HVSocialPlatformIOS::SignIn(HVFactoryPlatformsConfiguration configuration,
                                                 std::shared_ptr<ILocalSocialUser> user) {
    const ILocalSocialUser::Outcome outcome = co_await user->Authenticate();
    if (!outcome.IsSuccess) co_return RefusalOf(outcome, configuration);
    co_return HVSignInResult{
        HVSignInStatus::Success,
        HVSocialProfile{
            .PlatformType = HVClientSocialPlatformType::GameCenter,
            .UserId = !configuration.IsIosPlayerIdFirst && IsValidId(user->Id()) ? user->Id() : "",
            .UserDisplayName = user->Name(),
            .SocialProfileSource = HVClientSocialProfileSource::Callback,
            .IsAuthenticated = true,
            .IOSProfileMetadata = HViOsProfileMetadata{.IsScopedIdsArePersistent = true}}};
}

}  // namespace zarn::net
