/*
 * Runs debug commands that arrive as JSON text. The handler refuses them unless the server has
 * testers, then parses the text, finds the cheat by its name and calls it; what the cheat returns
 * becomes the message of the answer. The cheat registered here grants products.
 */
#include "server/game/Cheats.h"
#include "server/game/GameServer.h"
#include "shared/protocol/rewards/Products.h"
#include "shared/protocol/session/DebugMessages.h"

// What testers may do.

namespace zarn::server {
namespace {

constexpr int kMostMoney = 10'000'000, kMostThings = 1'000, kMostChests = 20;

int MostOf(ProductItemTypeEnum type) {
    if (type == ProductItemTypeEnum::CURRENCY) return kMostMoney;
    return type == ProductItemTypeEnum::CHEST ? kMostChests : kMostThings;
}

const AnswerTo<UniversalDebugRequest> kCheat([](Player& player, UniversalDebugRequest& request) {
    if (!player.Server.HasTesters) return Refusal<UniversalDebugAnswer>(UniversalDebugAnswer::STATUS_CHEATER);
    const auto members = nlohmann::json::parse(request.Command.Str());
    const CheatParameters wish(members);
    const auto answer = New<UniversalDebugAnswer>();
    answer->Message = Cheat::Find(wish.Name("command"))(player, wish);
    return answer;
});

/// Gives whatever can be bought.
const Cheat kInvoice("newInvoice", [](Player& player, const CheatParameters& wish) {
    Products products;
    for (const CheatParameters& item : wish.List("product")) {
        const auto type = item.Member<ProductItemTypeEnum>("type");
        // Ranges are checked while the list is being built and the grant follows the loop, so one
        // bad item leaves the player with nothing, even if good ones came before it.
        products.ProductItems.Add(New<ProductItem>(type, item.Number("typeId", 0, Cheat::kAnyId),
                                                   item.Number("amount", 1, MostOf(type))));
    }
    GrantByCheat(player, products);
    return "";
});

}  // namespace
}  // namespace zarn::server
