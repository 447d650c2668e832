#include "client/battle/spectator/UIBattleSpectatorIndicatorsView.h"

#include "client/battle/entities/BattleEntities.h"
#include "client/battle/entities/EventBuses.h"
#include "client/battle/hud/indicators/UIBattleIndicatorsView.h"
#include "client/battle/logic/LogicExecutor.h"
#include "client/battle/units/ClientUnit.h"
#include "client/layout/ManualLayout.h"
#include "platform/scene/TemplateFile.h"
#include "shared/battle/rules/WeaponType.h"
#include "shared/protocol/missions/MissionDescription.h"

namespace zarn::view {

namespace {

using Context = ClientBattleContext;
using Indicators = UIBattleSpectatorIndicatorsView;

const TemplateClass<Indicators> kIndicators;

SceneObject& Add(std::string_view templateName, Transform& parent) {
    return SceneObject::Copy(
        *BuiltInResources::Current().LoadTemplate(fmt::format("Hud/Spectator/{}", templateName)), {&parent});
}

}  // namespace

void Indicators::DataParts(DataFields& data) {
    m_params.DataParts(data);
    data("ShowHeroesInArmyList", m_showHeroesInArmyList);
}

void Indicators::OnCreated() {
    m_showCombatResultButton->OnSinglePressEvent.Add(this, &Indicators::OnShowBattleResultButtonPressed);
}

void Indicators::OnUpdate() {
    if (Context::BattleState() != BattleState::Run || Context::CurrentTick() < 0) return;
    if (!m_watch) InitializeModel();
    m_watch->Model.Pass(FrameLoop::Current().Delta(FrameClock::Unscaled));
    m_watch->Combat.OnTick(Context::CurrentTick());

    m_timeIndicator->UpdateTime(SecondsOfBattle());
    for (const SpectatorAllianceModel& alliance : m_watch->Model.Alliances) {
        for (const SpectatorSideModel& side : alliance.Sides) {
            if (const auto* const view = m_watch->IndicatorsViewBySideId[side.SideId])
                view->SetSelected(&side == &alliance.Sides[alliance.Selected]);
        }
    }
    m_showCombatResultButton->Object().SetActive(m_watch->Combat.CurrentCombatResult() ||
                                                 m_combatResultView->Object().IsActiveSelf());
}

void Indicators::InitializeModel() {
    std::vector<SpectatorAllianceModel> alliances;
    Context::LogicExecutor->LookAtBattle(
        [&](const Battle& battle) { alliances = SpectatorModel::AlliancesOf(battle); });
    const auto config = Context::Session.Description
                            ? Context::Session.Description->Mission->BattleType->PlayersConfig
                            : MissionPlayersConfigEnum::None;
    const SpectatorModel model(std::move(alliances), config, m_params);
    m_watch = std::make_shared<Watch>(Watch{model, SpectatorCombatResults(model, m_params)});

    try {
        for (std::size_t alliance = 0; alliance < model.Alliances.size(); ++alliance) {
            for (std::size_t side = 0; side < model.Alliances[alliance].Sides.size(); ++side)
                AddSideView(alliance, side);
        }
    } catch (const std::exception&) {
        HVLogger::Exception("Failed to initialize battle indicators for spectator", std::current_exception());
    }
    Buses::Unit.UnitDied.Add(this, &Indicators::OnUnitDied);
    Buses::Unit.UnitDamaged.Add(this, &Indicators::OnUnitDamaged);
    Buses::Scroll.ScrollActivated.Add(this, &Indicators::OnScrollActivated);
}

void Indicators::AddSideView(std::size_t alliance, std::size_t side) {
    const int sideId = m_watch->Model.Alliances[alliance].Sides[side].SideId;
    auto& view = *Add("Side", alliance % 2 == 0 ? *m_left : *m_right)
                      .GetComponent<UIBattleSpectatorIndicatorsSideView>();
    m_watch->IndicatorsViewBySideId[sideId] = &view;
    view.Follow(Entities().Side(sideId), m_showHeroesInArmyList);
    view.Chosen = [=, this] { m_watch->Model.ToggleArmyCycling(alliance, side); };
    RecalculateLayoutsAround(view.Object());
}

/// The panel shows the combat as it stood when it was opened.
void Indicators::OnShowBattleResultButtonPressed() {
    SceneObject& panel = m_combatResultView->Object();
    const std::optional<CombatResult>& result = m_watch->Combat.CurrentCombatResult();
    panel.SetActive(!panel.IsActiveSelf() && result);
    if (!panel.IsActiveSelf()) return;
    while (m_combatResultView->ChildCount() > 0) m_combatResultView->Child(0).Object().DestroyNow();
    for (const SpectatorAllianceModel& alliance : m_watch->Model.Alliances) ShowLosses(alliance, *result);
    LayoutOf(panel)->Recalculate();
}

void Indicators::ShowLosses(const SpectatorAllianceModel& alliance, const CombatResult& result) const {
    using Losses = UIBattleSpectatorCombatResultSideView;
    const Losses& ofAlliance = *Add("AllianceLosses", *m_combatResultView).GetComponent<Losses>();
    CombatResultSide sum;
    for (const SpectatorSideModel& side : alliance.Sides) {
        const CombatResultSide& losses = result.at(side.SideId);
        const ClientBattleSideAppearance& look = Entities().Side(side.SideId).Appearance;
        Add("SideLosses", *m_combatResultView)
            .GetComponent<Losses>()
            ->Show(losses, look.UnitMinimapColor, look.UnitColor);
        for (const auto part : {&CombatResultSide::FoodLost, &CombatResultSide::GoldLost,
                                &CombatResultSide::LumberLost, &CombatResultSide::ManaUsed})
            sum.*part += losses.*part;
    }
    const int firstSideId = std::ranges::min(alliance.Sides, {}, &SpectatorSideModel::SideId).SideId;
    ofAlliance.Show(sum, Entities().Side(firstSideId).Appearance.ProgressBarThumbColor);
}

void Indicators::OnUnitDied(ClientUnit& unit, ShellCategoryEnum deathType) {
    if (deathType != ShellCategoryEnum::EVACUATE)
        m_watch->Combat.OnUnitDied(unit.Side().Id, unit.Prototype(), Context::CurrentTick());
}

void Indicators::OnUnitDamaged(ClientUnit& unit) {
    m_watch->Combat.OnUnitDamaged(unit.Side().Id, Context::CurrentTick());
}

void Indicators::OnScrollActivated(int sideId, const ScrollType& scroll) {
    m_watch->Combat.OnScrollActivated(sideId, scroll, Context::CurrentTick());
}

}  // namespace zarn::view
