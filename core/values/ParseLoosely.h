#pragma once
#include <optional>
#include <string_view>

#include "platform/values/Enum.h"
#include "platform/values/Letters.h"
#include "platform/values/ParseNumber.h"

namespace zarn {

/// A switch, a number or a member of an enum as a person may write it: with blanks around it, in any case,
/// with a plus sign. A member may be given by its number, also one that no member has.
template <class T>
std::optional<T> ParseLoosely(std::string_view text) {
    text = Trim(text);
    if constexpr (std::same_as<T, bool>) {
        if (EqualsIgnoringCase(text, "true")) return true;
        return EqualsIgnoringCase(text, "false") ? std::optional(false) : std::nullopt;
    } else if constexpr (NamedEnum<T>) {
        for (const NamedValues::Member& member : EnumNames(T{}).Members()) {
            if (EqualsIgnoringCase(member.Name, text)) return static_cast<T>(member.Value);
        }
        return ParseLoosely<int>(text).transform([](int number) { return static_cast<T>(number); });
    } else {
        return ParseNumber<T>(text.substr(text.starts_with('+')));
    }
}

}  // namespace zarn
