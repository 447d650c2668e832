#pragma once
#include "client/logon/signin/DebugSocialProfile.h"
#include "client/logon/signin/SocialSignInService.h"

// Binding the account to the social profile, from the main scene.

namespace zarn {
struct BindSocialProfileAnswer;
class IBlockUIService;
class IDialogWindowUIService;
}  // namespace zarn

namespace zarn::net {

class IServerMessagesService;

class SignInOnMainAvailabilityChecker {
 public:
    using Configuration = ClientDebugHVSocialProfileStandaloneModificationConfiguration;

    SignInOnMainAvailabilityChecker(std::shared_ptr<SocialSignInService> signInService,
                                    Optional<Configuration> standaloneConfiguration)
        : m_signInService(std::move(signInService)),
          m_standaloneConfiguration(std::move(standaloneConfiguration)) {}

    bool CanSignIn() const;

 private:
    const std::shared_ptr<SocialSignInService> m_signInService;
    const std::shared_ptr<Configuration> m_standaloneConfiguration;
};

/// What goes wrong ends in a dialog; only a cancellation reaches the caller.
class SocialSignInOnMainService {
 public:
    struct Needs {
        std::shared_ptr<SocialSignInService> SignIn;
        std::shared_ptr<PersistentSocialProfileRepository> Profiles;
        std::shared_ptr<IServerMessagesService> Messages;
        std::shared_ptr<IBlockUIService> BlockUI;
        std::shared_ptr<ClientDebugHVSocialProfileModificationService> DebugProfiles;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
    };

    explicit SocialSignInOnMainService(Needs needs) : m(std::move(needs)) {}

    /// Signs in and binds. Where the profile has another account already, the player may go on with that one:
    /// the client then logs in anew.
    Task<> TryToSignInAsync(CancellationToken token);
    Task<HVSignInResult> SignInSocialProfileAsync(CancellationToken token);
    Task<> BindSocialProfileAsync(HVSocialProfile profile, CancellationToken token);

 private:
    Task<> ReceiveBindSocialProfileAnswer(const HVSocialProfile& profile,
                                          const BindSocialProfileAnswer& answer, CancellationToken token);
    void ResetAccount(const HVSocialProfile& profile);
    void ShowCouldNotLogInWindow(std::uint16_t errorId);
    void ShowDefaultError();

    const Needs m;
};

/// The main scene's queue of things to show, as far as the offer needs it.
class IAuthOfferQueue {
 public:
    static constexpr int kPriority = 4;
    virtual ~IAuthOfferQueue() = default;

    /// The result of a battle against players has been shown.
    Event<> BattlePvPResultHandled;
    /// An item AuthOfferDialog, which the queue gives to AuthOfferReactiveItemHandler in its turn.
    virtual void EnqueueAuthOfferDialog() = 0;
};

/// Proposes the binding once, after a battle against players.
class SignInProposalController : public IInitializable, public EventListener {
 public:
    SignInProposalController(std::shared_ptr<PersistentSocialProfileRepository> persistentProfileRepository,
                             std::shared_ptr<IAuthOfferQueue> queue,
                             std::shared_ptr<SignInOnMainAvailabilityChecker> signInAvailabilityChecker)
        : m_persistentProfileRepository(std::move(persistentProfileRepository)),
          m_queue(std::move(queue)),
          m_signInAvailabilityChecker(std::move(signInAvailabilityChecker)) {}

    void Initialize() override;

 private:
    void OnBattleResultHandled();
    bool NeedToShowAuthOfferDialog() const;

    const std::shared_ptr<PersistentSocialProfileRepository> m_persistentProfileRepository;
    const std::shared_ptr<IAuthOfferQueue> m_queue;
    const std::shared_ptr<SignInOnMainAvailabilityChecker> m_signInAvailabilityChecker;
};

class AuthOfferReactiveItemHandler {
 public:
    AuthOfferReactiveItemHandler(std::shared_ptr<SocialSignInOnMainService> socialSignInOnMainService,
                                 std::shared_ptr<IDialogWindowUIService> dialogWindowUIService)
        : m_socialSignInOnMainService(std::move(socialSignInOnMainService)),
          m_dialogWindowUIService(std::move(dialogWindowUIService)) {}

    /// Makes the offer. It does not throw; an offer that was not answered is made again later.
    Task<> HandleItemAsync(CancellationToken token);

 private:
    const std::shared_ptr<SocialSignInOnMainService> m_socialSignInOnMainService;
    const std::shared_ptr<IDialogWindowUIService> m_dialogWindowUIService;
};

}  // namespace zarn::net
