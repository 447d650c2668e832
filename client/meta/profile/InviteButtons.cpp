/*
 * Controls a button that invites the shown player into a lobby or a team, as m_lobbyType says.
 * OnEnabled follows the account, the online status, the lobby and the faction, and a change in one
 * of them runs OnConditionChanged, which locks the button with the first reason that Obstacle
 * finds. A click starts Invite, which closes the profile window when the invitation has succeeded.
 */
#include "client/data/account/SelectedFactionRepository.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/players/UIAccountItem.h"
#include "client/meta/friends/AccountActionButtons.h"
#include "client/meta/lobby/common/LobbyRepository.h"
#include "client/meta/lobby/invite/InvitePlayers.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"
#include "shared/protocol/economy/FeaturePacks.h"
#include "shared/protocol/friends/AccountLookupMessages.h"

namespace zarn::profile {
namespace {

using Ids = LocalizationStringIds;

/// Invites the shown player into a lobby or a team: `"LobbyAccountActionButton": {"LobbyType": "TEAM"}`. It
/// is locked, and says why, while that cannot be done.
class LobbyAccountActionButton final : public friends::AbstractAccountActionButtonController {
 public:
    // The three Optional ones are absent in a scene without lobbies. OnEnabled tests Lobby alone,
    // so Players and Invitations have to be bound wherever Lobby is.
    struct Needs {
        Optional<lobby::LobbyRepository> Lobby;
        Optional<lobby::PlayersListsRepository> Players;
        Optional<lobby::LobbyInvitePlayerService> Invitations;
        std::shared_ptr<PersistentFeaturePacksRepository> Packs;
        std::shared_ptr<PersistentSelectedFactionRepository> Factions;
        std::shared_ptr<ScreenDispatcher> Screens;
    };

    void Construct(Needs needs) { m = std::move(needs); }
    void DataParts(DataFields& data) { data("LobbyType", m_lobbyType); }

 protected:
    void OnEnabled() override {
        if (!m.Lobby) return Object().SetActive(false);  // a scene without lobbies
        AbstractAccountActionButtonController::OnEnabled();
        // The new value is ignored, since OnConditionChanged reads the current ones itself. So one
        // handler serves sources of different types.
        const auto follow = [this](const auto& source) {
            m_whileEnabled += source.Subscribe([this](const auto&) { OnConditionChanged(); });
        };
        follow(Source().PublicAccount);
        follow(Source().OnlineStatus);
        follow(m.Players->PlayersDataByAccountId());
        follow(m.Players->PlayersInLobbySlots());
        follow(m.Lobby->IsInLobbyNow());
        // Matters for a team only, where the faction decides which pack is needed.
        follow(m.Factions->SelectedFaction());
    }

    void OnButtonClick(const Ref<PublicAccount>& account) override {
        TaskUtils::HVForgetWithCancelling(Invite(account->Id));
    }

 private:
    struct Pack {
        FeaturePackEffectEnum Effect;
        Ids HintWithout;
    };

    // A lobby needs the same pack whatever the faction. For a team, every faction other than LIGHT
    // leads to the dark pack.
    Pack NeededPack() const {
        if (m_lobbyType == LobbyTypeEnum::LOBBY)
            return {FeaturePackEffectEnum::Lobby, Ids::LOBBY_NOT_AVAILABLE_HINT};
        return m.Factions->SelectedFaction().Value() == FactionEnum::LIGHT
                   ? Pack{FeaturePackEffectEnum::PvPTeamLight, Ids::PVP_TEAM_LIGHT_NOT_AVAILABLE_HINT}
                   : Pack{FeaturePackEffectEnum::PvPTeamDark, Ids::PVP_TEAM_DARK_NOT_AVAILABLE_HINT};
    }
    // Having a slot is enough, and so is an accepted invitation. An invitation in another state
    // does not count, so the player can be invited again.
    bool IsTargetInLobby(int accountId) const {
        const auto& invited = m.Players->PlayersDataByAccountId().Value();
        const auto found = invited.find(accountId);
        return std::ranges::count(m.Players->PlayersInLobbySlots().Value(), accountId) > 0 ||
               (found != invited.end() &&
                found->second.InviteStatus == LobbyPlayerInviteStatusEnum::ACCEPTED);
    }
    /// Why the player cannot be invited now, or kNoTextId.
    Ids Obstacle(int accountId) const {
        // The order decides which hint is read, as the first obstacle wins: without the pack, an
        // offline player still gives the hint about the pack.
        const Pack pack = NeededPack();
        if (!m.Packs->IsFeaturePackEnabled(pack.Effect)) return pack.HintWithout;
        if (Source().OnlineStatus.Value() != OnlineFriendsEnum::ONLINE)
            return Ids::CAN_NOT_INVITE_PLAYER_BECAUSE_HE_IS_OFFLINE;
        // Outside a lobby there is nothing more to check, as Invite creates one if needed. The
        // rules below concern the lobby that one is already in.
        if (!m.Lobby->IsInLobbyNow().Value()) return kNoTextId;
        if (!m.Lobby->IsInLeaderMode) return Ids::CAN_NOT_INVITE_PLAYER_BECAUSE_YOU_ARE_NOT_LEADER;
        // A button for TEAM, pressed by someone who leads a LOBBY, is locked with the hint that
        // one is in a lobby.
        if (m.Lobby->LastLobbyType != m_lobbyType)
            return m_lobbyType == LobbyTypeEnum::LOBBY ? Ids::CAN_NOT_INVITE_TO_LOBBY_BECAUSE_YOU_ARE_IN_TEAM
                                                       : Ids::CAN_NOT_INVITE_TO_TEAM_BECAUSE_YOU_ARE_IN_LOBBY;
        return IsTargetInLobby(accountId) ? Ids::YOU_HAVE_ALREADY_INVITED_THIS_PLAYER : kNoTextId;
    }
    void OnConditionChanged() const {
        const Ref<PublicAccount>& account = Source().PublicAccount.Value();
        // The source may have no account yet. The button then stays as it is until PublicAccount
        // changes and calls this again.
        if (!account) return;
        const Ids obstacle = Obstacle(account->Id);
        ConfigureButton(obstacle == kNoTextId, obstacle);
    }

    Task<> Invite(int accountId) {
        // The button may be gone when the wait is over, so the window is closed through this copy
        // and not through m.
        const std::shared_ptr<ScreenDispatcher> screens = m.Screens;
        try {
            const bool isInvited = co_await m.Invitations->CreateIfNeededAndInviteToLobbyAsync(
                accountId, m_lobbyType, DestroyToken());
            // The player may have left the profile during the wait.
            if (isInvited && screens->IsLocationActive(LocationType::Profile))
                screens->CloseWindow(LocationType::Profile);
        } catch (const std::exception&) {
            HVLogger::Exception(
                m_lobbyType == LobbyTypeEnum::LOBBY
                    ? "LobbyAccountActionButtonLobbyInvite.OnButtonClick::Can not invite to lobby"
                    : "LobbyAccountActionButtonTeamInvite.OnButtonClick::Can not invite to team",
                std::current_exception());
        }
    }

    LobbyTypeEnum m_lobbyType = LobbyTypeEnum::LOBBY;
    Needs m;
};
const TemplateClass<LobbyAccountActionButton> kLobbyAccountActionButton;

}  // namespace
}  // namespace zarn::profile
