#pragma once
#include <functional>

#include "client/gui/elements/UIButton.h"
#include "client/texts/DictionaryOrder.h"
#include "platform/reactive/ReactiveProperty.h"
#include "platform/scene/DataFields.h"
#include "platform/scene/NotCopied.h"

namespace zarn {

class PersistentLeaguesRepository;
struct UIAccountItemData;

ENUM(UIMainAccountsSortingCriteria, Name, RatingLight, RatingDark, PlayersListsRatingDeltaMin,
     PlayersListsStatus, PlayersListsGeneral, LastLogin, WinRate)
ENUM(UIMainAccountsSortingDirection, Ascending, Descending)

/// Compares players for every list of them.
class UIMainAccountsSortingService {
 public:
    /// Less than 0 where the first comes before the second.
    using Comparison = std::function<int(const UIAccountItemData&, const UIAccountItemData&)>;

    explicit UIMainAccountsSortingService(std::shared_ptr<PersistentLeaguesRepository> leagues)
        : m_leagues(std::move(leagues)) {}

    /// Good as long as this service.
    Comparison GetComparison(UIMainAccountsSortingCriteria criteria,
                             UIMainAccountsSortingDirection direction) const;

 private:
    int Compare(UIMainAccountsSortingCriteria criteria, const TextComparison& names,
                const UIAccountItemData& one, const UIAccountItemData& other) const;
    int RatingDelta(const UIAccountItemData& player) const;

    const std::shared_ptr<PersistentLeaguesRepository> m_leagues;
};

/// The head of a column, on the object of its button. It shows the direction by its parts "Up" and "Down".
class UIMainAccountsSortingButton final : public View {
 public:
    using Direction = UIMainAccountsSortingDirection;

    UIMainAccountsSortingCriteria SortingCriteria{};

    UIButton& Button() const { return *Live(Object().GetComponent<UIButton>()); }
    std::optional<Direction> SortingDirection() const { return m_direction; }
    /// None for a column by which the list is not sorted.
    void SetDirection(std::optional<Direction> direction);
    void DataParts(DataFields& data) { data("Criteria", SortingCriteria); }

 private:
    OptionalPart<SceneObject> m_up{this, "Up"}, m_down{this, "Down"};
    std::optional<Direction> m_direction;
};

/// Sorts by the column whose head was pressed last, another press turns the direction round. It begins with
/// the first of the heads below it.
class UIMainAccountsSortingButtonsManager final : public View {
 public:
    struct Order {
        UIMainAccountsSortingCriteria Criteria{};
        UIMainAccountsSortingDirection Direction{};
        friend bool operator==(const Order&, const Order&) = default;
    };

    IReadOnlyReactiveProperty<Order>& Sorting() const { return m_order; }

 protected:
    void OnCreated() override;

 private:
    void Select(UIMainAccountsSortingButton& selected);

    NotCopied<ReactiveProperty<Order>> m_order;
};

}  // namespace zarn
