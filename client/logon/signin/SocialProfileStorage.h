#pragma once
#include "client/app/sources/AsyncDataSource.h"
#include "client/data/HVSocialProfile.h"

namespace zarn {
class ClientPrefs;
struct SocialProfile;
}  // namespace zarn

namespace zarn::net {

/// Who signed in last on this device, in the preferences. `attemptId` is for the log.
class SocialProfilePrefsDataManager {
 public:
    explicit SocialProfilePrefsDataManager(std::shared_ptr<ClientPrefs> prefs) : m_prefs(std::move(prefs)) {}

    bool HasMinimalDataForSavedSocialProfile(int attemptId = 0) const;
    std::optional<HVSocialProfile> GetSavedSocialProfile(int attemptId = 0) const;
    bool HasSavedValidSocialPlatform() const;
    bool IsSUIDEqualWithSaved(std::string_view suid) const;
    void SaveSocialProfileToPrefs(const HVSocialProfile& profile);
    void DeleteSocialDataFromPrefs();

    /// Whether the last login was made with another device id, or there has been none.
    bool IsSavedDuidChanged() const;

    /// Whether the last sign-in ended with a profile.
    void SaveLastSignSuccessStatus(bool isSuccess);
    bool GetLastSignSuccessStatus() const;

 private:
    const std::shared_ptr<ClientPrefs> m_prefs;
};

/// It is ready while it holds a profile, and writes every change to the preferences.
class PersistentSocialProfileRepository : public IAsyncDataSource, public IPersistentSocialProfileRepository {
 public:
    using Interfaces = Types<IAsyncDataSource, IPersistentSocialProfileRepository>;

    explicit PersistentSocialProfileRepository(
        std::shared_ptr<SocialProfilePrefsDataManager> prefsDataManager)
        : m_prefsDataManager(std::move(prefsDataManager)) {}

    bool IsDataReady() const override { return IsReady(); }
    HVSocialProfile GetSocialProfile() const override;
    void SetSocialProfile(std::optional<HVSocialProfile> profile);
    bool IsAuthenticated() const { return IsReady() && m_socialProfile->IsAuthenticated; }

 private:
    const std::shared_ptr<SocialProfilePrefsDataManager> m_prefsDataManager;
    std::optional<HVSocialProfile> m_socialProfile;
};

/// Between the client's profile and the one that travels.
namespace HVSocialProfileExtensions {

Ref<SocialProfile> ConvertToSocialProfile(const HVSocialProfile& profile);
HVSocialProfile ConvertToSocialProfile(const SocialProfile& profile);

}  // namespace HVSocialProfileExtensions

namespace HVSocialPlatformHelpers {

bool AlreadyShownAuthOffer();
void MarkAuthOfferAsShowed();
/// In the player's language; "Unknown" on a device that is no phone.
std::string GetSocialPlatformName(bool canError);
/// The header of the dialog for a sign-in that failed.
std::string CouldNotLogInText();

}  // namespace HVSocialPlatformHelpers
}  // namespace zarn::net
