/*
 * Turns the source text of an enum's member list into numbered names and answers lookups both
 * ways. The constructor fills the members in declared order and builds an index sorted by value.
 * NameOf searches that index by halving, while ValueOf walks the members. FlagsText tries NameOf
 * first, then composes a set from single members.
 */
#include "platform/values/Enum.h"

#include <algorithm>
#include <numeric>

#include "platform/values/Exception.h"
#include "platform/values/Letters.h"
#include "platform/values/ParseNumber.h"

namespace zarn {

NamedValues::NamedValues(std::string_view list) {
    // A value is a number, a member that stands before it, or a shift of two such terms.
    const auto term = [this](std::string_view text) {
        const bool negative = text.starts_with('-');
        const bool hexadecimal = text.substr(negative).starts_with("0x");
        const std::string_view digits = text.substr(negative + 2 * hexadecimal);
        // The magnitude is read without its sign and in a wider type: "-2147483648" leaves
        // 2147483648, which an int could not hold.
        if (const auto value = ParseNumber<long long>(digits, hexadecimal ? 16 : 10)) {
            return static_cast<int>(negative ? -*value : *value);
        }
        const auto earlier = std::ranges::find(m_members, text, &Member::Name);
        if (earlier == m_members.end()) {
            throw FormatException(
                fmt::format("The value '{}' is neither a number nor an earlier name", text));
        }
        return earlier->Value;
    };

    int next = 0;
    while (!list.empty()) {
        const std::size_t comma = std::min(list.find(','), list.size());
        const std::string_view entry = Trim(list.substr(0, comma));
        // The last entry has no comma, so the step is capped at what is left; removing more than
        // that is undefined.
        list.remove_prefix(std::min(comma + 1, list.size()));
        if (entry.empty()) continue;
        const std::size_t equals = entry.find('=');
        if (equals != entry.npos) {
            const std::string_view value = Trim(entry.substr(equals + 1));
            const std::size_t shift = value.find("<<");
            next = shift == value.npos
                       ? term(value)
                       : term(Trim(value.substr(0, shift))) << term(Trim(value.substr(shift + 2)));
        }
        m_members.push_back({Trim(entry.substr(0, equals)), next});
        next = next + 1;
    }
    m_byValue.resize(m_members.size());
    std::iota(m_byValue.begin(), m_byValue.end(), 0);
    // Stable, so equal values stay in declared order and NameOf finds the first: values 0, 5, 0
    // give the places 0, 2, 1.
    std::ranges::stable_sort(m_byValue, {}, [this](int place) { return m_members[place].Value; });
}

std::string_view NamedValues::NameOf(int value) const {
    const auto valueAt = [this](int place) { return m_members[place].Value; };
    const auto found = std::ranges::lower_bound(m_byValue, value, {}, valueAt);
    return found != m_byValue.end() && valueAt(*found) == value ? m_members[*found].Name : std::string_view();
}

std::optional<int> NamedValues::ValueOf(std::string_view name) const {
    const auto found = std::ranges::find(m_members, name, &Member::Name);
    return found == m_members.end() ? std::nullopt : std::optional(found->Value);
}

std::string FlagsText(const NamedValues& names, int set) {
    if (const std::string_view whole = names.NameOf(set); !whole.empty()) return std::string(whole);
    std::string text;
    int left = set;
    for (const auto& [name, flag] : names.Members()) {
        // A member counts only if all its bits are set and it covers a bit not yet named. With
        // Read = 1 and Write = 2, 3 gives "Read, Write", but 5 leaves 4 over and gives "5".
        if (flag == 0 || (set & flag) != flag || (left & flag) == 0) continue;
        left &= ~flag;
        text.append(text.empty() ? "" : ", ").append(name);
    }
    return left == 0 ? text : std::to_string(set);
}

}  // namespace zarn
