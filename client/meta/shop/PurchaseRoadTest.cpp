/*
 * Plays whole purchases on a simulated Android phone with the main scene, restarting the client in
 * the middle. The fixture carries the store's pending purchases over from one client to the next,
 * as a real store would, and can watch or swallow the purchase report on its way to the server.
 * The tests check that a paid purchase is credited exactly once and that the payment window can be
 * opened again after a low memory signal.
 */
#include "client/app/sources/DictionaryDataSources.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/shop/ClientGoods.h"
#include "client/gui/elements/UI.h"
#include "client/meta/MainInstaller.h"
#include "client/meta/goods/IBuyGoodsUIService.h"
#include "client/meta/testing/TestMainScene.h"
#include "core/app/ApplicationUtils.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/text/TextLabel.h"
#include "shared/protocol/shop/BillingMessages.h"
#include "shared/protocol/shop/Goods.h"

namespace zarn::shop {
namespace {

/// On a phone, whose store keeps what is paid while the game is ended again and again.
class PurchaseRoadTest : public TestMainScene {
 protected:
    // The platform is set for the whole process, so it is put back to the default for the tests
    // that follow.
    ~PurchaseRoadTest() override { ApplicationUtils::ClassInitiate(); }

    void OpenStore(const std::vector<StoreProduct>& pending = {}) const {
        ApplicationUtils::ClassInitiate(RuntimePlatform::Android);
        SimulatedStore& store = Client->Phone.Store();
        store.Catalog = {{.Id = "gems_550", .PriceText = "$4.99", .CurrencyCode = "USD", .Price = 4.99}};
        store.Pending = pending;
    }
    void StartAgain() {
        // The pending list is copied while the old client still exists; inside the callback,
        // Client would no longer lead to the old store.
        StartClient([&, pending = Client->Phone.Store().Pending] {
            InstallMainScene();
            OpenStore(pending);
        });
    }
    Ref<Goods> Pouch() {
        const auto& all = Get<ShopDictionaryDataSource>().Goods();
        // Dereferenced without a check, so the dictionary has to contain "gems_550".
        return *std::ranges::find_if(all, [](const Ref<Goods>& goods) { return goods->Sku == "gems_550"; });
    }
    int Gems() { return Get<PersistentCurrencyRepository>().HardCurrency().Value(); }

    /// Sees the next report of a purchase; `isLost` says whether the server does not.
    std::shared_ptr<std::atomic<bool>> WatchReport(bool isLost) {
        // Shared between the interceptor and the test, so the flag stays valid however long either
        // of them keeps it.
        const auto isSeen = std::make_shared<std::atomic<bool>>(false);
        Interfere({.OnMessage = [=](server::Connection&, Message& message) {
            if (!dynamic_cast<PurchaseRequest*>(&message)) return false;
            *isSeen = true;
            // Returning true keeps the message from the server; false lets it pass, as for every
            // other message above.
            return isLost;
        }});
        return isSeen;
    }
    static SceneObject* FindText(std::string_view text) {
        for (TextLabel* label : UI::Canvas().Object().GetComponentsInChildren<TextLabel>()) {
            if (label->GetText() == text) return &label->Object();
        }
        return nullptr;
    }
};

TEST_F(PurchaseRoadTest, WhatIsPaidComesOnceHoweverOftenTheGameIsEndedMeanwhile) {
    StartAtMainScreen([this] { OpenStore(); });
    const int gems = Gems();
    const Ref<Goods> pouch = Pouch();
    auto isReported = WatchReport(/*isLost=*/true);
    const Task<bool> buying =
        Get<goods::IBuyGoodsUIService>().BuyGoodsAsync(std::make_shared<ClientGoods>(pouch), {});
    Expect("ways to pay", [] { return FindText("Google Play") != nullptr; });
    Tap(FindText("Google Play"));
    // The store has been paid by now, but the server has not heard of it, so only the pending list
    // still knows of the purchase.
    Expect("report", [&] { return isReported->load(); });

    isReported = WatchReport(/*isLost=*/false);
    StartAgain();
    Expect("second report", [&] { return isReported->load(); });

    // The client is ended as soon as the second report is seen, without waiting for its answer.
    // Whether or not that answer was handled, the next run has to arrive at the same balance.
    StartAgain();
    ExpectMainScreen();
    Expect("gems", [&] { return Gems() == gems + 550 && Client->Phone.Store().Pending.empty(); });
    // One more start shows that nothing is left to be credited: the balance stays at 550 more, not
    // 1100.
    StartAgain();
    ExpectMainScreen();
    EXPECT_EQ(Gems(), gems + 550);
}

TEST_F(PurchaseRoadTest, TheWaysToPayAreOfferedAgainAfterMemoryHasRunLow) {
    StartAtMainScreen([this] { OpenStore(); });
    // The second round is the real check, as it opens the window after the low memory signal of
    // the first.
    for (int visit = 0; visit < 2; ++visit) {
        const Task<bool> buying =
            Get<goods::IBuyGoodsUIService>().BuyGoodsAsync(std::make_shared<ClientGoods>(Pouch()), {});
        Expect("ways to pay", [] { return FindText("Google Play") != nullptr; });
        Settle();
        Tap("Close");
        Settle();
        Client->Application.LowMemory.Raise();
        RunFor(Seconds(1));
    }
}

}  // namespace
}  // namespace zarn::shop
