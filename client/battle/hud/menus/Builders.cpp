#include "client/battle/hud/menus/Builders.h"

#include "client/battle/entities/BattleEntities.h"
#include "client/battle/hud/GUIBattleSwitcher.h"
#include "client/battle/hud/UIBattleStatistics.h"
#include "client/battle/hud/menus/BuildingOffers.h"
#include "client/battle/input/gestures/GestureManager.h"
#include "client/battle/input/layouts/LayoutArguments.h"
#include "client/battle/input/layouts/UIBattleDispatcher.h"
#include "client/battle/map/ClientMapInstance.h"
#include "client/gui/elements/UIToggle.h"
#include "client/gui/lists/FillRow.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/scene/TemplateFile.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/UnitType.h"

namespace zarn::view {
namespace {

using namespace ClientBuildingHelper;
using Id = LocalizationStringIds;

const TemplateClass<UIBattleUnitBuilder> kUnitBuilder;
const TemplateClass<UIBattleBuildingBuilder> kBuildingBuilder;
const TemplateClass<UIBattleBuildEntity> kBuildEntity;

void SetRallyPoint(RallyPointShowCategory category) {
    if (category == RallyPointShowCategory::Ground)
        CountUse(UIBattleStatisticsEnum::UIGlobalRallyPointButton);
    Dispatcher().ActivateLayout(BattleLayout::BuildingRallyPointSet, GHRallyPointSetArgs{category});
}

}  // namespace

void UIBattleMenu::OnCreated() {
    for (int filter = 0; UIToggle * tab : PartsNamed<UIToggle>(*this, "Filter"))
        tab->OnToggleChanged.Add(this, [this, own = filter++](UIToggle&, bool) { OnToggleSelected(own); });
}

void UIBattleMenu::OnEnabled() {
    UIElement::OnEnabled();
    OnToggleSelected(m_filter);
}

void UIBattleMenu::OnToggleSelected(int filter) {
    if (std::exchange(m_filter, filter) != filter) m_scrollRect->SetScrolled({0, 0});
    for (int own = 0; UIToggle * tab : PartsNamed<UIToggle>(*this, "Filter"))
        tab->SetIsToggled(own++ == filter);
    Initiate();
}

void UIBattleMenu::OfferFilters(const std::set<int>& kinds) const {
    const std::vector<UIToggle*> tabs = PartsNamed<UIToggle>(*this, "Filter");
    for (int kind = 1; kind < std::ssize(tabs); ++kind) tabs[kind]->SetInteractive(kinds.contains(kind));
    m_filters->SetActive(std::ranges::count_if(tabs, &UIToggle::Interactive) > 1);
}

// Units

void UIBattleUnitBuilder::OnCreated() {
    UIBattleMenu::OnCreated();
    m_rallyPointGround->OnSinglePressEvent.Add(this, [] { SetRallyPoint(RallyPointShowCategory::Ground); });
    m_rallyPointWater->OnSinglePressEvent.Add(this, [] { SetRallyPoint(RallyPointShowCategory::Water); });
    Entities().OwnSide().OnBuildingCountChanged.Add(this,
                                                    &UIBattleUnitBuilder::UpdateRallyPointButtonsInteractive);
}

bool UIBattleUnitBuilder::IsScrollingEnabled() const { return UISwitcher().BuilderUnitScrollingEnable(); }

void UIBattleUnitBuilder::Initiate() {
    const bool hasFleet = ClientMapInstance::Instance->IsFleetAvailable;
    std::vector<const UnitType*> types;
    std::set<int> tiers;
    for (const auto& [id, type] : Entities().OwnSide().UnitPrototypes) {
        if (type->AvailableEnum != EntityAvailableEnum::AVAILABLE || type->Hero()) continue;
        tiers.insert(type->Tier);
        const bool fitsMap = hasFleet || type->Category != UnitCategoryEnum::SHIP;
        if (type->Barracks.Count() > 0 && fitsMap) types.push_back(type.get());
    }
    SortOffers(types, IsUnitAvailable);
    std::erase_if(types, [this](const UnitType* type) { return !IsLetThrough(type->Tier); });
    OfferFilters(tiers);
    FillRow("Hud/Menus/UnitEntity", types, m_typePooledItems, Content(),
            [](const UnitType* type, auto& card) { card.Initiate(*type); });
    UpdateRallyPointButtonsInteractive();
}

void UIBattleUnitBuilder::UpdateRallyPointButtonsInteractive() {
    if (!IsActive()) return;
    GUIUtils::SetButtonInteractive(*m_rallyPointGround, IsTrainingBuildingsAvailable(false),
                                   Id::BUILD_PRODUCTION_BUILDING);
    m_rallyPointWater->Object().SetActive(ClientMapInstance::Instance->IsFleetAvailable);
    GUIUtils::SetButtonInteractive(*m_rallyPointWater, IsTrainingBuildingsAvailable(true),
                                   Id::BUILD_SHIPYARD);
}

// Buildings

bool UIBattleBuildingBuilder::IsScrollingEnabled() const {
    return UISwitcher().BuilderBuildScrollingEnable();
}

void UIBattleBuildingBuilder::Initiate() {
    const bool hasFleet = ClientMapInstance::Instance->IsFleetAvailable;
    std::vector<const BuildingType*> types;
    std::set<int> categories;
    for (const auto& [id, type] : Entities().OwnSide().BuildingPrototypes) {
        categories.insert(std::to_underlying(type->Category));
        const bool isOffered =
            IsResearched(*type) && !BuildingsFilter.contains(type->Id) && (hasFleet || !type->Shipyard());
        if (isOffered) types.push_back(type.get());
    }
    SortOffers(types, [](const BuildingType& type) { return IsAccessibleLevelPrototype(*type.Levels[0]); });
    std::erase_if(types, [this](const BuildingType* type) {
        return !IsLetThrough(std::to_underlying(type->Category));
    });
    OfferFilters(categories);
    FillRow("Hud/Menus/BuildEntity", types, m_typePooledItems, Content(),
            [](const BuildingType* type, auto& card) { card.Initiate(*type); });
}

void UIBattleBuildEntity::Initiate(const BuildingType& prototype) {
    m_prototype = &prototype;
    Object().Name = fmt::format("button_building_entity_{}", prototype.Id);
    Present(prototype.Id, prototype.Name, prototype.Description, prototype.ModelName);
}

ResourceLack UIBattleBuildEntity::ShowCost() const {
    const BuildingCost cost = CalcBuildingCost(*m_prototype);
    return UIBattleCard::ShowCost(cost.Gold, cost.Lumber);
}

void UIBattleBuildEntity::Refresh() {
    ShowCost();
    ShowCount(CalcBuildingsAndPlans(*m_prototype));
    ShowLimit();
    SetAvailable(IsAccessibleLevelPrototype(*m_prototype->Levels[0]));
}

/// Only for a type that some level of the headquarters limits.
void UIBattleBuildEntity::ShowLimit() const {
    constexpr const char* INFINITY_STR = "∞";
    constexpr Color kReached{0.8f, 0.27058825f, 0.27058825f};
    const BuildingLevelType& level = *m_prototype->Levels[0];
    const int limit = CalcBuildingCountLimit(level),
              count = CalcBuildingsByLevelIncludeProcessed(*m_prototype, 0);
    m_limit->Object().SetActive(level.HqCount.Count() > 0);
    m_limit->SetText(limit == kUnlimitedCount ? INFINITY_STR : fmt::format("{}/{}", count, limit));
    m_limit->Color = limit == kUnlimitedCount || count < limit ? Color{1, 1, 1} : kReached;
}

void UIBattleBuildEntity::OnClick() {
    Gestures().ExpectAim();
    if (UIBattleHelper::CheckBuildingLevelAvailableWithFeedback(m_prototype->Levels[0].get())) return;
    if (UIBattleHelper::CheckResourcesWithFeedback(ShowCost())) return;
    Dispatcher().ActivateLayout(BattleLayout::BuildingSet, GHBuildingSetArgs{m_prototype});
}

}  // namespace zarn::view
