#include "platform/http/HttpMessages.h"

#include <algorithm>

#include "platform/values/Letters.h"

namespace zarn {
namespace {

void AppendEncoded(std::string& to, std::string_view text) {
    static constexpr std::string_view Plain =
        "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-._*";
    for (const char c : text) {
        if (c == ' ') {
            to += '+';
        } else if (Plain.find(c) != std::string_view::npos) {
            to += c;
        } else {
            fmt::format_to(std::back_inserter(to), "%{:02X}", static_cast<unsigned char>(c));
        }
    }
}

}  // namespace

bool HttpHeaders::Contains(std::string_view name) const {
    return std::ranges::any_of(m_headers, [&](const auto& h) { return EqualsIgnoringCase(h.first, name); });
}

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
        AppendEncoded(body, name);
        body += '=';
        AppendEncoded(body, value);
    }
    return body;
}

}  // namespace zarn
