/*
 * Translates points and the tables of the ladder into places on a faction's track.
 * RatingRepository follows both currencies and looks up step, division and league for a new
 * amount, while VprStepsRepositoryFacade flattens the ladder into one list per faction and then
 * hangs the feature packs on its steps. Both wait until their sources are ready, and both hold a
 * light and a dark member between which ChooseFor picks.
 */
#include "client/meta/leagues/track/TrackData.h"

#include "client/app/ParamNames.h"
#include "client/app/sources/DictionaryDataSources.h"
#include "client/data/ParamNames.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/leagues/PersistentRatingRepository.h"
#include "client/meta/ParamNames.h"

namespace zarn::leagues {
namespace {

// The result refers to the chosen member itself, so filling the list it returns fills the member.
auto& ChooseFor(FactionEnum faction, auto& light, auto& dark) {
    if (faction != FactionEnum::LIGHT && faction != FactionEnum::DARK)
        throw ArgumentOutOfRangeException("faction");
    return faction == FactionEnum::DARK ? dark : light;
}

}  // namespace

void RatingRepository::Initialize() {
    SubscribeToAllDataReady([this] { OnDataReady(); }, Cts.Token(), m_currencies, m_ladder);
}

auto RatingRepository::RatingOf(FactionEnum faction) const -> IReadOnlyReactiveProperty<Rating>& {
    return ChooseFor(faction, m_lightFactionRatingData, m_darkFactionRatingData);
}

void RatingRepository::OnDataReady() {
    // Ends the subscriptions of an earlier call first, or an amount would be handled once for each
    // time the sources became ready.
    m_following.BeginAnew();
    m_following += m_currencies->VprLightPointsCurrency().Subscribe(
        [this](int points) { UpdateRatingData(points, FactionEnum::LIGHT, m_lightFactionRatingData); });
    m_following += m_currencies->VprDarkPointsCurrency().Subscribe(
        [this](int points) { UpdateRatingData(points, FactionEnum::DARK, m_darkFactionRatingData); });
}

void RatingRepository::UpdateRatingData(int vprAmount, FactionEnum faction,
                                        ReactiveProperty<Rating>& target) const {
    const auto division = m_ladder->GetDivisionByVprAmount(vprAmount, faction);
    const auto league = m_ladder->GetLeagueByVprAmount(vprAmount, faction);
    const auto step = m_ladder->GetVprStepByVprAmount(vprAmount, faction);
    if (division && league && step) {
        // The three ids are plain ints in the field order of RatingData, so the compiler would not
        // notice if two were swapped.
        target = Rating({faction, vprAmount, step->Id, division->Id, league->Id});
        return;
    }
    const char* const missing = !division ? "DivisionData" : !league ? "LeagueData" : "VprStepData";
    HVLogger::Error(fmt::format("RatingRepository.UpdateRatingData:: {} is null for new vpr amount", missing),
                    {{CEParamNameI::VprAmount, vprAmount}, {CEParamNameS::Faction, faction}});
}

void VprStepsRepositoryFacade::Initialize() {
    SubscribeToAllDataReady([this] { OnAllDataReady(); }, Cts.Token(), m_ladder, m_meta);
}

auto VprStepsRepositoryFacade::StepsOf(FactionEnum faction) const -> const Steps& {
    return ChooseFor(faction, m_lightSteps, m_darkSteps);
}

// Rebuilds both lists from nothing, as it can run more than once. The nesting keeps the steps of a
// division, and the divisions of a league, next to each other; the track relies on that when it
// compares neighbours to find where a new one starts.
void VprStepsRepositoryFacade::OnAllDataReady() {
    m_lightSteps.clear();
    m_darkSteps.clear();
    for (const auto& [leagueId, league] : m_ladder->LeaguesData()) {
        // A league must belong to light or dark: for another value ChooseFor throws, and the
        // rebuild ends before SetDataReady.
        Steps& steps = ChooseFor(league.Faction, m_lightSteps, m_darkSteps);
        for (const auto& [divisionId, division] : m_ladder->DivisionsData()) {
            if (division.LeagueId != leagueId) continue;
            for (const auto& [stepId, step] : m_ladder->VprStepsData()) {
                if (step.DivisionId == divisionId)
                    steps.push_back({{league.Faction, step.VprAmount, stepId, divisionId, leagueId}, {}});
            }
        }
    }
    for (const auto& [id, pack] : m_meta->FeaturePackTypes()) {
        if (pack->Vpr <= 0) continue;
        // A pack with the faction NONE is added to both tracks.
        for (const FactionEnum faction : {FactionEnum::LIGHT, FactionEnum::DARK}) {
            if (pack->Faction == faction || pack->Faction == FactionEnum::NONE) AddFeature(*pack, faction);
        }
    }
    SetDataReady();
}

// Needs the lists to be filled already, since it searches them for the step that the pack's points
// reach. Several packs may end up on one step.
void VprStepsRepositoryFacade::AddFeature(const FeaturePackType& pack, FactionEnum faction) {
    const auto reached = m_ladder->GetVprStepByVprAmount(pack.Vpr, faction);
    if (!reached) {
        return HVLogger::Error(
            "VprStepFeatureItemsRepository.UpdateFeatureEntities:: No any VprStepData for feature pack",
            {{CEParamNameS::FeaturePackType, pack.EffectType},
             {CEParamNameS::Faction, faction},
             {CEParamNameI::VprAmount, pack.Vpr}});
    }
    for (VprStepItemData& step : ChooseFor(faction, m_lightSteps, m_darkSteps)) {
        if (step.Rating.VprStepId == reached->Id) step.Features.push_back(pack.EffectType);
    }
}

}  // namespace zarn::leagues
