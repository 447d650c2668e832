/*
 * Tests how upgrades, equipment, sets and scrolls of an account turn into bonuses and states of
 * its entities. The fixture empties the standard upgrade and equipment rules and puts in small
 * ones with easily recognised numbers. A typical test edits the account, calls LogOn so that the
 * repositories load it, changes the army through PersistentEntitiesManipulator, and reads the
 * outcome back with Bonus. Edits to the rules or the account therefore belong before LogOn. One
 * test puts the standard rules back to compare the client's sums with the server's.
 */
#include <gmock/gmock.h>

#include "client/data/army/ClientUpgradesUtils.h"
#include "client/data/army/EntityCategoryUpgradesData.h"
#include "client/data/army/EntityResolver.h"
#include "client/data/army/PersistentAccountScrollsRepository.h"
#include "client/data/army/PersistentEntitiesManipulator.h"
#include "client/data/army/PersistentEntityStatesModel.h"
#include "client/data/army/PersistentEquipmentSetsData.h"
#include "client/data/army/SimpleNestedEntityFinder.h"
#include "client/data/testing/TestAppWithData.h"
#include "core/collections/DictionaryUtils.h"
#include "core/testing/TestLog.h"
#include "server/content/Content.h"
#include "server/content/Loadout.h"
#include "shared/battle/rules/BuildingLevelType.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitStateType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/battle/rules/WeaponType.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountArmy.h"
#include "shared/protocol/economy/AccountNotifications.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/economy/FunctionDescriptor.h"
#include "shared/protocol/economy/Upgrade.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"

namespace zarn {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

// Passed in place of a slot index to mean the storage.
constexpr int kStorage = EquipmentItemEventArgs::kStorage;

/// A unit with four levels, which add 1, 10, 100 and 1000 to its life, and rules of equipment that a test
/// fills.
class ArmyDataTest : public testing::Test {
 protected:
    // The members are initialized before this body runs, so the standard copies already hold the
    // full rules when the live ones are cleared here.
    ArmyDataTest() {
        m_app.Meta->UpgradeLevels.Clear();
        const Ref<CardType> card = New<CardType>();
        card->Type = CardTypeEnum::UNIT;
        card->EntityId = m_unit->Id;
        int life = 1;
        for (const int level : {1, 2, 3, 4}) {
            m_levels.push_back(AddLevel(UpgradeTypeEnum::UNIT, m_unit->Id, level, card));
            // The exchange hands out the old value and stores ten times it, giving 1, 10, 100 and
            // 1000. Each sum thus shows which levels were counted: 11 means levels 1 and 2.
            m_levels.back()->Actions = Add("Life", std::exchange(life, life * 10));
        }
        m_app.Equipment->EquipmentLevelTypes.Clear();
        m_app.Equipment->EquipmentLevelSets.Clear();
    }

    Ref<UpgradeLevel> AddLevel(UpgradeTypeEnum type, int ownerId, int level, Ref<CardType> card) {
        const Ref<UpgradeLevel> made = m_app.Meta->UpgradeLevels.Add(New<UpgradeLevel>());
        // Unique as long as levels stay below 100: owner 7 at level 3 gets 703.
        made->Id = 100 * ownerId + level;
        made->Type = type;
        made->OwnerId = ownerId;
        made->Level = level;
        made->Card = std::move(card);
        return made;
    }
    // The change always targets m_unit, even when it is attached to a level or an item of
    // something else.
    Array<Ref<FunctionDescriptor>> Add(const char* field, int value, const char* function = "add") {
        const Ref<FunctionDescriptor> descriptor = New<FunctionDescriptor>();
        descriptor->FunctionName = function;
        descriptor->FieldName = field;
        descriptor->EntityType = UnitType::Record.Id;
        descriptor->EntityId = m_unit->Id;
        descriptor->Value = value;
        return {descriptor};
    }
    /// A piece of set 5 for the unit.
    Ref<EquipmentLevelType> AddItem(int id, int category, int level, int armor) {
        const Ref<EquipmentLevelType> item =
            m_app.Equipment->EquipmentLevelTypes.Add(New<EquipmentLevelType>());
        item->Id = id;
        item->Type = CardTypeEnum::UNIT;
        item->Level = level;
        item->Category = New<EquipmentCategory>();
        item->Category->Id = category;
        const Ref<EquipmentActions> forOther = New<EquipmentActions>(), actions = New<EquipmentActions>();
        // A decoy for another wearer. If the actions of the wrong type were used, 777 would show
        // up in the armor.
        forOther->Actions = Add("Armor", 777);
        actions->SetId = 5;
        actions->Actions = Add("Armor", armor);
        item->ActionsByTypeId = {{987654, forOther}, {m_unit->Id, actions}};
        return item;
    }
    // All levels of set 5 change Gold, which the pieces from AddItem leave alone, so Gold shows
    // the set's bonus by itself.
    void AddSetLevel(int level, int gold) {
        const Ref<EquipmentLevelSet> set = m_app.Equipment->EquipmentLevelSets.Add(New<EquipmentLevelSet>());
        set->SetId = 5;
        set->Level = level;
        set->Actions = Add("Gold", gold);
    }
    // Replaces all worn equipment in the account, so it is called before LogOn.
    void Wear(EquipmentSlots slots) {
        m_account.Equipment->EquipmentsOnByTypeAndEntityId = {{CardTypeEnum::UNIT, {{m_unit->Id, slots}}}};
    }

    int Bonus(const char* field) {
        // Adds up the three separate sources of a bonus; a field that no item or set touches
        // counts as 0.
        const EntityField key{UnitType::Record.Id, m_unit->Id, field};
        const auto& states = m_app.Get<PersistentEntityStatesModel>();
        return states.GetUpgradedField(key) + states.GetEquipmentField(key).value_or(0) +
               states.GetEquipmentSetField(key).value_or(0);
    }
    PersistentEntitiesManipulator& Army() { return m_app.Get<PersistentEntitiesManipulator>(); }
    PersistentEquipmentData& Equipment() { return m_app.Get<PersistentEquipmentData>(); }
    ClientUpgradesUtils& Utils() { return m_app.Get<ClientUpgradesUtils>(); }

    // Declared before the app, so it exists while the app is built and outlives it.
    TestLog m_log;
    TestAppWithData m_app;
    // Must stay below m_app, which it copies, and is what lets a test undo the clearing in the
    // constructor.
    const MetaDictionary m_standardMeta = *m_app.Meta;
    const EquipDictionary m_standardEquipment = *m_app.Equipment;
    Account& m_account = *m_app.Profile->Account;
    const Ref<UnitType> m_unit = m_app.BattleRules->UnitTypes[0];
    std::vector<Ref<UpgradeLevel>> m_levels;
};

TEST_F(ArmyDataTest, AUnitHasTheBonusesOfAllLevelsThatItHasReached) {
    // Levels 3 and 2 are listed, out of order and without level 1. The sum of 111 shows that the
    // highest one counts and brings all lower ones with it.
    m_account.Units->Units = {m_levels[2], m_levels[1]};
    m_app.LogOn();
    EXPECT_EQ(Utils().GetLastAppliedUpgradeLevel(*m_unit), 3);
    EXPECT_EQ(Utils().GetNextUpgrade(*m_unit), m_levels[3]);
    EXPECT_EQ(Bonus("Life"), 111);

    std::vector<std::pair<std::optional<int>, std::optional<int>>> changes;
    const Subscription told = Army().OnUpgradeChanged.Subscribe([&](const UpgradeChangedData& change) {
        EXPECT_EQ(change.Entity, m_unit);
        changes.emplace_back(change.OldUpgradeLvl, change.NewUpgradeLvl);
    });
    // Each step sets the level outright, upwards or downwards. Level 9 does not exist and leaves
    // no bonus, and an empty level takes all of them away.
    const std::pair<std::optional<int>, int> steps[] = {{4, 1111}, {4, 1111}, {2, 11},
                                                        {9, 0},    {1, 1},    {{}, 0}};
    for (const auto& [level, life] : steps) {
        Army().AddAppliedUpgrade(m_unit, level);
        EXPECT_EQ(Bonus("Life"), life) << level.value_or(0);
    }
    // Six steps give six notices, so setting level 4 a second time is reported as well.
    EXPECT_EQ(changes.size(), 6u);
    EXPECT_EQ(changes[2], std::pair(std::optional(4), std::optional(2)));
    // After the last step no level is applied, so the next one is the first again.
    EXPECT_EQ(Utils().GetNextUpgrade(*m_unit), m_levels[0]);
}

TEST_F(ArmyDataTest, AFaultyLevelTakesNoOtherBonusAway) {
    // This level cannot be applied with such a function. It stands first in the account, so an
    // error that stopped the loop would also lose the Gold that follows.
    m_levels[0]->Actions = Add("Life", 5, "perc");
    m_account.Units->Units = {m_levels[0]};
    const Ref<UnitType> other = m_app.BattleRules->UnitTypes[1];
    const Ref<UpgradeLevel> level = AddLevel(UpgradeTypeEnum::UNIT, other->Id, 1, m_levels[0]->Card);
    // The level belongs to another unit, but its action raises the Gold of m_unit, where Bonus
    // looks for it.
    level->Actions = Add("Gold", 7);
    m_account.Units->Units.Add(level);
    m_app.LogOn();
    EXPECT_EQ(Bonus("Gold"), 7);
    EXPECT_THAT(m_log.Entries, Contains(HasSubstr("Can not recalculate applied upgrade")));
}

TEST_F(ArmyDataTest, AnItemMovesBetweenTheStorageAndItsSlot) {
    const Ref<EquipmentLevelType> helmet = AddItem(1, 1, 1, 5), crown = AddItem(2, 1, 1, 8),
                                  better = AddItem(3, 1, 2, 20), missing = AddItem(4, 1, 1, 50);
    // This link is what makes the better item the next one after the crown.
    better->UpgradeRequirement = crown->Id;
    AddSetLevel(1, 3);
    // The missing item is listed with an amount of 0, so it is known but cannot be taken.
    m_account.Equipment->Equipments = {{helmet, 2}, {crown, 1}, {missing, 0}};
    m_app.LogOn();
    EXPECT_EQ(Equipment().GetNextEquipment(*crown), better);
    // With nothing worn the first slot is offered. Once the helmet sits in slot 1, the crown is
    // sent there too, although slot 0 is free, because both have category 1.
    EXPECT_EQ(WornEquipment::FindAvailableSlotForItem(*Equipment().GetSlots(*m_unit), *helmet), 0);
    Army().ItemPutOn(m_unit, helmet, 1);
    EXPECT_EQ(WornEquipment::FindAvailableSlotForItem(*Equipment().GetSlots(*m_unit), *crown), 1);
    // The storage still holds a second helmet and the crown, yet neither is offered while a piece
    // of their category is worn.
    EXPECT_THAT(Equipment().GetStorageItemsForPrototype(*m_unit, *Equipment().GetSlots(*m_unit)),
                ElementsAre());

    std::vector<std::pair<EquipmentActionType, int>> changes;
    const Subscription told = Army().OnItemsChanged.Subscribe([&](const EquipmentItemEventArgs& change) {
        changes.emplace_back(change.ActionType, change.EquipmentLevelType->Id);
    });
    // Five refusals: an item with none in stock, a slot past the last index 2, taking off and
    // upgrading an item that slot 0 does not hold, and removing one that the storage lacks. Each
    // must fail before it changes or announces anything.
    EXPECT_ANY_THROW(Army().ItemPutOn(m_unit, missing, 1));
    EXPECT_ANY_THROW(Army().ItemPutOn(m_unit, crown, 3));
    EXPECT_ANY_THROW(Army().ItemPutOff(m_unit, crown, 0));
    EXPECT_ANY_THROW(Army().UpgradeItemInSlot(m_unit, crown, better, 0));
    EXPECT_ANY_THROW(Army().RemoveItem(m_unit, missing, kStorage));
    EXPECT_TRUE(changes.empty());
    EXPECT_EQ(Bonus("Armor"), 5);

    // The crown pushes the helmet out of slot 1. The helmet's count goes back from 1 to 2, and the
    // crown's entry disappears with its last piece.
    Army().ItemPutOn(m_unit, crown, 1);
    EXPECT_EQ(Bonus("Armor"), 8);
    EXPECT_EQ(Equipment().EquipmentStorage()[helmet], 2);
    EXPECT_FALSE(Equipment().EquipmentStorage().Contains(crown));
    // The better item was never in the storage; the upgrade puts it in place of the crown.
    Army().UpgradeItemInSlot(m_unit, crown, better, 1);
    EXPECT_EQ(Bonus("Armor"), 20);
    Army().RemoveItem(m_unit, better, 1);
    EXPECT_EQ(Bonus("Armor"), 0);
    using enum EquipmentActionType;
    // The helmet's first putting on came before the subscription and is absent. A replacement is
    // told as two changes, the old item off before the new one on, and an upgrade carries the id
    // of the new item.
    EXPECT_THAT(changes, ElementsAre(std::pair(PutOff, 1), std::pair(PutOn, 2), std::pair(UpgradeInSlot, 3),
                                     std::pair(Remove, 3)));
}

TEST_F(ArmyDataTest, ACompleteSetCountsAsMuchAsItsLowestPiece) {
    // Added from the highest level to the lowest, so the right level cannot be found just by
    // taking the first entry.
    AddSetLevel(5, 400);
    AddSetLevel(3, 300);
    AddSetLevel(1, 200);
    // The levels are 2, 3 and 5, with a helmet of level 3 to upgrade to. Their armor is 0, so the
    // set alone matters.
    const Ref<EquipmentLevelType> helmet = AddItem(1, 1, 2, 0), boots = AddItem(2, 2, 3, 0),
                                  sword = AddItem(3, 3, 5, 0), better = AddItem(4, 1, 3, 0),
                                  spare = AddItem(5, 4, 1, 0);
    Wear({helmet, boots, nullptr});
    m_account.Equipment->Equipments = {{sword, 1}, {spare, 1}};
    m_app.LogOn();
    auto& sets = m_app.Get<PersistentEquipmentSetsData>();
    const auto levelOf = [&](const Ref<EquipmentLevelType>& item) {
        return sets.SetsDictionary()[*m_unit].SetInfosByItems[item->Id].CurrentLevelSet->Level;
    };
    // The lowest worn piece has level 2, and the highest set level not above it is 1. That level
    // is already known while the third slot is empty, but it gives no Gold yet.
    EXPECT_EQ(levelOf(boots), 1);
    EXPECT_EQ(Bonus("Gold"), 0);
    // Three worn pieces complete the set, although its full data count four.
    EXPECT_EQ(sets.GetFullSetsData()[*m_unit][5].Count(), 4) << "the unit has three slots";

    // All its levels change the same number, and so the first one counts.
    Army().ItemPutOn(m_unit, sword, 2);
    EXPECT_EQ(Bonus("Gold"), 200);
    // The lowest piece rises from level 2 to 3, which reaches the set level 3.
    Army().UpgradeItemInSlot(m_unit, helmet, better, 0);
    EXPECT_EQ(levelOf(boots), 3);
    // Two pieces no longer fill the slots, and the whole set bonus goes, not a part of it.
    Army().ItemPutOff(m_unit, boots, 1);
    EXPECT_EQ(Bonus("Gold"), 0);
}

TEST_F(ArmyDataTest, AFaultyItemIsLeftOutAtTheLogin) {
    AddSetLevel(1, 3);
    const Ref<EquipmentLevelType> foreign = AddItem(1, 1, 1, 5), boots = AddItem(2, 2, 1, 6);
    // Without actions for any wearer the item does not suit the unit.
    foreign->ActionsByTypeId.Clear();
    Wear({foreign, boots});
    m_app.LogOn();
    // The rejected item leaves its slot empty and the boots keep slot 1 instead of moving up. The
    // account listed two slots, and the result has all three.
    EXPECT_THAT(*Equipment().GetSlots(*m_unit), ElementsAre(nullptr, boots, nullptr));
    EXPECT_EQ(Bonus("Armor"), 6);
}

TEST_F(ArmyDataTest, AnotherAccountFindsNothingOfTheLastOne) {
    const Ref<ScrollType> scroll = m_app.BattleRules->Scrolls[0];
    const Ref<EquipmentLevelType> helmet = AddItem(1, 1, 1, 5);
    AddSetLevel(1, 3);
    Wear({helmet});
    m_account.Units->Units = {m_levels[0]};
    // The unit is listed both with a reached level and as a preview, and Preview is the state that
    // is stored.
    m_account.Units->PreviewUnits = {m_unit};
    m_account.Scrolls->ScrollAmount = {{scroll, 3}};
    m_app.LogOn();
    auto& states = m_app.Get<PersistentEntityStatesModel>();
    auto& scrolls = m_app.Get<PersistentAccountScrollsRepository>();
    EXPECT_EQ(states.GetStoredEntityState(*m_unit), EntityAvailabilityState::Preview);
    // The message names only the second scroll, so the first keeps its 3: amounts in a message are
    // merged, not taken as the full list.
    scrolls.OnSetAccountScrolls(SetAccountScrolls({{m_app.BattleRules->Scrolls[1], 4}}));
    EXPECT_EQ(scrolls.ScrollsCount()[scroll->Id], 3);

    // The second login uses the same app and repositories. Whatever they failed to reset from the
    // first account would show in the checks below.
    m_account.Units = New<AccountUnits>();
    m_account.Scrolls = New<AccountScrolls>();
    m_account.Equipment = New<AccountEquipment>();
    m_app.LogOn();
    EXPECT_EQ(states.GetStoredEntityState(*m_unit), EntityAvailabilityState::Blocked);
    EXPECT_EQ(scrolls.ScrollsCount().Count(), 0);
    EXPECT_FALSE(Equipment().IsItemEquipped(helmet, *m_unit));
    EXPECT_EQ(Bonus("Armor") + Bonus("Life"), 0);
}

/// In a battle the server adds by itself what the screens have shown.
TEST_F(ArmyDataTest, TheServerComesToTheSameBonuses) {
    *m_app.Meta = m_standardMeta;
    *m_app.Equipment = m_standardEquipment;
    for (const Ref<UpgradeLevel>& level : m_standardMeta.UpgradeLevels) {
        // Takes at most one level per owner and spreads them: owner 7 gets level 3, owner 10 level
        // 1. An owner without such a level adds nothing.
        if (level->Level != 1 + level->OwnerId % 5) continue;
        auto& levels = level->Type == UpgradeTypeEnum::UNIT       ? m_account.Units->Units
                       : level->Type == UpgradeTypeEnum::BUILDING ? m_account.Buildings->Buildings
                                                                  : m_account.Scrolls->Scrolls;
        levels.Add(level);
    }
    for (const Ref<EquipmentLevelType>& item : m_standardEquipment.EquipmentLevelTypes) {
        if (item->Level != 2) continue;
        // An item may suit several types; the first in its map wears it, so that map must not be
        // empty.
        const int wearer = item->ActionsByTypeId.Data()->first;
        auto& slots = DictionaryUtils::InnerOf(
            DictionaryUtils::InnerOf(m_account.Equipment->EquipmentsOnByTypeAndEntityId, item->Type), wearer);
        slots.Add(item);
    }
    m_app.LogOn();

    const auto& states = m_app.Get<PersistentEntityStatesModel>();
    // The server computes from the same account object and its own standard content, without the
    // client's repositories.
    const FieldDifferences bonuses = server::BonusesOf(m_account, server::Content::Standard());
    // Guards against a comparison that passes because there is almost nothing to compare.
    EXPECT_GT(bonuses.Count(), 100);
    for (const auto& [field, bonus] : bonuses) {
        EXPECT_EQ(bonus, states.GetUpgradedField(field) + states.GetEquipmentField(field).value_or(0) +
                             states.GetEquipmentSetField(field).value_or(0))
            << field.FieldName;
    }
    // The loop above would miss a bonus that only the client has, so the upgraded fields are also
    // checked the other way round.
    for (const auto& [field, bonus] : states.UpgradedFields()) EXPECT_TRUE(bonuses.Contains(field));
}

TEST_F(ArmyDataTest, ABuildingIsWhatTheFirstOfItsLevelsIsThatIsNotBlocked) {
    using enum EntityAvailabilityState;
    // Made directly, without an app or a login, so its states come from the building's levels and
    // the call below.
    PersistentEntityStatesModel states;
    const Ref<BuildingType> building = New<BuildingType>();
    for (const int id : {1, 2, 3}) building->Levels.Add(New<BuildingLevelType>())->Id = id;
    EXPECT_EQ(states.GetEntityState(*building), Blocked);
    // Only the third level is open, and the building takes its state from there.
    building->Levels[2]->AvailableEnum = EntityAvailableEnum::AVAILABLE;
    EXPECT_EQ(states.GetEntityState(*building), Open);
    // The second level now comes before the open third one, so its Preview decides.
    states.SetEntityState(*building->Levels[1], Preview);
    EXPECT_EQ(states.GetEntityState(*building), Preview);
}

TEST_F(ArmyDataTest, AScrollShowsTheExperienceSinceItsLevel) {
    const ScrollType& scroll = *m_app.BattleRules->Scrolls[0];
    const Ref<CardType> card = New<CardType>();
    const Ref<UpgradeLevel> first = AddLevel(UpgradeTypeEnum::SCROLL, scroll.Id, 1, card),
                            second = AddLevel(UpgradeTypeEnum::SCROLL, scroll.Id, 2, card);
    first->ScrollXp = 10;
    second->ScrollXp = 50;
    m_app.LogOn();
    SetAccountScrollXp message;
    message.ScrollId = scroll.Id;
    // The total lies between the thresholds 10 and 50 of the two levels.
    message.ScrollXp = 30;
    m_app.Get<PersistentAccountScrollsRepository>().OnSetScrollsXp(message);
    const auto experienceAt = [&](std::optional<int> level) {
        Army().AddAppliedUpgrade(m_app.BattleRules->Scrolls[0], level);
        const auto [gained, span] = Utils().GetScrollExperience(scroll);
        return std::pair(gained, span);
    };
    // Without a level the total stands for both numbers. At level 1 it is 30 - 10 = 20 gained out
    // of 50 - 10 = 40. At the last level there is no next threshold, so the span repeats the gain,
    // and 30 - 50 = -20 is not cut off at 0.
    EXPECT_EQ(experienceAt({}), std::pair(30, 30));
    EXPECT_EQ(experienceAt(1), std::pair(20, 40));
    EXPECT_EQ(experienceAt(2), std::pair(-20, -20));
}

TEST_F(ArmyDataTest, FindsRecordsInsideOthersAndReadsTheirNumbers) {
    const auto& units = m_app.BattleRules->UnitTypes;
    const auto& buildings = m_app.BattleRules->BuildingTypes;
    // Relies on the standard rules having a unit whose first state is armed; the result is
    // dereferenced without a check.
    const Ref<UnitType> armed =
        *std::ranges::find_if(units, [](const auto& unit) { return unit->States[0]->Weapons.Count() > 0; });
    // More than two levels make Levels[1] neither the first nor the last.
    const Ref<BuildingType> building =
        *std::ranges::find_if(buildings, [](const auto& one) { return one->Levels.Count() > 2; });
    m_app.LogOn();
    const auto& resolver = m_app.Get<EntityResolver>();
    const WeaponType& weapon = *armed->States[0]->Weapons[0];
    // Compares addresses: the resolver must return the very record of the rules, not an equal
    // copy.
    EXPECT_EQ(resolver.GetEntity(WeaponType::Record.Id, weapon.Id).get(), &weapon);
    EXPECT_EQ(resolver.GetValueFromEntity(WeaponType::Record.Id, weapon.Id, "DmgVal1"), weapon.DmgVal1);

    const BuildingLevelType& level = *building->Levels[1];
    const int type = BuildingLevelType::Record.Id;
    // Grades count from 1, so index 1 gives grade 2, while the building itself has none.
    EXPECT_EQ(resolver.GetGradeByEntity(type, level.Id), GradeIndex::_2);
    EXPECT_EQ(resolver.GetGradeByEntity(BuildingType::Record.Id, building->Id), GradeIndex::WithoutGrade);
    EXPECT_EQ(resolver.GetValueFromEntity(type, level.Id, "OpensByDivision"), level.OpensByDivision);
    // A list cannot be read as a number, and an unknown name has no field. The messages must tell
    // the two apart.
    for (const auto& [field, why] : {std::pair("Opens", "array or list"), std::pair("Nothing", "field info"),
                                     std::pair("Weapons", "array or list")}) {
        try {
            resolver.GetValueFromEntity(type, level.Id, field, 1000);
            ADD_FAILURE() << field;
        } catch (const EntityValueResolverException& failure) {
            EXPECT_THAT(failure.what(), HasSubstr(why));
        }
    }
    // For an unknown id the lookup of a record gives null, but the lookup of a grade throws.
    EXPECT_EQ(resolver.GetEntity(type, 987654), nullptr);
    EXPECT_THROW(resolver.GetGradeByEntity(type, 987654), HVKeyNotFoundException);

    const auto find = &SimpleNestedEntityFinder::FindNestedEntity;
    EXPECT_EQ(find(*armed, WeaponType::Record.Id, weapon.Id).get(), &weapon);
    EXPECT_EQ(find(*armed, UnitStateType::Record.Id, armed->States[0]->Id), armed->States[0]);
    EXPECT_EQ(find(*armed, UnitStateType::Record.Id, 987654), nullptr);
    // The level does lie inside the building, but a building is not accepted as the root, so the
    // result is null and an error is logged.
    EXPECT_EQ(find(*building, type, level.Id), nullptr);
    EXPECT_THAT(m_log.Entries, Contains(HasSubstr("Invalid root entity type")));
}

TEST_F(ArmyDataTest, OneKindOfPrototypesKnowsTheLastLevelOfEach) {
    const Ref<UnitType> other = m_app.BattleRules->UnitTypes[1];
    // The lookup answers with m_unit for any id, which is enough as only its levels are applied.
    EntityCategoryUpgradesData<UnitType, UpgradeUnit> levels([&](int) { return m_unit; });
    // AddLevel fills Level but not Lvl, so the two are made equal here.
    for (const Ref<UpgradeLevel>& level : m_levels) level->Lvl = level->Level;
    // Levels 2 and 3 are applied, and levels 1 to 3 are known as the unit's upgrades. Level 4 is
    // left out on purpose and serves as the unknown one below.
    levels.SetInitialData({m_levels[1], m_levels[2]}, {{m_unit->Id, m_unit}, {other->Id, other}},
                          {{m_unit, New<UpgradeUnit>(List{m_levels[0], m_levels[1], m_levels[2]}, m_unit)}});
    EXPECT_FALSE(levels.LastAppliedUpgrades().Contains(other)) << "nothing improves it";
    const auto reached = [&] { return levels.LastAppliedUpgrades()[m_unit]; };
    EXPECT_EQ(reached(), m_levels[2]);
    // Leads to the level before the one that is passed.
    levels.Downgrade(*m_unit, m_levels[2]);
    EXPECT_EQ(reached(), m_levels[1]);
    // The passed level decides, not the reached one: level 2 is reached, but going down from level
    // 1 leaves none.
    levels.Downgrade(*m_unit, m_levels[0]);
    EXPECT_EQ(reached(), nullptr);
    // An unknown level can still be added as the last one, but no level before it can be found, so
    // it stays.
    levels.AddAppliedUpgrade(*m_unit, m_levels[3]);
    levels.Downgrade(*m_unit, m_levels[3]);
    EXPECT_EQ(reached(), m_levels[3]) << "an unknown level changes nothing";
}

TEST_F(ArmyDataTest, TheNecromancerAndHisSkeletonBelongTogether) {
    m_app.LogOn();
    const auto unit = [&](int id) { return Utils().GetPrototypeById(UnitType::Record.Id, id); };
    const Ref<Entity> master = unit(UnitType::NECROMANT_ID), puppet = unit(UnitType::SCELETON_ID);
    // The relation holds in both directions, while the master is the necromancer for both of them.
    // A unit outside the pair has no related one and gives null.
    EXPECT_EQ(Utils().GetRelatedPrototype(*master), puppet);
    EXPECT_EQ(Utils().GetRelatedPrototype(*puppet), master);
    EXPECT_EQ(Utils().GetMasterPrototype(puppet), master);
    EXPECT_EQ(Utils().GetMasterPrototype(master), master);
    EXPECT_EQ(Utils().GetRelatedPrototype(*m_unit), nullptr);
}

}  // namespace
}  // namespace zarn
