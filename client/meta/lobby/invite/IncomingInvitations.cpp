/*
 * Takes invitations to a lobby or team from the notification queue, asks the player about each one
 * that may be shown, and sends his answer to the server. The handler decides whether to show the
 * window, waits for its result, then joins, declines or puts the invitation back into the queue.
 * The window controller fills the view and remembers the ignore toggle, which the handler reads
 * once the window has closed. Lobbies already answered are kept in a set, so that a repeated
 * invitation in the same round is declined without a window.
 */
#include "client/data/account/SelectedFactionRepository.h"
#include "client/data/locations/DataToGo.h"
#include "client/data/people/AccountRelationsRepository.h"
#include "client/data/people/AccountsRepositories.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/gui/elements/UIToggle.h"
#include "client/gui/layers/AskingWindowLayer.h"
#include "client/gui/players/AccountsDataFactory.h"
#include "client/gui/players/ProfileShowDataService.h"
#include "client/gui/players/UIAccountItem.h"
#include "client/meta/lobby/Installer.h"
#include "client/meta/lobby/common/LobbyCommonMessagesHandler.h"
#include "client/meta/lobby/common/LobbyQuitUIService.h"
#include "client/meta/lobby/common/LobbyRepository.h"
#include "client/meta/lobby/list/JoinDialogs.h"
#include "client/meta/queue/QueueHandlers.h"
#include "client/sound/SoundEventType.h"
#include "client/sound/SoundSystem.h"
#include "client/texts/LabelTexts.h"
#include "client/texts/LocalizationStringIds.h"
#include "client/texts/ModeNameConstructor.h"
#include "core/parameters/ParamNames.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/text/TextLabel.h"
#include "shared/protocol/friends/AccountLookupMessages.h"
#include "shared/protocol/friends/FriendMessages.h"

namespace zarn::lobby {
namespace {

using Ids = LocalizationStringIds;

// Counted from the moment the window is asked for, not from the arrival of the invitation.
constexpr Seconds kLongestWait{60};

class UIMainInviteToLobbyWindow final : public OrderedWindowAbstract {
 public:
    Part<TextLabel> InviteTitleText{this, "Title"}, InviteText{this, "Invites"};
    Part<TextLabel> YouAreAlreadyInLobbyText{this, "AlreadyInLobby"},
        AnotherRegionText{this, "AnotherRegion"};
    Part<UIAccountItem> AccountItem{this, "Player"};
    Part<UIButton> AcceptButton{this, "Accept"}, DeclineButton{this, "Decline"};
    Part<UIToggle> IgnoreRequestsToggle{this, "Ignore"};
};
const TemplateClass<UIMainInviteToLobbyWindow> kInviteWindow;

// What the window needs for one invitation; the leader's account and online status are loaded
// before it is built.
struct Invitation {
    Ref<InviteToLobbyNotification> News;
    AccountItemDataPtr Leader;
};

// One controller serves all invitations in turn, so OnAsking has to set everything that depends on
// the invitation anew.
class InviteToLobbyWindowController final : public AskingWindowLayer<UIMainInviteToLobbyWindow, Invitation> {
 public:
    InviteToLobbyWindowController(const Needs& needs, std::shared_ptr<LobbyRepository> lobby)
        : AskingWindowLayer(needs, {.Location = LocationType::LobbyInvite,
                                    .Depth = GUIManagedWindowDepth::ImportantNotification,
                                    .CanBeDiscarded = false,
                                    .DeactivateOtherWindows = false,
                                    .BlurBackground = true,
                                    .OnClickOnBlur = [] {}}),
          m_lobby(std::move(lobby)) {}
    using AskingWindowLayer::AskAsync;

    /// Of the invitation that was shown last.
    bool IgnoreRequestsOn = false;

 private:
    void OnAsking(UIMainInviteToLobbyWindow& view, const Invitation& invitation) override {
        const LobbyInfo& lobby = *invitation.News->LobbyInfo;
        const bool isTeam = lobby.LobbyType == LobbyTypeEnum::TEAM;
        SetLocalizedText(*view.InviteTitleText, isTeam ? Ids::INVITE_TO_TEAM : Ids::INVITE_TO_LOBBY);
        // Mode and players are captured by value, so the text function holds no reference into the
        // notification.
        SetLocalizedText(*view.InviteText,
                         [mode = lobby.MultiplayerMissionType, players = lobby.PlayersConfig] {
                             return Localized(Ids::INVITES_YOU_TO_0,
                                              ModeNameConstructor::GetModeNameFull(mode, players, false));
                         });
        view.AccountItem->Customize(invitation.Leader);
        // Read once, as the window opens: the warning does not follow a later change of the
        // player's lobby.
        view.YouAreAlreadyInLobbyText->Object().SetActive(m_lobby->IsInLobbyNow().Value());
        SetLocalizedText(*view.YouAreAlreadyInLobbyText, m_lobby->LastLobbyType == LobbyTypeEnum::TEAM
                                                             ? Ids::IF_YOU_ACCEPT_INVITE_YOU_QUIT_TEAM
                                                             : Ids::IF_YOU_ACCEPT_INVITE_YOU_QUIT_LOBBY);
        view.AnotherRegionText->Object().SetActive(invitation.News->PlayersFromDifferentRegions);
        SetLocalizedText(*view.AnotherRegionText, isTeam ? Ids::LEADER_TEAM_FROM_ANOTHER_REGION
                                                         : Ids::LEADER_LOBBY_FROM_ANOTHER_REGION);
        // Reset before the subscription below, so that a choice made for the previous invitation
        // is not carried over to this one.
        IgnoreRequestsOn = false;
        view.IgnoreRequestsToggle->SetIsToggled(false);
        WhileOpen += view.IgnoreRequestsToggle->OnToggleChanged.Subscribe(
            [this](UIToggle&, bool isOn) { IgnoreRequestsOn = isOn; });
        WhileOpen += view.AcceptButton->OnSinglePressEvent.Subscribe([this] { Accept(); });
        // Closing is enough to decline: the handler takes any result other than Ok as a refusal,
        // and sends the request itself.
        WhileOpen += view.DeclineButton->OnSinglePressEvent.Subscribe([this] { CloseWindow(); });
        PlaySound(SoundEventType::UIMetaRankedModeAvailable);  // it waits for a minute only
    }

    const std::shared_ptr<LobbyRepository> m_lobby;
};

/// Shows an invitation for a minute, and answers it.
class InviteToLobbyNotificationHandler final
    : public queue::NotificationHandlerCommonBehavior<InviteToLobbyNotification>,
      public IInitializable,
      public DisposableWithCts {
 public:
    using Interfaces = Types<queue::IReactiveQueueItemHandler>;
    struct Needs {
        std::shared_ptr<InviteToLobbyWindowController> Window;
        std::shared_ptr<PersistentSelectedFactionRepository> Factions;
        std::shared_ptr<LobbyRepository> Lobby;
        std::shared_ptr<LobbyCommonMessagesHandler> Lobbies;
        std::shared_ptr<net::IServerMessagesService> Messages;
        std::shared_ptr<ScreenDispatcher> Screens;
        std::shared_ptr<LobbyQuitUIService> Quit;
        std::shared_ptr<PersistentAccountRelationsRepository> Relations;
        std::shared_ptr<PersistentFeaturePacksRepository> Packs;
        std::shared_ptr<AccountsCacheRepository> Accounts;
        std::shared_ptr<AccountsOnlineStatusesRepository> OnlineStatuses;
        std::shared_ptr<AccountsDataFactory> AccountsData;
        std::shared_ptr<queue::ReactiveRewardsStorage> Queue;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
    };

    explicit InviteToLobbyNotificationHandler(Needs needs)
        : NotificationHandlerCommonBehavior(queue::ReactiveQueueItemType::InviteToLobby),
          m(std::move(needs)),
          m_joinErrors(m.Dialogs, JoinToLobbyErrorContentsByAnswerStatus()) {}

    // The set of answered lobbies is cleared only when a round has ended with nothing staged.
    // Until then a second invitation to, say, lobby 12 finds its id in the set and is declined
    // unseen.
    void Initialize() override {
        Subscriptions += m.Queue->IsDequeuingNow().Subscribe([this](bool isDequeuing) {
            // What is staged came during this round.
            if (!isDequeuing && !m.Queue->IsAnythingStaged()) m_lobbyIdsToDecline.Clear();
        });
    }

 private:
    // Has three outcomes: the player accepts and joins, the invitation is staged again because his
    // own lobby changed while the window was open, or it is declined. An invitation that may not
    // be shown goes straight to the decline.
    Task<> HandleNotificationAsync(Ref<InviteToLobbyNotification> news,
                                   CancellationToken queueToken) override {
        const auto end = CancellationTokenSource::LinkedTo({Cts.Token(), queueToken});
        const CancellationToken token = end.Token();
        const LobbyInfo& lobby = *news->LobbyInfo;
        const bool isShown = CanShowWindow(lobby);
        // Remembered before the window opens, to be compared afterwards. If the player was in
        // lobby 7 and it ended meanwhile, the id is now kNoLobby, and the closed window is not
        // taken as his answer.
        const int ownLobbyId = m.Lobby->CurrentLobbyId;
        if (isShown && co_await ShowWindowAsync(news, token))
            co_return co_await JoinToLobby(lobby.LobbyId, token);
        const bool hasOwnEnded = ownLobbyId != m.Lobby->CurrentLobbyId;
        if (isShown && hasOwnEnded) {
            // That closed all windows, and he has not answered.
            m.Queue->Stage(queue::ReactiveQueueItemType::InviteToLobby, news);
            co_return;
        }
        // Without the check of isShown, an invitation declined unseen would send the toggle left
        // from an earlier window.
        co_await Decline(lobby.LobbyId, isShown && m.Window->IgnoreRequestsOn, token);
    }

    // A team needs either one of the two PvP packs, a lobby its own pack. An unknown type is
    // logged and counts as closed, so such an invitation is declined.
    bool IsOpen(LobbyTypeEnum lobbyType) const {
        const auto has = [this](FeaturePackEffectEnum pack) { return m.Packs->IsFeaturePackEnabled(pack); };
        switch (lobbyType) {
            case LobbyTypeEnum::TEAM:
                return has(FeaturePackEffectEnum::PvPTeamDark) || has(FeaturePackEffectEnum::PvPTeamLight);
            case LobbyTypeEnum::LOBBY:
                return has(FeaturePackEffectEnum::Lobby);
        }
        HVLogger::Error("InviteToLobbyNotificationHandler.CanShowWindow::Unknown lobby type: ",
                        {{CEParamNameS::Type, lobbyType}});
        return false;
    }
    // False for a lobby he is already in, one whose leader he ignores, one already answered in
    // this round, and a type not open to him. The caller declines in each of these cases.
    bool CanShowWindow(const LobbyInfo& lobby) const {
        const bool isInIt = m.Lobby->IsInLobbyNow().Value() && m.Lobby->CurrentLobbyId == lobby.LobbyId;
        return IsOpen(lobby.LobbyType) && !isInIt &&
               m.Relations->GetAccountRelation(lobby.LeaderAccountId) != FriendRelationEnum::IGNORE &&
               !m_lobbyIdsToDecline.Contains(lobby.LobbyId);
    }

    Task<bool> ShowWindowAsync(Ref<InviteToLobbyNotification> news, CancellationToken token) {
        const int leaderId = news->LobbyInfo->LeaderAccountId;
        const AccountItemDataPtr leader =
            m.AccountsData->GetItemData(co_await m.Accounts->GetAsync(leaderId, token));
        leader->OnlineStatus = co_await m.OnlineStatuses->GetAsync(leaderId, token);
        // The time limit gets a source of its own, made after the leader's data has loaded. When
        // it runs out, only the window's wait is cancelled; the caller's token stays valid for the
        // decline that follows.
        auto wait = CancellationTokenSource::LinkedTo({token});
        wait.CancelAfter(kLongestWait, FrameClock::Unscaled);
        co_return co_await m.Window->AskAsync({news, leader}, wait.Token()) == UIDialogWindowResult::Ok;
    }

    // The way out of the present lobby is handed to JoinLobby as a callback, since accepting means
    // quitting any other lobby.
    Task<> JoinToLobby(int lobbyId, CancellationToken token) {
        const auto leaveOther = [this, token] { return m.Quit->QuitLobbyIfActiveAsync(token); };
        const Ref<Lobby> lobby = co_await JoinLobby(*m.Lobbies, m_joinErrors, lobbyId,
                                                    m.Factions->SelectedFaction().Value(), token, leaveOther);
        // Added also where joining has failed, so that a repeated invitation to this lobby is not
        // shown again in this round. An exception from JoinLobby skips this.
        m_lobbyIdsToDecline.Add(lobbyId);
        // Without a lobby there is nothing to go to. The player stays where he is, and no decline
        // is sent either.
        if (!lobby) co_return;
        co_await leaveOther();  // one that only this client still knows
        m.Screens->GoTo({LocationType::Lobby, std::make_shared<LobbyScreenData>(lobby)});
    }

    // A lobby that no longer exists counts as declined. Any other refusal throws before the id is
    // added, so a later invitation to that lobby can still be shown.
    Task<> Decline(int lobbyId, bool ignoresInvites, CancellationToken token) {
        const auto request = New<LobbyInviteDeclineRequest>();
        request->LobbyId = lobbyId;
        request->IgnoreInvites = ignoresInvites;
        const auto answer = co_await m.Messages->Ask(request, token);
        if (answer->Status == LobbyInviteDeclineAnswer::LOBBY_NOT_FOUND) {
            HVLogger::Debug(
                "Lobby to which player was invited is not found. Decline request will not take effect");
        } else {
            MessageHelper::ThrowIfNotConfirmed<HVLobbyInviteDeclineException>(*answer);
        }
        m_lobbyIdsToDecline.Add(lobbyId);
    }

    // Must be declared before m_joinErrors, whose initializer reads m.Dialogs; members are
    // initialized in the order of declaration.
    const Needs m;
    const AnswerStatusErrorHandler m_joinErrors;
    Set<int> m_lobbyIdsToDecline{Present};  // answered since the queue was last empty
};

}  // namespace

// Binds the window and the handler that takes it as one of its needs. The handler is bound by its
// interfaces too, as the queue knows it as an IReactiveQueueItemHandler.
void UseLobbyInvitations(Container& scene) {
    BindWindow<InviteToLobbyWindowController>(scene, "Lobby/Invitation");
    scene.BindInterfacesAndSelfTo<InviteToLobbyNotificationHandler>();
}

}  // namespace zarn::lobby
