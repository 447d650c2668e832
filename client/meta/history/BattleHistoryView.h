#pragma once
#include "client/gui/elements/UIButton.h"
#include "client/meta/history/BattleHistoryRepository.h"
#include "platform/ui/controls/RecyclingList.h"

namespace zarn::history {

class ReplayWindowUIService;

/// A battle in a list, in one of its looks.
class BattleRowView : public UIElement {
 public:
    Part<UIButton> Button{this, "Open"};

    virtual void UpdateView(const BattleHistoryItemModel& battle, const BattleHistoryRepository& players) = 0;
};

/// Has views only for the rows in sight.
class BattleHistoryAdapter final : public RecyclingList {
 public:
    Event<BattleRowView&, int> Filling;
    Event<int> Pressed;
    /// It was pulled beyond one of its ends. Letting it go comes first before it is told again.
    Event<> Pulled;

    /// How many players stand one below the other in each row.
    void SetRows(std::vector<int> playersOfRows);
    void DataParts(DataFields& data);

 private:
    void CollectItemsSizes(std::vector<double>& sizes) override;
    std::shared_ptr<ViewsHolder> CreateViewsHolder(int index) override;
    void UpdateViewsHolder(ViewsHolder& holder) override;
    void OnScrollPositionChanged(double) override;

    std::string m_rowTemplate;
    std::vector<float> m_heights;  // of a row with one player, with two, and so on
    NotCopied<std::vector<int>> m_playersOfRows;
    float m_loadingThreshold = 75;
    bool m_isPulled = false;
};

/// The player's past battles: more of them come when the list is pulled, and a press shows how one went.
class BattleHistoryView final : public UIElement, public EventListener {
 public:
    void Construct(std::shared_ptr<BattleHistoryRepository> repository,
                   std::shared_ptr<ReplayWindowUIService> windows);
    /// Shows those battles, until the view is hidden; first the given one, where it is among them.
    void Begin(BattleHistoryRepository::Query query, Text battleId = nullptr);
    /// Writes all texts anew.
    void Localize() { Refresh(); }

 private:
    void OnCreated() override;
    void OnDisabled() override;
    void Refresh();
    void LookForWanted();

    Part<BattleHistoryAdapter> m_adapter{this, "Battles"};
    Part<SceneObject> m_historyEmptyText{this, "Empty"}, m_loadingPanel{this, "Loading"};
    std::shared_ptr<BattleHistoryRepository> m_repository;
    std::shared_ptr<ReplayWindowUIService> m_windows;
    NotCopied<Period> m_shown;
    Text m_wanted;  // the battle that the list is to show first, until it has come
    std::size_t m_searched = 0;
};

}  // namespace zarn::history
