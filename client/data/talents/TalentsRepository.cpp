/*
 * Works out how many levels each faction has in the talents of the milestone tree, and turns the
 * levels into effects. Build makes one object for each talent type that a cell names and counts
 * its cells; Update then fills the reactive levels from the states of the cells. Build runs when
 * the milestones become ready, Update also when they change later.
 */
#include "client/data/talents/TalentsRepository.h"

#include "client/app/sources/DictionaryDataSources.h"

namespace zarn {

int TalentData::GetCurrentLevel(FactionEnum faction) const {
    switch (faction) {
        case FactionEnum::LIGHT:
            return LightLevel.Value();
        case FactionEnum::DARK:
            return DarkLevel.Value();
        default:
            return std::max(LightLevel.Value(), DarkLevel.Value());
    }
}

void TalentsRepository::Initialize() {
    SubscribeToAllDataReady(
        [this] {
            Build();
            Update();
            SetDataReady();
        },
        Cts.Token(), m_milestones);
    Subscriptions += m_milestones->Updated.Subscribe([this] {
        // Until Build has run the map need not match the tree, and the callback above makes the
        // first Update itself.
        if (IsReady()) Update();
    });
}

void TalentsRepository::Build() {
    const auto types = FirstOfEachId(m_rules->TalentTypes());
    // The old map is set aside so that a type that returns gets its former object back, and
    // whoever holds that object sees the new levels.
    const auto old = std::exchange(m_talentsByTypeId, {Present});
    for (const auto& milestone : m_milestones->Milestones()) {
        for (const auto& cell : milestone->Elements) {
            const int id = cell->Element->TalentTypeId;
            if (!types.Contains(id)) throw TalentTypeNotFoundException(id);
            if (!m_talentsByTypeId.Contains(id)) {
                const auto talent = m_talentsByTypeId.Add(id, old.GetOr(id, std::make_shared<TalentData>()));
                talent->Type = types[id];
                // A reused object still has the count of the last Build.
                talent->TotalLevels = 0;
            }
            ++m_talentsByTypeId[id]->TotalLevels;
        }
    }
}

void TalentsRepository::Update() {
    for (const auto& [id, talent] : m_talentsByTypeId) {
        int light = 0, dark = 0;
        bool isAvailable = false;
        for (const auto& milestone : m_milestones->Milestones()) {
            for (const auto& cell : milestone->Elements) {
                if (cell->Element->TalentTypeId != id) continue;
                const ElementState state = cell->State.Value();
                isAvailable |= state != ElementState::Locked;
                if (state != ElementState::Researched) continue;
                // The sides are added up apart: with one researched cell in a milestone that both
                // divisions have reached and one where only dark has, light is 1 and dark is 2.
                light += milestone->AvailableByLightDivision.Value();
                dark += milestone->AvailableByDarkDivision.Value();
            }
        }
        talent->LightLevel = light;
        talent->DarkLevel = dark;
        talent->Available = isAvailable;
    }
}

int TalentsRepository::GetCurrentRealTalentEffect(int talentTypeId, FactionEnum faction) const {
    ThrowIfDataNotReady();
    const auto* const talent = m_talentsByTypeId.Find(talentTypeId);
    return talent ? (*talent)->GetCurrentRealEffectValue(faction) : 0;
}

int TalentsRepository::GetCurrentVisualTalentEffect(int talentTypeId, FactionEnum faction) const {
    ThrowIfDataNotReady();
    const auto* const talent = m_talentsByTypeId.Find(talentTypeId);
    return talent ? (*talent)->GetCurrentVisualEffectValue(faction) : 0;
}

}  // namespace zarn
