/*
 * Writes an event as one line of text, with its parameters in the order in which the map yields
 * them.
 */
#include "shared/utils/AbstractLogicLogger.h"

#include <fmt/format.h>

namespace zarn {

std::string BattleLogicEvent::ToString() const {
    std::string params;
    for (const auto [name, value] : m_params) {
        if (!params.empty()) params += ", ";
        const std::string text = std::holds_alternative<int>(value) ? std::to_string(std::get<int>(value))
                                                                    : std::get<std::string>(value);
        params += fmt::format("{}={}", name, text);
    }
    // Doubled braces print as single ones. Without parameters the brackets stay empty.
    return fmt::format("BattleLogicEvent{{battleLogicParams=[{}]}}", params);
}

}  // namespace zarn
