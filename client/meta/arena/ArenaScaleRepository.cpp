#include "client/meta/arena/ArenaScaleRepository.h"

#include "client/data/ParamNames.h"
#include "shared/protocol/quests/QuestTypes.h"

namespace zarn::arena {
namespace {

bool IsArenaOf(const Ref<AccountPrizeScale>& scale, FactionEnum faction) {
    return scale && scale->ScaleType && scale->ScaleType->Type == PrizeScaleTypeEnum::ARENA &&
           scale->ScaleType->Faction == faction;
}

}  // namespace

void ArenaCurrentFactionScaleRepository::Initialize() {
    SubscribeToAllDataReady([this] { Follow(); }, Cts.Token(), m.Quests, m.Currencies);
}

void ArenaCurrentFactionScaleRepository::Follow() {
    m_following.BeginAnew({Cts.Token()});
    m_following += m.Factions->SelectedFaction().Subscribe([this](FactionEnum) {
        ChooseScale();
        CountPoints();
    });
    m_following += m.Quests->PrizeScaleById().ObserveAdd().Subscribe([this](const auto& added) {
        if (IsArenaOf(added.Value, Faction())) SetScale(added.Value);
    });
    m_following += m.Quests->NewAccountPrizeStep.Subscribe([this](const Step& news) { UpdateStep(*news); });
    for (const auto* currency :
         {&m.Currencies->ArenaLightPointsCurrency(), &m.Currencies->ArenaDarkPointsCurrency()})
        m_following += currency->Subscribe([this](const auto&) { CountPoints(); });
    SetDataReady();
}

FactionEnum ArenaCurrentFactionScaleRepository::Faction() const {
    return m.Factions->SelectedFaction().Value();
}

void ArenaCurrentFactionScaleRepository::ChooseScale() {
    for (const auto& [id, scale] : m.Quests->PrizeScaleById()) {
        if (IsArenaOf(scale, Faction())) return SetScale(scale);
    }
}

void ArenaCurrentFactionScaleRepository::SetScale(const Scale& scale) {
    if (scale == m_scale.Value()) return;
    HVLogger::Info("ArenaCurrentFactionScaleRepository.OnScaleUpdated: Prize Scale has been updated to: ",
                   {{CEParamNameS::AccountPrizeScale, ToText(*scale)}});
    m_endDate = scale->StartDate + scale->ScaleType->RefreshInterval * std::chrono::days(1);
    m_scale = scale;
}

void ArenaCurrentFactionScaleRepository::CountPoints() {
    m_points = (Faction() == FactionEnum::LIGHT ? m.Currencies->ArenaLightPointsCurrency()
                                                : m.Currencies->ArenaDarkPointsCurrency())
                   .Value();
}

auto ArenaCurrentFactionScaleRepository::PrizeSteps() const -> const List<Step>& {
    static const List<Step> kNone{Present};
    return m_scale.Value() ? m_scale.Value()->Quests : kNone;
}

/// Also of the other army, whose prizes the player may look at next.
void ArenaCurrentFactionScaleRepository::UpdateStep(const AccountPrizeStep& news) {
    if (!news.PrizeStep || !news.PrizeReward) return;
    const Scale* const scale = m.Quests->PrizeScaleById().Find(news.PrizeStep->ScaleId);
    if (!scale || (*scale)->ScaleType->Type != PrizeScaleTypeEnum::ARENA) return;
    for (const Step& step : (*scale)->Quests) {
        if (step->PrizeReward->Id != news.PrizeReward->Id) continue;
        step->Amount = news.Amount;
        step->State = news.State;
        if (*scale == m_scale.Value()) SinglePrizeStepChanged.RaiseGuarded("ArenaPrizeSteps", step);
    }
}

void ArenaCurrentFactionScaleRepository::SendRefreshQuestRequest() {
    if (!m_scale.Value()) return;
    const List<int> ids{m_scale.Value()->ScaleType->Id};
    m_nextScale.Ask(
        [=, this](CancellationToken token) {
            HVLogger::Info(
                "ArenaCurrentFactionScaleRepository.SendRefreshQuestRequest: Old Prize Scale will be "
                "updated: ",
                {{CEParamNameS::AccountPrizeScale, ToText(*m_scale.Value())}});
            return m.Refresher->SendRefreshQuestRequestAsync(ids, {}, std::move(token));
        },
        Cts.Token());
}

}  // namespace zarn::arena
