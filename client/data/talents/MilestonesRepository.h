#pragma once
#include "client/app/sources/AsyncDataSource.h"
#include "client/data/ParamNames.h"
#include "core/tasks/Disposable.h"
#include "shared/protocol/talents/Talents.h"

namespace zarn {

class PersistentCurrencyRepository;
class PersistentLeaguesRepository;
class ResearchedMilestoneElementsRepository;
class TalentsDataSource;

class MilestoneNotFoundException : public HVException {
 public:
    TYPE_NAME("MilestoneNotFoundException")
    explicit MilestoneNotFoundException(int milestoneId)
        : HVException("", {{CEParamNameI::MilestoneId, milestoneId}}) {}
};
class MilestoneElementNotFoundException : public HVException {
 public:
    TYPE_NAME("MilestoneElementNotFoundException")
    explicit MilestoneElementNotFoundException(int elementId)
        : HVException("", {{CEParamNameI::MilestoneElementId, elementId}}) {}
};

/// Where a server's rules repeat an id, the first record holds.
template <class T>
Map<int, Ref<T>> FirstOfEachId(const List<Ref<T>>& records) {
    Map<int, Ref<T>> table{Present};
    for (const Ref<T>& record : records) {
        if (!table.Contains(record->Id)) table.Add(record->Id, record);
    }
    return table;
}

ENUM(ElementState, Locked, NotEnoughCurrency, Available, Researched)

/// A cell of the tree of talents, as it stands for the player.
struct ElementData {
    explicit ElementData(Ref<MilestoneElement> element) : Element(std::move(element)) {}

    const Ref<MilestoneElement> Element;
    /// One of them must be researched before; any time where there are none.
    std::vector<std::shared_ptr<const ElementData>> ContributingElements;
    ReactiveProperty<ElementState> State;
};

struct MilestoneData {
    explicit MilestoneData(Ref<zarn::Milestone> milestone) : Milestone(std::move(milestone)) {}

    const Ref<zarn::Milestone> Milestone;
    std::vector<std::shared_ptr<ElementData>> Elements;
    /// Whether the player's division with that faction has reached the milestone.
    ReactiveProperty<bool> AvailableByLightDivision, AvailableByDarkDivision;
    /// Whether any of its cells is not locked.
    ReactiveProperty<bool> IsAvailable;
};

/// The tree of talents. Its cells follow what the player has researched, their divisions and their money;
/// they are made anew only with new rules.
class MilestonesRepository final : public IAsyncDataSource, public IInitializable, public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<TalentsDataSource> Rules;
        std::shared_ptr<ResearchedMilestoneElementsRepository> Researched;
        std::shared_ptr<PersistentLeaguesRepository> Leagues;
        std::shared_ptr<PersistentCurrencyRepository> Currencies;
    };

    explicit MilestonesRepository(Needs needs) : m(std::move(needs)) {}
    void Initialize() override;

    /// In the order of the tree; empty before the first logon.
    const std::vector<std::shared_ptr<MilestoneData>>& Milestones() const { return m_milestones; }
    /// Null behind the last one.
    std::shared_ptr<MilestoneData> GetNextMilestone(const MilestoneData& milestone) const;

    /// All cells have been looked at anew.
    Event<> Updated;

 private:
    void Build();
    void UpdateAllData();
    void Update(MilestoneData& milestone) const;
    ElementState CalculateElementState(const ElementData& element, bool isMilestoneReached) const;
    bool IsAffordable(const MilestoneElement& element) const;

    const Needs m;
    List<Ref<MilestoneElement>> m_elements;  // that the tree was made of
    std::vector<std::shared_ptr<MilestoneData>> m_milestones;
};

}  // namespace zarn
