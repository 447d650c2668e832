/*
 * Turns typed values into the text and type number of a pair, and searches and prints lists of
 * pairs. The constructors in the header choose a Set overload by type, and each overload writes
 * both Value and Type, so the two stay in step. Lookups go from front to back and stop at the
 * first match.
 */
#include "core/parameters/ParamsPairList.h"

#include "core/text/Numbers.h"
#include "core/text/StringUtils.h"
#include "core/time/DateText.h"

namespace zarn {
namespace {

/// Longer values are cut.
constexpr int kMaxValueLength = 16383;

}  // namespace

void ParamsPair::Set(const Text& value) {
    // An absent text is stored as the word null, while an empty one stays empty.
    Value = value ? StringUtils::NormalizeStringLength(value, kMaxValueLength) : "null";
    Type = TYPE_STRING;
}

void ParamsPair::Set(bool value) {
    Value = value ? "True" : "False";
    Type = TYPE_BOOLEAN;
}

void ParamsPair::Set(std::int64_t value) {
    Value = std::to_string(value);
    Type = TYPE_INTEGER;
}

void ParamsPair::Set(double value) {
    Value = FractionText(value);
    Type = TYPE_DOUBLE;
}

void ParamsPair::Set(DateTime value) {
    Value = DateText(value);
    Type = TYPE_DATE;
}

std::string ParamsPair::GetTypeName(int type) {
    static constexpr const char* kNames[] = {"String", "Int32", "Double", "DateTime", "Boolean"};
    // The type is a plain int that a caller can set freely, so its range is checked before it
    // becomes an index: 1 gives kNames[0], 9 gives "Unknown(9)".
    return type >= TYPE_STRING && type <= TYPE_BOOLEAN ? kNames[type - TYPE_STRING]
                                                       : fmt::format("Unknown({})", type);
}

std::string ParamsPair::ToString() const {
    return fmt::format("Pair{{key='{}', value='{}', type={}}}", Key, ShownValue(), GetTypeName(Type));
}

void ParamsPairList::TryToRemoveKey(std::string_view key) {
    const auto found = std::ranges::find(*this, key, &ParamsPair::Key);
    if (found != end()) erase(found);
}

const ParamsPair* ParamsPairList::TryGetParameter(std::string_view name) const {
    const auto found = std::ranges::find(*this, name, &ParamsPair::Key);
    // This points into the vector, so adding or removing pairs can make it invalid.
    return found == end() ? nullptr : &*found;
}

std::string ParamsPairList::ToString() const {
    std::string text;
    for (const ParamsPair& pair : *this) {
        // Numbers, dates and booleans stand without quotes; texts and unknown types get them.
        const bool plain = pair.Type >= ParamsPair::TYPE_INTEGER && pair.Type <= ParamsPair::TYPE_BOOLEAN;
        const std::string_view quote = plain ? "" : "'";
        // An empty text marks the first pair. Every pair writes at least "=", so later ones get
        // their comma even if key and value are empty.
        fmt::format_to(std::back_inserter(text), "{}{}={}{}{}", text.empty() ? "" : ", ", pair.Key, quote,
                       pair.ShownValue(), quote);
    }
    return text;
}

}  // namespace zarn
