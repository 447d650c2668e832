/*
 * Gathers what a button that invites from a profile must know before it can be used. OnEnabled
 * follows six values, and a change in one of them leads to OnConditionChanged, where the subclass
 * can ask the helpers again. The helpers store nothing and read the current values at each call.
 */
#include "client/meta/lobby/invite/LobbyAccountActionButton.h"

#include "client/app/data/account/SelectedFactionRepository.h"
#include "client/app/data/shop/FeaturePacksRepository.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/players/UIAccountItem.h"
#include "client/meta/lobby/common/LobbyRepository.h"
#include "shared/protocol/friends/AccountLookupMessages.h"

namespace zarn::lobby {

void LobbyAbstractAccountActionButton::OnEnabled() {
    const auto follow = [this](auto& value) {
        m_whileEnabled += value.Subscribe([this](const auto&) { OnConditionChanged(); });
    };
    follow(Source().PublicAccount);
    follow(Source().OnlineStatus);
    follow(m.PlayersLists->PlayersDataByAccountId());
    follow(m.PlayersLists->PlayersInLobbySlots());
    follow(m.Lobby->IsInLobbyNow());
    // Another faction can call for another pack, which changes what IsFeaturePackAvailable
    // answers.
    follow(m.Factions->SelectedFaction());
}

bool LobbyAbstractAccountActionButton::IsFeaturePackAvailable() const {
    return m.Packs->IsFeaturePackEnabled(FeaturePack());
}

bool LobbyAbstractAccountActionButton::TargetIsOnline() const {
    return Source().OnlineStatus.Value() == OnlineFriendsEnum::ONLINE;
}

bool LobbyAbstractAccountActionButton::TargetIsInLobby() const {
    // Without an account the answer is no. A seat is enough by itself; without one the invitation
    // must be ACCEPTED, so PENDING gives false.
    const Ref<PublicAccount>& account = Source().PublicAccount.Value();
    if (!account) return false;
    if (std::ranges::count(m.PlayersLists->PlayersInLobbySlots().Value(), account->Id)) return true;
    const auto& invited = m.PlayersLists->PlayersDataByAccountId().Value();
    const auto found = invited.find(account->Id);
    return found != invited.end() && found->second.InviteStatus == LobbyPlayerInviteStatusEnum::ACCEPTED;
}

bool LobbyAbstractAccountActionButton::AreYouInLobby() const { return m.Lobby->IsInLobbyNow().Value(); }

void LobbyAbstractAccountActionButton::CloseProfileWindow() const {
    m.Screens->CloseWindow(LocationType::Profile);
}

}  // namespace zarn::lobby
