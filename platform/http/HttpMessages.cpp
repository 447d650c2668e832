/*
 * Looks up headers in any case of their letters, and encodes text byte by byte for addresses and
 * forms.
 */
#include "platform/http/HttpMessages.h"

#include <algorithm>

#include "platform/values/Letters.h"

namespace zarn {
namespace {

std::string FormEncoded(std::string_view text) {
    // The blank passes as plain only to become '+' next. A '+' of the text is "%2B" by then, so
    // the two stay apart.
    std::string encoded = PercentEncoded(text, "-._* ");
    std::ranges::replace(encoded, ' ', '+');
    return encoded;
}

}  // namespace

bool HttpHeaders::Contains(std::string_view name) const {
    return std::ranges::any_of(m_headers, [&](const auto& h) { return EqualsIgnoringCase(h.first, name); });
}

// A header with an empty value looks like a missing one here; Contains tells them apart.
std::string HttpHeaders::Get(std::string_view name) const {
    std::string values;
    for (const auto& [present, value] : m_headers) {
        if (!EqualsIgnoringCase(present, name)) continue;
        if (!values.empty()) values += ',';
        values += value;
    }
    return values;
}

std::string EncodeForm(const std::vector<std::pair<std::string, std::string>>& fields) {
    std::string body;
    for (const auto& [name, value] : fields) {
        if (!body.empty()) body += '&';
        body += FormEncoded(name) + '=' + FormEncoded(value);
    }
    return body;
}

std::string PercentEncoded(std::string_view text, std::string_view plain) {
    std::string encoded;
    for (const char c : text) {
        if (IsLetterOrDigit(c) || plain.contains(c)) {
            encoded += c;
        } else {
            // A char may be signed; without the cast the byte C3 could be written as a negative
            // number.
            fmt::format_to(std::back_inserter(encoded), "%{:02X}", static_cast<unsigned char>(c));
        }
    }
    return encoded;
}

}  // namespace zarn
