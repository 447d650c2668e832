/*
 * Lets a player who is already in the game tie the account to a social profile, from the settings
 * or from an offer after a battle. SocialSignInOnMainService signs in through SocialSignInService,
 * sends the profile to the server and acts on the answer: it stores the profile, or stores it and
 * reloads the client into the profile's account. SignInProposalController listens for handled
 * battle results and queues the offer, and AuthOfferReactiveItemHandler shows it and starts the
 * same sign-in. The repository receives the profile only after the server has answered, so a
 * failed binding leaves it unchanged.
 */
#include "client/logon/signin/SocialSignInOnMain.h"

#include "client/app/config/ClientConfigurationStatic.h"
#include "client/app/config/ClientContext.h"
#include "client/connector/Connector.h"
#include "client/gui/windows/BlockUIService.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/phone/PlayGameServicesChecker.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/app/ApplicationUtils.h"
#include "shared/protocol/account/PublicAccount.h"
#include "shared/protocol/session/LoginMessages.h"
#include "shared/protocol/session/SocialProfile.h"

namespace zarn::net {

bool SignInOnMainAvailabilityChecker::CanSignIn() const {
    // In the editor or a standalone build a given configuration decides alone, and neither the
    // phone checks nor the sign-in service is asked.
    if (ApplicationUtils::IsEditorOrStandalone() && m_standaloneConfiguration)
        return m_standaloneConfiguration->StandaloneSocialAuthEnabled;
    // Android also needs Play Games to be available; iOS passes straight on to the service's own
    // check.
    return ApplicationUtils::IsNativeAndroidOrIOS() &&
           (!ApplicationUtils::IsAndroid() ||
            PlayGameServicesChecker::TryGetGooglePlayServicesStatus().IsPlayGamesServicesAvailable) &&
           m_signInService->CanSignIn();
}

Task<> SocialSignInOnMainService::TryToSignInAsync(CancellationToken token) {
    HVSignInResult result = co_await SignInSocialProfileAsync(token);
    if (ApplicationUtils::IsEditorOrStandalone()) {
        // The debug dialog's result replaces the one from the platform, so a failed sign-in can
        // still lead to a binding here.
        result = co_await m.DebugProfiles->TryModifyProfileWithDialogDebugWindowAsync(*m.Dialogs, token);
    }
    // Success alone is not enough: a fake platform failure is reported as Success without a
    // profile, and dereferencing that would be undefined.
    if (result.Status == HVSignInStatus::Success && result.Profile)
        co_await BindSocialProfileAsync(*result.Profile, token);
}

Task<HVSignInResult> SocialSignInOnMainService::SignInSocialProfileAsync(CancellationToken token) {
    constexpr std::string_view kFailure = "SocialSignInOnMainService::SignInSocialProfileAsync";
    try {
        // The block is a local of the try scope, so it ends before a handler below opens its
        // dialog and before the binding starts.
        const Subscription block = m.BlockUI->BlockUI();
        co_return co_await m.SignIn->TrySignInAsync(
            HVSignInScope::SettingsButton, token,
            ClientConfigurationStatic::SIGN_IN_TO_SOCIAL_PROFILE_DURATION_IN_MS);
    } catch (const HVSocialPlatformException& failure) {
        // A fake failure gets a warning and no dialog. The result has no profile, so
        // TryToSignInAsync binds nothing unless the debug dialog supplies one.
        if (failure.IsFake) {
            HVLogger::Warning(failure.Message());
            co_return HVSignInResult{HVSignInStatus::Success};
        }
        HVLogger::Exception(kFailure, std::current_exception());
        ShowCouldNotLogInWindow(SignInErrorIds::kPlatformFailed);
    } catch (const std::exception&) {
        HVLogger::Exception(kFailure, std::current_exception());
        ShowDefaultError();
    }
    co_return HVSignInResult{HVSignInStatus::Fail};
}

// The profile is taken by value, so this coroutine's frame owns it across the awaits.
// ReceiveBindSocialProfileAnswer gets references to it and to the answer, which hold because it is
// awaited here.
Task<> SocialSignInOnMainService::BindSocialProfileAsync(HVSocialProfile profile, CancellationToken token) {
    try {
        const auto request = New<BindSocialProfileRequest>();
        request->SocialProfile = HVSocialProfileExtensions::ConvertToSocialProfile(profile);
        const auto answer = co_await m.Messages->SendAndReceiveAsync<BindSocialProfileAnswer>(request, token);
        co_await ReceiveBindSocialProfileAnswer(profile, *answer, token);
    } catch (const std::exception&) {
        // This also catches what is thrown while the answer is handled, for instance by the
        // confirmation dialog or by ResetAccount.
        HVLogger::Exception("SocialSignInOnMainService::BindSocialProfileAsync", std::current_exception());
        ShowCouldNotLogInWindow(SignInErrorIds::kPlatformFailed);
    }
}

Task<> SocialSignInOnMainService::ReceiveBindSocialProfileAnswer(const HVSocialProfile& profile,
                                                                 const BindSocialProfileAnswer& answer,
                                                                 CancellationToken token) {
    constexpr std::string_view kOrigin = "SocialSignInOnMainService::ReceiveBindSocialProfileAnswer";
    switch (answer.Status) {
        case ConfirmationMessage::STATUS_CONFIRMED:
            // The account stays the same, so storing the profile is enough and no reload follows.
            co_return m.Profiles->SetSocialProfile(profile);
        case BindSocialProfileAnswer::STATUS_SOCIAL_PROFILE_ALREADY_BINDED:
            HVLogger::ErrorFmt(
                "{}::social profile: {} already bound to account that's trying to bind itself::status={}",
                kOrigin, profile, answer.StatusText());
            // The player is not asked, because the profile belongs to the account that is being
            // played; the client only logs in again with it.
            co_return ResetAccount(profile);
        case BindSocialProfileAnswer::STATUS_SOCIAL_PROFILE_ALREADY_USE:
            HVLogger::InfoFmt("{}::social profile: {} already bound to another account {}::status={}",
                              kOrigin, profile, answer.PublicAccount, answer.StatusText());
            // Nothing leads back to the account that is played now.
            if (co_await m.Dialogs->ShowConfirmationAsync(
                    LocalizationStringIds::Q_RESTORE_PROFILE, token,
                    LocalizationStringIds::GAME_PROCESS_CONNECTED_TO_THIS_ACCOUNT) ==
                UIDialogWindowResult::Ok)
                ResetAccount(profile);
            // Any result but Ok changes nothing: the profile is not stored and the current login
            // token stays.
            co_return;
        default:
            HVLogger::ErrorFmt("{}::status={}", kOrigin, answer.StatusText());
            co_return answer.Status == ConfirmationMessage::STATUS_SERVICE_UNAVAILABLE
                ? ShowCouldNotLogInWindow(SignInErrorIds::kServiceUnavailable)
                : ShowDefaultError();
    }
}

// Profile and token must be changed before ToReloading, because the login that follows depends on
// them. With the token empty the client no longer counts as registered, so the old account is not
// simply resumed.
void SocialSignInOnMainService::ResetAccount(const HVSocialProfile& profile) {
    m.Profiles->SetSocialProfile(profile);
    ClientContext::SetLoginToken("");
    const auto connector = net::ActiveConnector()->Value();
    HVAsserter::AssertIsNotNull(connector, "The scene has no connector");
    connector->ToReloading(LogoutReason::ResetAccount);
}

void SocialSignInOnMainService::ShowCouldNotLogInWindow(std::uint16_t errorId) {
    m.Dialogs->ShowError(HVSocialPlatformHelpers::CouldNotLogInText(), DomainEnum::AUTHORIZATION, errorId,
                         nullptr, LocalizationStringIds::CHECK_INTERNET_SETTINGS_AND_TRY_AGAIN);
}

void SocialSignInOnMainService::ShowDefaultError() {
    m.Dialogs->ShowError(LocalizationStringIds::COULD_NOT_LOG_IN_TO_YOUR_ACCOUNT, DomainEnum::AUTHORIZATION,
                         SignInErrorIds::kUnknown);
}

void SignInProposalController::Initialize() {
    // Availability is checked once, here. If sign-in is impossible at this moment, the controller
    // never subscribes and makes no offer later.
    if (!m_signInAvailabilityChecker->CanSignIn()) {
        return HVLogger::Info(
            "SignInProposalController::Initialize skip showing propose. Reason - cant sign in");
    }
    m_queue->BattlePvPResultHandled.Add(this, &SignInProposalController::OnBattleResultHandled);
}

void SignInProposalController::OnBattleResultHandled() {
    // The check runs again after every handled battle result, so an offer that was not marked as
    // shown comes back after a later battle.
    if (!NeedToShowAuthOfferDialog()) return;
    if (m_persistentProfileRepository->IsDataReady()) {
        HVLogger::Info(
            "SignInProposalController::OnLastHandledReactiveItemChangedHandler Show AuthOfferDialog.");
    }
    m_queue->EnqueueAuthOfferDialog();
}

bool SignInProposalController::NeedToShowAuthOfferDialog() const {
    const auto skip = [](std::string_view reason) {
        HVLogger::InfoFmt(
            "SignInProposalController::NeedToShowAuthOfferDialog skip show AuthOfferDialog. Reason - {}",
            reason);
        return false;
    };
    if (HVSocialPlatformHelpers::AlreadyShownAuthOffer()) return skip("already showed");
    // IsAuthenticated needs a ready repository and a profile with the flag set; a profile without
    // the flag still gets the offer. `skip` logs and returns false, which makes the whole
    // expression false.
    return !m_persistentProfileRepository->IsAuthenticated() || skip("already authenticated");
}

Task<> AuthOfferReactiveItemHandler::HandleItemAsync(CancellationToken token) {
    try {
        const std::string offer =
            Localized(LocalizationStringIds::TO_SAVE_YOUR_PROGRESS_YOU_NEED_BIND_TO,
                      HVSocialPlatformHelpers::GetSocialPlatformName(/*canError=*/false));
        if (co_await m_dialogWindowUIService->ShowConfirmationAsync(offer, token) ==
            UIDialogWindowResult::Ok) {
            co_await m_socialSignInOnMainService->TryToSignInAsync(token);
        }
        // Reached after a refusal as well as after a sign-in, whatever its outcome. A cancellation
        // or an exception jumps past it, and the offer stays open.
        HVSocialPlatformHelpers::MarkAuthOfferAsShowed();
    } catch (const OperationCanceledException&) {
    } catch (...) {
        HVLogger::Exception("AuthOfferReactiveItemHandler::HandleItemAsync", std::current_exception());
    }
}

}  // namespace zarn::net
