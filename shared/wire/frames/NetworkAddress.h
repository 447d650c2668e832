#pragma once
#include <fmt/format.h>

#include <optional>
#include <string>

#include "platform/values/Text.h"

namespace zarn::net {

/// A server's host, by name or by number, and its port.
struct NetworkAddress {
    Text Host;
    int Port = 0;

    std::string ToString() const { return fmt::format("{}:{}", Host, Port); }
    friend bool operator==(const NetworkAddress&, const NetworkAddress&) = default;
};

inline std::string ToStringAddressNullable(const std::optional<NetworkAddress>& address) {
    return address ? address->ToString() : "undefined";
}
inline std::string ToStringIpNullable(const std::optional<NetworkAddress>& address) {
    return address ? address->Host.Str() : "undefined";
}

}  // namespace zarn::net
