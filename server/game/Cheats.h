#pragma once
#include <functional>
#include <nlohmann/json.hpp>
#include <string>

#include "platform/values/DateTime.h"
#include "platform/values/Enum.h"
#include "platform/values/Exception.h"
#include "server/game/Player.h"

namespace zarn {
struct Products;
}

namespace zarn::server {

/// What a tester has asked for. Reading throws ArgumentException for what is missing or out of range.
class CheatParameters {
 public:
    explicit CheatParameters(const nlohmann::json& members) : m_members(members) {}

    int Number(const char* name, int least, int most) const;
    bool Flag(const char* name) const;
    std::string Name(const char* name) const;
    /// How long something shall last from now on: "expirationTime" in "timeUnit".
    TimeSpan Time() const;
    template <NamedEnum E>
    E Member(const char* name) const {
        if (const auto member = EnumFromName<E>(Name(name))) return *member;
        throw ArgumentException(fmt::format("The cheat has no such {}", name));
    }
    std::vector<CheatParameters> List(const char* name) const;

 private:
    const nlohmann::json& At(const char* name) const;

    const nlohmann::json& m_members;
};

/// What a tester may do to their own account, by a button of the client. Each feature has its cheats in its
/// file of answers:
///
///     const Cheat kCompleteQuest("completeQuest", [](Player& player, const CheatParameters& wish) {
///         Complete(player, wish.Number("questId", 1, kAnyId));
///         return "";
///     });
///
/// The account is always the player's own, whichever the client names. What the function gives is the text of
/// the answer; what it throws refuses the request.
struct Cheat {
    using Action = std::function<std::string(Player&, const CheatParameters&)>;

    static constexpr int kAnyId = 1'000'000'000;

    Cheat(std::string command, Action action);
    /// Throws ArgumentException where there is none.
    static const Action& Find(std::string_view command);
};

/// One that is good for something that the player has not had yet.
std::string NewReasonOfCheat(Player& player);
void GrantByCheat(Player& player, const Products& products);

}  // namespace zarn::server
