#include "server/game/GameServer.h"
#include "shared/battle/rules/BuildingLevelType.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountArmy.h"
#include "shared/protocol/account/League.h"
#include "shared/protocol/account/UserConfiguration.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/economy/Upgrade.h"

namespace zarn::server {
namespace {

constexpr int kFactionIds = 1000;  // from one faction's divisions to the other's

/// Whether the player's division, or a lower one, opens what the card stands for. Scrolls serve both
/// factions.
bool HasReached(const Account& account, const CardType& card) {
    const int light = account.AccountLightFactionInfo->Division->Id % kFactionIds;
    const int dark = account.AccountDarkFactionInfo->Division->Id % kFactionIds;
    const int reached = card.Type == CardTypeEnum::SCROLL    ? std::max(light, dark)
                        : card.Faction == FactionEnum::LIGHT ? light
                                                             : dark;
    return card.Division % kFactionIds <= reached;
}

/// What is opened begins with its first level, and is new unless the whole account is.
class Opener {
 public:
    Opener(Account& account, const Content& rules)
        : m_units(*account.Units),
          m_buildings(*account.Buildings),
          m_scrolls(*account.Scrolls),
          m_rules(rules),
          m_isNewAccount(m_units.OpenUnits.IsEmpty()) {}

    void Open(const Ref<UpgradeLevel>& first) {
        switch (first->Type) {
            case UpgradeTypeEnum::UNIT:
                return OpenUnit(m_rules.Find<UnitType>(first->OwnerId), first);
            case UpgradeTypeEnum::BUILDING:
                return OpenBuilding(*m_rules.Find<BuildingType>(first->OwnerId), first);
            case UpgradeTypeEnum::SCROLL:
                return OpenScroll(m_rules.Find<ScrollType>(first->OwnerId), first);
        }
    }

 private:
    void OpenUnit(const Ref<UnitType>& unit, const Ref<UpgradeLevel>& first) {
        if (!m_units.OpenUnits.Add(unit)) return;
        m_units.Units.Add(first);
        if (!m_isNewAccount) m_units.NewUnits.Add(unit);
        if (const int child = unit->ChildUnitIfExist()) m_units.OpenUnits.Add(m_rules.Find<UnitType>(child));
    }
    void OpenBuilding(const BuildingType& building, const Ref<UpgradeLevel>& first) {
        for (const Ref<BuildingLevelType>& level : building.Levels) {
            if (!m_buildings.OpenBuildings.Add(level)) continue;
            if (level == building.Levels[0]) m_buildings.Buildings.Add(first);
            if (!m_isNewAccount) m_buildings.NewBuildings.Add(level);
        }
    }
    void OpenScroll(const Ref<ScrollType>& scroll, const Ref<UpgradeLevel>& first) {
        if (!m_scrolls.OpenScrolls.Add(scroll)) return;
        m_scrolls.Scrolls.Add(first);
        if (!m_isNewAccount) m_scrolls.NewScroll.Add(scroll);
    }

    AccountUnits& m_units;
    AccountBuildings& m_buildings;
    AccountScrolls& m_scrolls;
    const Content& m_rules;
    const bool m_isNewAccount;
};

void OpenArmy(GameServer& server, Account& account) {
    Opener opener(account, server.Rules);
    for (const Ref<UpgradeLevel>& level : server.Rules.All<UpgradeLevel>()) {
        if (level->Level == 1 && HasReached(account, *level->Card)) opener.Open(level);
    }
}

/// Items have three levels; who wears them needs level 5 for the last one.
Ref<EquipmentConfiguration> LimitsOfEquipment() {
    constexpr int kFirstLevel = 1, kLastLevel = 3, kWearersLevel = 5;
    const Ref<EquipmentConfiguration> limits = New<EquipmentConfiguration>();
    limits->CommonMaxLvl = limits->RareMaxLvl = limits->EpicMaxLvl = kLastLevel;
    for (const RarityEnum rarity : {RarityEnum::NORMAL, RarityEnum::RARE, RarityEnum::UNIQUE})
        limits->RarityConfigs.Add(rarity, New<RarityConfig>(kFirstLevel, kLastLevel, kWearersLevel));
    return limits;
}

const Feature kArmy{{
    .Switches = {CommonFeature::EQUIPMENT_MAX_UPGRADE},
    .OnLogon = &OpenArmy,
    .Configure =
        [](GameServer&, UserConfiguration& configuration) {
            configuration.EquipmentConfiguration = LimitsOfEquipment();
        },
}};

}  // namespace
}  // namespace zarn::server
