// The layouts in which an order, an ability or a scroll is aimed.
#include "client/app/utils/EntityUtils.h"
#include "client/battle/entities/BattleEntities.h"
#include "client/battle/input/layouts/UIBattleLayouts.h"
#include "client/battle/input/targeting/Selectors.h"
#include "client/battle/input/targeting/Submitters.h"
#include "client/battle/selection/RangeMarks.h"
#include "client/battle/selection/UnitSelection.h"
#include "client/battle/units/ClientUnitHelper.h"
#include "shared/battle/rules/HeroTypes.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/WeaponType.h"

namespace zarn::view {

namespace {

using BattleMap3DUtils::LogicSizeToWorldSize;
using EntityUtils::NormalizePrototypeId;

/// Nobody is left to do it, but the tap that aims may be on its way.
void LeaveWhileAiming() {
    Dispatcher().ActivateLayoutBySelection();
    Gestures().ExpectAim();
}

/// Lasts for as long as any of the selected units can follow the order.
template <int kSpecType>
class UIBattleLayoutUnitTargeting : public ListedLayout {
 public:
    using ListedLayout::ListedLayout;

    void OnPostActivate(const std::any&) override {
        HVLogger::Assert(PlayerSelection().SelectionType() == UnitSelectionType::Units,
                         "ObserverSelectedUnits::No selected units");
        if (SelectedUnitsThatCan(kSpecType).empty())
            HVLogger::Error("ObserverSelectedUnits::No observable units");
    }

    void UpdateLayout() override {
        if (!Dispatcher().NewActiveLayout() && SelectedUnitsThatCan(kSpecType).empty()) LeaveWhileAiming();
    }
};

class UIBattleLayoutUnitBombardTargeting final
    : public UIBattleLayoutUnitTargeting<UnitStateSpecType::SPEC_BOMBARD> {
 public:
    using UIBattleLayoutUnitTargeting::UIBattleLayoutUnitTargeting;

    void UpdateLayout() override {
        Gunners gunners;
        for (const ClientUnit* unit : SelectedUnitsThatCan(UnitStateSpecType::SPEC_BOMBARD)) {
            if (const WeaponType* const weapon = ClientUnitHelper::GetBombardWeaponType(*unit))
                gunners.emplace_back(unit, weapon);
        }
        ShowRanges(std::move(gunners));
        UIBattleLayoutUnitTargeting::UpdateLayout();
    }

    void OnDeactivate(HudElements& deactivateElements) override {
        BattleHud().CountStatistic("UIAttackAreaTap");
        ShowRanges({});
        ListedLayout::OnDeactivate(deactivateElements);
    }

 private:
    using Gunners = std::vector<std::pair<const ClientUnit*, const WeaponType*>>;

    void ShowRanges(Gunners gunners) {
        if (gunners == m_gunners) return;
        m_gunners = std::move(gunners);
        m_ranges.Clear();
        for (const auto& [unit, weapon] : m_gunners) {
            m_ranges.AddCircle(unit->GetTransform(), LogicSizeToWorldSize(weapon->DistanceMin),
                               Mark::Refused);
            m_ranges.AddCircle(unit->GetTransform(), LogicSizeToWorldSize(weapon->DistanceOriginal),
                               Mark::Range);
        }
    }

    Gunners m_gunners;
    GroundMarkSet m_ranges;
};

class UIBattleLayoutHeroAbilityTargeting final : public ListedLayout {
 public:
    using ListedLayout::ListedLayout;

    void OnPostActivate(const std::any& argument) override {
        const auto [hero, ability] = std::any_cast<HeroAbilityTargetingArgs>(argument);
        m_unit = hero->EntityReference();
        if (std::unique_ptr<AbstractSelector> selector = SelectorOf(*hero, *ability))
            GestureHandlers().SelectorTargeting.Initiate(
                std::make_unique<HeroAbilitySubmitter>(*hero, *ability), std::move(selector), false);
        m_unitFollowRadius.AddCircle(hero->GetTransform(), RangeOf(*ability), Mark::Allowed);
    }

    void UpdateLayout() override {
        const auto* const hero = m_unit ? static_cast<ClientUnit*>(m_unit->TryGetEntity()) : nullptr;
        if (!Dispatcher().NewActiveLayout() && (!hero || !hero->IsExists() || hero->IsDead()))
            LeaveWhileAiming();
    }

    void OnDeactivate(HudElements& deactivateElements) override {
        ListedLayout::OnDeactivate(deactivateElements);
        m_unitFollowRadius.Clear();
        m_unit.reset();
    }

 private:
    static Reach ReachOf(const ClientUnit& hero, const AbilityType& ability) {
        constexpr int kHeroWithPinpointAbility = 52;
        if (NormalizePrototypeId(hero.Prototype().Id) == kHeroWithPinpointAbility) return {0.25f};
        return view::ReachOf(ability);
    }

    static std::unique_ptr<AbstractSelector> SelectorOf(ClientUnit& hero, const AbilityType& ability) {
        const SelectorType& type = *ability.Selector;
        switch (type.Selector) {
            case SelectorTypeEnum::NONE:
                return nullptr;
            case SelectorTypeEnum::CIRCLE:
                return std::make_unique<CircleSelector>(type, ReachOf(hero, ability));
            case SelectorTypeEnum::CONE:
                return std::make_unique<ConeSelector>(type, hero, RangeOf(ability),
                                                      2 * ability.Weapon->EffectValue);
            case SelectorTypeEnum::POINT:
                return std::make_unique<PointSelector>(type);
            default:
                throw ArgumentOutOfRangeException(fmt::format("No ability is aimed by {}", type.Selector));
        }
    }

    std::optional<ClientEntityReference> m_unit;
    GroundMarkSet m_unitFollowRadius;
};

class UIBattleLayoutScrollTargeting final : public ListedLayout {
 public:
    using ListedLayout::ListedLayout;

    void OnPostActivate(const std::any& argument) override {
        const ScrollType& scroll = *std::any_cast<ScrollTargetingArgs>(argument).Prototype;
        if (scroll.Act1 != ScrollActEnum::FOG_OPENER) m_scrollDefences.emplace(BattleSideRelation::Hostile);
        Aim(scroll, *scroll.Selector);
    }

    void UpdateLayout() override {
        if (m_scrollDefences) m_scrollDefences->Update();
    }

    void OnDeactivate(HudElements& deactivateElements) override {
        ListedLayout::OnDeactivate(deactivateElements);
        m_scrollDefences.reset();
    }

 private:
    static std::unique_ptr<AbstractSelector> AreaOf(const ScrollType& scroll, const SelectorType& type) {
        if (scroll.Act1 == ScrollActEnum::TRAP) return std::make_unique<SquareSelector>(type, scroll.Radius);
        return std::make_unique<CircleSelector>(type, ReachOf(scroll));
    }

    static void Aim(const ScrollType& scroll, const SelectorType& type) {
        using std::make_unique;
        GHSelectorTargeting& handler = GestureHandlers().SelectorTargeting;
        const bool canCastUnderFog = scroll.Act1 == ScrollActEnum::FOG_OPENER;
        switch (type.Selector) {
            case SelectorTypeEnum::CIRCLE:
            case SelectorTypeEnum::TURRET:
                return handler.Initiate(make_unique<ScrollSubmitter>(scroll), AreaOf(scroll, type),
                                        canCastUnderFog);
            case SelectorTypeEnum::POINT:
                return handler.Initiate(make_unique<ScrollSubmitter>(scroll),
                                        make_unique<PointSelector>(type), false);
            case SelectorTypeEnum::MIRROR:
                return handler.Initiate(make_unique<MirrorSubmitter>(scroll),
                                        make_unique<EntitySelector>(type), false);
            case SelectorTypeEnum::ENTITY:
                return handler.Initiate(make_unique<EntitySubmitter>(scroll),
                                        make_unique<EntitySelector>(type), false);
            default:
                throw ArgumentOutOfRangeException(fmt::format("No scroll is aimed by {}", type.Selector));
        }
    }

    std::optional<ScrollDefenceMarks> m_scrollDefences;
};

}  // namespace

void AddTargetingLayouts(UIBattleLayouts& layouts) {
    using enum HudElement;
    using Type = GUIBattleLayoutType;
    using Id = LocalizationStringIds;
    UIBattleGestureHandlers& handlers = GestureHandlers();
    const HudElements ofOrders = AskingPanels({ArmyButton, FleetButton, CancelButton, InfoMessage}),
                      ofSpells = AskingPanels({ArmyButton, FleetButton, CancelToggle, InfoMessage});
    layouts.Add<UIBattleLayoutUnitTargeting<UnitStateSpecType::SPEC_PATROL>>(
        BattleLayout::UnitPatrolTargeting, {.Name = "UIBattleLayoutUnitPatrolTargeting",
                                            .Type = Type::UnitPatrolTargeting,
                                            .Handler = &handlers.UnitPatrolTargeting,
                                            .Switched = ofOrders,
                                            .Message = Id::SPECIFY_TWO_PATROL_POINTS});
    layouts.Add<UIBattleLayoutUnitBombardTargeting>(BattleLayout::UnitBombardTargeting,
                                                    {.Name = "UIBattleLayoutUnitBombardTargeting",
                                                     .Type = Type::UnitBombardTargeting,
                                                     .Handler = &handlers.UnitBombardTargeting,
                                                     .Switched = ofOrders,
                                                     .Message = Id::SPECIFY_FIRE_POINT});
    layouts.Add<UIBattleLayoutHeroAbilityTargeting>(BattleLayout::HeroAbilityTargeting,
                                                    {.Name = "UIBattleLayoutHeroAbilityTargeting",
                                                     .Type = Type::UnitHeroAbilityTargeting,
                                                     .Switched = ofSpells,
                                                     .Message = Id::SPECIFY_PLACE_TO_USE_ABILITY});
    layouts.Add<UIBattleLayoutScrollTargeting>(BattleLayout::ScrollTargeting,
                                               {.Name = "UIBattleLayoutScrollTargeting",
                                                .Type = Type::ScrollTargeting,
                                                .Switched = ofSpells,
                                                .Message = Id::SPECIFY_PLACE_TO_USE_SCROLL});
}

}  // namespace zarn::view
