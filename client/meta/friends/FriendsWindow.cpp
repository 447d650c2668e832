/*
 * Builds the friends window with its four lists of players and counts new friend requests both
 * there and on the top bar. Opening the window creates the lists, the search and the subscriptions
 * held in WhileOpen; closing it drops the lists and the search, while the last tab and the found
 * players are kept. Requests stop being new when their page is seen, but ReadNewRequests first
 * copies their ids to m_shownAsNew so that rows can still be marked. Both counters watch one
 * repository, so reading the requests updates both.
 */
#include "client/data/people/AccountRelationsRepository.h"
#include "client/data/people/AccountsRepositories.h"
#include "client/gui/layers/ViewWindowLayer.h"
#include "client/gui/players/AccountsDataFactory.h"
#include "client/gui/players/AccountsFreeSearch.h"
#include "client/gui/players/AccountsListTab.h"
#include "client/gui/players/ProfileShowDataService.h"
#include "client/gui/widgets/DynamicTabs.h"
#include "client/meta/ParamNames.h"
#include "client/meta/frame/TopBar.h"
#include "client/meta/friends/Installer.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/texts/LabelTexts.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/reactive/HVReactiveExtensions.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/ComponentPool.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::friends {
namespace {

using Page = UIMainAccountsTabName;

/// How long a request stays new under the player's eyes.
constexpr std::chrono::milliseconds kUntilNewIsSeen{500};

// Adds the page and the mark to the common data of a player. Both are fixed at construction, so a
// changed mark needs a new description of the row.
struct FriendsItemData final : UIAccountItemData {
    FriendsItemData(const UIAccountItemData& player, Page page, bool isNew)
        : UIAccountItemData(player), ShownOn(page), IsNew(isNew) {}

    const Page ShownOn;
    const bool IsNew;
};

/// A player on any page of the window. Each page has its own buttons.
class UIMainFriendsItemView final : public UIAccountItem {
 public:
    void Customize(const AccountItemDataPtr& data) override {
        UIAccountItem::Customize(data);
        // The cast throws for any other kind of data, so these rows depend on the describe
        // function in ShowList, which makes FriendsItemData.
        const auto& player = dynamic_cast<const FriendsItemData&>(*data);
        m_new->SetActive(player.IsNew);
        // Rows of all pages come from one pool, so each group is switched off as well as on. A row
        // that served the requests would otherwise keep its "Asking" buttons when it is reused for
        // a friend.
        m_friend->SetActive(player.ShownOn == Page::Friends);
        m_asking->SetActive(player.ShownOn == Page::Requests);
        m_ignored->SetActive(player.ShownOn == Page::BlackList);
        m_found->SetActive(player.ShownOn == Page::FreeSearch);
    }

 private:
    Part<SceneObject> m_new{this, "New"};
    Part<SceneObject> m_friend{this, "Friend"}, m_asking{this, "Asking"}, m_ignored{this, "Ignored"},
        m_found{this, "Found"};
};
const TemplateClass<UIMainFriendsItemView> kFriendsItemView;

// A type of its own gives the container something to bind to this window's row template.
class FriendsRowPool final : public UIAccountItem::Pool {};

class UIMainFriendsWindow final : public OrderedWindowAbstract {
 public:
    Part<DynamicTabLayout> Tabs{this, "Tabs"};
    Part<UIMainAccountsTab> FriendsTab{this, "FriendsPage"}, RequestsTab{this, "RequestsPage"},
        BlackListTab{this, "BlackListPage"}, SearchTab{this, "SearchPage"};
    Part<TextLabel> LimitText{this, "Limit"};
    Part<frame::UINotificationView> NewRequests{this, "NewRequests"};
};
const TemplateClass<UIMainFriendsWindow> kFriendsWindow;

// Outlives a single opening of the window: OnOpening builds what belongs to one view, and
// OnClosing takes it down again.
class FriendsWindowUILayer final : public ViewWindowLayer<UIMainFriendsWindow>, public IDisposable {
 public:
    struct People {
        std::shared_ptr<PersistentAccountRelationsRepository> Relations;
        std::shared_ptr<NewFriendRequestsRepository> NewRequests;
        std::shared_ptr<FriendsRowPool> Rows;
        std::shared_ptr<net::IServerMessagesService> Messages;
        AccountsLocalListTabController::Needs Lists;
    };

    // The search repository is created from m and not from people, which has been moved from. This
    // needs m to be declared before m_found.
    FriendsWindowUILayer(const Needs& needs, People people)
        : ViewWindowLayer(needs, {.Location = LocationType::Friends,
                                  .CanBeDiscarded = true,
                                  .DeactivateOtherWindows = true,
                                  .BlurBackground = true}),
          m(std::move(people)),
          m_found(std::make_shared<AccountsFindRepository>(m.Messages)) {}

    /// The rows go back to their pool while there is one.
    void Dispose() override { m_lists.clear(); }

 private:
    void OnOpening(UIMainFriendsWindow& view) override {
        // Each list gets a reference to a live collection and not a copy, so the repositories must
        // outlast the lists.
        ShowList(*view.FriendsTab, m.Relations->AllFriendsIds(), Page::Friends);
        ShowList(*view.RequestsTab, m.Relations->IncomingRequestsIds(), Page::Requests);
        ShowList(*view.BlackListTab, m.Relations->BlackListIds(), Page::BlackList);
        ShowList(*view.SearchTab, m_found->FoundIds(), Page::FreeSearch);
        // The three lists of known players get their own text for the hint; the search page is
        // left as it is.
        for (const auto& [tab, hint] : {std::pair(&*view.FriendsTab, LocalizationStringIds::NO_FRIENDS),
                                        {&*view.RequestsTab, LocalizationStringIds::NO_REQUESTS},
                                        {&*view.BlackListTab, LocalizationStringIds::NO_IGNORED_PLAYERS}})
            SetLocalizedText(*Live(tab->Hint->GetComponent<TextLabel>()), hint);
        // A new controller for each opening, on a repository that is kept, so players found
        // earlier are still in the list.
        m_search = std::make_unique<AccountsFreeSearchController>(m_found, *view.SearchTab->FilterPanel);
        m_search->Initialize();

        // The limit is read again on each change, not once at opening. Three ignored players under
        // a limit of 50 give the text the arguments 3 and 50.
        const auto showLimit = [this, &view](const ReactiveCollection<int>& ignored) {
            SetLocalizedText(*view.LimitText, LocalizationStringIds::IGNORE_LIST_COUNT_0_1, ignored.Count(),
                             m.Relations->IgnoreListLimit());
        };
        showLimit(m.Relations->BlackListIds());
        WhileOpen += SubscribeToReactiveCollection(m.Relations->BlackListIds(), showLimit);

        // No default tab is chosen, because the next line goes back to the one used last; at the
        // first opening that is 0.
        view.Tabs->BuildTabs(/*selectDefaultTab=*/false);
        view.Tabs->SelectTab(m_lastSelectedTab, /*withAnimation=*/true);
        WhileOpen += view.Tabs->ActiveTab().Subscribe([this](const DynamicTab* tab) {
            // The active tab can be null, and then the last choice is kept.
            if (tab) OnTabSelectionChanged(*tab);
        });
        // Requests that arrive while their page is open are read after a short delay. The test for
        // a count above zero keeps the change made by reading them from starting another reading.
        const auto onNewRequests = [this, &view](int count) {
            view.NewRequests->SetValue(count, /*showValue=*/true);
            if (count > 0 && m_selectedPage == Page::Requests)
                TaskUtils::HVForgetWithCancelling(ReadNewRequestsSoon(), shared_from_this());
        };
        // Run once by hand for requests that were there before the window opened. It comes after
        // the tab is chosen because it looks at m_selectedPage.
        onNewRequests(m.NewRequests->NewIncomingRequestsIds().Count());
        WhileOpen += m.NewRequests->NewIncomingRequestsIds().ObserveCountChanged().Subscribe(onNewRequests);
    }

    void OnClosing(UIMainFriendsWindow&) override {
        // Relies on OnOpening having created the search; the window has to have been opened before
        // it is closed.
        m_search->Dispose();
        m_lists.clear();
        // Requests already read must not be marked again at the next opening.
        m_shownAsNew.Clear();
    }

    void ShowList(UIMainAccountsTab& tab, ReactiveCollection<int>& ids, Page page) {
        // The mark is decided when a row is described, and only on the requests page, so a player
        // found by the search is not marked as new.
        const auto describe = [this, page](const UIAccountItemData& player) {
            return std::make_shared<FriendsItemData>(
                player, page, page == Page::Requests && IsNew(player.PublicAccount->Id));
        };
        // Compares by subtracting flags: a new request against an old one gives 0 - 1 = -1 and
        // comes first, the reverse gives 1, and two alike give 0.
        const auto newFirst = [](const UIAccountItemData& one, const UIAccountItemData& other) {
            return dynamic_cast<const FriendsItemData&>(other).IsNew -
                   dynamic_cast<const FriendsItemData&>(one).IsNew;
        };
        // The controllers are owned by m_lists and live until the window closes or the layer is
        // disposed. The search page alone sets the flag after the pool.
        m_lists.push_back(std::make_unique<AccountsLocalListTabController>(
            m.Lists, AccountsLocalListTabController::AccountsTabInfo{
                         tab, ids, m.Rows, page == Page::FreeSearch, describe, newFirst}));
    }

    void OnTabSelectionChanged(const DynamicTab& tab) {
        HVLogger::Info("FriendsWindowUILayer: Tab changed", {{CEParamNameS::TabName, tab.Object().Name}});
        // Remembered for the next opening of the window.
        m_lastSelectedTab = tab.Id();
        m_selectedPage = tab.TabName;
        // Clearing has to come before the reading, which fills the set again; the other way round
        // the fresh marks would be lost at once. Leaving the requests for another tab just clears
        // them.
        m_shownAsNew.Clear();
        if (m_selectedPage == Page::Requests) ReadNewRequests();
    }

    /// Also where the window is closed meanwhile: the player has seen them.
    Task<> ReadNewRequestsSoon() {
        // The layer may have closed its window by the time this resumes, so the caller passes
        // shared_from_this() along with the task.
        co_await Delay(kUntilNewIsSeen);
        ReadNewRequests();
    }
    /// Nothing reminds the player of them any more, but their rows are marked until he looks away.
    void ReadNewRequests() {
        // The ids are copied before ReadAll, because afterwards the repository no longer tells
        // these requests from older ones.
        for (const int id : m.NewRequests->NewIncomingRequestsIds()) m_shownAsNew.Add(id);
        m.NewRequests->ReadAll();
    }
    // A request that has just come is known to the repository alone, and one that was just read to
    // m_shownAsNew alone, so both have to be asked.
    bool IsNew(int accountId) const {
        return m_shownAsNew.Contains(accountId) ||
               m.NewRequests->NewIncomingRequestsIds().Contains(accountId);
    }

    const People m;
    const std::shared_ptr<AccountsFindRepository> m_found;
    std::vector<std::unique_ptr<AccountsLocalListTabController>> m_lists;
    std::unique_ptr<AccountsFreeSearchController> m_search;
    int m_lastSelectedTab = 0;
    Page m_selectedPage{};
    Set<int> m_shownAsNew{Present};
};

/// Counts the new requests on the button that leads to the window.
class FriendsNewRequestsIndicatorController final : public IInitializable, public DisposableWithCts {
 public:
    FriendsNewRequestsIndicatorController(std::shared_ptr<frame::UIMainDefaultTopBar> topBar,
                                          std::shared_ptr<NewFriendRequestsRepository> newRequests)
        : m_topBar(std::move(topBar)), m_newRequests(std::move(newRequests)) {}

    void Initialize() override {
        // The badge is looked up once and captured by reference, so it must exist for as long as
        // the subscription; m_topBar keeps its owner alive.
        const auto show = [&badge = m_topBar->Element<frame::FriendsNewRequestsIndicatorView>()](int count) {
            badge.SetCount(count);
        };
        // Shows the requests that came before the subscription, which reports changes of the
        // count.
        show(m_newRequests->NewIncomingRequestsIds().Count());
        Subscriptions += m_newRequests->NewIncomingRequestsIds().ObserveCountChanged().Subscribe(show);
    }

 private:
    const std::shared_ptr<frame::UIMainDefaultTopBar> m_topBar;
    const std::shared_ptr<NewFriendRequestsRepository> m_newRequests;
};

}  // namespace

// Registers the row pool, the window and the indicator with the scene's container. The pool is
// bound because the window's layer receives it through People.
void UseFriends(Container& scene) {
    BindComponentPool<FriendsRowPool>(scene, {ViewTemplate("Friends/Row")});
    BindWindow<FriendsWindowUILayer>(scene, "Friends/Window");
    scene.BindInterfacesTo<FriendsNewRequestsIndicatorController>();
}

}  // namespace zarn::friends
