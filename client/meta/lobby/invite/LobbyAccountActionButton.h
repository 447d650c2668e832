#pragma once
#include "client/meta/friends/AccountActionButtons.h"

namespace zarn {
class PersistentFeaturePacksRepository;
class PersistentSelectedFactionRepository;
class ScreenDispatcher;
enum class FeaturePackEffectEnum : int;
}  // namespace zarn

namespace zarn::lobby {

class LobbyRepository;
class PlayersListsRepository;

/// On a button that invites the player whom a profile shows into a lobby or a team.
class LobbyAbstractAccountActionButton : public friends::AbstractAccountActionButtonController {
 public:
    struct Needs {
        std::shared_ptr<LobbyRepository> Lobby;
        std::shared_ptr<PlayersListsRepository> PlayersLists;
        std::shared_ptr<PersistentSelectedFactionRepository> Factions;
        std::shared_ptr<PersistentFeaturePacksRepository> Packs;
        std::shared_ptr<ScreenDispatcher> Screens;
    };

    void Construct(Needs needs) { m = std::move(needs); }

 protected:
    void OnEnabled() override;
    /// Locks or frees the button. Called when it is enabled, and whenever one of the answers below may
    /// differ.
    virtual void OnConditionChanged() = 0;
    /// The pack without which nobody can be invited; it may depend on the faction.
    virtual FeaturePackEffectEnum FeaturePack() const = 0;

    bool IsFeaturePackAvailable() const;
    bool TargetIsOnline() const;
    /// Has a seat there, or has accepted the invitation.
    bool TargetIsInLobby() const;
    bool AreYouInLobby() const;
    void CloseProfileWindow() const;

    Needs m;
};

}  // namespace zarn::lobby
