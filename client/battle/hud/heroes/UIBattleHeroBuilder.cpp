#include "client/battle/entities/BattleEntities.h"
#include "client/battle/heroes/BattleHeroes.h"
#include "client/battle/hud/UIBattle.h"
#include "client/battle/hud/heroes/UIBattleHeroGroup.h"
#include "client/battle/hud/menus/Builders.h"
#include "client/battle/input/layouts/UIBattleDispatcher.h"
#include "client/battle/logic/AICommandHelper.h"
#include "client/gui/lists/FillRow.h"
#include "platform/scene/TemplateFile.h"
#include "shared/battle/rules/UnitType.h"

namespace zarn::view {

namespace {

using namespace ClientBuildingHelper;
using namespace UIBattleHelper;

/// A press calls that hero into the slot that has opened the menu.
class UIBattleHeroEntity final : public UIBattleUnitCard {
 public:
    void Initiate(const UnitType& unitType) { Present(unitType); }

 private:
    void Refresh() override {
        ShowCost();
        SetAvailable(IsUnitAvailable(*m_unitType) && IsHeroAvailable(*m_unitType));
        ShowTraining(GetTotalTrainingCount(*m_unitType, GetBuildingsByUnitType(*m_unitType)));
    }

    void OnClick() override {
        if (CheckUnitAvailableWithFeedback(*m_unitType) ||
            CheckHeroAvailableWithFeedback(HeroesController().AltarPrototype(), *m_unitType) ||
            CheckResourcesWithFeedback(ShowCost()))
            return;
        const Live<UIBattleHeroSlot>& slot = Hud().Widget<UIBattleHeroGroup>().LastHeroSlot;
        if (!slot) return;
        AICommandHelper::SendBuildingBuyHero({}, m_unitType->Id, true, slot->Index);
        Dispatcher().ActivateLayoutBySelection();
    }

    void OnDeleteClick() override {
        if (!GetBuildingsByUnitType(*m_unitType).empty())
            AICommandHelper::SendBuildingCancelBuyUnit({}, m_unitType->Id);
    }
};

/// Every hero that the side can call, by tiers.
class UIBattleHeroBuilder final : public UIBattleMenu {
 private:
    bool IsScrollingEnabled() const override { return true; }

    /// Heroes' tiers count from 0, which is the filter that lets all through.
    static int FilterOf(const UnitType& type) { return type.Tier + 1; }

    void Initiate() override {
        std::vector<const UnitType*> types;
        std::set<int> tiers;
        for (const auto& [id, type] : Entities().OwnSide().UnitPrototypes) {
            if (type->AvailableEnum != EntityAvailableEnum::AVAILABLE || !type->Hero()) continue;
            tiers.insert(FilterOf(*type));
            types.push_back(type.get());
        }
        SortOffers(types, IsUnitAvailable);
        std::erase_if(types, [this](const UnitType* type) { return !IsLetThrough(FilterOf(*type)); });
        OfferFilters(tiers);
        FillRow("Hud/Heroes/HeroEntity", types, m_typePooledItems, Content(),
                [](const UnitType* type, auto& card) { card.Initiate(*type); });
    }

    std::vector<Live<UIBattleHeroEntity>> m_typePooledItems;
};

const TemplateClass<UIBattleHeroEntity> kHeroEntity;
const TemplateClass<UIBattleHeroBuilder> kHeroBuilder;

}  // namespace

}  // namespace zarn::view
