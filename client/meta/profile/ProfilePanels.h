#pragma once
#include "client/gui/players/ClanEmblems.h"
#include "client/gui/players/PlayerWidgets.h"
#include "core/tasks/Period.h"

namespace zarn {
class AccountsOnlineStatusesRepository;
class AvatarViewDataFactory;
class ClanEmblemViewDataFactory;
struct Division;
class FactionInfoViewDataFactory;
class IPersistentPlayerClanRepository;
class PersistentFeatureToggleRepository;
class PublicAccountSource;
struct PublicAccount;
namespace clans {
class ClanInfoUIService;
}
}  // namespace zarn

// What all looks of a profile show of a player, but for the statistics.

namespace zarn::profile {

class PlayerInfoFiller;
struct ProfileWindowShowData;

/// Template "Profile/Player".
class UIMainProfilePlayerInfoPanelView final : public UIElement {
 public:
    Part<UINicknameView> Nickname{this, "Nickname"};
    Part<UIAvatarView> Avatar{this, "Avatar"};
    Part<UIClanNameView> ClanName{this, "ClanName"};
    Part<UIClanEmblemView> ClanEmblem{this, "ClanEmblem"};
    Part<UIAccountOnlineIndicator> OnlineIndicator{this, "Online"};
    Part<TextLabel> AccountIdText{this, "AccountId"};
    Part<UIButton> ChangeNameButton{this, "ChangeName"}, ChangeAvatarButton{this, "ChangeAvatar"};

    /// Only the player's own name and avatar can be changed.
    void SetPrivateState(bool isPrivate) const;
};

/// Template "Profile/Leagues".
class UIMainProfileLeagueView final : public UIElement {
 public:
    Part<UILeagueView> LightLeague{this, "LightLeague"}, DarkLeague{this, "DarkLeague"};
};

/// A page with these panels. Its object has a PublicAccountSource, for the buttons that do something to the
/// player; they are in the part "Relations".
class ProfilePageView final : public UIElement {
 public:
    Part<UIMainProfilePlayerInfoPanelView> PlayerInfoPanel{this, "Player"};
    Part<UIMainProfileLeagueView> League{this, "Leagues"};
    OptionalPart<SceneObject> RelationsPanel{this, "Relations"};

    PublicAccountSource& AccountSource() const;
};

/// Fills a page, and keeps it current while it is open. Each place that has a page has one of its own.
class ProfilePageController final {
 public:
    struct Needs {
        std::shared_ptr<PlayerInfoFiller> OwnPlayer;
        std::shared_ptr<AvatarViewDataFactory> Avatars;
        std::shared_ptr<ClanEmblemViewDataFactory> Emblems;
        std::shared_ptr<FactionInfoViewDataFactory> Factions;
        std::shared_ptr<AccountsOnlineStatusesRepository> OnlineStatuses;
        std::shared_ptr<PersistentFeatureToggleRepository> Features;
        std::shared_ptr<IPersistentPlayerClanRepository> Clan;
        Optional<clans::ClanInfoUIService> ClanInfo;
    };

    explicit ProfilePageController(Needs needs) : m(std::move(needs)) {}

    /// Ends what was open.
    void Open(ProfilePageView& page, const ProfileWindowShowData& shown);
    void Close() { m_open.End(); }

 private:
    void ShowClanInfo(const PublicAccount& account) const;
    void ShowOtherPlayer(const PublicAccount& account, const UIMainProfilePlayerInfoPanelView& panel) const;
    void ShowLeague(const UILeagueView& view, const Ref<Division>& division, int rating) const;
    Task<> OnlineStatusRefreshingCycle(int accountId, UIAccountOnlineIndicator& indicator,
                                       PublicAccountSource& source, CancellationToken token) const;

    const Needs m;
    Period m_open;
};

}  // namespace zarn::profile
