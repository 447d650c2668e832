/*
 * Shows the players of an observed collection of ids in a tab, filtered and sorted. While the tab
 * is shown, FillAsync fetches the accounts into m_players, a second loop refreshes their online
 * statuses, and ShowItems derives the visible rows from m_players whenever data, filter or order
 * changes. Everything started in OnShown hangs on m_whileShown, which OnHidden ends.
 */
#include "client/gui/players/AccountsListTab.h"

#include "client/data/people/AccountsRepositories.h"
#include "client/gui/players/AccountsDataFactory.h"
#include "client/texts/LabelTexts.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/reactive/HVReactiveExtensions.h"
#include "core/text/StringUtils.h"
#include "platform/scene/TemplateFile.h"
#include "shared/protocol/friends/AccountLookupMessages.h"

namespace zarn {
namespace {

// Counted from the end of one refresh to the start of the next, so a slow request stretches the
// cycle.
constexpr std::chrono::milliseconds kOnlineStatusesInterval{500};

bool IsMatch(AccountsOnlineFilter onlineFilter, OnlineFriendsEnum status) {
    switch (onlineFilter) {
        case AccountsOnlineFilter::All:
            return true;
        case AccountsOnlineFilter::Online:
            return status == OnlineFriendsEnum::ONLINE;
        case AccountsOnlineFilter::Offline:
            return status == OnlineFriendsEnum::OFFLINE;
    }
    // Reached only by a value outside the enum, since each named filter returns above.
    throw ArgumentOutOfRangeException("onlineFilter");
}

const TemplateClass<UIMainAccountsFilterPanel> kUIMainAccountsFilterPanel;
const TemplateClass<UIMainAccountsTab> kUIMainAccountsTab;

}  // namespace

void UIMainAccountsFilterPanel::OnCreated() {
    if (m_reset) m_reset->OnSinglePressEvent.Add(this, [this] { Input->SetText(""); });
}

void UIMainAccountsTab::OnCreated() {
    if (!m_onlineOnly) return;
    // The toggle only sets the property; the list controller follows its changes.
    m_onlineOnly->OnToggleChanged.Add(this, [this](UIToggle&, bool isOn) {
        OnlineFilter = isOn ? AccountsOnlineFilter::Online : AccountsOnlineFilter::All;
    });
}

void UIMainAccountsTab::SetOnlineCount(int online, int all) const {
    if (m_onlineCount) SetLocalizedText(*m_onlineCount, LocalizationStringIds::ONLINE_0_1, online, all);
}

AccountsLocalListTabController::AccountsLocalListTabController(Needs needs, AccountsTabInfo info)
    : m(std::move(needs)), m_info(std::move(info)), m_items(m_info.Tab.List->Content(), m_info.Rows) {
    m_info.Tab.Shown.Add(this, [this] { OnShown(); });
    m_info.Tab.Hidden.Add(this, [this] { OnHidden(); });
    // A tab that is already open when the controller is made would otherwise stay empty until it
    // is shown again.
    if (m_info.Tab.IsActive()) OnShown();
}

void AccountsLocalListTabController::OnShown() {
    // Ends what an earlier showing started, so that two calls in a row do not leave double
    // subscriptions and loops.
    OnHidden();
    const CancellationToken token = m_whileShown.BeginAnew();
    const UIMainAccountsTab& tab = m_info.Tab;
    m_whileShown += SubscribeToReactiveCollection(m_info.CollectionToObserve,
                                                  [this](const auto&) { OnCollectionChanged(); });
    if (tab.SortingManager) {
        m_whileShown += tab.SortingManager->Sorting().Subscribe([this](const auto& order) {
            m_sorting = m.Sorting->GetComparison(order.Criteria, order.Direction);
            ShowItems();
        });
    }
    // With an online search the typed text is not a filter on this list, so typing does not
    // rebuild it.
    if (tab.FilterPanel && !m_info.OnlineSearch)
        m_whileShown += tab.FilterPanel->Input->TextChanged.Subscribe([this](auto) { ShowItems(); });
    m_whileShown += tab.OnlineFilter.Changes().Subscribe([this](auto) { ShowItems(); });
    TaskUtils::HVForgetWithCancelling(FillAsync(token, false));
    TaskUtils::HVForgetWithCancelling(OnlineStatusRefreshingCycle(token));
}

void AccountsLocalListTabController::OnHidden() {
    m_whileShown.End();
    m_players.clear();
    m_items.Clear();
    // A fill that is cancelled while it waits for its frame may never reach its own last line.
    // With the flag left on, OnCollectionChanged would start no fill again.
    m_isFilling = false;
}

void AccountsLocalListTabController::OnCollectionChanged() {
    // Who has left goes at once.
    const Set<int> ids = Ids();
    std::erase_if(m_players, [&ids](const auto& player) { return !ids.Contains(player->PublicAccount->Id); });
    ShowItems();
    // Set even while a fill is running, because its loop reads the flag and then asks once more.
    // Only without a running fill is a new one started.
    m_isOutdated = true;
    if (!m_isFilling) TaskUtils::HVForgetWithCancelling(FillAsync(m_whileShown.Token(), true));
}

void AccountsLocalListTabController::Update() {
    // A hidden tab needs nothing, as OnShown fetches everything anew.
    if (m_whileShown.IsOn()) OnCollectionChanged();
}

/// What changes within a frame, or while a request is under way, becomes one further request.
Task<> AccountsLocalListTabController::FillAsync(CancellationToken token, bool waitsForFrame) {
    m_isFilling = true;
    if (waitsForFrame) co_await NextFrame(token);
    do {
        // Cleared before the ids are read, so that a change during the request sets it again and
        // is not lost.
        m_isOutdated = false;
        try {
            // Who was found by a new name is shown with it.
            const auto accounts =
                co_await m.Accounts->GetManyAsync(Ids(), token, /*isFromCache=*/!m_info.OnlineSearch);
            // This goes to the condition of the loop, which is then true: the answer to the old
            // ids is dropped and the new ones are asked for.
            if (m_isOutdated) continue;
            // The old players stay in sight until the new answer is here, and also when the
            // request throws.
            m_players.clear();
            for (const auto& [id, account] : accounts) {
                const AccountItemDataPtr player = m.Factory->GetItemData(account);
                // A status in the cache takes the place of the one that came with the account.
                m.OnlineStatuses->TryGetFromCache(id, player->OnlineStatus);
                // Describe may return another object, and that is the one kept, filtered and
                // shown.
                m_players.push_back(m_info.Describe ? m_info.Describe(*player) : player);
            }
            ShowItems();
        } catch (const std::exception&) {
            HVLogger::Exception("AccountsLocalListTabController.AddItemsAsync::Can perform account request",
                                std::current_exception());
        }
    } while (m_isOutdated);
    m_isFilling = false;
}

Task<> AccountsLocalListTabController::OnlineStatusRefreshingCycle(CancellationToken token) {
    for (;;) {
        try {
            co_await RefreshOnlineStatuses(token);
        } catch (...) {  // also where the request was cancelled for everybody
            // Ends the loop when this tab's own token was cancelled. Any other failure is logged,
            // and the next round tries again.
            token.ThrowIfCancellationRequested();
            HVLogger::Exception("Can not update friends online statuses", std::current_exception());
        }
        co_await Delay(kOnlineStatusesInterval, token);
    }
}

Task<> AccountsLocalListTabController::RefreshOnlineStatuses(CancellationToken token) {
    const Set<int> ids = Ids();
    if (ids.IsEmpty()) co_return m_info.Tab.SetOnlineCount(0, 0);
    const auto statuses = co_await m.OnlineStatuses->GetManyAsync(ids, token);
    int online = 0;
    for (const AccountItemDataPtr& player : m_players) {
        // Who has come meanwhile is there the next time.
        if (const auto* status = statuses.Find(player->PublicAccount->Id)) player->OnlineStatus = *status;
        // Online players are counted among those already loaded, the total from the whole
        // collection: with 5 ids, 4 of them loaded and 2 online, the tab gets 2 and 5.
        if (player->OnlineStatus == OnlineFriendsEnum::ONLINE) ++online;
    }
    // Rows and m_players share their data objects, so the new status is already in the row's data
    // and only has to be drawn, without setting the rows anew.
    for (const Live<UIAccountItem>& item : m_items.VisibleItems)
        item->SetOnlineStatus(item->Data()->OnlineStatus);
    m_info.Tab.SetOnlineCount(online, m_info.CollectionToObserve.Count());
    // With a filter on, a changed status can bring a player into the list or take one out.
    if (m_info.Tab.OnlineFilter.Value() != AccountsOnlineFilter::All) ShowItems();
}

Set<int> AccountsLocalListTabController::Ids() const {
    Set<int> ids{Present};
    for (const int id : m_info.CollectionToObserve) ids.Add(id);
    return ids;
}

// Works on a copy, so players who are filtered out remain in m_players and come back when the
// filter changes. The sort is stable: equal players keep the order of m_players.
void AccountsLocalListTabController::ShowItems() {
    std::vector<AccountItemDataPtr> shown;
    std::ranges::copy_if(m_players, std::back_inserter(shown),
                         [this](const auto& player) { return IsMatch(*player); });
    std::ranges::stable_sort(
        shown, [this](const auto& one, const auto& other) { return Compare(*one, *other) < 0; });
    m_items.SetData(shown);
    // Depends on the collection and not on the rows, so a filter that matches nobody does not
    // bring up the hint.
    if (m_info.Tab.Hint) m_info.Tab.Hint->SetActive(m_info.CollectionToObserve.Count() == 0);
}

bool AccountsLocalListTabController::IsMatch(const UIAccountItemData& player) const {
    const UIMainAccountsTab& tab = m_info.Tab;
    // The member of the same name hides the free function, hence the qualified call.
    if (!zarn::IsMatch(tab.OnlineFilter.Value(), player.OnlineStatus)) return false;
    return !tab.FilterPanel || m_info.OnlineSearch ||
           StringUtils::Contains(player.Nickname(), tab.FilterPanel->Input->GetText(), true);
}

int AccountsLocalListTabController::Compare(const UIAccountItemData& one,
                                            const UIAccountItemData& other) const {
    // An order other than 0 from SortsFirst is final: if it gives -1, the player comes first
    // whatever sorting was chosen. Only a tie is left to m_sorting, and without that the two count
    // as equal.
    if (const int order = m_info.SortsFirst ? m_info.SortsFirst(one, other) : 0) return order;
    return m_sorting ? m_sorting(one, other) : 0;
}

}  // namespace zarn
