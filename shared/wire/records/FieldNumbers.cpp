/*
 * Lets rule data reach record members by name and treat them as integers. FindField yields a row,
 * whose kind and offset tell the caller what to pass to FieldNumber or SetFieldNumber. Both switch
 * on the wire form and read or write the member in place, throwing rather than cutting off a
 * number that is out of range.
 */
#include "shared/wire/records/FieldNumbers.h"

#include <cmath>
#include <utility>

#include "core/text/Numbers.h"
#include "core/text/StringUtils.h"
#include "shared/wire/records/RecordAccess.h"

namespace zarn {
namespace {

template <class Number>
Number Fitting(auto value) {
    if (!std::in_range<Number>(value)) throw OverflowException(fmt::format("{} does not fit", value));
    return static_cast<Number>(value);
}

// Rounds before checking the range, so 2147483647.4 still fits. With the default rounding mode
// halves go to the even neighbour: 2.5 gives 2 and 3.5 gives 4.
int Rounded(double value) {
    const double whole = std::nearbyint(value);
    // The condition is negated so that NaN, for which both comparisons are false, throws too.
    if (!(whole >= std::numeric_limits<int>::min() && whole <= std::numeric_limits<int>::max()))
        throw OverflowException(fmt::format("{} does not fit", value));
    return static_cast<int>(whole);
}

}  // namespace

const Row* FindField(const RecordType& type, std::string_view name) {
    const auto find = [&type](std::string_view wanted) -> const Row* {
        for (const Row& row : type.Rows) {
            if (row.IsMember() && StringUtils::EqualsIgnoringCase(row.Name, wanted)) return &row;
        }
        return nullptr;
    };
    const Row* row = find(name);
    // The full name wins; only then is a leading lower-case "is" dropped, so "isPremium" also
    // finds a member called Premium.
    return row || !name.starts_with("is") ? row : find(name.substr(2));
}

int FieldNumber(const Kind& kind, const void* value) {
    // This comes before the switch, so an absent text gives 0 and is not parsed.
    if (IsAbsent(kind, value)) return 0;
    switch (kind.Form) {
        case Wire::Boolean:
            return As<bool>(value);
        case Wire::Byte:
            return As<std::int8_t>(value);
        case Wire::Char:
            return As<char16_t>(value);
        case Wire::Short:
            return As<std::int16_t>(value);
        case Wire::Enum:
        case Wire::Int:
            return As<std::int32_t>(value);
        case Wire::Long:
            return Fitting<int>(As<std::int64_t>(value));
        case Wire::Float:
            return Rounded(As<float>(value));
        case Wire::Double:
            return Rounded(As<double>(value));
        case Wire::String:
            return ParseInt(As<Text>(value));
        default:
            throw InvalidCastException("The field holds no number");
    }
}

// Long and Double need no check, as they hold every int exactly. Float rounds large numbers:
// 16777217 is stored as 16777216. An enum takes the number even if no constant has it.
void SetFieldNumber(const Kind& kind, void* value, int number) {
    switch (kind.Form) {
        case Wire::Boolean:
            As<bool>(value) = number != 0;
            return;
        case Wire::Byte:
            As<std::int8_t>(value) = Fitting<std::int8_t>(number);
            return;
        case Wire::Char:
            // The check uses uint16_t because std::in_range does not accept character types.
            As<char16_t>(value) = static_cast<char16_t>(Fitting<std::uint16_t>(number));
            return;
        case Wire::Short:
            As<std::int16_t>(value) = Fitting<std::int16_t>(number);
            return;
        case Wire::Enum:
        case Wire::Int:
            As<std::int32_t>(value) = number;
            return;
        case Wire::Long:
            As<std::int64_t>(value) = number;
            return;
        case Wire::Float:
            As<float>(value) = static_cast<float>(number);
            return;
        case Wire::Double:
            As<double>(value) = number;
            return;
        case Wire::String:
            As<Text>(value) = std::to_string(number);
            return;
        default:
            throw InvalidCastException("The field holds no number");
    }
}

}  // namespace zarn
