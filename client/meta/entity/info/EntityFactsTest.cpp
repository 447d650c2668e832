/*
 * Checks what players are told about units, heroes, buildings and scrolls: their stats, what a
 * level or an item changes, the formulas behind the numbers and the cards of what they are good
 * for. Most tests ask the converters and models directly and compare the finished texts; the last
 * one taps through the screen and reads what it shows. Many expected numbers are worked out from
 * the rules, so those checks survive a change of balance. Names of entities and some texts are
 * fixed, and have to change along with the data.
 */
#include <cmath>

#include "client/app/sources/DictionaryDataSources.h"
#include "client/data/army/ClientUpgradesUtils.h"
#include "client/data/army/EntityInfoUpgradeRepository.h"
#include "client/data/army/PersistentEntitiesManipulator.h"
#include "client/data/army/stats/ArmyEntitiesRepository.h"
#include "client/data/army/stats/DeltaFieldValueProvider.h"
#include "client/data/army/stats/DeltaFieldVisualDataConverter.h"
#include "client/data/locations/DataToGo.h"
#include "client/meta/army/testing/ArmySceneTest.h"
#include "client/meta/entity/EntityInfoScreenModel.h"
#include "client/meta/entity/info/FeatureCards.h"
#include "client/texts/BuiltInTexts.h"
#include "client/texts/Localization.h"
#include "core/tasks/TaskUtils.h"
#include "platform/device/SystemLanguage.h"
#include "shared/battle/rules/BuildingLevelType.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitStateType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/battle/rules/WeaponType.h"
#include "shared/protocol/economy/FunctionDescriptor.h"
#include "shared/protocol/economy/Upgrade.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"
#include "shared/protocol/session/Locale.h"

namespace zarn::entity {
namespace {

using testing::Contains;

// GoogleTest makes a new fixture object for each test, so the scene starts afresh and upgrades or
// items of one test do not count in the next.
class EntityFactsTest : public ArmySceneTest {
 protected:
    EntityFactsTest() { Start(); }

    void Show(const Ref<Prototype>& prototype) {
        GoTo(LocationType::EntityInfo, std::make_shared<EntityInfoDataToGo>(prototype));
    }
    // The name is looked up in the rules, but the object returned is the entry with the same id in
    // the client's dictionary, which may have been replaced during a test.
    Ref<UnitType> Unit(std::string_view name) {
        return Get<BattleDictionaryDataSource>().UnitTypesDictionary()[Rule<UnitType>(name)->Id];
    }

    // Anything but a building has one pseudo-grade, so loops over the result run once for it. A
    // building with 3 levels gives the indices 0, 1 and 2.
    static std::vector<GradeIndex> GradesOf(const Prototype& prototype) {
        const auto* const building = dynamic_cast<const BuildingType*>(&prototype);
        if (!building) return {GradeIndex::WithoutGrade};
        std::vector<GradeIndex> grades;
        for (int grade = 0; grade < building->Levels.Count(); ++grade)
            grades.push_back(static_cast<GradeIndex>(grade));
        return grades;
    }

    /// "Health 390", "Damage 28": as a player reads them.
    std::vector<std::string> LinesOf(const Prototype& prototype,
                                     GradeIndex grade = GradeIndex::WithoutGrade) {
        // Flattens the groups in their order; the group a line came from is lost, so tests compare
        // the lines alone.
        std::vector<std::string> lines;
        for (const auto& group :
             Get<DeltaFieldVisualDataConverter>().GetAllFieldsForEntity(prototype, grade)) {
            for (const DeltaFieldNewData& row : group.Fields) lines.push_back(row.Name + " " + row.Value);
        }
        return lines;
    }
    // Compares all upgrades up to the level before with all up to this one, which leaves what this
    // single level brings. For level 3 these are the upgrades to 2 and to 3. The level should be 2
    // or more, so that there is one before it.
    std::vector<DeltaFieldNewData> ChangesBy(const Prototype& prototype, GradeIndex grade, int level) {
        const auto& upgrades = Get<ClientUpgradesUtils>();
        return Get<DeltaFieldVisualDataConverter>().GetDeltaFieldVisualDataNew(
            prototype, grade, upgrades.GetAllUpgradesToLevel(prototype, level - 1),
            upgrades.GetAllUpgradesToLevel(prototype, level), EntityInfoNewDeltaFieldValueSizeType::Small);
    }
};

TEST_F(EntityFactsTest, EverythingInTheArmyIsDescribedAndEachLevelShowsWhatItBrings) {
    const List<Ref<Prototype>> army = Army();
    // Without this, an empty or cut down army would let the loop pass with hardly anything
    // checked.
    ASSERT_GT(army.Count(), 80);
    for (const Ref<Prototype>& prototype : army) {
        // Adds the name to each failure in this round, as the checks below do not tell the entity.
        SCOPED_TRACE(Get<ClientUpgradesUtils>().GetPrototypeName(*prototype));
        const ClientUpgradesUtils::Levels& chain =
            *Get<ClientUpgradesUtils>().GetUpgradesChainForOwnerId(*prototype);
        for (const GradeIndex grade : GradesOf(*prototype)) {
            EXPECT_GE(LinesOf(*prototype, grade).size(), 3);
            EXPECT_FALSE(
                Get<DeltaFieldVisualDataConverter>().GetAllBasicFieldsForEntity(*prototype, grade).empty());
            // Begins at 2 because level 1 has none before it to compare with; a chain of one level
            // skips the loop.
            for (int level = 2; level <= chain.Count(); ++level) {
                const std::vector<DeltaFieldNewData> changes = ChangesBy(*prototype, grade, level);
                EXPECT_FALSE(changes.empty()) << level;
                // A requirement belongs to the full list of facts, not to what a level improves.
                for (const DeltaFieldNewData& line : changes) EXPECT_NE(line.Name, "Requires") << level;
            }
        }
    }
    EXPECT_GE(LinesOf(*Unit("Skeleton")).size(), 4);
}

TEST_F(EntityFactsTest, EveryItemHasALineForEachOfItsWearers) {
    for (const auto& [id, item] : Get<EquipDictionaryDataSource>().Equipments()) {
        for (const auto& [wearerId, actions] : item->ActionsByTypeId) {
            const ArmyEntity& wearer = Get<ArmyEntitiesRepository>().GetArmyEntity(
                *Get<BattleDictionaryDataSource>().UnitTypesDictionary()[wearerId]);
            // One action with a field is enough, since actions without one are left out of the
            // panel. An item that fails here would be shown to this wearer without any line.
            EXPECT_TRUE(std::ranges::any_of(actions->Actions,
                                            [&](const Ref<FunctionDescriptor>& change) {
                                                return wearer.FieldForEquipment({change->EntityType,
                                                                                 change->EntityId,
                                                                                 change->FieldName});
                                            }))
                << item->ItemName.Str() << " on " << wearerId;
        }
    }
}

TEST_F(EntityFactsTest, TheNumbersAreThoseOfTheRulesWithLevelsAndEquipment) {
    const Ref<UnitType> footman = Unit("Footman");
    // Kept before any upgrade, as the base from which the later numbers are worked out.
    const int life = footman->Life;
    // Further lines are allowed, and the order does not matter; each of those listed must be there
    // in exactly these words.
    EXPECT_THAT(LinesOf(*footman),
                testing::IsSupersetOf({fmt::format("Health {}", life),
                                       fmt::format("Damage {}", footman->States[0]->Weapons[0]->DmgVal1),
                                       std::string("Damage type Cutting"), std::string("Armour type Medium"),
                                       fmt::format("Training time {:g} s", footman->TimeTrain / 10.0),
                                       std::string("Trained in Garrison I"), std::string("Rarity Common")}));
    EXPECT_THAT(LinesOf(*Unit("Knight")), Contains("Requires Garrison II"));
    EXPECT_THAT(LinesOf(*Rule<BuildingType>("Garrison"), GradeIndex::_2), Contains("Requires Keep II"));
    EXPECT_THAT(LinesOf(*Rule<BuildingType>("WarCamp"), GradeIndex::_2), Contains("Requires Stronghold II"));
    EXPECT_THAT(LinesOf(*Unit("Necromancer")), Contains(testing::StartsWith("Damage ")));
    EXPECT_THAT(LinesOf(*Rule<ScrollType>("Fury")), Contains("Damage +30%"));

    auto& manipulator = Get<PersistentEntitiesManipulator>();
    // Level 3 is two steps above the first, and their percentages are added before rounding: a
    // life of 390 gains lround(39) and becomes 429.
    manipulator.AddAppliedUpgrade(footman, 3);  // two steps of 5 %
    const int better = life + static_cast<int>(std::lround(0.1 * life));
    EXPECT_THAT(LinesOf(*footman), Contains(fmt::format("Health {}", better)));
    const Ref<EquipmentLevelType> helmet = Rule<EquipmentLevelType>("IronHelm1");
    manipulator.AddNewEquipmentItemToStorage(helmet);
    manipulator.ItemPutOn(footman, helmet, 0);
    // What equipment adds is not summed into the number but follows it in colour. With 429 health
    // and a helmet of 20 the line reads "Health 429", then "+20" between the colour tags.
    EXPECT_THAT(LinesOf(*footman),
                Contains(fmt::format("Health {}<color=#94E36E> +{}</color>", better,
                                     helmet->ActionsByTypeId[footman->Id]->Actions[0]->Value)));
}

TEST_F(EntityFactsTest, AFormulaIsArithmeticOverFields) {
    const Ref<UnitType> footman = Unit("Footman");
    const EntityField life{footman->EntityType(), footman->Id, "Life"},
        gold{footman->EntityType(), footman->Id, "Gold"};
    const auto& values = Get<DeltaFieldValueProvider>();
    const auto formula = [&](std::string text) {
        // The names in the text stand for whichever fields the map gives them: here LifeGold means
        // the field Gold, so a name need not equal its field.
        return ArmyFieldFormula{std::move(text), "0", {{"Life", life}, {"LifeGold", gold}}};
    };
    // As if it had 390 life and cost 90.
    const FieldDifferences added{{life, 390 - footman->Life}, {gold, 90 - footman->Gold}};
    // Worked out by hand: 390*90/100 is 351; floor(3.9) + 90%4 is 3 + 2; the power binds before
    // the minus, so -(-10)^2 is -100; sqrt(100) + round(2.6) is 10 + 3.
    const std::pair<const char*, float> cases[] = {{"Life*LifeGold/100", 351},
                                                   {"floor(Life/100)+LifeGold%4", 5},
                                                   {"-(Life-400)^2", -100},
                                                   {"sqrt(Life-290)+round(2.6)", 13}};
    for (const auto& [text, result] : cases)
        EXPECT_FLOAT_EQ(values.ValueWith(formula(text), added), result) << text;
    // A bonus is the difference between the formula with and without the addition. With 3 more
    // life, (Life+3)*Gold - Life*Gold leaves 3*Gold.
    EXPECT_FLOAT_EQ(values.BonusOf(formula("Life*LifeGold"), 3), 3 * footman->Gold);
    // Adding nothing must give 0, and not the value of the formula itself.
    EXPECT_FLOAT_EQ(values.BonusOf(formula("Life+LifeGold"), 0), 0);
    // An operand is absent, a name has no field, and a divisor becomes 390-390, that is 0. All
    // three must throw the same exception, so a division by zero may not pass as infinity.
    for (const char* wrong : {"Life+", "Life+Other", "1/(Life-390)"})
        EXPECT_THROW(values.ValueWith(formula(wrong), added), DeltaFieldFormulaException) << wrong;

    // Works on a copy, so that the locale in use keeps its language until the new one is set. This
    // part comes last, as texts after it are German.
    const auto german = New<HolmvikLocale>(*Localization::Instance().CurrentLocale());
    german->Language = LocaleEngineEnum::Deutsch;
    Localization::Instance().SetCurrentLocale(nullptr, german, ReadBuiltInTexts(SystemLanguage::German));
    // 25/10 is 2.5, the format allows one decimal, and German writes it with a comma. The "<" in
    // the expected text is the start of a tag and proves that no digit follows.
    const ArmyField bonus{.Formula = {"Life/10", "0.#", {{"Life", life}}}};
    EXPECT_THAT(values.BonusText(bonus, 25), testing::HasSubstr("+2,5<"));
}

TEST_F(EntityFactsTest, OnlyWhatALevelBringsForTheFirstTimeIsFramed) {
    const Ref<UnitType> footman = Unit("Footman");
    // Builds a level by hand whose actions each add 2 to one field of the footman, so the test
    // does not depend on what real levels contain.
    const auto levelOf = [&](std::initializer_list<const char*> fields) {
        const Ref<UpgradeLevel> level = New<UpgradeLevel>();
        level->Actions.Make(static_cast<int>(fields.size()));
        for (int i = 0; const char* field : fields) {
            const Ref<FunctionDescriptor> change = level->Actions[i++] = New<FunctionDescriptor>();
            change->FunctionName = FunctionNames::Add;
            change->EntityType = footman->EntityType();
            change->EntityId = footman->Id;
            change->FieldName = field;
            change->Value = 2;
        }
        return level;
    };
    // Life is raised by both levels and Food only by the second, so just Food is new when the
    // second is compared with the first.
    const Ref<UpgradeLevel> first = levelOf({"Life"}), second = levelOf({"Life", "Food"});
    const auto rows = Get<DeltaFieldVisualDataConverter>().GetDeltaFieldVisualDataNew(
        *footman, GradeIndex::WithoutGrade, {first}, {first, second},
        EntityInfoNewDeltaFieldValueSizeType::Big);
    ASSERT_EQ(rows.size(), 2);
    // The row holds the value before and the value after: a life of 390 shows 392 from the first
    // level and 394 with the second. The new value has to be the end of the text.
    EXPECT_THAT(rows[0].Value, testing::AllOf(testing::HasSubstr(fmt::format(">{}<", footman->Life + 2)),
                                              testing::EndsWith(fmt::format(">{}", footman->Life + 4))));
    EXPECT_FALSE(rows[0].IsFramed);
    EXPECT_TRUE(rows[1].IsFramed);
}

// The general rules are checked for the whole army first; after them come single entities whose
// cards are known.
TEST_F(EntityFactsTest, CardsTellWhatAnEntityIsGoodFor) {
    for (const Ref<Prototype>& prototype : Army()) {
        SCOPED_TRACE(Get<ClientUpgradesUtils>().GetPrototypeName(*prototype));
        const FeatureCards cards = Get<EntityInfoFeatureCardsModel>().GetFeatureCards(*prototype);
        for (const auto& [faction, byGrade] : cards.ByFaction) {
            for (const GradeIndex grade : GradesOf(*prototype)) {
                const auto groups = cards.Of(faction, grade);
                // The groups say whom the entity is strong or weak against. One may be left out,
                // but not both, and a group that is there must have cards.
                EXPECT_TRUE(groups.size() == 1 || groups.size() == 2)
                    << "Army/FeatureCards.json names nobody of a faction whom it beats, or who beats it";
                for (const ArmyEntityFeaturesListData& group : groups) EXPECT_FALSE(group.Cards.empty());
            }
        }
    }
    const auto& model = Get<EntityInfoFeatureCardsModel>();
    // Covers the special cases: cards that differ by faction, and an entity that has none at all.
    EXPECT_TRUE(model.GetFeatureCards(*Unit("Pikeman")).IsFactionSpecific());
    EXPECT_TRUE(model.GetFeatureCards(*Unit("Paladin")).IsEmpty());
    const Ref<BuildingType> barracks = Rule<BuildingType>("Garrison");
    const FeatureCards garrison = model.GetFeatureCards(*barracks);
    EXPECT_FALSE(garrison.IsFactionSpecific());
    // Cards that are not specific to a faction are asked for with NONE.
    const auto trained = garrison.Of(FactionEnum::NONE, GradeIndex::_2)[0].Cards;
    // The building's second level, at index 1, lists whom it trains, and each of them must have a
    // card.
    ASSERT_EQ(trained.size(), barracks->Levels[1]->Barracks.Count());
    EXPECT_EQ(trained.front().Hint.TitleText, "Footman");
    // Checks both ends of the list: a unit that is unlocked stands first, and one that is still
    // locked stands last.
    EXPECT_TRUE(!trained.front().IsLocked && trained.back().IsLocked);
    EXPECT_EQ(trained.back().Hint.TitleText, "Ranger") << "which is less rare than the champion";
}

TEST_F(EntityFactsTest, ALevelAlsoHasWhatThoseBelowItHaveUnlocked) {
    // A copy, so that the changes below do not reach the rules of the server in this session.
    const Ref<BattleDictionary> rules = Session.MainServer.Game.Rules.CopyRules();
    const Ref<BuildingType> tower = Rule<BuildingType>("Watchtower");  // which trains nobody
    // Moves two units to the tower, one to each of its first levels. As it trains nobody else, the
    // lists below contain these two alone.
    for (const Ref<UnitType>& unit : rules->UnitTypes) {
        if (unit->ModelName == "Archer") unit->Barracks[1] = tower->Levels[0]->Id;
        if (unit->ModelName == "Knight") unit->Barracks[1] = tower->Levels[1]->Id;
    }
    auto& entities = Get<BattleDictionaryDataSource>();
    // The client must get the changed rules before the cards are asked for, as they are made from
    // its dictionaries.
    entities.SetUnfilteredData(rules);
    // The tower is looked up again by its id, because the variable above still refers to the
    // object from before the change.
    const FeatureCards cards =
        Get<EntityInfoFeatureCardsModel>().GetFeatureCards(*entities.BuildingTypesDictionary()[tower->Id]);
    const auto unlocked = [&](GradeIndex grade) {
        std::vector<std::string> names;
        const auto groups = cards.Of(FactionEnum::NONE, grade);
        for (const ArmyEntityFeatureCardData& card : groups[0].Cards) names.push_back(card.Hint.TitleText);
        return names;
    };
    EXPECT_THAT(unlocked(GradeIndex::_1), testing::ElementsAre("Archer"));
    // The second level lists its own unit first and then the one from the level below; ElementsAre
    // checks this order too.
    EXPECT_THAT(unlocked(GradeIndex::_2), testing::ElementsAre("Knight", "Archer"));
}

TEST_F(EntityFactsTest, ThePlayerReadsThemOnTheScreen) {
    Show(Unit("Knight"));
    LookAt("info-unit");
    EXPECT_THAT(ShownTexts(), Contains("Strong against"));
    EXPECT_THAT(ShownTexts(), testing::Not(Contains("Weak against"))) << "nobody of the Dark beats him";
    Tap("skill_0");
    // Gives the scene time to react to the tap; the texts would otherwise be read too early.
    Wait(1);
    EXPECT_THAT(ShownTexts(), Contains("Does 50% more damage to engines."));
    Tap("Info");
    Tap("Opponent");
    Wait(1);
    LookAt("info-unit-other-side");
    // Against the other side both headings appear, while his own side above had only one. This
    // shows that the tap has changed the faction.
    EXPECT_THAT(ShownTexts(), testing::IsSupersetOf({"Strong against", "Weak against"}));
    Tap("Stats");
    Wait(1);
    LookAt("stats-unit");
    EXPECT_THAT(ShownTexts(),
                testing::IsSupersetOf({std::string("Health"), std::to_string(Unit("Knight")->Life),
                                       std::string("In battle"), std::string("What it takes")}));

    const Ref<UnitType> footman = Unit("Footman");
    // Fetched before the upgrade starts, since the next one would be another afterwards.
    const Ref<UpgradeLevel> next = Get<ClientUpgradesUtils>().GetNextUpgrade(*footman);
    Show(footman);
    Tap("Stats");
    // The task is not awaited: it can only get on while the scene runs, which the Wait below takes
    // care of.
    TaskUtils::HVForget(Get<EntityInfoUpgradeRepository>().UpgradeEntityAsync(footman, next));
    Wait(4);
    Tap("Continue");
    Wait(1);
    // One step adds 5 % to the life in the rules, which the upgrade itself leaves as it is: 400
    // would show 420.
    EXPECT_THAT(ShownTexts(), Contains(std::to_string(footman->Life + std::lround(0.05 * footman->Life))));

    Show(Unit("Paladin"));
    Tap("Info");
    Wait(1);
    LookAt("info-hero");
    Show(Rule<BuildingType>("Garrison"));
    LookAt("info-building");
    // The grade is chosen through the model and not by a tap; the screen has to follow it all the
    // same.
    Get<EntityInfoScreenModel>().SelectGrade(GradeIndex::_2);
    Wait(1);
    LookAt("info-building-2");
    Tap("Stats");
    Wait(1);
    LookAt("stats-building");
    Show(Rule<ScrollType>("FireRain"));
    LookAt("info-scroll");
    // Only a part of the sentence is compared, so the rest of the text may be reworded.
    EXPECT_THAT(ShownTexts(), Contains(testing::HasSubstr("Many battles lend you a few")));
    Show(Unit("ShieldOrc"));
    LookAt("info-dark");
}

}  // namespace
}  // namespace zarn::entity
