#pragma once
#include <functional>

#include "client/gui/players/AccountViewData.h"
#include "client/meta/history/ReplaysUtils.h"
#include "core/parameters/ParamsPairList.h"
#include "core/tasks/Disposable.h"
#include "core/tasks/Period.h"

namespace zarn {
class AccountsDataFactory;
class PersistentMinimapsRepository;
}  // namespace zarn

namespace zarn::history {

/// A battle in a list, with its sides as the row shows them.
struct BattleHistoryItemModel {
    using Side = Ref<PublicBattleSideHistory>;

    Ref<PublicBattleHistory> BattleHistory;
    std::vector<Side> LeftSideHistory, RightSideHistory;
    bool IsArena = false;
    std::shared_ptr<const Sprite> Minimap;  // null for a map without

    /// In the arena the best two stand to the left and the last one to the right, elsewhere it is an alliance
    /// each. Throws HVException where a side is missing.
    static BattleHistoryItemModel Of(const Ref<PublicBattleHistory>& battle);
};

/// The battles that the player looks at. They are asked for page by page.
class BattleHistoryRepository final : public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<ReplaysUtils> Replays;
        std::shared_ptr<AccountsDataFactory> Players;
        std::shared_ptr<PersistentMinimapsRepository> Minimaps;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
        std::shared_ptr<HVPackagesLoggerAdapter> Logger;
    };
    /// Which battles it has.
    struct Query {
        std::function<Task<List<Ref<PublicBattleHistory>>>(int page, CancellationToken token)> Ask;
        ParamsPairList Parameters;  // for the log
    };

    explicit BattleHistoryRepository(Needs needs) : m(std::move(needs)) {}

    /// Whenever anything of what follows is different.
    Event<> Changed;
    const std::vector<BattleHistoryItemModel>& Battles() const { return m_battles; }
    bool IsLoading() const { return m_isLoading; }
    /// Whether it is known that there are none.
    bool IsEmpty() const { return m_battles.empty() && m_isComplete; }
    /// Null for who is not known.
    const UIAccountItemData* FindPlayer(int accountId) const;

    /// A battle that is in no list. Throws HVException where it cannot be shown.
    Task<BattleHistoryItemModel> DescribeAsync(Ref<PublicBattleHistory> battle, CancellationToken token);

    /// The first page. What was asked for before is dropped when it comes.
    void Begin(Query query);
    /// The next page, unless one is on its way, or there are no more.
    void LoadMore();
    /// Nobody looks at it any more.
    void End();

 private:
    void DisposeInternal() override { End(); }
    Task<> LoadAsync();
    Task<> LoadPageAsync(CancellationToken token);
    Task<> LearnPlayersAsync(List<Ref<PublicBattleHistory>> battles, CancellationToken token);
    BattleHistoryItemModel Describe(const Ref<PublicBattleHistory>& battle) const;
    void Add(const Ref<PublicBattleHistory>& battle);

    const Needs m;
    Query m_query;
    Period m_current;  // for as long as the query is wanted
    std::vector<BattleHistoryItemModel> m_battles;
    Map<int, AccountItemDataPtr> m_players{Present};
    int m_nextPage = 0;
    bool m_isLoading = false, m_isComplete = false;
};

}  // namespace zarn::history
