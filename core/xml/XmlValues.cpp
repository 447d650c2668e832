/*
 * Converts dates and booleans for XML, ignoring whitespace around them and throwing on anything
 * else.
 */
#include "core/xml/XmlValues.h"

#include "core/time/DateText.h"

namespace zarn::XmlValues {

std::string ToText(DateTime value) { return IsoDateText(value); }

void ThrowNotReadable(std::string_view text) {
    throw FormatException(fmt::format("'{}' is not a value of the expected kind", text));
}

void Read(std::string_view text, DateTime& value) {
    const std::optional<DateTime> time = ParseIsoDate(Trim(text));
    if (!time) ThrowNotReadable(text);
    value = *time;
}

void Read(std::string_view text, bool& value) {
    const std::string_view word = Trim(text);
    // Both "true" and "1" count as true. An unknown word such as "yes" has already set value to
    // false when the exception leaves.
    value = word == "true" || word == "1";
    if (!value && word != "false" && word != "0") ThrowNotReadable(text);
}

}  // namespace zarn::XmlValues
