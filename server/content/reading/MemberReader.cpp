/*
 * Converts whole numbers and lengths of time for plain structs; a number with a scope goes to the
 * RecordReader, which also takes names, and one without must be zero or more.
 */
#include "server/content/reading/MemberReader.h"

#include "platform/values/ParseNumber.h"

namespace zarn::server {

using namespace std::chrono_literals;

void MemberReader::Convert(const Source& source, int& value, std::string_view scope) {
    value = scope.empty() ? static_cast<int>(source.Integer(0, std::numeric_limits<int>::max()))
                          : m_records.Read<int>(source, scope);
}

void MemberReader::Convert(const Source& source, TimeSpan& value, std::string_view) {
    constexpr std::pair<std::string_view, std::chrono::seconds> kUnits[] = {
        {"second", 1s}, {"minute", 1min}, {"hour", 1h}, {"day", 24h}};
    constexpr int kLongest = 1'000'000;
    const std::string_view text = source.String();
    // Without a space this is the end of the text, since substr would throw at npos; the unit is
    // then empty and matches nothing below.
    const std::size_t space = std::min(text.find(' '), text.size());
    const std::optional<int> count = ParseNumber<int>(text.substr(0, space));
    for (const auto& [unit, length] : kUnits) {
        // The plural must fit the count: "1 day" and "2 days" are read, "1 days" is not.
        const bool isIt = text.substr(space) == fmt::format(" {}{}", unit, count == 1 ? "" : "s");
        if (!isIt || !count || *count < 1 || *count > kLongest) continue;
        value = *count * length;
        return;
    }
    source.Expected(R"(a length of time, such as "30 minutes")");
}

void MemberReader::Convert(const Source& source, std::chrono::minutes& value, std::string_view scope) {
    TimeSpan time{};
    Convert(source, time, scope);
    // "90 seconds" is floored to 1 minute, differs from the time read and fails; "120 seconds"
    // passes as 2.
    value = std::chrono::floor<std::chrono::minutes>(time);
    if (value != time) source.Expected("whole minutes");
}

}  // namespace zarn::server
