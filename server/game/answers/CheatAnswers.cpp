#include "server/game/Cheats.h"
#include "server/game/GoesWithAccount.h"
#include "shared/protocol/rewards/Products.h"
#include "shared/protocol/session/DebugMessages.h"

// What testers may do.

namespace zarn::server {

struct KeptInvoices {
    static constexpr std::string_view kShelf = "invoices";
    int Count = 0;
};
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(KeptInvoices, Count)
const GoesWithAccount<KeptInvoices> kKeptInvoices;

namespace {

constexpr int kMostProducts = 50, kMostMoney = 10'000'000, kMostThings = 1'000, kMostChests = 20;

std::map<std::string, Cheat::Action, std::less<>>& Cheats() {
    static std::map<std::string, Cheat::Action, std::less<>> cheats;
    return cheats;
}

int MostOf(ProductItemTypeEnum type) {
    if (type == ProductItemTypeEnum::CURRENCY) return kMostMoney;
    return type == ProductItemTypeEnum::CHEST ? kMostChests : kMostThings;
}

const AnswerTo<UniversalDebugRequest> kCheat([](Player& player, UniversalDebugRequest& request) {
    if (!player.Server.HasTesters) return Refusal<UniversalDebugAnswer>(UniversalDebugAnswer::STATUS_CHEATER);
    const auto members = nlohmann::json::parse(request.Command.Str());
    const CheatParameters wish(members);
    const auto cheat = Cheats().find(wish.Name("command"));
    if (cheat == Cheats().end()) throw ArgumentException("There is no such cheat");
    const auto answer = New<UniversalDebugAnswer>();
    answer->Message = cheat->second(player, wish);
    return answer;
});

/// Gives whatever can be bought.
const Cheat kInvoice("newInvoice", [](Player& player, const CheatParameters& wish) {
    Products products;
    for (const CheatParameters& item : wish.List("product")) {
        const auto type = item.Member<ProductItemTypeEnum>("type");
        products.ProductItems.Add(New<ProductItem>(type, item.Number("typeId", 0, Cheat::kAnyId),
                                                   item.Number("amount", 1, MostOf(type))));
    }
    GrantByCheat(player, products);
    return "";
});

}  // namespace

std::string NewReasonOfCheat(Player& player) {
    return fmt::format("cheat/{}", ++player.Server.Kept.Edit<KeptInvoices>(player.AccountId).Count);
}

void GrantByCheat(Player& player, const Products& products) {
    player.Purse().Grant(products, NewReasonOfCheat(player));
}

const nlohmann::json& CheatParameters::At(const char* name) const {
    if (!m_members.is_object() || !m_members.contains(name))
        throw ArgumentException(fmt::format("The cheat lacks its {}", name));
    return m_members[name];
}

int CheatParameters::Number(const char* name, int least, int most) const {
    const nlohmann::json& number = At(name);
    if (!number.is_number_integer() || number < least || number > most)
        throw ArgumentException(fmt::format("The {} of the cheat is out of range", name));
    return number;
}

bool CheatParameters::Flag(const char* name) const {
    const nlohmann::json& flag = At(name);
    if (!flag.is_boolean()) throw ArgumentException(fmt::format("The {} of the cheat is no flag", name));
    return flag;
}

TimeSpan CheatParameters::Time() const {
    constexpr int kLongest = 1'000'000;
    if (Name("timeUnit") != "SECONDS") throw ArgumentException("Cheats count in seconds");
    return std::chrono::seconds(Number("expirationTime", 0, kLongest));
}

std::string CheatParameters::Name(const char* name) const {
    const nlohmann::json& text = At(name);
    if (!text.is_string()) throw ArgumentException(fmt::format("The {} of the cheat is no text", name));
    return text;
}

std::vector<CheatParameters> CheatParameters::List(const char* name) const {
    const nlohmann::json& list = At(name);
    if (!list.is_array() || list.size() > kMostProducts)
        throw ArgumentException(fmt::format("The {} of the cheat is no short list", name));
    return {list.begin(), list.end()};
}

Cheat::Cheat(std::string command, Action action) {
    if (!Cheats().emplace(std::move(command), std::move(action)).second)
        throw ArgumentException("Two cheats have one name");
}

}  // namespace zarn::server
