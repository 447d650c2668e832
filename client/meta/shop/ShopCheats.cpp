#include "client/meta/cheats/CheatButtons.h"
#include "client/meta/cheats/OfFeatures.h"
#include "client/meta/shop/ShopContentController.h"

namespace zarn::shop {
namespace {

using cheats::DebugCheatCommandType;

/// In the shop testers get money for nothing, and have the offers of the day replaced.
class DebugCheatShopButtonsController final : public cheats::DebugCheatButtonControllerBase {
 public:
    DebugCheatShopButtonsController(Needs needs, std::shared_ptr<ShopContentController> shop)
        : DebugCheatButtonControllerBase(std::move(needs)), m_shop(std::move(shop)) {}

 private:
    void SetupButtons() override {
        Subscriptions +=
            m_shop->GroupSpawned.Subscribe([this](const ShopGroupView& view, const ClientShopGroup& group) {
                if (group.DebugCurrencyId != 0) {
                    for (const int amount : {100, 1000, 10000})
                        Add(view, fmt::format("+{}", amount), DebugCheatCommandType::Billing,
                            fmt::format(R"("newInvoice", "accountID": {}, "product": [{{"type": "CURRENCY", )"
                                        R"("typeId": {}, "amount": {} }}])",
                                        AccountId(), group.DebugCurrencyId, amount));
                }
                // The shop looks for new offers by itself when the time of the old ones is over.
                if (group.Type == ShopGroupType::DailyOffers)
                    Add(view, "New offers", DebugCheatCommandType::Debug,
                        fmt::format(R"("updateOffersTime", "accountID": {}, "expirationTime": 5, )"
                                    R"("timeUnit": "SECONDS")",
                                    AccountId()));
            });
    }

    void Add(const ShopGroupView& group, std::string caption, DebugCheatCommandType type,
             std::string command) {
        AddButton(group,
                  {std::move(caption),
                   [this, type, command]() -> Task<> { co_await SendCheatCommandAsync(type, command); },
                   "The shop's cheat has failed"},
                  "Cheats/ShopPanel");
    }

    const std::shared_ptr<ShopContentController> m_shop;
};

}  // namespace

void UseShopCheats(Container& scene) { scene.BindInterfacesTo<DebugCheatShopButtonsController>(); }

}  // namespace zarn::shop
