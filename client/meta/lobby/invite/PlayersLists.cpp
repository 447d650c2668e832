/*
 * Runs the leader's invite pages and the question asked before a member is sent away.
 * PlayersListsController makes one list controller for each of the three tabs, and all of them
 * turn a player into a row through Describe. That row's press leads either to
 * LobbyInvitePlayerService or to LobbyExcludePlayerService, which opens the kick window and sends
 * the request only once it is confirmed. PlayersListsRepository is the shared state: entering a
 * lobby fills it, leaving clears it, and its changes redraw the pages.
 */
#include "client/app/config/ClientContext.h"
#include "client/battle/entry/matching/MatchingService.h"
#include "client/data/people/AccountRelationsRepository.h"
#include "client/data/people/AccountsRepositories.h"
#include "client/gui/layers/AskingWindowLayer.h"
#include "client/gui/players/AccountsDataFactory.h"
#include "client/gui/players/AccountsFreeSearch.h"
#include "client/gui/players/AccountsListTab.h"
#include "client/gui/players/ProfileShowDataService.h"
#include "client/meta/ParamNames.h"
#include "client/meta/lobby/Installer.h"
#include "client/meta/lobby/choice/ModeSelection.h"
#include "client/meta/lobby/common/LobbyBattleServices.h"
#include "client/meta/lobby/common/LobbyCommonMessagesHandler.h"
#include "client/meta/lobby/common/LobbyRepository.h"
#include "client/meta/lobby/common/LobbyRequestGuard.h"
#include "client/meta/lobby/invite/InvitePlayers.h"
#include "client/meta/lobby/invite/InviteRow.h"
#include "client/meta/lobby/matching/MatchingIntervalsRepository.h"
#include "client/meta/lobby/screen/LobbyScreenView.h"
#include "client/texts/LabelTexts.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/parameters/ParamNames.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/ComponentPool.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/text/TextTags.h"

namespace zarn::lobby {
namespace {

using Ids = LocalizationStringIds;

// Both go to the guard with the kick request: one for an unavailable service, the other for the
// remaining failures.
enum KickErrorId : std::uint16_t { kKickUnavailable = 20, kNotKicked = 21 };

// Adds nothing to the base pool. The separate type is what the binding below and the controller's
// Needs refer to.
class InviteRowPool final : public UIAccountItem::Pool {};

class UIMainKickFromLobbyWindow final : public OrderedWindowAbstract {
 public:
    Part<TextLabel> Header{this, "Title"}, Description{this, "Question"};
    Part<UIAccountItem> AccountItem{this, "Player"};
    Part<UIButton> ConfirmButton{this, "Confirm"};
};
const TemplateClass<UIMainKickFromLobbyWindow> kKickWindow;

// What the window is asked about. From only chooses between the team and the lobby wording of the
// header.
struct Kick {
    AccountItemDataPtr Player;
    LobbyTypeEnum From;
};

class KickFromLobbyLayer final : public AskingWindowLayer<UIMainKickFromLobbyWindow, Kick> {
 public:
    explicit KickFromLobbyLayer(const Needs& needs)
        : AskingWindowLayer(needs, {.Location = LocationType::LobbyKick,
                                    .Depth = GUIManagedWindowDepth::ImportantWindow,
                                    .CanBeDiscarded = false,
                                    .DeactivateOtherWindows = true,
                                    .BlurBackground = true}) {}
    using AskingWindowLayer::AskAsync;

 private:
    void OnAsking(UIMainKickFromLobbyWindow& view, const Kick& kick) override {
        SetLocalizedText(*view.Header,
                         kick.From == LobbyTypeEnum::TEAM ? Ids::KICK_FROM_TEAM : Ids::KICK_FROM_LOBBY);
        // The nickname is text chosen by a player and goes into a label that understands tags, so
        // its own tags are escaped first.
        SetLocalizedText(*view.Description, Ids::ARE_YOU_SURE_YOU_WANT_TO_KICK_THIS_PLAYER,
                         EscapeTags(kick.Player->Nickname().Str()));
        view.AccountItem->Customize(kick.Player);
        // Held in WhileOpen, so that the handler ends with this question. Otherwise a later
        // question could be answered by handlers left from earlier ones.
        WhileOpen += view.ConfirmButton->OnSinglePressEvent.Subscribe([this] { Accept(); });
    }
};

/// Sends members out of the lobby, after a question.
class LobbyExcludePlayerService final : public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<LobbyRepository> Lobby;
        std::shared_ptr<LobbyCommonMessagesHandler> Messages;
        std::shared_ptr<LobbyRequestGuard> Guard;
        std::shared_ptr<KickFromLobbyLayer> Window;
    };

    explicit LobbyExcludePlayerService(Needs needs) : m(std::move(needs)) {}

    // Waits for the window first, and any result but Ok ends here with nothing sent. The player
    // comes as a shared pointer held by the coroutine, so his account id can still be read after
    // the wait, even if the row that was pressed has since been redrawn.
    Task<> OnExcludeFromLobbyPressedAsync(AccountItemDataPtr player) {
        if (co_await m.Window->AskAsync({player, m.Lobby->LastLobbyType}, Cts.Token()) !=
            UIDialogWindowResult::Ok)
            co_return;
        co_await m.Guard->Guarded(
            m.Messages->SendExcludeFromLobbyRequestAsyncStrict(m.Lobby->CurrentLobbyId,
                                                               player->PublicAccount->Id, Cts.Token()),
            {.Header = Ids::FAILED_TO_KICK_PLAYER_FROM_LOBBY,
             .ErrorId = kNotKicked,
             .UnavailableErrorId = kKickUnavailable,
             .NoAnswerText =
                 "LobbyExcludePlayerService.OnExcludeFromLobbyPressedAsync::Can not exclude from lobby",
             .Parameters = {{CEParamNameI::AccountId, player->PublicAccount->Id}}});
    }

 private:
    const Needs m;
};

/// The pages from which the leader invites: who has been invited, friends, and a search.
class PlayersListsController final : public IInitializable, public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<LobbyScreenView> View;
        std::shared_ptr<LobbyRepository> Lobby;
        std::shared_ptr<PlayersListsRepository> Lists;
        std::shared_ptr<LobbyInvitePlayerService> Invitations;
        std::shared_ptr<LobbyExcludePlayerService> Exclusions;
        std::shared_ptr<AccountsCacheRepository> Accounts;
        std::shared_ptr<AccountsOnlineStatusesRepository> OnlineStatuses;
        std::shared_ptr<AccountsDataFactory> Factory;
        std::shared_ptr<UIMainAccountsSortingService> Sorting;
        std::shared_ptr<InviteRowPool> Rows;
        std::shared_ptr<net::IServerMessagesService> Messages;
    };

    // The search repository is built from m.Messages and not from needs, which has been moved from
    // by then. This relies on m being declared before m_found.
    explicit PlayersListsController(Needs needs)
        : m(std::move(needs)), m_found(std::make_shared<AccountsFindRepository>(m.Messages)) {}

    void Initialize() override {
        // By name, as all else may change between the look and the press.
        const auto order = m.Sorting->GetComparison(UIMainAccountsSortingCriteria::Name,
                                                    UIMainAccountsSortingDirection::Ascending);
        // The three pages differ only in their tab, their ids and the search flag. The ids are
        // handed on by reference, so their owners, Lists and m_found, must live as long as the
        // pages; the controller holds both.
        const auto page = [this, order](UIMainAccountsTab& tab, ReactiveCollection<int>& ids, bool isSearch) {
            m_pages.push_back(std::make_unique<AccountsLocalListTabController>(
                AccountsLocalListTabController::Needs{m.Accounts, m.OnlineStatuses, m.Factory, m.Sorting},
                AccountsLocalListTabController::AccountsTabInfo{
                    tab, ids, m.Rows, isSearch,
                    [this](const UIAccountItemData& player) { return Describe(player); }, order}));
        };
        page(*m.View->LobbyTab, m.Lists->LobbyAccountsIds(), false);
        page(*m.View->FriendsTab, m.Lists->FriendsAccountsIds(), false);
        page(*m.View->SearchTab, m_found->FoundIds(), true);
        // Shares m_found with the search page: the filter panel starts the search, and the ids
        // found appear in the page made just above.
        m_search = std::make_unique<AccountsFreeSearchController>(m_found, *m.View->SearchTab->FilterPanel);
        m_search->Initialize();

        Subscriptions += m.Lobby->OnLobbyEntered.Subscribe([this](const LobbyScreenData& data) {
            // The lists get the slots, the type and the leader flag before BuildTabs selects the
            // default tab, so that the first page shown describes players by this lobby and not by
            // the former one.
            m.Lists->SetInitialData(data.Lobby->LobbyType, data.Lobby->InviteSlots, m.Lobby->IsInLeaderMode);
            SetLocalizedText(*Live(m.View->FriendsTab->Hint->GetComponent<TextLabel>()), Ids::NO_FRIENDS);
            m.View->PlayersTabs->BuildTabs(/*selectDefaultTab=*/true);
        });
        Subscriptions += m.Lobby->OnLobbyLeft.Subscribe([this] { m.Lists->Clear(); });
        Subscriptions += m.View->PlayersTabs->ActiveTab().Subscribe([](DynamicTab* tab) {
            if (tab)
                HVLogger::Debug("PlayersListsController: Tab changed",
                                {{CEParamNameS::TabName, tab->TabName}});
        });
        // Describe reads both collections followed below, so a change in either can alter a row on
        // any page: a friend who accepts must look different under friends and in the search too.
        // The pages are already made when these subscriptions begin.
        const auto update = [this](const auto&) {
            for (const auto& one : m_pages) one->Update();
        };
        Subscriptions += m.Lists->PlayersDataByAccountId().Subscribe(update);
        Subscriptions += m.Lists->PlayersInLobbySlots().Subscribe(update);
    }

 private:
    // Makes a fresh row for a player from the state of the lists at this moment. Nothing in it
    // follows later changes; it takes another update of the pages to describe him again. The
    // player must have a PublicAccount, as its id is read without a check.
    AccountItemDataPtr Describe(const UIAccountItemData& player) const {
        const auto row = std::make_shared<PlayersListsInviteSlotItemData>(player);
        const int id = player.PublicAccount->Id;
        const auto& invited = m.Lists->PlayersDataByAccountId().Value();
        // Without an entry PlayerData stays empty, which the row shows as a player who can still
        // be invited.
        if (const auto found = invited.find(id); found != invited.end()) row->PlayerData = found->second;
        row->IsInLobbySlot = std::ranges::count(m.Lists->PlayersInLobbySlots().Value(), id) > 0;
        row->IsInLeaderMode = m.Lists->IsInLeaderMode;
        row->IsSelf = id == ClientContext::AccountId();
        if (row->IsInLeaderMode) {
            // Other players get no handler at all. The handler keeps its own copy of the player,
            // as the reference passed in need not outlive this call. The flag isMember is true for
            // any invitation, even a pending one, but the row locks its button for all states
            // except ACCEPTED, so only those who have come reach the exclusion.
            row->OnPressed = [this, id, isMember = row->PlayerData.has_value(),
                              shown = std::make_shared<UIAccountItemData>(player)] {
                if (isMember)
                    return TaskUtils::HVForgetWithCancelling(
                        m.Exclusions->OnExcludeFromLobbyPressedAsync(shown));
                m.Invitations->Invite(id);
            };
        }
        return row;
    }

    const Needs m;
    const std::shared_ptr<AccountsFindRepository> m_found;
    std::vector<std::unique_ptr<AccountsLocalListTabController>> m_pages;
    std::unique_ptr<AccountsFreeSearchController> m_search;
};

}  // namespace

void UsePlayersLists(Container& scene) {
    BindComponentPool<InviteRowPool>(scene, {ViewTemplate("Lobby/InviteRow")});
    BindWindow<KickFromLobbyLayer>(scene, "Lobby/Kick");
    scene.Bind<LobbyInvitePlayerService>();
    scene.Bind<LobbyExcludePlayerService>();
    // Bound under its interfaces as well, so that it can be found as an IInitializable; until
    // Initialize has run there are no pages and no subscriptions.
    scene.BindInterfacesAndSelfTo<PlayersListsController>();
}

}  // namespace zarn::lobby
