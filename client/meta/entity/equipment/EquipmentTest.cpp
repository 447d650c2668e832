/*
 * Plays through the equipment tab as a player would and compares the result with the data. The
 * fixture opens the screen of a unit, presses buttons by name and reads back three things: the
 * worn items, the cells of the storage and the captions. Show has to come before Worn, as it sets
 * the wearer. Items are written as icon and level, such as IronBlade1, so that expectations stay
 * readable. The tests cover dressing, upgrading and selling, refusals, and the change to another
 * unit.
 */
#include "client/battle/entry/matching/MatchingService.h"
#include "client/data/army/PersistentEquipmentData.h"
#include "client/data/locations/DataToGo.h"
#include "client/gui/elements/UIButton.h"
#include "client/meta/army/testing/ArmySceneTest.h"
#include "client/meta/entity/EntityInfoScreenModel.h"
#include "client/meta/entity/equipment/Slots.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/memory/LowMemory.h"
#include "platform/testing/TapAgain.h"
#include "platform/ui/controls/ScrollView.h"
#include "platform/ui/text/TextLabel.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountArmy.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/economy/Upgrade.h"
#include "shared/protocol/rewards/Products.h"

namespace zarn::entity {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::StartsWith;
using Names = std::vector<std::string>;

// The name of a cell without an item. It has no number at its end, so Stored must leave it out
// before it converts the rest of a name to an id.
constexpr char kEmptyCell[] = "inventory_item_empty";

class EquipmentTest : public ArmySceneTest {
 protected:
    // Goes to the screen with the wearer as its data and opens the tab. A second call within a
    // test replaces the wearer, and Worn then speaks of the new one.
    void Show(std::string_view unit) {
        m_wearer = Get<BattleDictionaryDataSource>().UnitTypesDictionary()[Rule<UnitType>(unit)->Id];
        GoTo(LocationType::EntityInfo, std::make_shared<EntityInfoDataToGo>(m_wearer));
        Press("Equipment");
    }
    void Press(std::string_view name) {
        Tap(name);
        Wait(1);
    }
    /// Presses it where it lies, and then the button.
    void Choose(std::string_view item, std::string_view button) {
        Press(fmt::format("inventory_item_{}", Rule<EquipmentLevelType>(item)->Id));
        Press(button);
    }

    /// Server and client agree on it. A free slot is empty.
    Names Worn() {
        const auto& wearers = Kept().Equipment->EquipmentsOnByTypeAndEntityId;
        const auto* const units = wearers.Find(WornEquipment::GetCardTypeEnumByEntityId(*m_wearer));
        const EquipmentSlots* const slots = units ? units->Find(m_wearer->Id) : nullptr;
        Names worn = NamesOf(*Get<PersistentEquipmentData>().GetSlots(*m_wearer));
        // The server may hold no entry for a unit that has worn nothing. That counts as a row of
        // free slots of the client's length: for three slots, three empty names.
        EXPECT_EQ(slots ? NamesOf(*slots) : Names(worn.size()), worn);
        return worn;
    }
    /// What the cells of the storage show.
    Names Stored() const {
        Names stored;
        for (const std::string& cell : Cells()) {
            // The id is what follows the last underscore: from a cell named inventory_item_12 the
            // text 12 is taken and looked up as the item with this id.
            if (cell != kEmptyCell) stored.push_back(NameOf(std::stoi(cell.substr(cell.rfind('_') + 1))));
        }
        return stored;
    }
    static Names Cells() {
        Names names;
        const Transform& grid = Find("Storage")->GetComponent<ScrollView>()->Content();
        for (int cell = 0; cell < grid.ChildCount(); ++cell) {
            // Inactive children of the grid are passed over, so the count is that of the cells the
            // player can see.
            if (grid.Child(cell).Object().IsActive()) names.push_back(grid.Child(cell).Object().Name);
        }
        return names;
    }
    static std::string Caption(std::string_view button) {
        return Find(button)->GetComponent<UIButton>()->Caption()->GetText();
    }

 private:
    std::string NameOf(int itemId) const {
        const auto item = Session.MainServer.Game.Rules.Find<EquipmentLevelType>(itemId);
        return fmt::format("{}{}", item->Icon.Str(), item->Level);
    }
    Names NamesOf(const EquipmentSlots& slots) const {
        Names names;
        // A free slot gives an empty name instead of being left out. The position in the list thus
        // remains the slot index.
        for (const auto& item : slots) names.push_back(item ? NameOf(item->Id) : "");
        return names;
    }

    Ref<UnitType> m_wearer;
};

TEST_F(EquipmentTest, ItemsArePutOnReplacedAndTakenOff) {
    Start();
    Show("Footman");
    EXPECT_THAT(Stored(), ElementsAre("IronBlade1", "IronBoots1", "IronHelm1", "IronMail1"));
    // Four cells hold the items above, the other 17 are empty.
    EXPECT_EQ(Cells().size(), 21);
    EXPECT_THAT(ShownTexts(), Contains(StartsWith("Choose an item from your inventory.")));
    LookAt("equipment-none");
    EXPECT_NEAR(RectOf(Get<EntityInfoView>().Element<EntityInfoEquipmentSlotsView>()).AnchoredPosition().x,
                112, 0.1)
        << "the slots lie below an arrow";

    Press(fmt::format("inventory_item_{}", Rule<EquipmentLevelType>("IronBlade1")->Id));
    Tap("PutOn");
    Wait(0.2);
    // The second tap comes 0.2 seconds after the first, when the button may already mean taking
    // off. The blade has to stay on, as the next expectation shows.
    TapAgain();
    Wait(1);
    EXPECT_THAT(Worn(), ElementsAre("IronBlade1", "", ""));
    // One of three pieces gives no set level yet, hence the dash. With the third piece the level
    // becomes 1.
    EXPECT_THAT(ShownTexts(), testing::IsSupersetOf({"Iron Set", "Equipped: 1/3", "Set level: –"}));
    EXPECT_FALSE(Kept().Equipment->NewEquipments.Contains(Rule<EquipmentLevelType>("IronBlade1")));
    EXPECT_EQ(Caption("PutOn"), "Take off") << "it is still selected";
    Choose("IronHelm1", "PutOn");
    Choose("IronMail1", "PutOn");
    LookAt("equipment-worn");
    EXPECT_THAT(ShownTexts(), testing::IsSupersetOf({"Iron Set", "Equipped: 3/3", "Set level: 1"}));

    // Without a free slot the player says which item makes room.
    Choose("IronBoots1", "PutOn");
    EXPECT_EQ(Caption("PutOn"), "Cancel");
    EXPECT_FALSE(Find("Sell")->GetComponent<UIButton>()->Interactive());
    LookAt("equipment-dressing");
    // The helm lies in the middle slot. Pressing it there puts the boots in its place and sends
    // the helm back to the storage, while the blade and the mail stay where they are.
    Press(fmt::format("slot_item_{}", Rule<EquipmentLevelType>("IronHelm1")->Id));
    EXPECT_THAT(Worn(), ElementsAre("IronBlade1", "IronBoots1", "IronMail1"));
    EXPECT_THAT(Stored(), ElementsAre("IronHelm1"));

    // The boots became the selected item with slot 1 when they were put on, so the same button now
    // takes them off.
    Press("PutOn");
    EXPECT_THAT(Worn(), ElementsAre("IronBlade1", "", "IronMail1"));
    EXPECT_EQ(Caption("PutOn"), "Equip");
}

TEST_F(EquipmentTest, ItemsAreUpgradedAndSold) {
    // Is added before Start, so that the session begins with this level of the unit and the helm
    // can be upgraded as far as level 3.
    AtServer([&] { Player.Account().Units->Units.Add(Rule<UpgradeLevel>("Footman5")); });
    Start();
    const auto crowns = [&] {
        return Player.Purse().Amount(ProductItemTypeEnum::CURRENCY, Currency::ID_SOFT);
    };
    const int before = crowns();
    Show("Footman");
    Press(fmt::format("inventory_item_{}", Rule<EquipmentLevelType>("IronHelm1")->Id));
    Tap("UpgradeItem");
    Wait(0.2);
    MetaTest::Press(MiddleOf("UpgradeItem"));  // the second press of two, under which the next price stands
    Wait(0.5);                                 // by a thumb that stays
    Release(MiddleOf("UpgradeItem"));
    Wait(1);
    EXPECT_THAT(Stored(), ElementsAre("IronBlade1", "IronBoots1", "IronHelm2", "IronMail1"));
    // Just the price of level 2 is gone. Had the held second press counted as well, the helm would
    // be at level 3 and its price would be missing too.
    EXPECT_EQ(crowns(), before - Rule<EquipmentLevelType>("IronHelm2")->UpgradeCost);
    Press("PutOn");
    EXPECT_THAT(Worn(), ElementsAre("IronHelm2", "", ""));
    Press("UpgradeItem");
    EXPECT_THAT(Worn(), ElementsAre("IronHelm3", "", ""));
    EXPECT_FALSE(Find("UpgradeItem")->GetComponent<UIButton>()->Interactive()) << "there is no further level";

    // Is read after both upgrades, so that the last expectation compares the sale alone.
    const int rich = crowns();
    Press("Sell");
    LookAt("equipment-sale");
    // Cancelling the confirmation must leave the helm on; the sale happens at the second attempt,
    // with the other button of the dialog.
    Press("button_cancel");
    EXPECT_THAT(Worn(), ElementsAre("IronHelm3", "", ""));
    Press("Sell");
    Press("button_action");
    EXPECT_THAT(Worn(), ElementsAre("", "", ""));
    EXPECT_EQ(crowns(), rich + Rule<EquipmentLevelType>("IronHelm3")->SellCost);
}

TEST_F(EquipmentTest, ARefusalChangesNothingAndIsTold) {
    Start();
    Show("Footman");
    auto& matching = Get<view::MatchingStateModel>();
    // With this source set, the model stands for a player who waits for a battle, and the press
    // must have no effect. It is reset below, or the later presses would be blocked as well.
    matching.MatchingCancelCts = std::make_shared<CancellationTokenSource>();
    Choose("IronMail1", "PutOn");
    EXPECT_THAT(Worn(), ElementsAre("", "", "")) << "the player waits for a battle";
    matching.MatchingCancelCts = nullptr;

    // Empties the server's storage while the client still shows its four items. The requests that
    // follow are therefore refused, although the buttons can be pressed.
    AtServer([&] { Player.Account().Equipment->Equipments.Clear(); });
    for (const bool isSale : {false, true}) {
        Choose("IronMail1", isSale ? "Sell" : "PutOn");
        // A sale needs the confirmation first, while dressing sends its request at once.
        if (isSale) Press("button_action");
        EXPECT_EQ(TakeErrors().size(), 1);
        EXPECT_THAT(ShownTexts(),
                    Contains(isSale ? "Could not sell equipment" : "Could not change equipment"));
        // Closes the error dialog, so that the next round can reach the item and its button.
        Press("button_action");
        EXPECT_THAT(Stored(), ElementsAre("IronBlade1", "IronBoots1", "IronHelm1", "IronMail1"));
    }
}

TEST_F(EquipmentTest, SomebodyElseBringsAnotherStorageAndWhatHeWears) {
    Start();
    Show("Footman");
    Choose("IronMail1", "PutOn");
    Show("Priest");
    // The footman's three remaining items must not linger in the cells, nor his mail as the
    // selected item.
    EXPECT_THAT(Cells(), testing::AllOf(testing::SizeIs(21), testing::Each(kEmptyCell)));
    EXPECT_FALSE(Get<EntityInfoScreenModel>().ItemSelection().Value().Item);
    GoTo(LocationType::Army);
    // Memory is freed between two visits, so the screen has to cope with whatever the holders have
    // let go.
    for (const auto& holder : Scene.ResolveAll<IMemoryCleanable>()) holder->FreeMemory();
    Show("Footman");
    // Nothing was pressed since the return, so the caption proves that the worn mail was selected
    // by default.
    EXPECT_EQ(Caption("PutOn"), "Take off");
    EXPECT_EQ(Cells().size(), 21);
    Show("Paladin");
    EXPECT_TRUE(Find("slot_item_empty"));
    LookAt("equipment-hero");
}

}  // namespace
}  // namespace zarn::entity
