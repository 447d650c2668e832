/*
 * Runs sign-in attempts against the platform's facade, reports their steps to the log and as
 * client events, and may fall back to the saved profile after a skipped, failed or timed-out
 * automatic attempt. TrySignInAsync chooses the manual or automatic path, and the Handle methods
 * turn the platform's status into the final result. The fallback needs a login token, and the
 * manual path has none. Initialize belongs before the first attempt, since it drops data saved
 * under another device id. A fresh profile is only returned here; storing it in the repository is
 * left to the caller.
 */
#include "client/logon/signin/SocialSignInService.h"

#include "client/app/config/ClientContext.h"
#include "client/logon/ParamNames.h"
#include "client/phone/ParamNames.h"
#include "core/analytics/ClientEvents.h"
#include "core/parameters/ParamNames.h"
#include "core/time/TimeUtils.h"

namespace zarn::net {
namespace {

using EventType = HVSignInEventType;

// A login token stands for a registered player; SocialSignInOnMainService::ResetAccount empties it
// to end that state.
bool IsRegistered() { return !ClientContext::LoginToken().empty(); }

std::string OfAuto(std::string_view text) {
    return fmt::format("SocialSignInService::HandleAutoSignInResult::{}", text);
}
std::string OfManual(std::string_view text) {
    return fmt::format("SocialSignInService::HandleManualSignInResult::{}", text);
}
std::string_view TimeoutPostfix(const HVSignInResult& result) {
    return result.Status == HVSignInStatus::Timeout ? " with timeout" : "";
}

// Works on its own copy, so the caller's list keeps the key.
ParamsPairList Without(ParamsPairList parameters, std::string_view key) {
    parameters.TryToRemoveKey(key);
    return parameters;
}

// A result without a profile, made when the platform is not asked at all. TrySignInAsync therefore
// records it as no success.
HVSignInResult Skipped(HVSignInStatus status, std::string reason) {
    return {.Status = status, .ErrorMessage = std::move(reason)};
}

/// What an event tells of a sign-in that brought nobody.
HVSignInResult ErrorOf(HVSignInResult result) {
    // SendEvent adds user id, name and avatar whenever a profile is present, so it is removed from
    // this copy; error message and code stay.
    result.Profile.reset();
    return result;
}

}  // namespace

void SocialSignInService::Initialize() {
    // Without this, a profile saved under another device id could be loaded from the cache. Only
    // the social data goes; the status of the last sign-in survives.
    if (m_prefsDataManager->IsSavedDuidChanged()) m_prefsDataManager->DeleteSocialDataFromPrefs();
}

Task<HVSignInResult> SocialSignInService::TrySignInAsync(HVSignInScope signInScope, CancellationToken token,
                                                         int timeoutMs) {
    // The attempt lives in this coroutine's frame and is passed on by reference, which holds
    // because the chosen path is awaited below. The counter is raised first, so log lines and
    // events of one attempt share a new number.
    const Attempt attempt{signInScope, ++AttemptId, TimeUtils::GetMilliTicks(), std::move(token), timeoutMs};
    // Any scope but BeforeLogin is manual. ForceManualSignIn, set by ClearSocialProfile, makes
    // BeforeLogin manual too, so a player who has signed out is not signed in again silently.
    const bool isManual = signInScope != HVSignInScope::BeforeLogin || ForceManualSignIn;
    const HVSignInResult result = co_await (isManual ? ManualSignInAsync(attempt) : AutoSignInAsync(attempt));
    // What counts is the profile, not the status: one loaded from the cache after a timeout is
    // stored as true, a cancellation without a profile as false. If the path throws, the earlier
    // value stays.
    m_prefsDataManager->SaveLastSignSuccessStatus(result.Profile.has_value());
    co_return result;
}

Task<HVSignInResult> SocialSignInService::AutoSignInAsync(const Attempt& attempt) {
    // This comes first, so a profile already in memory is returned even when a further attempt is
    // not allowed.
    if (m_persistentProfileRepository->IsDataReady()) co_return GetPersistentSocialProfile(attempt);
    if (!CanSignIn()) {
        co_return HandleAutoSignInResult(
            attempt, Skipped(HVSignInStatus::AuthSkipped,
                             "Auth skipped (Only one authorization attempt is allowed per session)"));
    }
    // All four conditions must hold to skip. A saved platform means an earlier sign-in, so the
    // platform is asked again even after a failure. The skip itself stores false once more, so it
    // repeats until some attempt brings a profile.
    if (!m_prefsDataManager->HasSavedValidSocialPlatform() && !Traits().IsSdkRequiresAutoAuthentication &&
        Traits().IsAutoAuthenticationAllowed && !m_prefsDataManager->GetLastSignSuccessStatus()) {
        co_return HandleAutoSignInResult(attempt, Skipped(HVSignInStatus::AutoSignInSkipped,
                                                          "Auth skipped (LastSignSuccessStatus = false)"));
    }
    BeginAsking(attempt, "SocialSignInService::StartAutoSignInAsync::[Start auto sign in...");
    co_return HandleAutoSignInResult(
        attempt, co_await m_socialPlatformFacade->CheckAutoSignInAsync(attempt.Token, attempt.TimeoutMs));
}

Task<HVSignInResult> SocialSignInService::ManualSignInAsync(const Attempt& attempt) {
    BeginAsking(attempt, "SocialSignInService::StartManualSignInAsync::[Start manual sign in...");
    co_return HandleManualSignInResult(
        attempt, co_await m_socialPlatformFacade->SignInAsync(attempt.Token, attempt.TimeoutMs));
}

void SocialSignInService::BeginAsking(const Attempt& attempt, std::string_view message) {
    HVLogger::Info(message, {{CEParamNameI::Attempt, attempt.Id}});
    // The event goes out before IsWasSignIn is set, so StartAuth reports the state before this
    // attempt, while the events about its result report true.
    SendEvent(EventType::StartAuth, attempt);
    IsWasSignIn = true;
}

HVSignInResult SocialSignInService::GetPersistentSocialProfile(const Attempt& attempt) {
    // GetSocialProfile throws when nothing is ready; AutoSignInAsync has checked that. The result
    // therefore has a profile, and the log line can dereference it.
    const HVSignInResult result{HVSignInStatus::AlreadyAuthenticated,
                                m_persistentProfileRepository->GetSocialProfile()};
    HVLogger::InfoFmt(
        "SocialSignInService.GetPersistentSocialProfile::Instance already authenticated (uuid={}, "
        "uuidExtra={}, userName={})",
        result.Profile->UserId, result.Profile->UserIdExtra, result.Profile->UserDisplayName);
    SendEvent(EventType::AlreadyAuthenticated, attempt, result);
    return result;
}

// Sends an event for the platform's answer, then decides whether the cache may stand in. Skipped,
// failed and timed-out attempts may use it; a cancellation or a disabled automatic sign-in is
// returned as it came.
HVSignInResult SocialSignInService::HandleAutoSignInResult(const Attempt& attempt, HVSignInResult result) {
    const ParamsPairList parameters = Describe(attempt, result);
    switch (result.Status) {
        case HVSignInStatus::Success:
            HVLogger::Info(OfAuto("SignIn success"), parameters);
            SendEvent(EventType::CallbackAuthSuccess, attempt, {.Profile = result.Profile});
            return result;
        case HVSignInStatus::CanceledByUser:
            HVLogger::Info(OfAuto("SignIn canceled by user"), Without(parameters, "ErrorMessage"));
            SendEvent(EventType::AuthSkippedByUser, attempt, ErrorOf(result));
            return result;
        case HVSignInStatus::AutoSignInDisabled:
            HVLogger::Info(OfAuto("Auto SignIn disabled"), Without(parameters, "ErrorCode"));
            SendEvent(EventType::AuthSkipped, attempt, ErrorOf(result));
            return result;
        case HVSignInStatus::AuthSkipped:
            HVLogger::Warning(OfAuto("SignIn skipped"), parameters);
            SendEvent(EventType::AuthSkipped, attempt, ErrorOf(result));
            // A successful load sends a second event, so one attempt can report AuthSkipped and
            // then LoadFromCacheAfterAuthSkipped.
            return TryLoadSavedSocialProfile(attempt, result, HVSignInStatus::LoadedFromCacheAfterAuthSkipped,
                                             EventType::LoadFromCacheAfterAuthSkipped);
        case HVSignInStatus::AutoSignInSkipped:
            HVLogger::Info(OfAuto("Auto SignIn skipped"), parameters);
            SendEvent(EventType::AuthSkipped, attempt, ErrorOf(result));
            // The cache is not tried: AutoSignInAsync skips this way only when no valid platform
            // is saved, and then GetSavedSocialProfile would return nothing.
            return result;
        case HVSignInStatus::Fail:
        case HVSignInStatus::Timeout:
            return HandleAutoSignInFailure(attempt, result);
        default:
            throw HVSocialPlatformException(OfAuto("illegal HVSignInStatus state"), Traits().PlatformType,
                                            parameters);
    }
}

HVSignInResult SocialSignInService::HandleAutoSignInFailure(const Attempt& attempt, HVSignInResult result) {
    // The failure is reported before the cache is tried, so it is counted even if the player goes
    // on with a saved profile.
    SendEvent(EventType::Failed, attempt, ErrorOf(result));
    const HVSignInResult fallback =
        result.Status == HVSignInStatus::Timeout
            ? TryLoadSavedSocialProfile(attempt, result, HVSignInStatus::LoadedFromCacheAfterTimeout,
                                        EventType::LoadFromCacheAfterCallbackAuthTimeout)
            : TryLoadSavedSocialProfile(attempt, result, HVSignInStatus::LoadedFromCacheAfterFailed,
                                        EventType::LoadFromCacheAfterCallbackAuthFailed);
    const std::string message = OfAuto(fmt::format("SignIn failed{}", TimeoutPostfix(result)));
    // TryLoadSavedSocialProfile changes its own copy, so a differing status means that the cache
    // helped. For example, Timeout against LoadedFromCacheAfterTimeout gives a warning, while
    // Timeout against Timeout gives an error, unless the SDK requires automatic authentication.
    if (fallback.Status != result.Status || Traits().IsSdkRequiresAutoAuthentication) {
        HVLogger::Warning(message, Describe(attempt, result));
    } else {
        HVLogger::Error(message, Describe(attempt, result));
    }
    return fallback;
}

// A player who asked to sign in gets the platform's own answer, with no profile from the cache in
// its place. A status outside these four throws, and TrySignInAsync then stores no outcome.
HVSignInResult SocialSignInService::HandleManualSignInResult(const Attempt& attempt, HVSignInResult result) {
    const ParamsPairList parameters = Describe(attempt, result);
    switch (result.Status) {
        case HVSignInStatus::Success:
            HVLogger::Info(OfManual("Sign in success"), parameters);
            SendEvent(EventType::CallbackAuthSuccess, attempt, {.Profile = result.Profile});
            return result;
        case HVSignInStatus::CanceledByUser:
            HVLogger::Info(OfManual("Sign in canceled by user"), parameters);
            SendEvent(EventType::AuthSkippedByUser, attempt, ErrorOf(result));
            return result;
        case HVSignInStatus::Fail:
        case HVSignInStatus::Timeout:
            HVLogger::Error(OfManual(fmt::format("Sign in failed{}", TimeoutPostfix(result))), parameters);
            SendEvent(EventType::Failed, attempt, ErrorOf(result));
            return result;
        default:
            throw HVSocialPlatformException(OfManual("illegal HVSignInStatus state"), Traits().PlatformType,
                                            parameters);
    }
}

// Returns the result unchanged if there is no login token or no usable saved profile, so callers
// can tell by the status whether anything was loaded.
HVSignInResult SocialSignInService::TryLoadSavedSocialProfile(const Attempt& attempt, HVSignInResult result,
                                                              HVSignInStatus loadedStatus,
                                                              EventType loadedEvent) {
    if (!IsRegistered()) {
        HVLogger::Info(
            "SocialSignInService::TryLoadSavedSocialProfile::Social profile from cache enabled only for "
            "registered users");
        return result;
    }
    const std::optional<HVSocialProfile> saved = m_prefsDataManager->GetSavedSocialProfile();
    if (!saved) {
        HVLogger::Warning(
            "SocialSignInService::TryLoadSavedSocialProfile::Social profile in cache is null or invalid");
        return result;
    }
    HVLogger::Info("SocialSignInService::TryLoadSavedSocialProfile::Social profile loaded from cache",
                   {{CEParamNameS::SocialProfile, *saved}});
    SendEvent(loadedEvent, attempt, {.Profile = saved});
    // Only profile and status are replaced. The error message and code of the failed attempt
    // remain in the result, though the event above leaves them out.
    result.Profile = saved;
    result.Status = loadedStatus;
    return result;
}

void SocialSignInService::ClearSocialProfile() {
    ForceManualSignIn = true;
    m_prefsDataManager->DeleteSocialDataFromPrefs();
    // The saved data is gone by now in every case. If the platform allows a single sign-in, the
    // profile in memory stays and SignOut is not called, because a new sign-in could not follow.
    if (!m_persistentProfileRepository->IsDataReady() || Traits().IsOnlyOneSignInAllowed) return;
    m_persistentProfileRepository->SetSocialProfile(std::nullopt);
    m_socialPlatformFacade->SignOut();
}

// True if the saved user differs from the given one: saved "A" and given "B" give true, "A" and
// "A" false. The check for minimal data keeps an empty saved id from counting as a different user.
bool SocialSignInService::NeedToRestoreProfile(std::string_view socialUserId) const {
    return IsRegistered() && m_prefsDataManager->HasMinimalDataForSavedSocialProfile() &&
           !m_prefsDataManager->IsSUIDEqualWithSaved(socialUserId);
}

bool SocialSignInService::IsNeedSignInBeforeLogin() const {
    const auto because = [](std::string_view reason) {
        HVLogger::DebugFmt("SocialSignInService.IsNeedSignInBeforeLogin::Return true. {}", reason);
        return true;
    };
    // The order matters: an SDK that requires authentication wins over everything, and a saved
    // platform wins over a failed last attempt. Only a player with neither depends on the last
    // status, which is true by default.
    if (Traits().IsSdkRequiresAutoAuthentication) return because("IsSdkRequiresAutoAuthentication");
    if (m_prefsDataManager->HasSavedValidSocialPlatform())
        return because("The player has been authenticated before.");
    return Traits().IsAutoAuthenticationAllowed && m_prefsDataManager->GetLastSignSuccessStatus() &&
           because("It is necessary to try to authenticate the player (our auto sign)");
}

// Builds the log parameters. The waiting time runs from the start of the attempt to this call: a
// start at 5000 and a call at 6200 give 1200 ms.
ParamsPairList SocialSignInService::Describe(const Attempt& attempt, const HVSignInResult& result) {
    ParamsPairList parameters{{CEParamNameI::Attempt, attempt.Id},
                              {CEParamNameS::SocialAuthResult, result.Status},
                              {CEParamNameI::WaitingTime, TimeUtils::GetMilliTicks() - attempt.StartTime}};
    if (result.Status == HVSignInStatus::Success) {
        parameters.AddOnlyNotNull(CEParamNameS::SocialProfile, result.Profile);
    } else {
        parameters.Add(CEParamNameS::ErrorMessage, result.ErrorMessage);
        parameters.AddOnlyNotNull(CEParamNameI::ErrorCode, result.ErrorCode);
    }
    return parameters;
}

void SocialSignInService::SendEvent(EventType type, const Attempt& attempt,
                                    const HVSignInResult& result) const {
    ParamsPairList parameters{{CEParamNameS::SocialSignInEvent, type},
                              {CEParamNameS::SocialSignInScope, attempt.Scope},
                              {CEParamNameI::Attempt, attempt.Id},
                              {CEParamNameB::SocialIsOnceAuthAllowed, Traits().IsOnlyOneSignInAllowed},
                              {CEParamNameB::SocialIsWasAuth, IsWasSignIn}};
    // An empty message is left out here, while Describe adds it for any status but Success.
    if (!result.ErrorMessage.empty()) parameters.Add(CEParamNameS::ErrorMessage, result.ErrorMessage);
    parameters.AddOnlyNotNull(CEParamNameI::ErrorCode, result.ErrorCode);
    if (const auto& profile = result.Profile) {
        parameters.Add(CEParamNameS::SocialUserId, profile->UserId);
        parameters.Add(CEParamNameS::SocialUserName, profile->UserDisplayName);
        parameters.Add(CEParamNameS::SocialUserAvatar, profile->UserAvatarUrl);
    }
    m_clientEventsService->SendDisputableEvent(ClientEventName::SocialSignIn, std::move(parameters));
}

}  // namespace zarn::net
