/*
 * Collects the commands that are declared as Cheat objects, and reads the members of a tester's
 * request strictly. The Cheat constructor enters a command into one shared map, where Find looks
 * it up. The action found there gets its wishes through CheatParameters, which throws
 * ArgumentException for a member that is missing, of the wrong type or out of range.
 */
#include "server/game/Cheats.h"

#include "server/game/GoesWithAccount.h"
#include "shared/protocol/rewards/Products.h"

namespace zarn::server {
namespace {

struct KeptInvoices {
    static constexpr std::string_view kShelf = "invoices";
    int Count = 0;
};
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(KeptInvoices, Count)
const GoesWithAccount<KeptInvoices> kKeptInvoices;

constexpr int kMostItems = 50;

// The map lives inside the function so that it exists when the first global Cheat is made,
// whatever the order in which the files' globals are set up.
std::map<std::string, Cheat::Action, std::less<>>& Cheats() {
    static std::map<std::string, Cheat::Action, std::less<>> cheats;
    return cheats;
}

}  // namespace

Cheat::Cheat(std::string command, Action action) {
    if (!Cheats().emplace(std::move(command), std::move(action)).second)
        throw ArgumentException("Two cheats have one name");
}

const Cheat::Action& Cheat::Find(std::string_view command) {
    const auto cheat = Cheats().find(command);
    if (cheat == Cheats().end()) throw ArgumentException("There is no such cheat");
    return cheat->second;
}

std::string NewReasonOfCheat(Player& player) {
    // The count is stored for the account and raised first, so its reasons are cheat/1, cheat/2
    // and so on.
    return fmt::format("cheat/{}", ++player.Server.Kept.Edit<KeptInvoices>(player.AccountId).Count);
}

void GrantByCheat(Player& player, const Products& products) {
    player.Purse().Grant(products, NewReasonOfCheat(player));
}

const nlohmann::json& CheatParameters::At(const char* name) const {
    // The check must come first: operator[] on a const json may not be asked for a missing key.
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
    if (!list.is_array() || list.size() > kMostItems)
        throw ArgumentException(fmt::format("The {} of the cheat is no short list", name));
    // The elements are held by reference, so the request's json must outlive this list.
    return {list.begin(), list.end()};
}

}  // namespace zarn::server
