/*
 * Keeps the player's last social profile in memory and in the client preferences, and converts it
 * to and from the protocol's form. PersistentSocialProfileRepository holds the profile in use and
 * hands a change to SocialProfilePrefsDataManager, which writes or wipes the saved fields. Saved
 * data counts as a profile again only with a known platform and a user id. The same preferences
 * hold the device id and the outcome of the last sign-in, which decide whether saved data is kept
 * and whether an automatic sign-in is tried. The helpers at the end serve the sign-in offer and
 * the error dialogs.
 */
#include "client/logon/signin/SocialProfileStorage.h"

#include "client/app/HVSystemInfo.h"
#include "client/app/config/ClientPrefs.h"
#include "client/logon/ParamNames.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/parameters/ParamNames.h"
#include "shared/protocol/session/SocialProfile.h"

namespace zarn::net {

using Platform = HVClientSocialPlatformType;

bool SocialProfilePrefsDataManager::HasMinimalDataForSavedSocialProfile(int attemptId) const {
    // Logs the missing piece and returns false, so that a failed check below is a single return.
    const auto lacks = [attemptId](std::string_view what) {
        HVLogger::Info(
            fmt::format("SocialProfilePrefsDataManager::HasMinimalDataForSavedSocialProfile::{}", what),
            {{CEParamNameI::Attempt, attemptId}});
        return false;
    };
    const Platform platform = m_prefs->GetKey(PrefKeysI::SocialPlatformType, Platform::Undefined);
    if (platform == Platform::Undefined) return lacks("SocialPlatformType is not defined");
    // A stored number that the enum has no name for is refused like Unknown, so a bad preference
    // never becomes a profile.
    if (platform == Platform::Unknown || EnumNames(platform).NameOf(static_cast<int>(platform)).empty())
        return lacks("Unknown SocialPlatformType");
    return !m_prefs->GetKey(PrefKeysS::Suid).empty() || lacks("suid is not defined");
}

std::optional<HVSocialProfile> SocialProfilePrefsDataManager::GetSavedSocialProfile(int attemptId) const {
    if (!HasMinimalDataForSavedSocialProfile(attemptId)) return std::nullopt;
    // AuthCode and IsAuthenticated are not in the preferences and keep their defaults here; the
    // source Cache tells this profile from one the platform has just confirmed.
    return HVSocialProfile{
        .PlatformType = m_prefs->GetKey(PrefKeysI::SocialPlatformType, Platform::Undefined),
        .UserId = m_prefs->GetKey(PrefKeysS::Suid),
        .UserDisplayName = m_prefs->GetKey(PrefKeysS::SocialUserName),
        .UserAvatarUrl = m_prefs->GetKey(PrefKeysS::SocialUserAvatar),
        .SocialProfileSource = HVClientSocialProfileSource::Cache};
}

bool SocialProfilePrefsDataManager::HasSavedValidSocialPlatform() const {
    // The default is Unknown, so a key that was never written and one that
    // DeleteSocialDataFromPrefs has reset both give false. The user id is not looked at.
    return m_prefs->GetKey(PrefKeysI::SocialPlatformType, Platform::Unknown) != Platform::Unknown;
}

bool SocialProfilePrefsDataManager::IsSUIDEqualWithSaved(std::string_view suid) const {
    return m_prefs->GetKey(PrefKeysS::Suid) == suid;
}

void SocialProfilePrefsDataManager::SaveSocialProfileToPrefs(const HVSocialProfile& profile) {
    // The platform and the user id must both be written, since HasMinimalDataForSavedSocialProfile
    // refuses one without the other. Name and avatar may be empty.
    m_prefs->SetKey(PrefKeysI::SocialPlatformType, profile.PlatformType);
    m_prefs->SetKey(PrefKeysS::Suid, profile.UserId);
    m_prefs->SetKey(PrefKeysS::SocialUserName, profile.UserDisplayName);
    m_prefs->SetKey(PrefKeysS::SocialUserAvatar, profile.UserAvatarUrl);
    m_prefs->Save();
    HVLogger::Info(
        fmt::format(
            "SocialProfilePrefsDataManager::SaveSocialProfileToPrefs::Saved social profile for platform {}",
            profile.PlatformType),
        {{CEParamNameS::SocialUserId, profile.UserId}});
}

void SocialProfilePrefsDataManager::DeleteSocialDataFromPrefs() {
    // The platform is overwritten with Unknown while the other keys are removed. The device id and
    // AutoSignInStatus stay as they are.
    m_prefs->SetKey(PrefKeysI::SocialPlatformType, Platform::Unknown);
    for (const PrefKeysS key : {PrefKeysS::Suid, PrefKeysS::SocialUserName, PrefKeysS::SocialUserAvatar})
        m_prefs->DeleteKey(key);
    m_prefs->Save();
}

bool SocialProfilePrefsDataManager::IsSavedDuidChanged() const {
    const std::string saved = m_prefs->GetKey(PrefKeysS::Duid), current = HVSystemInfo::Current().Duid();
    // An empty saved id counts as changed, so a first start also gives true and the caller then
    // wipes data that is not there.
    if (!saved.empty() && saved == current) return false;
    HVLogger::Warning("SocialProfilePrefsDataManager::IsSavedDuidChanged::Duid was changed",
                      {{CEParamNameS::Duid, current}, {CEParamNameS::Duid, saved}});
    return true;
}

void SocialProfilePrefsDataManager::SaveLastSignSuccessStatus(bool isSuccess) {
    m_prefs->SetKey(PrefKeysB::AutoSignInStatus, isSuccess);
    m_prefs->Save();
}

bool SocialProfilePrefsDataManager::GetLastSignSuccessStatus() const {
    // Without a stored status the answer is true, which lets a new player have a first automatic
    // sign-in.
    return m_prefs->GetKey(PrefKeysB::AutoSignInStatus, true);
}

HVSocialProfile PersistentSocialProfileRepository::GetSocialProfile() const {
    // Throws before the optional is read; callers check IsDataReady first.
    ThrowIfDataNotReady();
    return *m_socialProfile;
}

void PersistentSocialProfileRepository::SetSocialProfile(std::optional<HVSocialProfile> profile) {
    // The profile is stored before SetDataReady, because readiness promises that GetSocialProfile
    // and IsAuthenticated can dereference it. With nullopt, Reset takes the readiness back for the
    // same reason.
    m_socialProfile = std::move(profile);
    if (m_socialProfile) {
        m_prefsDataManager->SaveSocialProfileToPrefs(*m_socialProfile);
        SetDataReady();
    } else {
        Reset();
        m_prefsDataManager->DeleteSocialDataFromPrefs();
    }
}

// The members of the enums on both sides have the same numbers.

Ref<SocialProfile> HVSocialProfileExtensions::ConvertToSocialProfile(const HVSocialProfile& profile) {
    const auto converted = New<SocialProfile>();
    converted->Type = static_cast<SocialPlatformType>(profile.PlatformType);
    converted->UserId = profile.UserId;
    converted->Source = static_cast<SocialProfileSource>(profile.SocialProfileSource);
    converted->AuthCode = profile.AuthCode;
    // The details are created even when name and avatar are empty, so the receiver gets an object
    // in either case.
    converted->UserDetails = New<UserDetails>();
    converted->UserDetails->UserAvatarUrl = profile.UserAvatarUrl;
    converted->UserDetails->UserDisplayName = profile.UserDisplayName;
    return converted;
}

// The details may be null in a received profile, and name and avatar are then empty.
// IsAuthenticated does not travel: it is derived from the user id, so an empty id gives false.
HVSocialProfile HVSocialProfileExtensions::ConvertToSocialProfile(const SocialProfile& profile) {
    const Ref<UserDetails>& details = profile.UserDetails;
    return {.PlatformType = static_cast<Platform>(profile.Type),
            .UserId = profile.UserId.Str(),
            .UserDisplayName = details ? details->UserDisplayName.Str() : "",
            .UserAvatarUrl = details ? details->UserAvatarUrl.Str() : "",
            .SocialProfileSource = static_cast<HVClientSocialProfileSource>(profile.Source),
            .AuthCode = profile.AuthCode.Str(),
            .IsAuthenticated = !profile.UserId.IsEmpty()};
}

bool HVSocialPlatformHelpers::AlreadyShownAuthOffer() {
    return ClientPrefs::Instance().GetKey(PrefKeysB::AuthOfferShown, false);
}

void HVSocialPlatformHelpers::MarkAuthOfferAsShowed() {
    ClientPrefs::Instance().SetKey(PrefKeysB::AuthOfferShown, true);
}

// `canError` decides only whether an unsupported platform is logged as an error; the returned text
// is the same.
std::string HVSocialPlatformHelpers::GetSocialPlatformName(bool canError) {
    if (ApplicationUtils::IsAndroid()) return Localized(LocalizationStringIds::GOOGLE_PLAY_GAME);
    if (ApplicationUtils::IsIOS()) return Localized(LocalizationStringIds::APPLE_GAME_CENTER);
    if (canError) HVLogger::ErrorFmt("Invalid platform type ({})", ApplicationUtils::ThisPlatform);
    return "Unknown";
}

std::string HVSocialPlatformHelpers::CouldNotLogInText() {
    return Localized(LocalizationStringIds::COULD_NOT_LOG_IN_TO_YOUR_0_ACCOUNT,
                     GetSocialPlatformName(/*canError=*/true));
}

}  // namespace zarn::net
