#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/testing/TestScreen.h"
#include "client/meta/MainInstaller.h"
#include "client/meta/testing/TestMainScene.h"
#include "server/game/GameServer.h"

namespace zarn::offers {
namespace {

class OffersRoadTest : public TestMainScene {
 protected:
    bool IsOpen() { return Get<ScreenDispatcher>().IsLocationActive(LocationType::Offer); }
    /// Closes the letters and the like that come before.
    void ExpectAtLast(const char* what, const std::function<bool()>& condition) {
        Expect(what, [&] {
            if (!IsInMain() || condition()) return IsInMain();
            if (Find("Close")) Tap("Close");
            return false;
        });
    }
};

TEST_F(OffersRoadTest, OnTheSecondDayAnOfferComesFromTheContentHostAndOpensOnce) {
    StartAtMainScreen();
    EXPECT_FALSE(IsOpen());

    Servers->Within([](server::GameServer& game) { game.Calendar.MoveOn(std::chrono::hours(24)); });
    StartClient(&InstallMainScene);
    ExpectAtLast("offer", [this] { return IsOpen() && Find("CloseOffer"); });
    Client->Loop.RunFrames(10, Seconds(0.1));
    LookAtScreen(*Client, "offer-real");
    Tap("CloseOffer");
    ExpectMainScreen();
    LookAtScreen(*Client, "offer-icon-real");

    StartClient(&InstallMainScene);
    ExpectAtLast("icon", [] { return !Find("Close") && Find("Pvp") && Find("Discount"); });
    ExpectMainScreen();
    EXPECT_FALSE(IsOpen());
}

}  // namespace
}  // namespace zarn::offers
