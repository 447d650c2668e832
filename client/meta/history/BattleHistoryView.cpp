/*
 * Shows the battles of a BattleHistoryRepository in a recycling list. Each Changed of the
 * repository leads to Refresh, which hands the adapter the number of players per row; the adapter
 * derives heights from it and asks back through Filling for the contents of a row. Pulling the
 * list loads another page, and a press opens the battle. A battle that is wanted first is searched
 * for after each load, with further pages requested until it turns up or the list stops growing.
 */
#include "client/meta/history/BattleHistoryView.h"

#include "client/gui/layers/ViewLoader.h"
#include "client/meta/history/ReplayWindow.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::history {
namespace {

const TemplateClass<BattleHistoryAdapter> kBattleHistoryAdapter;
const TemplateClass<BattleHistoryView> kBattleHistoryView;

BattleRowView& RowOf(const ViewsHolder& holder) { return *Live(holder.Root().GetComponent<BattleRowView>()); }

}  // namespace

void BattleHistoryAdapter::SetRows(std::vector<int> playersOfRows) {
    const int count = static_cast<int>(playersOfRows.size());
    // Stored before the list is told of the change, since CollectItemsSizes reads it. Growth from
    // 20 to 30 inserts 10 rows at index 20 and keeps the scrolling going; this relies on the
    // repository adding at the end. A first filling or a shorter list resets the list instead.
    m_playersOfRows = std::move(playersOfRows);
    if (count > ItemCount() && ItemCount() > 0) {
        OnItemsInserted(ItemCount(), count - ItemCount(), /*freezeEndEdge=*/false, /*keepVelocity=*/true);
    } else if (count != ItemCount()) {
        OnItemsReset(count, /*keepVelocity=*/false);
    }
    OnItemsChanged();
}

// With three heights, a row of 2 players takes the second and a row of 5 the last. A row needs at
// least one player and m_heights at least one entry: with zero the index would wrap round and at()
// would throw.
void BattleHistoryAdapter::CollectItemsSizes(std::vector<double>& sizes) {
    for (std::size_t row = 0; row < sizes.size(); ++row)
        sizes[row] = m_heights.at(std::min<std::size_t>(m_playersOfRows[row], m_heights.size()) - 1);
}

std::shared_ptr<ViewsHolder> BattleHistoryAdapter::CreateViewsHolder(int index) {
    const auto holder = std::make_shared<ViewsHolder>();
    holder->Init(ViewTemplate(m_rowTemplate), Scroll().Content(), index);
    // The index is read at the press and not when the holder is made, because a holder is used for
    // other rows later.
    RowOf(*holder).Button->OnSinglePressEvent.Add(
        this, [this, row = holder.get()] { Pressed.Raise(row->ItemIndex); });
    return holder;
}

void BattleHistoryAdapter::UpdateViewsHolder(ViewsHolder& holder) {
    Filling.Raise(RowOf(holder), holder.ItemIndex);
}

void BattleHistoryAdapter::OnScrollPositionChanged(double) {
    if (ContentSize() <= ViewportSize()) return;
    // With the threshold at 75, an inset of 80 raises Pulled once and 90 does not repeat it; the
    // inset must fall to 75 or less before it is raised again.
    const bool isPulled = std::max(ContentInsetFromStart(), ContentInsetFromEnd()) > m_loadingThreshold;
    if (isPulled && !m_isPulled) Pulled.Raise();
    m_isPulled = isPulled;
}

void BattleHistoryAdapter::DataParts(DataFields& data) {
    data("Row", m_rowTemplate);
    data("Heights", m_heights);
    data("LoadingThreshold", m_loadingThreshold);
    data("Spacing", Spacing);
    if (const auto padding = data.Get<float>("Padding")) Padding = Margins(*padding);
}

void BattleHistoryView::Construct(std::shared_ptr<BattleHistoryRepository> repository,
                                  std::shared_ptr<ReplayWindowUIService> windows) {
    m_repository = std::move(repository);
    m_windows = std::move(windows);
}

void BattleHistoryView::OnCreated() {
    // The handlers read m_repository and m_windows when they are called, so Construct may come
    // after this, but must come before Begin.
    m_adapter->Filling.Add(this, [this](BattleRowView& row, int index) {
        row.UpdateView(m_repository->Battles()[index], *m_repository);
    });
    m_adapter->Pulled.Add(this, [this] { m_repository->LoadMore(); });
    m_adapter->Pressed.Add(this, [this](int index) {
        TaskUtils::HVForgetWithCancelling(
            m_windows->ShowBattleAsync(m_repository->Battles()[index].BattleHistory, m_shown.Token()));
    });
}

void BattleHistoryView::Begin(BattleHistoryRepository::Query query, Text battleId) {
    m_shown.BeginAnew();
    m_wanted = std::move(battleId);
    m_searched = 0;
    // Subscribed before the repository begins, so that the first Changed is not missed. The
    // subscription ends with m_shown.
    m_shown += m_repository->Changed.Subscribe([this] { Refresh(); });
    m_repository->Begin(std::move(query));
}

void BattleHistoryView::OnDisabled() {
    if (!m_shown.IsOn()) return;
    m_shown.End();
    m_repository->End();
}

void BattleHistoryView::Refresh() {
    std::vector<int> players;
    // The longer side decides the height: an arena row with two on the left and one on the right
    // counts as 2.
    for (const BattleHistoryItemModel& battle : m_repository->Battles())
        players.push_back(
            static_cast<int>(std::max(battle.LeftSideHistory.size(), battle.RightSideHistory.size())));
    // The rows must be in the list before LookForWanted scrolls to one of them.
    m_adapter->SetRows(std::move(players));
    m_historyEmptyText->SetActive(m_repository->IsEmpty());
    m_loadingPanel->SetActive(m_repository->IsLoading());
    if (!m_wanted.IsEmpty() && !m_repository->IsLoading()) LookForWanted();
}

void BattleHistoryView::LookForWanted() {
    const auto& battles = m_repository->Battles();
    const auto wanted = std::ranges::find_if(battles, [this](const BattleHistoryItemModel& battle) {
        return battle.BattleHistory->BattleId == m_wanted;
    });
    if (wanted != battles.end()) {
        // Forgotten once found, so that later changes do not scroll the player back.
        m_wanted = nullptr;
        m_adapter->ScrollTo(static_cast<int>(wanted - battles.begin()));
    } else if (std::exchange(m_searched, battles.size()) < battles.size()) {
        // Goes on only if the list has grown since the last search. With sizes of 20, 40 and 40 it
        // asks for more twice and then gives up. The Changed raised meanwhile does not lead back
        // here, because the repository is loading.
        m_repository->LoadMore();
    } else {  // there are no more, or they could not be loaded
        m_wanted = nullptr;
    }
}

}  // namespace zarn::history
