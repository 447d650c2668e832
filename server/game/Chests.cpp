/*
 * Works out what a chest holds for one account. LinesOfChest picks the lines for the account's
 * league and moves the chances of useless things to usable ones. OpenChest sorts these lines into
 * items for ads, gems that a talent may bring, and slots, and draws one line from each slot. The
 * drawn items go through Settle before FromTalents works out what is added to them. PromiseChest
 * opens a chest at once and hands the finished content to Promise. The draws share server.Chance,
 * so their order affects the results.
 */
#include "server/game/Chests.h"

#include "server/content/Loadout.h"
#include "server/game/GameServer.h"
#include "server/game/Rewards.h"
#include "server/game/Settling.h"
#include "shared/protocol/account/League.h"
#include "shared/protocol/economy/Ads.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/rewards/Chests.h"
#include "shared/protocol/talents/Talents.h"
#include "shared/utils/CalcCommon.h"

namespace zarn::server {
namespace {

/// One of the lines, each as often as its weight says.
const ChestItem& Draw(std::mt19937& chance, const std::vector<Ref<ChestItem>>& lines) {
    std::vector<double> weights;
    // Weights 30 and 10 give the first line three times out of four. A negative one counts as 0,
    // and where all are 0 the lines become equally likely, as there must be some weight to draw
    // by.
    for (const Ref<ChestItem>& line : lines) weights.push_back(std::max(0, line->Prob));
    if (std::ranges::all_of(weights, [](double one) { return one == 0; })) std::ranges::fill(weights, 1);
    return *lines[std::discrete_distribution<std::size_t>(weights.begin(), weights.end())(chance)];
}

/// What a player's talents put into a chest: a share of its crowns, and gems by chance.
Ref<Products> FromTalents(GameServer& server, const Account& account, const ChestType& chest,
                          const Products& drawn, const Ref<ProductItem>& gems) {
    const auto effect = [&](int talent) {
        return TalentEffect(account, talent, chest.Faction, server.Rules);
    };
    const Ref<Products> added = New<Products>();
    const auto add = [&added](const ProductItem& like, int amount) {
        if (amount > 0) added->ProductItems.Add(New<ProductItem>(like.Type, like.TypeId, amount));
    };
    const int share = effect(TalentType::MORE_GOLD_IN_CHEST);
    for (const Ref<ProductItem>& item : drawn.ProductItems) {
        if (share > 0 && item->Type == ProductItemTypeEnum::CURRENCY && item->TypeId == Currency::ID_SOFT)
            add(*item, CalcCommon::calculateBonus(item->Amount, share));
    }
    // The number drawn is 0 to 99, so an effect of 15 wins 15 times in 100, 0 never and 100
    // always.
    const bool isLucky = std::uniform_int_distribution(0, 99)(server.Chance) <
                         effect(TalentType::SLOT_WITH_CRYSTALS_FOR_CHEST);
    if (gems && isLucky) add(*gems, gems->Amount);
    return added;
}

}  // namespace

std::vector<Ref<ChestItem>> LinesOfChest(GameServer& server, const Account& account, const ChestType& chest) {
    const int level = LeagueForReward(account, chest.Faction).LeagueNumber;
    const auto isUseless = [&](const ChestItem& line) {
        return !CanUse(server, account, ProductItem(ProductTypeOf(line.Type), line.TypeId, line.ValueMin));
    };
    std::vector<Ref<ChestItem>> lines, useless;
    for (const Ref<ChestItem>& line : server.Rules.All<ChestItem>()) {
        if (line->ChestId == chest.Id && (line->League == 0 || line->League == level))
            (isUseless(*line) ? useless : lines).push_back(line);
    }
    // What the player cannot use yet leaves its chances to the first thing of the slot that he can use.
    std::map<int, int> left;
    // With 30 left in a slot and usable lines of 50 and 20, the first becomes 80 and the second
    // stays at 20, because exchange sets what is left to 0. The slot's sum stays 100.
    for (const Ref<ChestItem>& line : useless) left[line->Slot] += line->Prob;
    for (Ref<ChestItem>& line : lines) {
        const int more = std::exchange(left[line->Slot], 0);
        if (more == 0) continue;
        // A copy, because the line itself belongs to the server's rules and serves other accounts
        // too.
        line = New<ChestItem>(*line);
        line->Prob += more;
        // A client keeps the chances of a line whose id it knows, so other chances need another id.
        line->Id = 10'000 * line->Id + line->Prob;
    }
    // Chances are still left only in slots without a usable line. Their useless lines come back
    // unchanged, so that the slot is not empty.
    std::ranges::copy_if(useless, std::back_inserter(lines),
                         [&](const Ref<ChestItem>& line) { return left[line->Slot] > 0; });
    return lines;
}

Ref<ChestRewardNotification> OpenChest(GameServer& server, const Account& account, const ChestType& chest) {
    std::map<int, std::vector<Ref<ChestItem>>> slots;
    const Ref<ChestRewardNotification> opened = New<ChestRewardNotification>();
    opened->ChestType = server.Rules.Find<ChestType>(chest.Id);
    opened->AdsItemsByType.Clear();
    const auto itemOf = [&](const ChestItem& line) {
        // The upper bound must not lie below the lower one, so a ValueMax under ValueMin gives
        // just ValueMin.
        const int amount = std::uniform_int_distribution(
            line.ValueMin, std::max(line.ValueMin, line.ValueMax))(server.Chance);
        return New<ProductItem>(ProductTypeOf(line.Type), line.TypeId, amount);
    };
    Ref<ProductItem> gems;
    for (const Ref<ChestItem>& line : LinesOfChest(server, account, chest)) {
        if (line->AdsSource != AdsSourceEnum::NONE) {
            opened->AdsItemsByType.Set(
                static_cast<AdsType>(line->AdsSource),
                Settle(server, account, Products(List{itemOf(*line)}))->ProductItems[0]);
        } else if (line->Prob == 0) {
            gems = itemOf(*line);  // only a talent brings them
        } else {
            slots[line->Slot].push_back(line);
        }
    }
    Products drawn;
    for (const auto& [slot, lines] : slots) drawn.ProductItems.Add(itemOf(Draw(server.Chance, lines)));
    opened->Products = Settle(server, account, drawn);
    // Takes the settled products, so the talent's share of crowns is counted from the settled
    // amount and not from the drawn one.
    opened->ProductsFromTalents = FromTalents(server, account, chest, *opened->Products, gems);
    return opened;
}

void PromiseChest(GameServer& server, int accountId, const ChestType& chest, std::string reason) {
    const Ref<ChestRewardNotification> content = OpenChest(server, server.Accounts.Get(accountId), chest);
    const Ref<Products> all = New<Products>(*content->Products);
    for (const Ref<ProductItem>& item : content->ProductsFromTalents->ProductItems)
        all->ProductItems.Add(item);
    Promise(
        server, accountId,
        {.Type = ReactiveRewardTypes::CHEST, .Content = content, .Brings = all, .Reason = std::move(reason)});
}

}  // namespace zarn::server
