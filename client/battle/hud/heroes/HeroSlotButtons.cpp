#include "client/battle/hud/heroes/HeroSlotButtons.h"

#include "client/battle/buildings/ClientBuilding.h"
#include "client/battle/entities/ClientBattleSide.h"
#include "client/battle/heroes/BasicHeroAbility.h"
#include "client/battle/heroes/BattleHeroes.h"
#include "client/battle/hud/widgets/SmallWidgets.h"
#include "client/battle/logic/BattleTimeUtils.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "client/battle/units/ClientUnit.h"
#include "client/gui/ParamNames.h"
#include "client/texts/Localization.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTweens.h"
#include "shared/battle/rules/HeroTypes.h"

namespace zarn::view {

namespace {

const TemplateClass<UIBattleHeroMainButton> kMainButton;
const TemplateClass<UIBattleHeroAbilityButton> kAbilityButton;

}  // namespace

std::shared_ptr<const Sprite> PowerIcon(const Text& name, std::string_view complaint) {
    auto icon = BuiltInResources::Current().Load<SpriteAtlas>("Hud/Heroes/Icons")->Find(name.Str());
    if (!icon) HVLogger::Error(complaint, {{CEParamNameS::IconName, name}});
    return icon;
}

RichHintData AboutPower(const Text& name, const Text& description) {
    Localization& texts = Localization::Instance();
    return {.TitleText = texts.ParseLocalizationString(name.Str()),
            .DescriptionText = texts.ParseLocalizationString(description.Str())};
}

HeroReference::HeroReference(ClientUnit* hero) {
    if (hero) m_reference = hero->EntityReference();
}

ClientUnit* HeroReference::Get() const {
    return m_reference ? static_cast<ClientUnit*>(m_reference->TryGetEntity()) : nullptr;
}

ClientUnit* HeroReference::Living() const {
    ClientUnit* const hero = Get();
    return hero && hero->IsExists() && !hero->IsDead() ? hero : nullptr;
}

void UIBattleHeroMainButton::PreInitiate(const UnitType* prototype, const ClientBattleSide* side) {
    m_side = side;
    m_clientUnit = {};
    if (!prototype) return;
    m_prototype = prototype;
    m_resurrection.reset();
    m_icon->Sprite = IconOf(prototype->ModelName, "UIBattleHeroMainButton.PreInitiate",
                            side ? std::optional(side->Appearance.UnitColor) : std::nullopt);
    m_shadow->SetActive(true);
    m_skull->SetActive(false);
    OnUpdate();
}

void UIBattleHeroMainButton::Initiate(ClientUnit* clientUnit) {
    m_clientUnit = clientUnit;
    m_shadow->SetActive(false);
    m_skull->SetActive(false);
}

void UIBattleHeroMainButton::Kill() {
    m_prototype = nullptr;
    m_clientUnit = {};
    m_shadow->SetActive(true);
    m_skull->SetActive(true);
}

void UIBattleHeroMainButton::OnUpdate() {
    const ClientUnit* const hero = m_clientUnit.Living();
    m_health->Show(hero ? std::optional(hero->NormalizedHealth()) : std::nullopt);
    m_progress->Show(hero ? std::nullopt : Progress());
    m_selection->SetActive(hero && hero->IsSelected());
}

std::optional<float> UIBattleHeroMainButton::Progress() const {
    if (m_resurrection && m_resurrection->second > m_resurrection->first)
        return std::clamp(
            BattleTimeUtils::CalcDeltaTimeUnclamped(m_resurrection->first, m_resurrection->second), 0.0f,
            1.0f);
    if (!m_prototype) return std::nullopt;
    const ClientSpectatorHeroesModel* const model = m_side ? SpectatorHeroesModel() : nullptr;
    const std::vector<ClientBuilding*>& altars =
        model ? model->HeroesDatasBySide().at(m_side->Id).HeroAltars() : HeroesController().HeroAltars();
    const auto altar = std::ranges::find(altars, m_prototype, &ClientBuilding::TrainedUnit);
    return altar == altars.end() ? std::nullopt : std::optional((*altar)->UnitTrainingProgress());
}

void UIBattleHeroAbilityButton::PreInitiate(const UnitType* prototype) {
    if (const AbilityType* const ability =
            prototype ? FindAbility(*prototype, AbilityTypeEnum::ACTIVE) : nullptr)
        m_icon->Sprite = PowerIcon(
            ability->Icon, "UIBattleHeroAbilityButton.PreInitiate::Sprite icon not found for AbilityType");
}

const AbilityRecharge* UIBattleHeroAbilityButton::Recharge() const {
    const ClientUnit* const hero = m_hero.Living();
    return hero ? RechargeOf(*hero) : nullptr;
}

bool UIBattleHeroAbilityButton::IsCooldown() const { return Recharge() && Recharge()->IsRunning(); }

void UIBattleHeroAbilityButton::OnUpdate() {
    const AbilityRecharge* const recharge = Recharge();
    m_cooldownImage->FillAmount = recharge ? recharge->Left() : 1;
    const bool isReady = m_cooldownImage->FillAmount == 0;
    if (!std::exchange(m_isReady, isReady) && isReady && recharge->Ticks()) ShowReady(*recharge->Ticks() > 0);
}

void UIBattleHeroAbilityButton::ShowReady(bool isHeard) const {
    if (isHeard) Sounds().RaiseEventForUnit(SoundEventType::HeroActiveAbilityReady, *m_hero.Living());
    m_heroAbilityVfx->Color.A = 1;
    FadeTo(*m_heroAbilityVfx, 0, Seconds(0.8));
}

}  // namespace zarn::view
