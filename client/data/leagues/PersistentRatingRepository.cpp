#include "client/data/leagues/PersistentRatingRepository.h"

#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/DictionaryDataSources.h"
#include "client/data/ParamNames.h"
#include "shared/protocol/account/League.h"

namespace zarn {
namespace {

/// The lowest threshold among those that count.
template <class T>
std::optional<int> Lowest(const Map<int, T>& all, int T::* threshold, const auto& counts) {
    std::optional<int> lowest;
    for (const auto& [id, one] : all) {
        if (counts(one)) lowest = std::min(one.*threshold, lowest.value_or(one.*threshold));
    }
    return lowest;
}

/// The highest among those that count and that the amount has reached; of equal ones the first.
template <class T>
std::optional<T> Reached(const Map<int, T>& all, int T::* threshold, int amount, const auto& counts) {
    std::optional<T> highest;
    for (const auto& [id, one] : all) {
        if (one.*threshold <= amount && counts(one) && (!highest || one.*threshold > *highest.*threshold))
            highest = one;
    }
    return highest;
}

/// With its threshold, to bring a group in order.
template <class T>
using Ranked = std::vector<std::pair<int, T>>;

template <class T>
void AddInOrder(Map<int, T>& all, Ranked<T> group) {
    std::ranges::stable_sort(group, {}, &std::pair<int, T>::first);
    for (int position = 1; auto& [threshold, one] : group) {
        one.Position = position++;
        all.Set(one.Id, one);
    }
}

void LogLeftOut(const char* what, CEParamNameI::Name name, int id) {
    HVLogger::Error(fmt::format("PersistentRatingRepository:: A {} without steps is left out", what),
                    {{name, id}});
}

}  // namespace

void PersistentRatingRepository::Initialize() {
    SubscribeToAllDataReady([this] { OnDataReady(); }, Cts.Token(), m_meta, m_features);
}

void PersistentRatingRepository::OnDataReady() {
    if (!m_features->IsFeatureEnabled(CommonFeature::NEW_LEAGUES_PROGRESS) || m_meta->VprSteps().IsEmpty())
        return;
    m_leagues.Clear();
    m_divisions.Clear();
    m_steps.Clear();
    for (const Ref<VPRStep>& step : m_meta->VprSteps())
        m_steps.Add(step->Id, {step->Id, step->DivisionId, step->Rating});
    AddDivisionsData();
    AddLeagueDataByFaction(FactionEnum::LIGHT);
    AddLeagueDataByFaction(FactionEnum::DARK);
    SetDataReady();
}

void PersistentRatingRepository::AddDivisionsData() {
    Map<int, Ranked<DivisionData>> byLeague;
    for (const Ref<Division>& division : m_meta->Divisions()) {
        const std::optional<int> threshold =
            Lowest(m_steps, &VprStepData::VprAmount,
                   [&](const VprStepData& step) { return step.DivisionId == division->Id; });
        if (!threshold) {
            LogLeftOut("division", CEParamNameI::DivisionId, division->Id);
            continue;
        }
        const int league = division->League->Id;
        Ranked<DivisionData>* group = byLeague.Find(league);
        if (!group) group = &byLeague.Add(league, {});
        group->push_back({*threshold, {division->Id, league, division->Name, 0, *threshold}});
    }
    for (const auto& [league, divisions] : byLeague) AddInOrder(m_divisions, divisions);
}

void PersistentRatingRepository::AddLeagueDataByFaction(FactionEnum faction) {
    Ranked<LeagueData> leagues;
    for (const Ref<League>& league : m_meta->Leagues()) {
        if (league->Faction != faction) continue;
        const std::optional<int> threshold =
            Lowest(m_divisions, &DivisionData::MinVprAmount,
                   [&](const DivisionData& division) { return division.LeagueId == league->Id; });
        if (threshold) {
            leagues.push_back({*threshold, {league->Id, faction, league->Name}});
        } else {
            LogLeftOut("league", CEParamNameI::LeagueId, league->Id);
        }
    }
    AddInOrder(m_leagues, std::move(leagues));
}

std::optional<VprStepData> PersistentRatingRepository::GetVprStepByVprAmount(int vprAmount,
                                                                             FactionEnum faction) const {
    const std::optional<DivisionData> division = GetDivisionByVprAmount(vprAmount, faction);
    if (!division) return std::nullopt;
    return Reached(m_steps, &VprStepData::VprAmount, vprAmount,
                   [&](const VprStepData& step) { return step.DivisionId == division->Id; });
}

std::optional<DivisionData> PersistentRatingRepository::GetDivisionByVprAmount(int vprAmount,
                                                                               FactionEnum faction) const {
    ThrowIfDataNotReady();
    return Reached(m_divisions, &DivisionData::MinVprAmount, vprAmount, [&](const DivisionData& division) {
        const LeagueData* const league = m_leagues.Find(division.LeagueId);
        return league && league->Faction == faction;
    });
}

std::optional<LeagueData> PersistentRatingRepository::GetLeagueByVprAmount(int vprAmount,
                                                                           FactionEnum faction) const {
    const std::optional<DivisionData> division = GetDivisionByVprAmount(vprAmount, faction);
    return division ? std::optional(m_leagues[division->LeagueId]) : std::nullopt;
}

}  // namespace zarn
