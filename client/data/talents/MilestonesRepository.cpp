/*
 * Builds the tree of milestones and their cells from the rules and keeps each cell's state in step
 * with the player's progress. When all four sources are ready, the tree is built if the rules'
 * elements have changed, and all states are computed. Later changes in research, divisions or the
 * watched currencies recompute the states on the same objects. Updated is raised after each pass.
 */
#include "client/data/talents/MilestonesRepository.h"

#include "client/app/sources/DictionaryDataSources.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/data/talents/ResearchedMilestoneElementsRepository.h"

namespace zarn {

void MilestonesRepository::Initialize() {
    SubscribeToAllDataReady(
        [this] {
            // Keeping the objects while the rules stay the same lets their holders go on watching
            // the reactive properties.
            if (m_elements != m.Rules->MilestoneElements()) Build();
            UpdateAllData();
            SetDataReady();
        },
        Cts.Token(), m.Rules, m.Researched, m.Leagues, m.Currencies);

    const auto update = [this](const auto&...) {
        // Before the first build there is nothing to update, and the ready handler computes all
        // states itself.
        if (IsReady()) UpdateAllData();
    };
    Subscriptions += m.Researched->Changed.Subscribe(update);
    for (const auto* division : {&m.Leagues->LightDivisionInfo(), &m.Leagues->DarkDivisionInfo()})
        Subscriptions += division->Changes().Subscribe(update);
    for (const auto* amount : {&m.Currencies->CommonTalentsCurrency(), &m.Currencies->RareTalentsCurrency(),
                               &m.Currencies->EpicTalentsCurrency(), &m.Currencies->SoftCurrency()})
        Subscriptions += amount->Changes().Subscribe(update);
}

std::shared_ptr<MilestoneData> MilestonesRepository::GetNextMilestone(const MilestoneData& milestone) const {
    ThrowIfDataNotReady();
    // Compares addresses, so a copy of a milestone is not found and gives null.
    const auto place = std::ranges::find(m_milestones, &milestone, &std::shared_ptr<MilestoneData>::get);
    return place == m_milestones.end() || place + 1 == m_milestones.end() ? nullptr : place[1];
}

// Creates all cells before linking them, so Contrib may name a cell that comes later in the rules.
// m_milestones and m_elements are set last: a throw on an unknown id leaves the old tree, and the
// next ready signal tries again.
void MilestonesRepository::Build() {
    const auto milestones = FirstOfEachId(m.Rules->Milestones());
    // Milestones follow each other as their first cells do.
    Map<int, std::shared_ptr<MilestoneData>> tree{Present};
    Map<int, std::shared_ptr<ElementData>> cells{Present};
    for (const Ref<MilestoneElement>& element : m.Rules->MilestoneElements()) {
        if (cells.Contains(element->Id)) continue;
        const int id = element->MilestoneId;
        if (!milestones.Contains(id)) throw MilestoneNotFoundException(id);
        if (!tree.Contains(id)) tree.Add(id, std::make_shared<MilestoneData>(milestones[id]));
        tree[id]->Elements.push_back(cells.Add(element->Id, std::make_shared<ElementData>(element)));
    }
    for (const auto& [id, cell] : cells) {
        for (const int contributor : cell->Element->Contrib) {
            if (!cells.Contains(contributor)) throw MilestoneElementNotFoundException(contributor);
            cell->ContributingElements.push_back(cells[contributor]);
        }
    }
    m_milestones.clear();
    for (const auto& [id, milestone] : tree) m_milestones.push_back(milestone);
    m_elements = m.Rules->MilestoneElements();
}

void MilestonesRepository::UpdateAllData() {
    for (const auto& milestone : m_milestones) Update(*milestone);
    Updated.Raise();
}

void MilestonesRepository::Update(MilestoneData& milestone) const {
    const auto isReached = [&](const PersistentLeaguesRepository::Info& division) {
        return division->NormalizedId >= milestone.Milestone->DivisionNumber;
    };
    milestone.AvailableByLightDivision = isReached(m.Leagues->LightDivisionInfo().Value());
    milestone.AvailableByDarkDivision = isReached(m.Leagues->DarkDivisionInfo().Value());
    const bool isMilestoneReached =
        milestone.AvailableByLightDivision.Value() || milestone.AvailableByDarkDivision.Value();
    for (const auto& element : milestone.Elements)
        element->State = CalculateElementState(*element, isMilestoneReached);
    // Reads the states just set, so it has to follow the loop above.
    milestone.IsAvailable = std::ranges::any_of(milestone.Elements, [](const auto& element) {
        return element->State.Value() != ElementState::Locked;
    });
}

ElementState MilestonesRepository::CalculateElementState(const ElementData& element,
                                                         bool isMilestoneReached) const {
    const Set<int>& researched = m.Researched->ResearchedMilestoneElementsIds();
    const Array<int>& contributors = element.Element->Contrib;
    // Comes first, so a researched cell stays researched even when the division is below the
    // milestone.
    if (researched.Contains(element.Element->Id)) return ElementState::Researched;
    // A cell with Contrib {4, 5} opens once 4 or 5 is researched and a division has reached the
    // milestone.
    const bool isOpen = isMilestoneReached &&
                        (contributors.IsEmpty() ||
                         std::ranges::any_of(contributors, [&](int id) { return researched.Contains(id); }));
    if (!isOpen) return ElementState::Locked;
    return IsAffordable(*element.Element) ? ElementState::Available : ElementState::NotEnoughCurrency;
}

bool MilestonesRepository::IsAffordable(const MilestoneElement& element) const {
    // An empty CostMap is affordable; a currency the player has no entry for is not, even at cost
    // 0. A cost of 50 is met by exactly 50.
    return std::ranges::all_of(element.CostMap, [this](const auto& cost) {
        const int* const amount = m.Currencies->CurrencyCollection().Find(cost.first->Id);
        return amount && *amount >= cost.second;
    });
}

}  // namespace zarn
