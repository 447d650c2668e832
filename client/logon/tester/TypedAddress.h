#pragma once
#include <optional>
#include <string_view>

#include "core/net/ServerAddress.h"

namespace zarn::net {

/// What a tester has typed: a web address, with or without its scheme, or an IP address with a port. None for
/// anything else. Both ports of the result are the same.
std::optional<ServerAddress> TryParseAddress(std::string_view value);

}  // namespace zarn::net
