#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace zarn::server {

std::vector<std::uint8_t> RandomBytes(int count);
/// For tokens and the ids of sessions and battles: nobody can guess it.
std::string RandomName();
/// What is kept of a token.
std::string DigestOf(std::string_view token);

}  // namespace zarn::server
