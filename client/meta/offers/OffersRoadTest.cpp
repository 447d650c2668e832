/*
 * Plays offers through from the main screen against a game server, with the client started anew
 * where a later day or a later run is needed. The server's clock is moved on between two starts,
 * so the next client begins on the second day. Steps wait with Expect until something is on the
 * screen, because letters and loading can come first.
 */
#include "client/app/config/ClientContext.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/testing/TestScreen.h"
#include "client/meta/MainInstaller.h"
#include "client/meta/goods/ClientGoodsView.h"
#include "client/meta/testing/TestMainScene.h"
#include "platform/scene/FindNearest.h"
#include "server/game/GameServer.h"
#include "shared/protocol/economy/Currency.h"

namespace zarn::offers {
namespace {

class OffersRoadTest : public TestMainScene {
 protected:
    bool IsOpen() { return Get<ScreenDispatcher>().IsLocationActive(LocationType::Offer); }
    /// What is for sale under that name; null for nothing.
    static SceneObject* CellNamed(std::string_view name) {
        for (const auto* cell : UI::Canvas().Object().GetComponentsInChildren<goods::ClientGoodsView>()) {
            for (const TextLabel* label : cell->Object().GetComponentsInChildren<TextLabel>()) {
                if (label->GetText() == name) return &cell->Object();
            }
        }
        return nullptr;
    }
    /// Closes the letters and the like that come before.
    void ExpectAtLast(const char* what, const std::function<bool()>& condition) {
        Expect(what, [&] {
            // The condition is asked only in the main scene, and the wait ends when both hold.
            // Otherwise one thing with a Close button is closed at each attempt. The offer's own
            // button is named CloseOffer, so it is left alone.
            if (!IsInMain() || condition()) return IsInMain();
            if (Find("Close")) Tap("Close");
            return false;
        });
    }
};

TEST_F(OffersRoadTest, WhatIsSoldOutLeavesTheOpenShop) {
    StartAtMainScreen();
    // Both changes are made before the client starts again, so it begins with the later day and
    // the gems.
    Servers->Within([](server::GameServer& game) {
        game.Calendar.MoveOn(std::chrono::hours(24));
        game.PurseOf(ClientContext::AccountId()).Grant(Currency::ID_HARD, 100, "test/gems");
    });
    StartClient(&InstallMainScene);
    ExpectAtLast("offer", [this] { return IsOpen() && Find("CloseOffer"); });
    Tap("CloseOffer");
    ExpectMainScreen();
    Tap("Shop");
    Expect("packs", [] { return Find("shop_toggle_id15") && CellNamed("Arms for Recruits"); });
    Client->Loop.RunFrames(30, Seconds(0.1));
    Tap("shop_toggle_id15");
    Settle();
    LookAtScreen(*Client, "shop-timed-offer");
    EXPECT_TRUE(Find("Bonus")) << "the other one comes with a chest";

    // A Buy button belongs to each cell, so the one nearest to this cell is looked for instead of
    // the first with that name.
    Tap(FindNearest(CellNamed("Arms for Recruits")->GetTransform(),
                    [](SceneObject& part) { return part.Name == "Buy"; }));
    Expect("question", [] { return Find("button_action") != nullptr; });
    Tap("button_action");
    // Reward screens may stand in between, so each attempt first taps Continue if it is there.
    Expect("empty place", [this] {
        if (Find("Continue")) Tap("Continue");
        return !CellNamed("Arms for Recruits");
    });
    // The other sale is still there: only the cell that was bought has gone, not the whole offer.
    EXPECT_TRUE(CellNamed("Starter's Treasure"));
}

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

    // Another run on the same day: the icon comes back, but the window has been shown already.
    StartClient(&InstallMainScene);
    // Waits for the icon and for the last letter to be closed, so that the check below does not
    // pass merely because it came too early.
    ExpectAtLast("icon", [] { return !Find("Close") && Find("Pvp") && Find("Discount"); });
    ExpectMainScreen();
    EXPECT_FALSE(IsOpen());
}

}  // namespace
}  // namespace zarn::offers
