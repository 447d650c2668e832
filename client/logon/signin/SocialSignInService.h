#pragma once
#include "client/logon/signin/SocialPlatformFacade.h"
#include "client/logon/signin/SocialProfileStorage.h"

namespace zarn {
class IClientEventsService;
}

namespace zarn::net {

/// Decides whether the platform is asked at all, tells the event service how it went, and falls back to the
/// stored profile for a player who has an account. Each scene has its own.
class SocialSignInService : public IInitializable {
 public:
    SocialSignInService(std::shared_ptr<HVSocialPlatformFacade> socialPlatformFacade,
                        std::shared_ptr<PersistentSocialProfileRepository> persistentProfileRepository,
                        std::shared_ptr<SocialProfilePrefsDataManager> prefsDataManager,
                        std::shared_ptr<IClientEventsService> clientEventsService)
        : m_socialPlatformFacade(std::move(socialPlatformFacade)),
          m_persistentProfileRepository(std::move(persistentProfileRepository)),
          m_prefsDataManager(std::move(prefsDataManager)),
          m_clientEventsService(std::move(clientEventsService)) {}

    void Initialize() override;

    /// Silent before the login, else the player is asked. Throws HVSocialPlatformException for an answer that
    /// makes no sense.
    Task<HVSignInResult> TrySignInAsync(HVSignInScope signInScope, CancellationToken token, int timeoutMs);
    /// The next sign-in asks the player.
    void ClearSocialProfile();
    /// Whether the account on this device belongs to somebody else than who has just signed in.
    bool NeedToRestoreProfile(std::string_view socialUserId) const;
    bool CanSignIn() const { return !(Traits().IsOnlyOneSignInAllowed && IsWasSignIn); }
    bool IsNeedSignInBeforeLogin() const;
    SocialPlatformTraits Traits() const { return m_socialPlatformFacade->Traits(); }

    int AttemptId = 0;
    /// Also before the login the player is asked.
    bool ForceManualSignIn = false;
    /// The platform has been asked in this scene.
    bool IsWasSignIn = false;

 private:
    struct Attempt {
        HVSignInScope Scope;
        int Id;
        std::int64_t StartTime;
        CancellationToken Token;
        int TimeoutMs;
    };

    Task<HVSignInResult> AutoSignInAsync(const Attempt& attempt);
    Task<HVSignInResult> ManualSignInAsync(const Attempt& attempt);
    HVSignInResult GetPersistentSocialProfile(const Attempt& attempt);
    void BeginAsking(const Attempt& attempt, std::string_view message);
    HVSignInResult HandleAutoSignInResult(const Attempt& attempt, HVSignInResult result);
    HVSignInResult HandleAutoSignInFailure(const Attempt& attempt, HVSignInResult result);
    HVSignInResult HandleManualSignInResult(const Attempt& attempt, HVSignInResult result);
    HVSignInResult TryLoadSavedSocialProfile(const Attempt& attempt, HVSignInResult result,
                                             HVSignInStatus loadedStatus, HVSignInEventType loadedEvent);
    static ParamsPairList Describe(const Attempt& attempt, const HVSignInResult& result);
    void SendEvent(HVSignInEventType type, const Attempt& attempt, const HVSignInResult& result = {}) const;

    const std::shared_ptr<HVSocialPlatformFacade> m_socialPlatformFacade;
    const std::shared_ptr<PersistentSocialProfileRepository> m_persistentProfileRepository;
    const std::shared_ptr<SocialProfilePrefsDataManager> m_prefsDataManager;
    const std::shared_ptr<IClientEventsService> m_clientEventsService;
};

}  // namespace zarn::net
