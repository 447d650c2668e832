#include "client/app/sources/DictionaryDataSources.h"
#include "client/data/army/ClientUpgradesUtils.h"
#include "client/gui/testing/TestScreen.h"
#include "client/meta/MainInstaller.h"
#include "client/meta/testing/TestMainScene.h"
#include "shared/battle/rules/UnitType.h"

namespace zarn::entity {
namespace {

class UpgradeRoadTest : public TestMainScene {
 protected:
    Ref<UnitType> Footman() { return Get<BattleDictionaryDataSource>().UnitTypesDictionary()[2]; }
    int Level() { return Get<ClientUpgradesUtils>().GetLastAppliedUpgradeLevel(*Footman()).value_or(0); }
};

TEST_F(UpgradeRoadTest, WhoIsPromotedKeepsTheLevel) {
    StartAtMainScreen();
    Tap("Army");
    const std::string card = fmt::format("item_{}_{}", Footman()->EntityType(), Footman()->Id);
    Expect("army", [&] { return Find(card) != nullptr; });
    RunFor(Seconds(3));
    LookAtScreen(*Client, "road-army");
    Tap(card);
    Expect("footman", [] { return Find("Promote") != nullptr; });
    RunFor(Seconds(2));
    LookAtScreen(*Client, "road-footman");
    Tap("Promote");
    Expect("new level", [this] { return Level() == 2; });
    RunFor(Seconds(4));
    LookAtScreen(*Client, "road-promoted");

    StartClient(&InstallMainScene);
    ExpectMainScreen();
    EXPECT_EQ(Level(), 2);
}

}  // namespace
}  // namespace zarn::entity
