/*
 * Adds debug buttons to a shop group at the moment it is spawned, by subscribing to the shop
 * controller's GroupSpawned event. A group with a debug currency gets three buttons that grant it,
 * and the daily offers get one that cuts their time short. A press runs a task that sends a cheat
 * command for the player's account.
 */
#include "client/meta/cheats/CheatButtons.h"
#include "client/meta/cheats/OfFeatures.h"
#include "client/meta/shop/ShopContentController.h"

namespace zarn::shop {
namespace {

/// In the shop testers get money for nothing, and have the offers of the day replaced.
class DebugCheatShopButtonsController final : public cheats::DebugCheatButtonControllerBase {
 public:
    DebugCheatShopButtonsController(Needs needs, std::shared_ptr<ShopContentController> shop)
        : DebugCheatButtonControllerBase(std::move(needs)), m_shop(std::move(shop)) {}

 private:
    void SetupButtons() override {
        Subscriptions += m_shop->GroupSpawned.Subscribe([this](const ShopGroupView& view,
                                                               const ClientShopGroup& group) {
            // An id of 0 stands for no currency, so such a group gets no money buttons.
            if (group.DebugCurrencyId != 0) {
                // The press comes long after this loop, so the id and the amount are captured by
                // value. An amount of 100 gives the caption "+100".
                for (const int amount : {100, 1000, 10000})
                    Add(view, fmt::format("+{}", amount), [this, currencyId = group.DebugCurrencyId, amount] {
                        return GrantCurrencyAsync(currencyId, amount);
                    });
            }
            if (group.Type == ShopGroupType::DailyOffers)
                Add(view, "New offers", [this] { return EndOffersAsync(); });
        });
    }

    void Add(const ShopGroupView& group, std::string caption, std::function<Task<>()> onPress) {
        AddButton(group, {std::move(caption), std::move(onPress), "The shop's cheat has failed"},
                  "Cheats/ShopPanel");
    }

    /// The shop looks for new offers by itself when the time of the old ones is over.
    Task<> EndOffersAsync() const {
        co_await SendCheatCommandAsync(
            cheats::DebugCheatCommandType::Debug,
            fmt::format(R"("updateOffersTime", "accountID": {}, "expirationTime": 5, "timeUnit": "SECONDS")",
                        AccountId()));
    }

    const std::shared_ptr<ShopContentController> m_shop;
};

}  // namespace

void UseShopCheats(Container& scene) { scene.BindInterfacesTo<DebugCheatShopButtonsController>(); }

}  // namespace zarn::shop
