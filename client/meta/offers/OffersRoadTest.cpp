#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/testing/TestScreen.h"
#include "client/meta/MainInstaller.h"
#include "client/meta/testing/TestMainScene.h"
#include "server/game/GameServer.h"

namespace zarn::offers {
namespace {

using OffersRoadTest = TestMainScene;

TEST_F(OffersRoadTest, OnTheSecondDayAnOfferComesFromTheContentHostAndOpensOnce) {
    StartAtMainScreen();
    const auto isOpen = [this] { return Get<ScreenDispatcher>().IsLocationActive(LocationType::Offer); };
    EXPECT_FALSE(isOpen());

    Servers->Within([](server::GameServer& game) { game.Calendar.MoveOn(std::chrono::hours(24)); });
    StartClient(&InstallMainScene);
    Expect("offer", [&] { return IsInMain() && isOpen() && Find("CloseOffer"); });
    Client->Loop.RunFrames(10, Seconds(0.1));
    LookAtScreen(*Client, "offer-real");
    Tap("CloseOffer");
    ExpectMainScreen();
    LookAtScreen(*Client, "offer-icon-real");

    StartClient(&InstallMainScene);
    ExpectMainScreen();
    Expect("icon", [] { return Find("Offers") && Find("Outline") == nullptr && Find("Discount"); });
    EXPECT_FALSE(isOpen());
}

}  // namespace
}  // namespace zarn::offers
