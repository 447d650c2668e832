#include "client/logon/tester/TypedAddress.h"

#include <arpa/inet.h>

#include "core/http/HttpClient.h"
#include "core/text/StringUtils.h"
#include "platform/values/Letters.h"
#include "platform/values/ParseNumber.h"

namespace zarn::net {
namespace {

constexpr std::string_view kSchemeEnd = "://";
constexpr int kHttpPort = 80, kHttpsPort = 443;

std::optional<int> ParsePort(std::string_view text) {
    const std::optional<int> port = ParseNumber<int>(StringUtils::Trim(text));
    return port && std::in_range<std::uint16_t>(*port) ? port : std::nullopt;
}

bool IsIpAddress(const std::string& host) {
    in_addr address{};
    return inet_pton(AF_INET, host.c_str(), &address) == 1;
}

/// The last two parts of a longer name are its domain.
ServerAddress SplitHost(const std::string& host, int port) {
    const std::size_t last = host.rfind('.'),
                      beforeLast = last == host.npos || last == 0 ? host.npos : host.rfind('.', last - 1);
    if (beforeLast == host.npos) return {"", host, port, port};
    return {host.substr(beforeLast + 1), host.substr(0, beforeLast), port, port};
}

std::optional<ServerAddress> ParseWebAddress(std::string_view url) {
    const std::size_t schemeLength = url.find(kSchemeEnd);
    std::string_view authority = url.substr(schemeLength + kSchemeEnd.size());
    authority = authority.substr(0, authority.find_first_of("/?#"));
    const std::size_t colon = authority.find(':');
    const std::string host(authority.substr(0, colon));
    const std::optional<int> port = colon != authority.npos ? ParsePort(authority.substr(colon + 1))
                                    : EqualsIgnoringCase(url.substr(0, schemeLength), "https") ? kHttpsPort
                                                                                               : kHttpPort;
    const auto isOfName = [](char letter) {
        return IsLetterOrDigit(letter) || letter == '.' || letter == '-';
    };
    if (!port || host.empty() || !std::ranges::all_of(host, isOfName)) return std::nullopt;
    return SplitHost(host, *port);
}

std::optional<ServerAddress> ParseHostAndPort(std::string_view text) {
    const std::size_t colon = text.find(':');
    if (colon == text.npos) return std::nullopt;
    std::string host(StringUtils::Trim(text.substr(0, colon)));
    if (EqualsIgnoringCase(host, "localhost")) host = "127.0.0.1";
    const std::optional<int> port = ParsePort(text.substr(colon + 1));
    if (!port || !IsIpAddress(host)) return std::nullopt;
    return ServerAddress("", host, *port, *port);
}

}  // namespace

std::optional<ServerAddress> TryParseAddress(std::string_view value) {
    const std::string text(StringUtils::Trim(value));
    if (text.contains(kSchemeEnd))
        return HVHttpUtils::IsHttpOrHttps(text) ? ParseWebAddress(text) : std::nullopt;
    if (const std::optional<ServerAddress> address = ParseHostAndPort(text)) return address;
    const bool isName = !text.empty() && std::isalpha(static_cast<unsigned char>(text.front()));
    return isName ? ParseWebAddress("https://" + text) : std::nullopt;
}

}  // namespace zarn::net
