#include "client/logon/signin/CSSignInToSocialProfile.h"

#include "client/app/config/ClientConfigurationStatic.h"
#include "client/app/config/ClientContext.h"
#include "client/app/config/ClientPrefs.h"
#include "client/connector/CheckInternet.h"
#include "client/connector/Connector.h"
#include "client/connector/DialogStates.h"
#include "client/gui/windows/BlockUIService.h"
#include "client/logon/steps/BattleResumption.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/app/ApplicationUtils.h"
#include "core/parameters/ParamNames.h"
#include "core/tasks/TaskUtils.h"
#include "shared/protocol/session/SocialProfile.h"

namespace zarn::net {

void CSSignInToSocialProfile::BeginSignIn() {
    TaskUtils::HVForget(SignInAsync(EndToken()), shared_from_this());
}

Task<> CSSignInToSocialProfile::SignInAsync(CancellationToken token) {
    try {
        CompletedClose(co_await AskPlatform(token));
    } catch (const HVSocialPlatformException& failure) {
        OnPlatformFailed(failure);
    } catch (const OperationCanceledException&) {
        if (IsRunning()) FailedClose();
    } catch (...) {
        HVLogger::Exception("CSSignInToSocialProfile::SignInAsync", std::current_exception());
        ShowDefaultErrorWindow();
    }
}

Task<HVSignInResult> CSSignInToSocialProfile::AskPlatform(CancellationToken token) {
    if (ApplicationUtils::IsEditorOrStandalone()) {
        co_return co_await m_hvSocialProfileModification->TryModifyProfileWithDialogDebugWindowAsync(
            NetworkConnector().DialogWindowUIService(), token);
    }
    const Subscription block = m_blockUIService->BlockUI();
    co_return co_await m_socialSignInService->TrySignInAsync(
        HVSignInScope::BeforeLogin, token,
        ClientConfigurationStatic::SIGN_IN_TO_SOCIAL_PROFILE_DURATION_IN_MS);
}

void CSSignInToSocialProfile::OnPlatformFailed(const HVSocialPlatformException& failure) {
    if (failure.IsFake) {
        HVLogger::Warning(failure.Message());
        return FailedClose();
    }
    HVLogger::Exception("CSSignInToSocialProfile::SignInAsync", std::current_exception());
    ShowErrorWindow({HVSocialPlatformHelpers::CouldNotLogInText(),
                     LocalizationStringIds::CHECK_INTERNET_SETTINGS_AND_TRY_AGAIN,
                     SignInErrorIds::kPlatformFailed});
}

void CSSignInToSocialProfile::OnNetworkEvent(NetworkEventType eventType) {
    if (eventType == NetworkEventType::ConnectionError) {
        Add<CSCheckInternetAvailable>(WhileRunning([this](CheckInternetAvailableResult result) {
            return WasAway(result) ? FailedClose() : BeginSignIn();
        }));
    } else if (eventType == NetworkEventType::SerializationError) {
        HVLogger::Error("CSSignInToSocialProfile::OnNetworkEvent Failed to sign in",
                        {{CEParamNameS::EventType, eventType}});
        ShowDefaultErrorWindow();
    }
}

void CSSignInToSocialProfile::OnApplicationEvent(ApplicationEvent appEvent) {
    // Without an answer: the next run must not take an unfinished battle for somebody else's.
    if (appEvent == ApplicationEvent::Quit) Close();
}

void CSSignInToSocialProfile::ShowDefaultErrorWindow() {
    ShowErrorWindow({LocalizationStringIds::OOPS_SOMETHING_IS_WRONG_WE_ARE_WORKING_ON_THE_PROBLEM,
                     {},
                     SignInErrorIds::kUnknown});
}

void CSSignInToSocialProfile::ShowErrorWindow(DialogWindowContent content) {
    Add<CSShowInformationWindow>(std::move(content), DomainEnum::AUTHORIZATION,
                                 WhileRunning(&CSSignInToSocialProfile::FailedClose));
}

void CSSignInToSocialProfile::CompletedClose(const HVSignInResult& result) {
    if (!result.Profile) return FailedClose();
    const std::string& user = result.Profile->UserId;
    // Where nobody has an account, that of this user may have been put aside for one whose logon never ended.
    if (m_socialSignInService->NeedToRestoreProfile(user) || ClientContext::LoginToken().empty()) {
        ClientContext::ChangeUser(ClientPrefs::Instance().GetKey(PrefKeysS::Suid), user);
        BattleResumption::Delete();  // it would be the other one's
    }
    m_persistentSocialProfileRepository->SetSocialProfile(result.Profile);
    Close();
    m_onClosed(HVSocialProfileExtensions::ConvertToSocialProfile(*result.Profile));
}

void CSSignInToSocialProfile::FailedClose() {
    Close();
    m_onClosed(nullptr);
}

}  // namespace zarn::net
