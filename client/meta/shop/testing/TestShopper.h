#pragma once
#include "client/app/shell/ApplicationEventDispatcher.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/shop/ClientGoods.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/meta/goods/IBuyGoodsUIService.h"
#include "client/meta/queue/testing/TestQueue.h"
#include "client/meta/rewards/Installer.h"
#include "client/meta/shop/Installer.h"
#include "client/meta/testing/MetaTest.h"
#include "client/phone/PhoneInstaller.h"
#include "client/phone/analytics/AnalyticsAdaptersMediator.h"
#include "client/phone/billing/BillingService.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/shop/Goods.h"

namespace zarn::shop {

/// For tests: a player with a store in the phone, a browser, and some gems.
class TestShopper : public MetaTest {
 protected:
    struct OpenStore final : HVBillingServiceConfiguration {
        bool IsBillingEnabled() const override { return true; }
    };

    TestShopper() {
        for (const char* sku : {"gems_100", "gems_550", "gems_2400", "premium_7", "gone"})
            Store.Catalog.push_back({.Id = sku, .PriceText = "$4.99", .CurrencyCode = "USD", .Price = 4.99});
        App.Platform.Application.UrlOpener = [this](const std::string& url) {
            Opened.push_back(url);
            return HasBrowser;
        };
        App.Services.Bind<HVBillingServiceConfiguration>().FromInstance(std::make_shared<OpenStore>());
        UseBilling(App.Services);
        Scene.Bind<AnalyticsAdaptersMediator>();
        Scene.Bind<ApplicationOpenURLHelper>();
        Scene.Bind<view::IGoToBattleConnector>().FromInstance(
            std::make_shared<queue::TestQueue::BattleConnector>());
        Scene.Bind<view::MatchingStateModel>();
        Scene.Bind<view::MatchingActionsBlocker>();
        queue::UseReactiveRewards(Scene);
        rewards::UseRewards(Scene);
        rewards::UseRewardWindows(Scene);
        UsePurchases(Scene);
        UsePaymentMethodWindow(Scene);
    }

    void Open() {
        Give(Currency::ID_HARD, 50);
        Start();
        Wait(0.5);
    }
    std::shared_ptr<ClientGoods> GoodsNamed(std::string_view name) const {
        return std::make_shared<ClientGoods>(
            Player.Server.Rules.Find<Goods>(Player.Server.Rules.IdOf<Goods>(name)));
    }
    Task<bool> Buy(std::string_view name, int amount = 1) {
        Task<bool> buying = Get<goods::IBuyGoodsUIService>().BuyGoodsAsync(
            GoodsNamed(name), {}, goods::BuyGoodsInitiator::STORE, amount);
        Wait(0.5);
        return buying;
    }
    /// Chooses from the window that asks.
    void PayWith(std::string_view method, int taps = 1) { TapText(method, taps); }
    void TapText(std::string_view text, int taps = 1) {
        for (const TextLabel* label : UI::Canvas().Object().GetComponentsInChildren<TextLabel>()) {
            if (label->GetText() != text) continue;
            const Vector2 point = Canvas::LocalToScreen(RectOf(*label), RectOf(*label).LocalRect().Center());
            for (int i = 0; i < taps; ++i) Tap(point);
            return Wait(0.5);
        }
        FAIL() << text << " is not shown";
    }
    int Gems() { return Get<PersistentCurrencyRepository>().HardCurrency().Value(); }
    /// The dialog that is open, which is closed.
    std::string TakeDialog() {
        const auto texts = ShownTexts();
        Get<IDialogWindowUIService>().Close();
        Wait(0.5);
        return fmt::format("{}", fmt::join(texts, "|"));
    }

    SimulatedStore& Store = App.Platform.Phone.Store();
    std::vector<std::string> Opened;
    bool HasBrowser = true;
};

}  // namespace zarn::shop
