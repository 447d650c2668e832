#pragma once
#include "client/gui/elements/UIToggle.h"
#include "client/gui/players/AccountsSorting.h"
#include "client/gui/players/UIAccountItem.h"
#include "core/tasks/Period.h"
#include "platform/reactive/ReactiveCollection.h"
#include "platform/reactive/ReactiveProperty.h"
#include "platform/scene/NotCopied.h"
#include "platform/ui/controls/InputField.h"
#include "platform/ui/controls/ScrollView.h"

namespace zarn {

class AccountsCacheRepository;
class AccountsDataFactory;
class AccountsOnlineStatusesRepository;

/// Those of an unknown state are neither online nor offline.
ENUM(AccountsOnlineFilter, All, Online, Offline)

/// Where a name is typed, to filter a list or to search for players. It may have a part "Reset".
class UIMainAccountsFilterPanel final : public UIElement {
 public:
    Part<InputField> Input{this, "Input"};
    OptionalPart<UIButton> SearchButton{this, "Search"};
    OptionalPart<TextLabel> ErrorText{this, "Error"};

 protected:
    void OnCreated() override;

 private:
    OptionalPart<UIButton> m_reset{this, "Reset"};
};

/// A page that lists players. Its template leaves out what it does not want.
class UIMainAccountsTab : public UIElement {
 public:
    Part<ScrollView> List{this, "List"};
    OptionalPart<SceneObject> Hint{this, "Hint"};  // while there is nobody
    OptionalPart<UIMainAccountsFilterPanel> FilterPanel{this, "Filter"};
    OptionalPart<UIMainAccountsSortingButtonsManager> SortingManager{this, "Sorting"};

    /// The player turns it on and off, where the template has a toggle for it.
    NotCopied<ReactiveProperty<AccountsOnlineFilter>> OnlineFilter;
    /// "12 / 40 online", where the template has a place for it.
    void SetOnlineCount(int online, int all) const;

 protected:
    void OnCreated() override;

 private:
    OptionalPart<UIToggle> m_onlineOnly{this, "OnlineOnly"};
    OptionalPart<TextLabel> m_onlineCount{this, "OnlineCount"};
};

/// Keeps the rows of a page in step with a collection of accounts' ids, while the page is shown: it gets the
/// accounts, sorts and filters them, and follows who is online. A page belongs to one of these.
class AccountsLocalListTabController : public EventListener {
 public:
    struct Needs {
        std::shared_ptr<AccountsCacheRepository> Accounts;
        std::shared_ptr<AccountsOnlineStatusesRepository> OnlineStatuses;
        std::shared_ptr<AccountsDataFactory> Factory;
        std::shared_ptr<UIMainAccountsSortingService> Sorting;
    };
    struct AccountsTabInfo {
        UIMainAccountsTab& Tab;
        ReactiveCollection<int>& CollectionToObserve;
        std::shared_ptr<UIAccountItem::Pool> Rows;
        /// What is typed is searched for elsewhere, and does not filter the list.
        bool OnlineSearch = false;
        /// Makes a feature's own row data out of the usual one.
        std::function<AccountItemDataPtr(const UIAccountItemData&)> Describe = nullptr;
        /// Decides before what the player has chosen, or alone.
        UIMainAccountsSortingService::Comparison SortsFirst = nullptr;
    };

    AccountsLocalListTabController(Needs needs, AccountsTabInfo info);
    ~AccountsLocalListTabController() { OnHidden(); }

    const std::vector<Live<UIAccountItem>>& VisibleItems() const { return m_items.VisibleItems; }
    /// Describes and sorts the players anew.
    void Update();

 private:
    void OnShown();
    void OnHidden();
    void OnCollectionChanged();
    Task<> FillAsync(CancellationToken token, bool waitsForFrame);
    Task<> OnlineStatusRefreshingCycle(CancellationToken token);
    Task<> RefreshOnlineStatuses(CancellationToken token);
    Set<int> Ids() const;
    void ShowItems();
    bool IsMatch(const UIAccountItemData& player) const;
    int Compare(const UIAccountItemData& one, const UIAccountItemData& other) const;

    const Needs m;
    const AccountsTabInfo m_info;
    UIItemsCollection<UIAccountItem> m_items;
    std::vector<AccountItemDataPtr> m_players;  // also those that the filter hides
    UIMainAccountsSortingService::Comparison m_sorting;
    Period m_whileShown;
    bool m_isFilling = false, m_isOutdated = false;
};

}  // namespace zarn
